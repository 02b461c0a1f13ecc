import { HttpClient } from '@angular/common/http';
import { inject, Injectable } from '@angular/core';
import { type Observable, tap } from 'rxjs';
import type { Flag, Id } from '../../core/values';
import type { ApiResult } from '../record-api.service';
import { Requests } from '../requests';

/** The sales documents that carry files, as the server names them. */
export type SalesDocument = 'invoice' | 'estimate' | 'proposal' | 'credit_note';

export interface Attachment {
  id: Id;
  attachment_key: string;
  file_name: string;
  filetype: string;
  dateadded: string;
  visible_to_customer?: Flag;
}

export interface Upload {
  type: SalesDocument;
  rel_id: Id;
  file: File;
}

@Injectable({ providedIn: 'root' })
export class AttachFileApiService {
  private readonly http = inject(HttpClient);
  private readonly requests = inject(Requests);

  addAttachment({ type, rel_id, file }: Upload): Observable<{ success: boolean; message: string }> {
    const form = new FormData();
    form.append('type', type);
    form.append('rel_id', String(rel_id));
    form.append('file', file);
    return this.requests.ask(
      this.http.post<{ success: boolean; message: string }>(
        '/vandrix/v1/misc/upload_sales_file',
        form,
      ),
    );
  }

  /** The server takes the files of invoices and estimates back through its credit notes, too. */
  deleteAttachment(
    id: Id,
    type: 'credit_notes' | 'proposals' = 'credit_notes',
  ): Observable<ApiResult> {
    return this.requests
      .ask(this.http.delete<ApiResult>(`/vandrix/v1/${type}/delete_attachment/${id}`))
      .pipe(tap((answer) => this.requests.tell(answer)));
  }
}
