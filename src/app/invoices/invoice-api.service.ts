/*
 * Fetches and changes invoices on top of the shared record service, which the constructor supplies
 * with addresses and sort keys. Saving first shapes the values with newDocument or
 * changedDocument, and many of the other calls carry their action and the invoice's id in the
 * address. Most methods just return an Observable and leave the answer to the caller. follow is
 * different: it waits for the answer itself and passes the fresh invoice on as an app event.
 */
import { inject, Injectable } from '@angular/core';
import type { Observable } from 'rxjs';
import type { InvoicesSummary } from '../core/common-api.service';
import { SharedService } from '../core/events';
import type { Answer, Id } from '../core/values';
import type { ActivityEntry } from '../records/activity/activity-list-card';
import { answerTo, persistently } from '../records/api/answers';
import { formOf } from '../records/api/encoding';
import type { PdfAnswer } from '../records/view/pdf';
import { type ApiResult, RecordApiService } from '../records/api/record-api.service';
import { changedDocument, type DocumentValues, newDocument } from '../sales/line';
import type { Invoice } from './invoice';

/** What customers owe in one currency. */
export interface InvoicesTotal extends Answer {
  invoices?: { invoice_stats?: InvoicesSummary['stats'] };
}

@Injectable({ providedIn: 'root' })
export class InvoiceApiService extends RecordApiService<Invoice> {
  private readonly shared = inject(SharedService);

  constructor() {
    super({
      name: 'invoices',
      path: '/vandrix/v2/invoices',
      callPath: '/vandrix/v1/invoices',
      sorts: [
        { key: 'number', name: 'invoice', default_order: 'desc' },
        { key: 'total', name: 'invoice_table_amount_heading' },
        { key: 'total_tax', name: 'invoice_total_tax' },
        { key: 'date', name: 'invoice_payments_table_date_heading' },
        { key: 'company', name: 'client' },
        { key: 'project_name', name: 'project' },
        { key: 'tags', name: 'tags' },
        { key: 'duedate', name: 'invoice_dt_table_heading_duedate' },
        { key: 'status', name: 'invoice_dt_table_heading_status' },
      ],
    });
  }

  store(value: DocumentValues): Observable<ApiResult> {
    return this.post(newDocument(value));
  }

  update(invoiceId: Id, value: DocumentValues): Observable<ApiResult> {
    return this.put(invoiceId, changedDocument(value));
  }

  getInvoicesTotal(value: { currency: Id; init_total: boolean }): Observable<InvoicesTotal | null> {
    const address = `${this.path}/get_invoices_total`;
    // The answer may be null, and both invoices and invoice_stats are optional, so a caller has to
    // cope with totals that are missing at any of these levels.
    return this.ask(this.http.post<InvoicesTotal | null>(address, formOf(value)));
  }

  getPDF(id: Id): Observable<PdfAnswer> {
    return this.act(`pdf/${id}?output_type=S`);
  }

  getInvoiceActivity(id: Id): Observable<ActivityEntry[]> {
    return this.rows(`activity/${id}`);
  }

  sendToEmail(value: object, invoiceId: Id): Observable<ApiResult> {
    return this.post(formOf(value), `/send_to_email/${invoiceId}`);
  }

  markAs(status: 'sent' | 'cancelled', id: Id): Observable<ApiResult> {
    // The status becomes part of the address: 'sent' for invoice 7 calls mark_as_sent/7. A new
    // status in the type therefore needs an action of that name on the server.
    return this.act(`mark_as_${status}/${id}`);
  }

  unmarkAs(status: 'cancelled', id: Id): Observable<ApiResult> {
    // The type admits only 'cancelled', so marking as sent has no way back through this method.
    return this.act(`unmark_as_${status}/${id}`);
  }

  copy(id: Id): Observable<ApiResult> {
    // Adds no telling of its own, unlike the copy method of ItemApiService, which passes its
    // answer to requests.tell.
    return this.act(`copy/${id}`);
  }

  /** Money or credit that came or went elsewhere changes what is due: whoever shows the invoice hears of it. */
  async follow(id: Id): Promise<void> {
    const invoice = await answerTo(this.get(id, true).pipe(persistently()));
    // Without an answer nothing is sent out, and listeners keep the invoice that they have. The
    // method returns no value either, so its caller cannot tell the two cases apart.
    if (invoice) this.shared.dispatchEvent({ event: 'admin:changed_invoice', data: invoice });
  }
}
