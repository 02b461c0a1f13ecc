import { ChangeDetectionStrategy, Component, computed, effect, inject, input } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { FormControl, FormGroup, ReactiveFormsModule, Validators } from '@angular/forms';
import { IonContent } from '@ionic/angular/ion-content';
import { ModalController } from '@ionic/angular/modal-controller';
import { catchError, EMPTY } from 'rxjs';
import { CommonApiService } from '../core/common-api.service';
import { sendAppEvent } from '../core/events';
import { DateTimePipe } from '../core/formats/pipes';
import { TextPipe } from '../core/texts';
import { type Id, sameId } from '../core/values';
import { PaymentApiService } from '../payments/payment-api.service';
import { choicesFrom } from '../records/fields/choice-field';
import { required, text, tick } from '../records/fields/controls';
import { DateField } from '../records/fields/date-field';
import { SelectField } from '../records/fields/select-field';
import { TextField } from '../records/fields/text-field';
import { TickField } from '../records/fields/tick-field';
import { isRefusal } from '../records/record-api.service';
import { RecordHeader } from '../records/record-header';
import { SaveButton } from '../records/save-button';
import { Saving } from '../records/saving';
import { fillUntouched } from '../sales/document-form';
import { allowedModes, type Invoice } from './invoice';

/** Records money that an invoice has brought. It closes with true when the server has taken it. */
@Component({
  selector: 'app-create-payment',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    DateField,
    IonContent,
    ReactiveFormsModule,
    RecordHeader,
    SaveButton,
    SelectField,
    TextField,
    TextPipe,
    TickField,
  ],
  template: `
    <app-record-header
      [title]="('record_payment_for_invoice' | text) + ' ' + (invoice()?.invoice_number ?? '')"
      (back)="close()"
    />
    <ion-content>
      <form class="editor" [formGroup]="form" (ngSubmit)="save()">
        <app-text-field name="amount" label="payment_edit_amount_received" type="number" />
        <app-date-field name="date" label="payment_edit_date" />
        <app-select-field name="paymentmode" label="payment_mode" [options]="offered() ?? []" />
        @if (offered()?.length === 0) {
          <div class="notice">{{ 'payment_edit_payment_modes_enable' | text }}</div>
        }
        <app-text-field name="transactionid" label="payment_transaction_id" />
        <app-text-field name="note" label="record_payment_leave_note" type="area" />
        <app-tick-field
          name="do_not_send_email_template"
          label="do_not_send_invoice_payment_email_template_contact"
        />
        <app-save-button [form]="form" [saving]="saving" label="save" />
      </form>
    </ion-content>
  `,
})
export class CreatePaymentPage {
  private readonly api = inject(PaymentApiService);
  private readonly dates = inject(DateTimePipe);
  private readonly modals = inject(ModalController);

  readonly invoice = input<Invoice>();

  private readonly modes = toSignal(
    inject(CommonApiService)
      .payment_mode()
      .pipe(catchError(() => EMPTY)),
  );
  /** The modes that the invoice allows; nothing while they are on their way. */
  protected readonly offered = computed(() => {
    const modes = this.modes();
    const invoice = this.invoice();
    if (!modes || isRefusal(modes) || !invoice) return undefined;
    const allowed = allowedModes(invoice);
    return choicesFrom(
      modes.filter(({ id }) => allowed.some((other) => sameId(id, other))),
      'id',
      'name',
    );
  });

  protected readonly saving = new Saving();
  protected readonly form = new FormGroup({
    amount: new FormControl<number | string | null>(null, Validators.required),
    date: required(''),
    paymentmode: required<Id>(''),
    do_not_send_email_template: tick(),
    transactionid: text(),
    invoiceid: new FormControl<Id>('', { nonNullable: true }),
    note: text(),
  });

  constructor() {
    // The CRM's date format may still be on its way.
    effect(() => fillUntouched(this.form, { date: this.dates.transform(new Date()) }));
  }

  ngOnInit(): void {
    const { id = '', total_left_to_pay: due } = this.invoice() ?? {};
    const { amount } = this.form.controls;
    amount.addValidators(Validators.min(0));
    if (due !== undefined) amount.addValidators(Validators.max(Number(due)));
    this.form.patchValue({ amount: due, invoiceid: id });
  }

  protected async save(): Promise<void> {
    if (!(await this.saving.run(this.api.store(this.form.getRawValue())))) return;
    sendAppEvent('admin:payment_created');
    await this.modals.dismiss(true);
  }

  protected close(): void {
    void this.modals.dismiss();
  }
}
