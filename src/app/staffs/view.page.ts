import { ChangeDetectionStrategy, Component, computed, inject, input, signal } from '@angular/core';
import { RouterLink } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonRouterLink } from '@ionic/angular/ion-router-link';
import { NavController } from '@ionic/angular/nav-controller';
import { firstValueFrom } from 'rxjs';
import { CapitalizeFirstLetterPipe, CurrencyPipe } from '../core/formats/pipes';
import { TextPipe } from '../core/texts';
import { TavToastService } from '../core/toast.service';
import { isOn } from '../core/values';
import { Camera } from '../phone/camera';
import { Fact } from '../records/fact';
import { NotesTab } from '../records/notes/notes-tab';
import { givenRecord, OpenedRecord } from '../records/opened-record';
import { RecordHeader } from '../records/record-header';
import { type Tab, TabStrip } from '../records/tab-strip';
import { TavLoaderComponent } from '../records/tav-loader.component';
import { photoFile } from './photo-file';
import type { StaffMember } from './staff';
import { StaffApiService } from './staff-api.service';

const TABS: Tab[] = [
  { value: 'profile', label: 'staff_profile_string' },
  { value: 'notes', label: 'notes' },
];

/** What is shown of a staff member; their rights have no screen yet. */
const PROFILE_TABS: Tab[] = [
  { value: 'profile', label: 'staff_profile_string' },
  { value: 'permissions', label: 'permissions', isDisabled: true },
];

@Component({
  selector: 'app-view',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    CapitalizeFirstLetterPipe,
    CurrencyPipe,
    Fact,
    IonButton,
    IonContent,
    IonIcon,
    IonRouterLink,
    NotesTab,
    RecordHeader,
    RouterLink,
    TabStrip,
    TavLoaderComponent,
    TextPipe,
  ],
  templateUrl: './view.page.html',
})
export class ViewPage {
  private readonly api = inject(StaffApiService);
  private readonly navigation = inject(NavController);
  private readonly camera = inject(Camera);
  private readonly toasts = inject(TavToastService);
  private readonly given = givenRecord<StaffMember>();

  readonly id = input.required<string>();
  /** The screen that opened this one, if it handed its row over. */
  readonly page = input<string>();

  protected readonly staff = new OpenedRecord(this.api, 'staff');
  protected readonly isActive = computed(() => isOn(this.staff.record()?.active));
  protected readonly tabs = TABS;
  protected readonly profileTabs = PROFILE_TABS;
  protected readonly selectedTab = signal('profile');
  /** The photo just taken stays until the screen closes. */
  protected readonly preview = signal<string | undefined>(undefined);

  ngOnInit(): void {
    void this.staff.open(this.id(), this.given);
  }

  ionViewWillEnter(): void {
    this.staff.enter();
  }

  protected back(): void {
    const isFromList = this.given && this.page() === 'staff';
    void this.navigation.navigateBack(isFromList ? '/admin/staffs/list' : '/admin/dashboard');
  }

  protected async takePhoto(): Promise<void> {
    let photo: string | undefined;
    try {
      photo = await this.camera.takePhoto();
    } catch {
      return;
    }
    this.preview.set(photo);
    const file = photoFile(photo);
    if (!file) return this.toasts.show('please select image again', 'danger');
    const upload = this.api.addProfileImage(this.id(), file);
    const answer = await firstValueFrom(upload).catch(() => undefined);
    if (!answer) return;
    this.toasts.show(answer.message ?? '', answer.status ? 'success' : 'danger');
    if (answer.status) await this.staff.load();
  }
}
