/*
 * Shows one form for both entering a payment and editing one, depending on whether an id is given.
 * Editing is handed the form, the API calls and valuesOf, which turns a loaded record into form
 * values. Once the server accepts an update, the payment's invoice is followed as well, because
 * its due amount hangs on the payment. The choices for the payment mode depend on the loaded
 * record too.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { FormGroup, ReactiveFormsModule, Validators } from '@angular/forms';
import { tap } from 'rxjs';
import { DateTimePipe } from '../core/formats/pipes';
import type { Id } from '../core/values';
import { InvoiceApiService } from '../invoices/invoice-api.service';
import { Editing } from '../records/editor/editing';
import { Editor } from '../records/editor/editor';
import { toLineBreaks } from '../records/api/encoding';
import { amount, id, required, text } from '../records/fields/controls';
import { DateField } from '../records/fields/date-field';
import { fillDates } from '../records/fields/fill-dates';
import { SelectField } from '../records/fields/select-field';
import { TextField } from '../records/fields/text-field';
import type { ApiResult } from '../records/api/record-api.service';
import { isAccepted } from '../records/api/requests';
import type { Payment } from './payment';
import { PaymentApiService, type PaymentForm } from './payment-api.service';
import { PAYMENT } from './payment-kind';
import { paymentModes } from './payment-modes';

/** Changes what is known of a payment. */
@Component({
  selector: 'app-create',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [DateField, Editor, ReactiveFormsModule, SelectField, TextField],
  template: `
    <app-editor fresh="new_payment" changed="edit_payment" [formGroup]="form" [editing]="editing">
      <app-text-field name="amount" label="payment_edit_amount_received" type="number" />
      <app-date-field name="date" label="payment_edit_date" />
      <app-select-field name="paymentmode" label="payment_mode" [choices]="modes()" />
      <app-text-field name="paymentmethod" label="payment_method" />
      <app-text-field name="transactionid" label="payment_transaction_id" />
      <app-text-field name="note" label="note" type="area" />
    </app-editor>
  `,
})
export class CreatePage {
  private readonly api = inject(PaymentApiService);
  private readonly invoices = inject(InvoiceApiService);
  private readonly dates = inject(DateTimePipe);

  /**
   * Absent for a new payment, which is what makes the constructor offer today's date.
   */
  readonly id = input<Id>();

  /** The fields in the order in which the server reads them. */
  protected readonly form = new FormGroup({
    amount: amount(),
    date: required(''),
    paymentmode: id(),
    paymentmethod: text(),
    transactionid: text(),
    note: text(),
  });
  protected readonly editing = new Editing<Payment, PaymentForm>({
    kind: PAYMENT,
    api: {
      get: (id) => this.api.get(id),
      store: (value) => this.api.store(value),
      // The answer passes through tap unchanged, so the caller still gets it after followInvoice
      // has looked at it.
      update: (id, value) =>
        this.api.update(id, value).pipe(tap((answer) => this.followInvoice(answer))),
    },
    form: this.form,
    id: this.id,
    // Optional fields become '' here, because PaymentForm has no place for null or undefined in
    // them.
    valuesOf: (payment) => ({
      amount: payment.amount,
      date: this.dates.transform(payment.date),
      paymentmode: payment.paymentmode ?? '',
      paymentmethod: payment.paymentmethod ?? '',
      transactionid: payment.transactionid ?? '',
      note: toLineBreaks(payment.note),
    }),
  });
  /**
   * paymentModes calls this inside its computed, so the choices are worked out again when the
   * record arrives. Until then both parts are undefined.
   */
  protected readonly modes = paymentModes(() => {
    const payment = this.editing.record();
    return { value: payment?.paymentmode, text: payment?.payment_mode_name };
  });

  constructor() {
    // Joins the validators that amount() has set, where setValidators would replace them.
    this.form.controls.amount.addValidators(Validators.required);
    // With an id the callback returns {}, so a payment being edited keeps its own date.
    fillDates(this.form, (today) => (this.id() ? {} : { date: today }));
  }

  /** Another amount leaves it with another one due. */
  private followInvoice(answer: ApiResult): void {
    // A refused update leaves the invoice alone. The void means that nothing here waits for the
    // invoice.
    if (isAccepted(answer)) void this.invoices.follow(this.editing.record()!.invoiceid);
  }
}
