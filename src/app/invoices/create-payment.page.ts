/*
 * Takes down a payment for one invoice in a full sheet. The invoice supplies the modes that are
 * allowed and the amount that is due, which serves both as the starting value and as the upper
 * limit. The payment modes come from the server on their own time, so the sheet can be on show
 * before there is a mode to choose. Saving hands the whole form to the payment service.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { FormControl, FormGroup, ReactiveFormsModule, Validators } from '@angular/forms';
import { CommonApiService } from '../core/common-api.service';
import { TextPipe } from '../core/texts';
import { type Id, sameId } from '../core/values';
import { PaymentApiService } from '../payments/payment-api.service';
import { arriving } from '../records/api/answers';
import { choicesFrom } from '../records/fields/choice-field';
import { id, required, text, tick } from '../records/fields/controls';
import { DateField } from '../records/fields/date-field';
import { fillDates } from '../records/fields/fill-dates';
import { SelectField } from '../records/fields/select-field';
import { TextField } from '../records/fields/text-field';
import { TickField } from '../records/fields/tick-field';
import { isRefusal } from '../records/api/record-api.service';
import { SheetEditing, SheetEditor } from '../records/editor/sheet-editor';
import { allowedModes, type Invoice } from './invoice';

/** Records money that an invoice has brought. It closes with true when the server has taken it. */
@Component({
  selector: 'app-create-payment',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    DateField,
    ReactiveFormsModule,
    SelectField,
    SheetEditor,
    TextField,
    TextPipe,
    TickField,
  ],
  template: `
    <app-sheet-editor
      [isFull]="true"
      [formGroup]="form"
      [editing]="editing"
      [title]="('record_payment_for_invoice' | text) + ' ' + invoice().invoice_number"
      [hasDates]="true"
      (save)="createPayment()"
    >
      <app-text-field name="amount" label="payment_edit_amount_received" type="number" />
      <app-date-field name="date" label="payment_edit_date" />
      <app-select-field name="paymentmode" label="payment_mode" [choices]="offered() ?? []" />
      @if (offered()?.length === 0) {
        <div class="notice">{{ 'payment_edit_payment_modes_enable' | text }}</div>
      }
      <app-text-field name="transactionid" label="payment_transaction_id" />
      <app-text-field name="note" label="record_payment_leave_note" type="area" />
      <app-tick-field
        name="do_not_send_email_template"
        label="do_not_send_invoice_payment_email_template_contact"
      />
    </app-sheet-editor>
  `,
})
export class CreatePaymentPage {
  private readonly api = inject(PaymentApiService);
  protected readonly editing = new SheetEditing();

  readonly invoice = input.required<Invoice>();

  private readonly modes = arriving(inject(CommonApiService).payment_mode());
  /** The modes that the invoice allows; nothing while they are on their way. */
  protected readonly offered = computed(() => {
    const modes = this.modes();
    // A pending answer and a refusal both give undefined, which the template keeps apart from an
    // empty list: only a list without entries brings up the notice about enabling payment modes.
    if (!modes || isRefusal(modes)) return undefined;
    // When the CRM tells the modes 1, 2 and 3 and the invoice allows 3 and 2, then 2 and 3 remain,
    // in the CRM's order. A mode that the invoice allows but the CRM does not tell is not offered.
    const allowed = allowedModes(this.invoice());
    return choicesFrom(
      modes.filter(({ id }) => allowed.some((other) => sameId(id, other))),
      'id',
      'name',
    );
  });

  /**
   * The amount starts as null, which the required validator rejects, so the form stays invalid
   * until a known debt or the staff member fills it. invoiceid has no field in the template;
   * ngOnInit sets it so that it travels with the rest.
   */
  protected readonly form = new FormGroup({
    amount: new FormControl<number | string | null>(null, Validators.required),
    date: required(''),
    paymentmode: required<Id>(''),
    do_not_send_email_template: tick(),
    transactionid: text(),
    invoiceid: id(),
    note: text(),
  });

  constructor() {
    fillDates(this.form, (today) => ({ date: today }));
  }

  ngOnInit(): void {
    // The invoice is a required input and cannot be read in the constructor, so what depends on it
    // waits until here.
    const { id, total_left_to_pay: due } = this.invoice();
    const { amount } = this.form.controls;
    // The limit itself is allowed, so an amount of 0 passes while -1 does not.
    amount.addValidators(Validators.min(0));
    // What is due may be unknown, which isn't 0.
    if (due !== undefined && due !== null) amount.addValidators(Validators.max(Number(due)));
    // Comes after the validators on purpose: addValidators does not check the control again, but
    // setting a value does. With 120.50 due, the amount starts at 120.50, and 121 would be too
    // much.
    this.form.patchValue({ amount: due, invoiceid: id });
  }

  protected async createPayment(): Promise<void> {
    await this.editing.save(this.api.store(this.form.getRawValue()), 'admin:payment_created');
  }
}
