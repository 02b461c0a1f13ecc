/*
 * Names the server's addresses for leads and what is sent to each, on top of the reading, storing
 * and deleting that RecordApiService shares among records. Most methods only build a path and a
 * body and leave the request to the base class. Two of them do more: markAsJunk evens out an
 * answer of another shape, and lookUp asks for lists that have an address of their own outside the
 * leads.
 */
import { Injectable } from '@angular/core';
import { map, type Observable } from 'rxjs';
import type { Refusal } from '../core/common-api.service';
import type { Id } from '../core/values';
import type { ActivityEntry } from '../records/activity/activity-list-card';
import { formOf } from '../records/api/encoding';
import type { PdfAnswer } from '../records/view/pdf';
import { type ApiResult, RecordApiService, rowsOf } from '../records/api/record-api.service';
import type { Lead, LeadSource, LeadStatus } from './lead';

/** The leads, which is also where proposals find theirs to pick from. */
@Injectable({ providedIn: 'root' })
export class LeadApiService extends RecordApiService<Lead> {
  constructor() {
    // Each sort pairs the lead's field with the key of its label. Only dateadded brings a
    // direction of its own, descending, which puts the newest leads first.
    super({
      name: 'leads',
      sorts: [
        { key: 'id', name: 'id' },
        { key: 'name', name: 'name' },
        { key: 'company', name: 'lead_company' },
        { key: 'email', name: 'leads_dt_email' },
        { key: 'phonenumber', name: 'leads_dt_phonenumber' },
        { key: 'lead_value', name: 'lead_add_edit_lead_value' },
        { key: 'tags', name: 'tags' },
        { key: 'assigned_firstname', name: 'leads_dt_assigned' },
        { key: 'status_name', name: 'leads_dt_status' },
        { key: 'source_name', name: 'lead_add_edit_source' },
        { key: 'lastcontact', name: 'leads_dt_last_contact' },
        { key: 'dateadded', name: 'leads_dt_datecreated', default_order: 'desc' },
      ],
    });
  }

  get_statuses(): Observable<LeadStatus[]> {
    return this.lookUp('lead_statuses');
  }

  get_sources(): Observable<LeadSource[]> {
    return this.lookUp('lead_sources');
  }

  store(value: object): Observable<ApiResult> {
    return this.post(formOf(value));
  }

  /**
   * Hands the value on as it is, unlike the posts here, which encode it with formOf first.
   */
  update(id: Id, value: object): Observable<ApiResult> {
    return this.put(id, value);
  }

  convert_to_customer(value: object): Observable<ApiResult> {
    return this.post(formOf(value), '/convert_to_customer');
  }

  /** 1 puts the mark on a lead, 0 takes it off. */
  markAsLost(status: 0 | 1, id: Id): Observable<ApiResult> {
    return this.act(`mark_as_lost/${status}/${id}`);
  }

  markAsJunk(status: 0 | 1, id: Id): Observable<ApiResult> {
    // This answer may be null or carry its words in error instead of message. Spreading null gives
    // an empty object, so callers get an object in any case; { error: 'x' } comes out with 'x' as
    // its message, and so does one whose message is empty.
    return this.act<(ApiResult & { error?: string }) | null>(`mark_as_junk/${status}/${id}`).pipe(
      map((answer) => ({ ...answer, message: answer?.message || answer?.error })),
    );
  }

  getPDF(id: Id): Observable<PdfAnswer> {
    return this.act(`pdf/${id}?output_type=S`);
  }

  getLeadActivity(id: Id): Observable<ActivityEntry[]> {
    return this.rows(`activity/${id}`);
  }

  addActivity(value: { leadid: Id; activity: string }): Observable<ApiResult> {
    return this.post(formOf(value), '/add_activity');
  }

  storeAttachments(lead_id: Id, files: readonly File[]): Observable<ApiResult> {
    const form = new FormData();
    // Each file is appended under the same name, with brackets, so that they arrive as a list.
    // With set() in place of append(), only the last one would be left.
    for (const file of files) form.append('file[]', file);
    return this.post(form, `/attachments/${lead_id}`);
  }

  /**
   * Takes the id of the attachment, not that of the lead.
   */
  deleteAttachment(attachment_id: Id): Observable<ApiResult> {
    return this.remove(`attachments/${attachment_id}`);
  }

  private lookUp<R>(list: string): Observable<R[]> {
    // Builds its whole address itself, because these lists don't lie below the leads. The server
    // may answer with a refusal instead of rows, so the answer goes through rowsOf before anybody
    // gets it as an array.
    return this.ask(this.http.get<R[] | Refusal>(`/vandrix/v1/${list}`)).pipe(map(rowsOf));
  }
}
