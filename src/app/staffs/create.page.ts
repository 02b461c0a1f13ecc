/*
 * Holds the form for a staff member and hands it to an Editing, together with the two translations
 * it needs: from a stored record to form values, and from the form to what is sent. Whether a
 * member is created or edited depends on the id input alone. The departments are asked for
 * separately and become choices as soon as they are known, while the form keeps nothing but their
 * ids.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { FormControl, FormGroup, ReactiveFormsModule } from '@angular/forms';
import { isOn } from '../core/values';
import { offered } from '../records/api/answers';
import { CustomFieldsComponent } from '../records/custom-fields/custom-fields.component';
import { Editing } from '../records/editor/editing';
import { Editor } from '../records/editor/editor';
import { omit, toLineBreaks } from '../records/api/encoding';
import { amount, customFieldsOf, email, required, text, tick } from '../records/fields/controls';
import { ChoiceField, choicesFrom } from '../records/fields/choice-field';
import { LanguageField } from '../records/fields/language-field';
import { SelectField } from '../records/fields/select-field';
import { TextField } from '../records/fields/text-field';
import { TickField } from '../records/fields/tick-field';
import type { Tab } from '../records/pieces/tab-strip';
import { StaffApiService } from './staff-api.service';
import { STAFF } from './staff-kind';

/** The fields in the order in which they are shown and sent. */
const staffForm = () =>
  new FormGroup({
    is_not_staff: tick(),
    firstname: required(''),
    lastname: text(),
    email: email(),
    hourly_rate: amount(0),
    phonenumber: text(),
    facebook: text(),
    linkedin: text(),
    skype: text(),
    default_language: text(),
    email_signature: text(),
    direction: text(),
    custom_fields: customFieldsOf('staff'),
    departments: new FormControl<unknown>(''),
    administrator: tick(),
    send_welcome_email: tick(),
    password: text(),
  });

/** Creates a staff member, or edits one. */
@Component({
  selector: 'app-create',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    ChoiceField,
    CustomFieldsComponent,
    Editor,
    LanguageField,
    ReactiveFormsModule,
    SelectField,
    TextField,
    TickField,
  ],
  templateUrl: './create.page.html',
})
export class CreatePage {
  private readonly api = inject(StaffApiService);
  /**
   * Without an id a new member is being made, and only then does values keep send_welcome_email.
   */
  readonly id = input<string>();

  /**
   * Fields are set up in the order in which they are written, so api, id and form have to stand
   * above editing, which takes all three.
   */
  protected readonly form = staffForm();
  protected readonly editing = new Editing({
    kind: STAFF,
    api: this.api,
    form: this.form,
    id: this.id,
    // Properties named after the spread win over those of the record. The flags pass through isOn
    // because their controls are ticks. Departments shrink to their ids: [{ departmentid: 2, name:
    // 'Sales' }, { departmentid: 5, name: 'Support' }] becomes [2, 5], and a record without
    // departments gives an empty list.
    valuesOf: (staff) => ({
      ...omit(staff, 'customfields'),
      is_not_staff: isOn(staff.is_not_staff),
      administrator: isOn(staff.administrator),
      // Nothing stored means the system's default, which the empty text stands for.
      default_language: staff.default_language ?? '',
      email_signature: toLineBreaks(staff.email_signature),
      departments: staff.departments?.map(({ departmentid }) => departmentid) ?? [],
    }),
    // What a stored member can't be sent any more is left out.
    values: () => (this.id() ? omit(this.form.value, 'send_welcome_email') : this.form.value),
  });

  protected readonly tabs: Tab[] = [
    { value: 'profile', label: 'staff_profile_string' },
    { value: 'permissions', label: 'permissions', isDisabled: true },
  ];
  protected readonly directions = [
    { value: '', text: '' },
    { value: 'ltr', text: 'LTR' },
    { value: 'rtl', text: 'RTL' },
  ];
  private readonly known = offered(this.api.getDepartments());
  /**
   * The value of a choice is its departmentid, the same that valuesOf puts into the form. With
   * another key, the departments stored for a member wouldn't be found among the choices.
   */
  protected readonly departments = computed(() =>
    choicesFrom(this.known(), 'departmentid', 'name'),
  );
}
