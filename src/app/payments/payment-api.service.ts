import { Injectable } from '@angular/core';
import type { Observable } from 'rxjs';
import type { Id } from '../core/values';
import { appendValues } from '../records/encoding';
import { type ApiResult, RecordApiService } from '../records/record-api.service';
import type { Payment } from './payment';

/** The fields in the order in which the server reads them. */
export interface PaymentForm {
  amount: number | string | null;
  date: string;
  paymentmode: Id;
  do_not_send_email_template: boolean;
  transactionid: string;
  invoiceid: Id;
  note: string;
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

  store(value: PaymentForm): Observable<ApiResult> {
    const form = new FormData();
    appendValues(form, value);
    return this.ask(this.http.post<ApiResult>(this.path, form));
  }
}
