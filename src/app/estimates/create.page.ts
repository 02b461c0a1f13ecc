/*
 * Writes a new estimate or changes an existing one. The page builds the form, and the
 * DocumentEditor gets it together with the inputs, the API and what is peculiar to estimates. The
 * template hands form and editor to the shared editor component and places the estimate's own
 * fields inside it, where they find their controls by name.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { FormControl, FormGroup, ReactiveFormsModule } from '@angular/forms';
import { DateTimePipe } from '../core/formats/pipes';
import { Texts } from '../core/texts';
import type { Id } from '../core/values';
import type { Customer } from '../customers/customer';
import { offered } from '../records/api/answers';
import { ChoiceField } from '../records/fields/choice-field';
import { customFieldsOf, text } from '../records/fields/controls';
import { DateField } from '../records/fields/date-field';
import { SelectField } from '../records/fields/select-field';
import { TagsField } from '../records/fields/tags-field';
import { TextField } from '../records/fields/text-field';
import { StaffChoices } from '../records/fields/staff-choices.service';
import { choicesOf } from '../records/pieces/statuses';
import { asOffered, Catalogue } from '../sales/catalogue';
import { DocumentEditor, type DocumentStart } from '../sales/document-editor';
import { DocumentEditorComponent } from '../sales/document-editor.component';
import { DiscountTypeField } from '../sales/discount-type-field';
import {
  currencyControl,
  discountControl,
  firstControls,
  lastControls,
  untouchedTick,
} from '../sales/document-form';
import type { Estimate } from './estimate';
import { EstimateApiService } from './estimate-api.service';
import { ESTIMATE } from './estimate-kind';
import { EstimateStatuses, STATUS_DRAFT } from './estimate-statuses';

/** The fields in the order in which the server reads them. */
const estimateForm = () =>
  new FormGroup({
    ...firstControls(),
    expirydate: text(),
    currency: currencyControl(),
    status: new FormControl<Id>(STATUS_DRAFT, { nonNullable: true }),
    reference_no: text(),
    sale_agent: new FormControl<Id | null>(''),
    discount_type: discountControl(),
    adminnote: text(),
    ...lastControls('estimate'),
    include_shipping: untouchedTick(),
    show_shipping_on_estimate: untouchedTick(),
    tags: text(),
    custom_fields: customFieldsOf('estimate'),
  });

/** Writes an estimate, or changes one. */
@Component({
  selector: 'app-create',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    ChoiceField,
    DateField,
    DiscountTypeField,
    DocumentEditorComponent,
    ReactiveFormsModule,
    SelectField,
    TagsField,
    TextField,
  ],
  template: `
    <app-document-editor
      fresh="create_new_estimate"
      changed="edit_estimate_tooltip"
      details="estimate_details"
      numberLabel="estimate_add_edit_number"
      shipping="show_shipping_on_estimate"
      [formGroup]="form"
      [editor]="editor"
    >
      <div class="pair">
        <app-date-field name="date" label="estimate_add_edit_date" />
        <app-date-field name="expirydate" label="estimate_add_edit_expirydate" />
      </div>
      <app-select-field name="currency" label="currency" [choices]="editor.currencies()" />
      <app-tags-field name="tags" label="tags" />
      <div class="pair">
        <app-select-field name="status" label="estimate_status" [choices]="statuses" />
        <app-text-field name="reference_no" label="reference_no" />
      </div>
      <app-choice-field
        name="sale_agent"
        label="sale_agent_string"
        [choices]="staff()"
        [lookUp]="searchStaff"
      />
      <app-discount-type-field />
      <app-text-field name="adminnote" label="estimate_add_edit_admin_note" type="area" />
    </app-document-editor>
  `,
})
export class CreatePage {
  /**
   * The template does not use this pipe. It is injected as an object so that valuesOf can call
   * transform in code, which needs it to be set before the editor is.
   */
  private readonly dates = inject(DateTimePipe);

  /**
   * Optional: an estimate that is being written for the first time has no id. This input and the
   * next two go to the editor as signals, unread, because they have no values from outside while
   * the fields are initialised.
   */
  readonly id = input<Id>();
  readonly client = input<Customer>();
  readonly start = input<DocumentStart>();

  /**
   * Has to come before the editor, which takes the finished form at construction. Each page calls
   * estimateForm anew, so two open editors do not share values.
   */
  protected readonly form = estimateForm();
  protected readonly editor = new DocumentEditor({
    kind: ESTIMATE,
    api: inject(EstimateApiService),
    form: this.form,
    id: this.id,
    client: this.client,
    start: this.start,
    catalogue: new Catalogue(asOffered),
    missing: 'estimate_item_is_required',
    projectFilters: {},
    // Fits a loaded estimate to the form's controls. A status of '4' becomes the number 4. Where
    // the conversion gives NaN or 0, the value stays as it came: 'x' remains 'x' and '0' remains
    // the text '0'.
    valuesOf: ({ expirydate, status }: Estimate) => ({
      expirydate: this.dates.transform(expirydate),
      status: Number(status) || status,
    }),
  });

  /**
   * Read once, when the page is built, so statuses that change afterwards do not show in a page
   * that is already open.
   */
  protected readonly statuses = choicesOf(EstimateStatuses.get_statuses(), inject(Texts));
  /**
   * Has to come before the two fields below, which read from it during initialisation.
   */
  private readonly staffChoices = inject(StaffChoices);
  protected readonly staff = offered(this.staffChoices.all());
  /**
   * Passed on without its service in front, so searchActive must work without relying on how it is
   * called, as an arrow function held in a field does. Turning it into an ordinary method that
   * uses this would break the field's search.
   */
  protected readonly searchStaff = this.staffChoices.searchActive;
}
