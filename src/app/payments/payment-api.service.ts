/*
 * Gives payments their server calls on top of the shared record service, which is told the
 * resource name and the sortable columns. The methods here add writing a payment and fetching its
 * PDF.
 */
import { Injectable } from '@angular/core';
import type { Observable } from 'rxjs';
import type { Id } from '../core/values';
import { formOf } from '../records/api/encoding';
import type { PdfAnswer } from '../records/view/pdf';
import { type ApiResult, RecordApiService } from '../records/api/record-api.service';
import type { Payment } from './payment';

/** What is written of a payment, in the order in which the server reads it. */
export interface PaymentForm {
  /**
   * Editing fills this with the server's own text, such as '12.50', so it isn't always a number.
   */
  amount: number | string | null;
  date: string;
  paymentmode: Id;
  paymentmethod: string;
  transactionid: string;
  note: string;
}

/** A payment as its invoice takes it. */
export interface NewPaymentForm extends Omit<PaymentForm, 'paymentmethod'> {
  do_not_send_email_template: boolean;
  invoiceid: Id;
}

@Injectable({ providedIn: 'root' })
export class PaymentApiService extends RecordApiService<Payment> {
  constructor() {
    super({
      name: 'payments',
      sorts: [
        { key: 'id', name: 'payment', default_order: 'desc' },
        { key: 'invoiceid', name: 'invoice' },
        { key: 'paymentmode', name: 'payments_table_mode_heading' },
        { key: 'transactionid', name: 'payment_transaction_id' },
        { key: 'company', name: 'payments_table_client_heading' },
        { key: 'amount', name: 'payments_table_amount_heading' },
        { key: 'date', name: 'payments_table_date_heading' },
      ],
    });
  }

  /**
   * Takes two shapes: the payment form's own, and the one for an invoice, which names the
   * invoiceid but has no paymentmethod.
   */
  store(value: PaymentForm | NewPaymentForm): Observable<ApiResult> {
    return this.post(formOf(value));
  }

  update(id: Id, value: PaymentForm): Observable<ApiResult> {
    return this.put(id, value);
  }

  /**
   * For id 7 the path is pdf/7?output_type=S.
   */
  getPDF(id: Id): Observable<PdfAnswer> {
    return this.act(`pdf/${id}?output_type=S`);
  }
}
