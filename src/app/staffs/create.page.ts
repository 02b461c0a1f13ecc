import { ChangeDetectionStrategy, Component, computed, inject, input, signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { FormControl, FormGroup, ReactiveFormsModule, Validators } from '@angular/forms';
import { IonContent } from '@ionic/angular/ion-content';
import { NavController } from '@ionic/angular/nav-controller';
import { catchError, firstValueFrom, of } from 'rxjs';
import { TextPipe } from '../core/texts';
import { isOn } from '../core/values';
import { CustomFieldsComponent } from '../records/custom-fields/custom-fields.component';
import { omit, toLineBreaks } from '../records/encoding';
import { required, tick } from '../records/fields/controls';
import { ChoiceField, choicesFrom } from '../records/fields/choice-field';
import { LanguageField } from '../records/fields/language-field';
import { SelectField } from '../records/fields/select-field';
import { TextField } from '../records/fields/text-field';
import { TickField } from '../records/fields/tick-field';
import { RecordHeader } from '../records/record-header';
import { SaveButton } from '../records/save-button';
import { Saving } from '../records/saving';
import { type Tab, TabStrip } from '../records/tab-strip';
import { TavLoaderComponent } from '../records/tav-loader.component';
import type { StaffMember } from './staff';
import { StaffApiService } from './staff-api.service';

const text = (value = '') => new FormControl(value, { nonNullable: true });

/** The fields in the order in which they are shown and sent. */
const staffForm = () =>
  new FormGroup({
    is_not_staff: tick(),
    firstname: required(''),
    lastname: text(),
    email: new FormControl('', {
      nonNullable: true,
      validators: [Validators.required, Validators.email],
    }),
    hourly_rate: new FormControl<number | string | null>(0),
    phonenumber: text(),
    facebook: text(),
    linkedin: text(),
    skype: text(),
    default_language: text(),
    email_signature: text(),
    direction: text(),
    custom_fields: new FormGroup({ staff: new FormGroup({}) }),
    departments: new FormControl<unknown>(''),
    administrator: tick(),
    send_welcome_email: tick(),
    password: text(),
  });

/** Creates a staff member, or edits the one in the address. */
@Component({
  selector: 'app-create',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    ChoiceField,
    CustomFieldsComponent,
    IonContent,
    LanguageField,
    ReactiveFormsModule,
    RecordHeader,
    SaveButton,
    SelectField,
    TabStrip,
    TavLoaderComponent,
    TextField,
    TextPipe,
    TickField,
  ],
  templateUrl: './create.page.html',
})
export class CreatePage {
  private readonly api = inject(StaffApiService);
  private readonly navigation = inject(NavController);

  readonly id = input<string>();

  protected readonly form = staffForm();
  protected readonly saving = new Saving();
  protected readonly staff = signal<StaffMember | undefined>(undefined);
  protected readonly isLoading = signal(false);

  protected readonly tabs: Tab[] = [
    { value: 'profile', label: 'staff_profile_string' },
    { value: 'permissions', label: 'permissions', isDisabled: true },
  ];
  protected readonly directions = [
    { value: '', text: '' },
    { value: 'ltr', text: 'LTR' },
    { value: 'rtl', text: 'RTL' },
  ];
  private readonly offered = toSignal(this.api.getDepartments().pipe(catchError(() => of([]))), {
    initialValue: [],
  });
  protected readonly departments = computed(() =>
    choicesFrom(this.offered(), 'departmentid', 'name'),
  );

  async ngOnInit(): Promise<void> {
    const id = this.id();
    if (!id) return;
    this.form.controls.send_welcome_email.disable();
    this.isLoading.set(true);
    const staff = await firstValueFrom(this.api.get(id)).catch(() => undefined);
    this.isLoading.set(false);
    if (!staff) return;
    this.form.patchValue({
      ...omit(staff, 'customfields'),
      is_not_staff: isOn(staff.is_not_staff),
      administrator: isOn(staff.administrator),
      email_signature: toLineBreaks(staff.email_signature),
      departments: staff.departments?.map(({ departmentid }) => departmentid) ?? [],
    });
    this.staff.set(staff);
  }

  protected async save(): Promise<void> {
    const id = this.id();
    const value = this.form.value;
    const answer = await this.saving.run(id ? this.api.update(id, value) : this.api.store(value));
    if (!answer) return;
    await this.navigation.navigateForward(`/admin/staffs/view/${id ?? answer.insert_id}`, {
      replaceUrl: true,
    });
  }
}
