import { ChangeDetectionStrategy, Component, computed, inject, input, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { CapitalizeFirstLetterPipe, CurrencyPipe } from '../core/formats/pipes';
import { TextPipe } from '../core/texts';
import { TavToastService } from '../core/toast.service';
import { isOn } from '../core/values';
import { Camera } from '../phone/camera';
import { projectsOf } from '../projects/projects-tab';
import { CurrencyApiService } from '../records/api/currency-api.service';
import { CustomFacts } from '../records/custom-fields/custom-facts';
import { Fact } from '../records/view/fact';
import { notesOf } from '../records/notes/notes-tab';
import { OpenedRecord } from '../records/view/opened-record';
import { Plate, type PlateButton } from '../records/view/plate';
import { RecordScreen, type RecordTab, TabContent } from '../records/view/record-screen';
import { isAccepted, Requests } from '../records/api/requests';
import { Screens } from '../records/screens';
import { DANGER, type Status, SUCCESS } from '../records/pieces/statuses';
import { type Tab, TabStrip } from '../records/pieces/tab-strip';
import { photoFile } from './photo-file';
import type { StaffMember } from './staff';
import { StaffApiService } from './staff-api.service';
import { STAFF } from './staff-kind';

/** What is shown of a staff member; their rights have no screen yet. */
const PROFILE_TABS: Tab[] = [
  { value: 'profile', label: 'staff_profile_string' },
  { value: 'permissions', label: 'permissions', isDisabled: true },
];

const ACTIVE: Status = { id: 1, name: 'staff_dt_active', color: SUCCESS };
const INACTIVE: Status = { id: 0, name: 'inactive', color: DANGER };

@Component({
  selector: 'app-view',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    CapitalizeFirstLetterPipe,
    CurrencyPipe,
    CustomFacts,
    Fact,
    IonButton,
    IonIcon,
    Plate,
    RecordScreen,
    TabContent,
    TabStrip,
    TextPipe,
  ],
  templateUrl: './view.page.html',
})
export class ViewPage {
  private readonly api = inject(StaffApiService);
  private readonly camera = inject(Camera);
  private readonly toasts = inject(TavToastService);
  private readonly requests = inject(Requests);

  readonly id = input.required<string>();
  readonly record = input<StaffMember>();
  /** The list says "staff". The menu, too, leads here, and people who have nothing to do with the list. */
  readonly page = input<string>();

  protected readonly screens = new Screens(STAFF);
  protected readonly staff = new OpenedRecord(STAFF, this.api, this);
  private readonly currencies = inject(CurrencyApiService).getCurrenciesData();
  /** Hours are rated in the company's own. Until that is known, the amount stands alone. */
  protected readonly currency = computed(
    () => this.currencies().find(({ isdefault }) => isOn(isdefault)) ?? { symbol: '' },
  );
  /** What a sign-in tells of somebody may lack it, which doesn't make them inactive. */
  protected readonly status = computed(() => {
    const active = this.staff.record()?.active;
    if (active === undefined) return undefined;
    return isOn(active) ? ACTIVE : INACTIVE;
  });
  protected readonly tabs: RecordTab[] = [
    { value: 'profile', label: 'staff_profile_string' },
    notesOf(this.staff, 'staff'),
    projectsOf(() => ({ staff_id: this.id() })),
  ];
  protected readonly profileTabs = PROFILE_TABS;
  protected readonly buttons: PlateButton[] = [
    {
      label: 'edit_staff',
      rank: 'edit',
      width: 12,
      choose: () => this.screens.giveWayToEditor(this.id()),
    },
  ];
  /** The photo just taken, until the server has shown what became of it. */
  protected readonly preview = signal<string | undefined>(undefined);

  protected readonly back = () =>
    this.screens.isOver
      ? this.screens.close()
      : this.screens.leaveFor(this.page() === 'staff' ? '/admin/staffs/list' : '/admin/dashboard');

  protected async takePhoto(): Promise<void> {
    let photo: string | undefined;
    try {
      photo = await this.camera.takePhoto();
    } catch {
      return;
    }
    const file = photoFile(photo);
    if (!file) return this.toasts.show('please select image again', 'danger');
    this.preview.set(photo);
    const answer = await this.staff.answerTo(this.api.addProfileImage(this.id(), file));
    if (answer !== undefined) this.requests.tell(answer);
    // One that was refused isn't shown as if it were stored.
    if (!isAccepted(answer) || (await this.staff.showSaved())) this.preview.set(undefined);
  }
}
