/*
 * Turns what the estimate pages ask for into requests, by adding the paths for estimates to the
 * helpers inherited from `RecordApiService`. The constructor gives that base class the name of the
 * records and the columns they can be sorted by; of these, only the number names a default order.
 * Values from the editor pass through `newDocument` or `changedDocument` before they are posted or
 * put.
 */
import { Injectable } from '@angular/core';
import type { Observable } from 'rxjs';
import type { Id } from '../core/values';
import type { ActivityEntry } from '../records/activity/activity-list-card';
import type { PdfAnswer } from '../records/view/pdf';
import { type ApiResult, RecordApiService } from '../records/api/record-api.service';
import { changedDocument, type DocumentValues, newDocument } from '../sales/line';
import type { Estimate } from './estimate';

@Injectable({ providedIn: 'root' })
export class EstimateApiService extends RecordApiService<Estimate> {
  constructor() {
    super({
      name: 'estimates',
      sorts: [
        { key: 'number', name: 'estimate', default_order: 'desc' },
        { key: 'total', name: 'estimate_table_amount_heading' },
        { key: 'total_tax', name: 'estimates_total_tax' },
        { key: 'company', name: 'estimate_dt_table_heading_client' },
        { key: 'project_name', name: 'project' },
        { key: 'tags', name: 'tags' },
        { key: 'date', name: 'estimate_dt_table_heading_date' },
        { key: 'expirydate', name: 'estimate_data_expiry_date' },
        { key: 'reference_no', name: 'reference' },
        { key: 'status', name: 'estimate_status' },
      ],
    });
  }

  store(value: DocumentValues): Observable<ApiResult> {
    return this.post(newDocument(value));
  }

  update(id: Id, value: DocumentValues): Observable<ApiResult> {
    return this.put(id, changedDocument(value));
  }

  getPDF(id: Id): Observable<PdfAnswer> {
    return this.act(`pdf/${id}?output_type=S`);
  }

  getActivity(id: Id): Observable<ActivityEntry[]> {
    return this.rows(`activity/${id}`);
  }

  /**
   * Uses the same path as `getActivity`; only the inherited helper differs.
   */
  deleteEstimateActivity(id: Id): Observable<ApiResult> {
    return this.remove(`activity/${id}`);
  }

  copy(id: Id): Observable<ApiResult> {
    return this.act(`copy/${id}`);
  }

  /**
   * Both parameters are of type `Id`, so the compiler won't notice them swapped: the status comes
   * first, as in the path. `markAs(4, 12)` asks for `mark_action_status/4/12`.
   */
  markAs(status: Id, id: Id): Observable<ApiResult> {
    return this.act(`mark_action_status/${status}/${id}`);
  }

  /**
   * The path carries the choice as a digit: `toInvoice(12, true)` ends in `12/1`, and `false` in
   * `12/0`.
   */
  toInvoice(id: Id, isDraft: boolean): Observable<ApiResult> {
    return this.act(`convert_to_invoice/${id}/${isDraft ? 1 : 0}`);
  }
}
