/*
 * Writes a new invoice or changes an old one through the shared DocumentEditor, to which this page
 * adds what is particular to invoices. When an invoice is loaded, valuesOf turns it into form
 * values and filled switches controls on or off to suit it; more can then add the invoice's own
 * number to what the form holds. The page also prepares the choices for payment modes, staff and
 * recurrence. On a new invoice an effect preselects the payment modes, as they may arrive after
 * the form is built.
 */
import { ChangeDetectionStrategy, Component, computed, effect, inject, input } from '@angular/core';
import { FormControl, FormGroup, ReactiveFormsModule, Validators } from '@angular/forms';
import { DateTimePipe } from '../core/formats/pipes';
import { Texts } from '../core/texts';
import { type Id, isOn, sameId } from '../core/values';
import type { Customer } from '../customers/customer';
import { paymentModes } from '../payments/payment-modes';
import { offered } from '../records/api/answers';
import type { Choice } from '../records/fields/choice';
import { ChoiceField } from '../records/fields/choice-field';
import { amount, customFieldsOf, fillUntouched, text, tick } from '../records/fields/controls';
import { DateField } from '../records/fields/date-field';
import { RepetitionFields } from '../records/fields/repetition-fields';
import { SelectField } from '../records/fields/select-field';
import { TagsField } from '../records/fields/tags-field';
import { TextField } from '../records/fields/text-field';
import { TickField } from '../records/fields/tick-field';
import { StaffChoices } from '../records/fields/staff-choices.service';
import { asOffered, Catalogue } from '../sales/catalogue';
import { DocumentEditor, type DocumentStart } from '../sales/document-editor';
import { DocumentEditorComponent } from '../sales/document-editor.component';
import { DiscountTypeField } from '../sales/discount-type-field';
import {
  currencyControl,
  discountControl,
  firstControls,
  lastControls,
} from '../sales/document-form';
import { allowedModes, type Invoice } from './invoice';
import { InvoiceApiService } from './invoice-api.service';
import { INVOICE } from './invoice-kind';
import { STATUS_DRAFT } from './invoice-statuses';

/**
 * Runs from 1 to 12, since the index starts at 0. Each number becomes one of the recurrence
 * choices below.
 */
const MONTHS = Array.from({ length: 12 }, (_, index) => index + 1);

/** The fields in the order in which the server reads them. */
const invoiceForm = () =>
  new FormGroup({
    ...firstControls(),
    duedate: text(),
    cancel_overdue_reminders: tick(),
    allowed_payment_modes: new FormControl<Id[]>([], {
      nonNullable: true,
      validators: Validators.required,
    }),
    currency: currencyControl(),
    sale_agent: new FormControl<Id | null>(''),
    recurring: new FormControl<number | string>(0, { nonNullable: true }),
    repeat_every_custom: amount(''),
    repeat_type_custom: text('day'),
    cycles: new FormControl<number | string | null>({ value: 0, disabled: true }),
    discount_type: discountControl(),
    adminnote: text(),
    // The CRM reads it, but tells no tasks to choose from.
    task_select: new FormControl({ value: '', disabled: true }, { nonNullable: true }),
    ...lastControls('invoice'),
    tags: text(),
    custom_fields: customFieldsOf('invoice'),
  });

/**
 * This one test steers the number in several places: the word that is shown for it, whether its
 * control is disabled and, through that state, whether more adds the stored number.
 */
const isDraft = (invoice: Invoice): boolean => sameId(invoice.status, STATUS_DRAFT);

/** Writes an invoice, or changes one. */
@Component({
  selector: 'app-create',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    ChoiceField,
    DateField,
    DiscountTypeField,
    DocumentEditorComponent,
    ReactiveFormsModule,
    RepetitionFields,
    SelectField,
    TagsField,
    TextField,
    TickField,
  ],
  templateUrl: './create.page.html',
})
export class CreatePage {
  private readonly dates = inject(DateTimePipe);
  private readonly texts = inject(Texts);

  readonly id = input<Id>();
  readonly client = input<Customer>();
  readonly start = input<DocumentStart>();

  /**
   * Has to stand above editor, which takes it while being initialised, just as it takes id, client
   * and start.
   */
  protected readonly form = invoiceForm();
  protected readonly editor = new DocumentEditor({
    kind: INVOICE,
    api: inject(InvoiceApiService),
    form: this.form,
    id: this.id,
    client: this.client,
    start: this.start,
    catalogue: new Catalogue(asOffered),
    missing: 'invoice_item_is_required',
    // recurring is either the word 'custom' or a number, to match the values in recurrences: '3'
    // becomes 3, and null, '' or anything else that is no number becomes 0, the choice for no
    // recurrence. A unit that is missing falls back to 'day', as in a new form.
    valuesOf: (invoice: Invoice) => ({
      number: isDraft(invoice) ? 'DRAFT' : invoice.number,
      duedate: this.dates.transform(invoice.duedate),
      cancel_overdue_reminders: isOn(invoice.cancel_overdue_reminders),
      allowed_payment_modes: allowedModes(invoice),
      recurring: invoice.recurring === 'custom' ? 'custom' : Number(invoice.recurring) || 0,
      repeat_every_custom: invoice.repeat_every_custom ?? '',
      repeat_type_custom: invoice.repeat_type_custom ?? 'day',
      cycles: invoice.cycles ?? 0,
    }),
    filled: (invoice) => {
      // The disabled state is more than looks: more goes by it when it decides whether to add the
      // invoice's own number. Enabling the control elsewhere would let the word DRAFT stand as the
      // number.
      if (isDraft(invoice)) this.form.controls.number.disable();
      // The control is built disabled and stays so for '0', '' and null, which Number all turns
      // into 0. A real count such as '5' makes it editable.
      if (Number(invoice.cycles)) this.form.controls.cycles.enable();
    },
    // A draft shows no number, but keeps the one that it has, or that a colleague has sent it under meanwhile.
    more: (invoice) =>
      invoice && this.form.controls.number.disabled ? { number: invoice.number } : {},
  });

  protected readonly paymentModes = paymentModes();
  private readonly staffChoices = inject(StaffChoices);
  protected readonly staff = offered(this.staffChoices.all());
  protected readonly searchStaff = this.staffChoices.search;
  /**
   * A computed signal tells its readers only when its own result differs, so edits to other fields
   * of the form do not reach those who read just the recurrence.
   */
  protected readonly recurring = computed(() => this.editor.value().recurring);

  /**
   * Fourteen choices: none, one for each number of months from 1 to 12, and custom. The texts are
   * looked up once, when the page is built.
   */
  protected readonly recurrences: Choice[] = [
    { value: 0, text: this.texts.of('invoice_add_edit_recurring_no') },
    ...MONTHS.map((month) => ({
      value: month,
      text: this.texts.of('invoice_add_edit_recurring_month', { month }),
    })),
    { value: 'custom', text: this.texts.of('recurring_custom') },
  ];
  /**
   * The values are what repeat_type_custom holds, so 'day' has to stay among them as long as the
   * form and valuesOf fall back to it.
   */
  protected readonly units: Choice[] = [
    { value: 'day', text: this.texts.of('invoice_recurring_days') },
    { value: 'week', text: this.texts.of('invoice_recurring_weeks') },
    { value: 'month', text: this.texts.of('invoice_recurring_months') },
    { value: 'year', text: this.texts.of('invoice_recurring_years') },
  ];

  constructor() {
    effect(() => {
      // Reading the signal here makes the effect run again when the modes change, so a list that
      // arrives late still gets into the form.
      const allowed_payment_modes = this.paymentModes().map(({ value }) => value);
      // An existing invoice is left out because valuesOf brings the modes that it allows, which
      // may be fewer. On a new one, offered modes with the values 1 and 2 give [1, 2]. The field
      // needs at least one, since the required validator rejects an empty array.
      if (!this.id()) fillUntouched(this.form, { allowed_payment_modes });
    });
  }
}
