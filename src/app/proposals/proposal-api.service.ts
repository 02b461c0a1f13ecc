/*
 * Turns what the screens want done with proposals into requests and hands back the Observable of
 * the answer. The base class is given the name and the sort keys and does the sending through
 * post, put, act, ask, rows and remove, while the methods here settle the path and the shape of
 * the body. New documents and changed ones are encoded by different helpers. Comments and
 * attachments have calls of their own below the same path.
 */
import { Injectable } from '@angular/core';
import type { Observable } from 'rxjs';
import type { Id } from '../core/values';
import type { Comment, CommentCalls } from '../records/comments/comment';
import { formOf } from '../records/api/encoding';
import type { PdfAnswer } from '../records/view/pdf';
import { type ApiResult, RecordApiService } from '../records/api/record-api.service';
import { changedDocument, documentForm, type DocumentValues, newDocument } from '../sales/line';
import type { Proposal } from './proposal';

@Injectable({ providedIn: 'root' })
export class ProposalApiService extends RecordApiService<Proposal> implements CommentCalls {
  constructor() {
    // Only the first sort key brings a default order, descending; the other entries name none.
    super({
      name: 'proposals',
      sorts: [
        { key: 'proposal_id', name: 'proposal', default_order: 'desc' },
        { key: 'subject', name: 'proposal_subject' },
        { key: 'proposal_to', name: 'proposal_to' },
        { key: 'total', name: 'proposal_total' },
        { key: 'date', name: 'proposal_date' },
        { key: 'open_till', name: 'proposal_open_till' },
        { key: 'tags', name: 'tags' },
        { key: 'datecreated', name: 'proposal_date_created' },
        { key: 'status', name: 'proposal_status' },
      ],
    });
  }

  store(value: DocumentValues): Observable<ApiResult> {
    return this.post(newDocument(value));
  }

  update(id: Id, value: DocumentValues): Observable<ApiResult> {
    return this.put(id, changedDocument(value));
  }

  /** Takes what the editor of estimates holds. */
  convertToEstimate(id: Id, value: DocumentValues): Observable<ApiResult> {
    return this.post(newDocument(value), `/convert_to_estimate/${id}`);
  }

  /** Takes what the editor of invoices holds. Several ids travel in one part here. */
  convertToInvoice(
    id: Id,
    value: DocumentValues & { allowed_payment_modes?: readonly Id[] },
  ): Observable<ApiResult> {
    // Modes 1, 2 and 5 become the text 1,2,5, and a missing array stays undefined. Spread after
    // the value, this takes the place of the array.
    const modes = { allowed_payment_modes: value.allowed_payment_modes?.join() };
    const form = documentForm({ ...value, ...modes });
    // The ids travel as one part too. An empty array joins to an empty text, so the part goes
    // along even when no line was removed.
    form.append('removed_items', value.removed_items.join());
    return this.post(form, `/convert_to_invoice/${id}`);
  }

  getPDF(id: Id): Observable<PdfAnswer> {
    return this.act(`pdf/${id}?output_type=S`);
  }

  copy(id: Id): Observable<ApiResult> {
    return this.act(`copy/${id}`);
  }

  /**
   * The status comes before the id, here and in the path. Both are of type Id, so the compiler
   * would not notice a swap.
   */
  markAs(status: Id, id: Id): Observable<ApiResult> {
    return this.act(`mark_action_status/${status}/${id}`);
  }

  /** Nothing is deleted, whatever the method says. */
  sendExpirationReminder(id: Id): Observable<ApiResult> {
    return this.ask(this.http.delete<ApiResult>(`${this.path}/send_expiry_reminder/${id}`));
  }

  addAttachment(id: Id, file: File): Observable<ApiResult> {
    return this.post(formOf({ file }), `/attachment/${id}`);
  }

  deleteAttachment(id: Id): Observable<ApiResult> {
    return this.ask(this.http.delete<ApiResult>(`${this.path}/attachment/${id}`));
  }

  /**
   * Goes by the attachment's own id; the proposal's is not sent.
   */
  visibleToCustomerStatus(attachment_id: Id, status: 0 | 1): Observable<ApiResult> {
    return this.act(`attachment/visible_to_customer/${attachment_id}/${status}`);
  }

  getComments(id: Id): Observable<Comment[]> {
    return this.rows(`comment/${id}`);
  }

  /**
   * The path names no proposal, so the value itself has to say where the comment belongs.
   */
  addComment(value: object): Observable<ApiResult> {
    return this.post(formOf(value), '/comment');
  }

  /**
   * Here put is given a path instead of the bare id that update passes.
   */
  updateComment(id: Id, value: object): Observable<ApiResult> {
    return this.put(`comment/${id}`, value);
  }

  deleteComment(id: Id): Observable<ApiResult> {
    return this.remove(`comment/${id}`);
  }
}
