/*
 * Sends the requests for credit notes, their refunds and the credit they give to invoices. Listing
 * and the basic requests come from the base class, which the constructor tells the name of the
 * records and their sort orders. Applying credit or taking it back also changes invoices, so those
 * two calls pass their answer through `followInvoices`, which has the invoice service follow the
 * invoices concerned once the server has accepted.
 */
import { inject, Injectable } from '@angular/core';
import { map, type Observable, tap } from 'rxjs';
import type { Refusal } from '../core/common-api.service';
import type { Id } from '../core/values';
import { InvoiceApiService } from '../invoices/invoice-api.service';
import { formOf } from '../records/api/encoding';
import type { PdfAnswer } from '../records/view/pdf';
import { type ApiResult, RecordApiService } from '../records/api/record-api.service';
import { isAccepted } from '../records/api/requests';
import { changedDocument, documentForm, type DocumentValues } from '../sales/line';
import type { CreditNote } from './credit-note';

/** An invoice that can take credit. Date and amounts arrive ready to be shown. */
export interface CreditableInvoice {
  id: Id;
  invoice_number: string;
  date: string;
  invoice_amount: string;
  invoice_balance_due: string;
}

/** The fields in the order in which the server reads them. */
export interface RefundForm {
  amount: number | string | null;
  refunded_on: string;
  payment_mode: Id;
  note: string;
}

@Injectable({ providedIn: 'root' })
export class CreditNoteApiService extends RecordApiService<CreditNote> {
  private readonly invoices = inject(InvoiceApiService);

  constructor() {
    super({
      name: 'credit_notes',
      sorts: [
        { key: 'number', name: 'credit_note', default_order: 'desc' },
        { key: 'date', name: 'credit_note_date' },
        { key: 'company', name: 'client' },
        { key: 'status', name: 'credit_note_status' },
        { key: 'project_name', name: 'project' },
        { key: 'reference_no', name: 'reference' },
        { key: 'total', name: 'credit_note_amount' },
        { key: 'remaining_amount', name: 'credit_note_remaining_credits' },
      ],
    });
  }

  store(value: DocumentValues): Observable<ApiResult> {
    return this.post(documentForm(value));
  }

  /** Without a project it says so, whether or not there ever was one. */
  update(id: Id, value: DocumentValues): Observable<ApiResult> {
    // An empty text, 0 and a missing project all become null. The spread comes first, so that this
    // `project_id` replaces the one in the values.
    return this.put(id, changedDocument({ ...value, project_id: value.project_id || null }));
  }

  getPDF(id: Id): Observable<PdfAnswer> {
    return this.act(`pdf/${id}?output_type=S`);
  }

  /** Some refusals give their reason as "error". */
  markAs(status: number, id: Id): Observable<ApiResult> {
    // An empty message gives way to the error as well, so callers need to look at `message` alone.
    // A null answer becomes an object without a message instead of failing.
    return this.act<(ApiResult & { error?: string }) | null>(
      `mark_credit_note_status/${status}/${id}`,
    ).pipe(map((answer) => ({ ...answer, message: answer?.message || answer?.error })));
  }

  /** A refusal means that no invoice of the customer can take credit. */
  available_creditable_invoices(id: Id): Observable<CreditableInvoice[] | Refusal> {
    return this.act(`available_creditable_invoices/${id}`);
  }

  /** The amounts by the ids of their invoices. */
  apply_credits_to_invoices(id: Id, amounts: Record<string, number>): Observable<ApiResult> {
    // Amounts of { 12: 50, 15: 0 } become `amount[12]` with 50 and `amount[15]` with 0, so the
    // zeros are passed on too.
    const parts = Object.entries(amounts).map(([invoice, amount]) => [
      `amount[${invoice}]`,
      amount,
    ]);
    // Invoices with an amount of 0 take nothing and needn't be followed: of { 12: 50, 15: 0 } just
    // 12 remains.
    const taking = Object.keys(amounts).filter((invoice) => amounts[invoice]);
    return this.post(formOf(Object.fromEntries(parts)), `/apply_credits_to_invoices/${id}`).pipe(
      tap((answer) => this.followInvoices(answer, taking)),
    );
  }

  deleteCreditedInvoice(appliedId: Id, id: Id, invoiceId: Id): Observable<ApiResult> {
    // The ids go from the applied credit to the credit note to the invoice. All three are plain
    // ids of the same type, so a mix-up would still compile.
    return this.remove(`delete_credit_note_applied_credit/${appliedId}/${id}/${invoiceId}`).pipe(
      tap((answer) => this.followInvoices(answer, [invoiceId])),
    );
  }

  storeRefund(id: Id, value: RefundForm): Observable<ApiResult> {
    // A new refund is addressed by its credit note's id, a change by the refund's own id, and a
    // deletion by both, the refund first.
    return this.post(formOf(value), `/create_refund/${id}`);
  }

  updateRefund(refundId: Id, value: RefundForm): Observable<ApiResult> {
    return this.put(`edit_refund/${refundId}`, value);
  }

  deleteRefund(refundId: Id, id: Id): Observable<ApiResult> {
    return this.remove(`delete_refund/${refundId}/${id}`);
  }

  private followInvoices(answer: ApiResult | null, ids: Id[]): void {
    // Nothing waits for the invoices: the answer goes on to the caller at once. One that isn't
    // accepted leaves them alone.
    if (isAccepted(answer)) for (const id of ids) void this.invoices.follow(id);
  }
}
