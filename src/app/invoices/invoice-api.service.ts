import { Injectable } from '@angular/core';
import { map, type Observable } from 'rxjs';
import type { Refusal } from '../core/common-api.service';
import type { Id } from '../core/values';
import type { ActivityEntry } from '../records/activity/activity-list-card';
import {
  appendCustomFields,
  appendValues,
  type CustomFieldValues,
  omit,
} from '../records/encoding';
import { type ApiResult, RecordApiService, rowsOf } from '../records/record-api.service';
import { appendLines, type Line, lineObjects } from '../sales/line';
import type { Invoice } from './invoice';

/** The editor's values, with the ids of what was picked in place of the records. */
export interface InvoiceForm extends CustomFieldValues {
  allowed_payment_modes: Id[];
  /** The empty text while no project was ever chosen, null once one was taken away. */
  project_id: Id | null;
  removed_items: Id[];
}

@Injectable({ providedIn: 'root' })
export class InvoiceApiService extends RecordApiService<Invoice> {
  /** Most calls for one invoice lie under an older version than its records. */
  private readonly calls = '/vandrix/v1/invoices';

  constructor() {
    super({
      name: 'invoices',
      path: '/vandrix/v2/invoices',
      deletePath: '/vandrix/v1/invoices',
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

  store(value: InvoiceForm, lines: readonly Line[]): Observable<ApiResult> {
    const form = new FormData();
    appendValues(form, { allowed_payment_modes: value.allowed_payment_modes });
    appendCustomFields(form, value, 'invoice');
    const rest = omit(value, 'allowed_payment_modes', 'custom_fields');
    const removed_items = value.removed_items.join();
    appendValues(form, {
      ...(rest.project_id ? rest : omit(rest, 'project_id')),
      removed_items,
    });
    appendLines(form, lines);
    return this.ask(this.http.post<ApiResult>(this.calls, form));
  }

  update(invoiceId: Id, value: InvoiceForm, lines: readonly Line[]): Observable<ApiResult> {
    const body = {
      ...(value.project_id === '' ? omit(value, 'project_id') : value),
      newitems: lineObjects(lines),
      items: [],
    };
    return this.ask(this.http.put<ApiResult>(`${this.calls}/${invoiceId}`, body));
  }

  /** The document as base64 text. */
  getPDF(id: Id): Observable<{ status?: boolean; pdf?: string }> {
    return this.ask(this.http.get<{ pdf?: string }>(`${this.calls}/pdf/${id}?output_type=S`));
  }

  getInvoiceActivity(id: Id): Observable<ActivityEntry[]> {
    const request = this.http.get<ActivityEntry[] | Refusal>(`${this.calls}/activity/${id}`);
    return this.ask(request).pipe(map(rowsOf));
  }

  sendToEmail(value: object, invoiceId: Id): Observable<ApiResult> {
    const form = new FormData();
    appendValues(form, value);
    return this.ask(this.http.post<ApiResult>(`${this.calls}/send_to_email/${invoiceId}`, form));
  }

  markAs(status: 'sent' | 'cancelled', id: Id): Observable<ApiResult> {
    return this.ask(this.http.get<ApiResult>(`${this.calls}/mark_as_${status}/${id}`));
  }

  unmarkAs(status: 'cancelled', id: Id): Observable<ApiResult> {
    return this.ask(this.http.get<ApiResult>(`${this.calls}/unmark_as_${status}/${id}`));
  }

  copy(id: Id): Observable<ApiResult> {
    return this.ask(this.http.get<ApiResult>(`${this.calls}/copy/${id}`));
  }
}
