/*
 * Shows a single payment with buttons to edit it and to download its PDF. OpenedRecord holds the
 * payment, and the due state is computed from it. When the payment's invoice changes, the saved
 * record is shown anew, which brings the due state up to date.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { AuthenticationService } from '../core/authentication.service';
import { CurrencyPipe, DateTimePipe } from '../core/formats/pipes';
import { WrittenPipe } from '../core/markup';
import { TextPipe } from '../core/texts';
import { type Id, sameId } from '../core/values';
import { STATUS_CANCELLED, STATUS_PAID } from '../invoices/invoice-statuses';
import { OpenedRecord } from '../records/view/opened-record';
import { Pdf } from '../records/view/pdf';
import { Plate, type PlateButton } from '../records/view/plate';
import { RecordScreen, TabContent } from '../records/view/record-screen';
import { Screens } from '../records/screens';
import { onDueChange } from './follow-dues';
import type { Payment } from './payment';
import { PaymentApiService } from './payment-api.service';
import { PAYMENT } from './payment-kind';

/** The receipt of a payment. */
@Component({
  selector: 'app-view',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [CurrencyPipe, DateTimePipe, Plate, RecordScreen, TabContent, TextPipe, WrittenPipe],
  templateUrl: './view.page.html',
  styleUrls: ['../records/view/wide-table.css', './view.page.css'],
})
export class ViewPage {
  private readonly api = inject(PaymentApiService);
  private readonly session = inject(AuthenticationService);
  private readonly pdf = inject(Pdf);

  readonly id = input.required<Id>();
  readonly record = input<Payment>();

  protected readonly screens = new Screens(PAYMENT);
  /**
   * The three named fields are optional on a Payment. A list row can lack invoice_status in
   * particular, since followDues sets it to undefined when the invoice changes.
   */
  protected readonly payment = new OpenedRecord(PAYMENT, this.api, this, [
    'format_customer_info',
    'invoice_total',
    'invoice_status',
  ]);

  /** A paid or cancelled invoice has nothing due. */
  protected readonly hasDue = computed(() => {
    // Number() makes a status sent as text comparable with the constants. With no record or no
    // status it gives NaN, which counts as nothing due.
    const status = Number(this.payment.record()?.invoice_status);
    return !!status && status !== STATUS_PAID && status !== STATUS_CANCELLED;
  });

  /**
   * Without the edit permission the download button stands alone and gets width 12 instead of 6.
   */
  protected readonly buttons = computed<PlateButton[]>(() => {
    const mayEdit = this.session.hasPermission('payments', 'edit');
    return [
      {
        label: 'edit_payment',
        rank: 'edit',
        if: mayEdit,
        choose: () => this.screens.giveWayToEditor(this.id()),
      },
      {
        label: 'download',
        rank: 'main',
        width: mayEdit ? 6 : 12,
        isBusy: this.pdf.isOpening(),
        // The id is read when the button is chosen; for payment 7 the file is called
        // payment_7.pdf.
        choose: () => this.pdf.open(this.api.getPDF(this.id()), `payment_${this.id()}.pdf`),
      },
    ];
  });

  /**
   * Changes of all invoices arrive here, so those of others are passed over. onDueChange needs the
   * injection context that the constructor provides.
   */
  constructor() {
    onDueChange((invoiceid) => {
      if (sameId(invoiceid, this.payment.record()?.invoiceid)) void this.payment.showSaved();
    });
  }
}
