import { HttpClient } from '@angular/common/http';
import { inject, Injectable } from '@angular/core';
import type { Observable } from 'rxjs';
import type { Flag, Id } from '../../core/values';
import { formOf } from '../api/encoding';
import { MiscApiService } from '../api/misc-api.service';
import type { ApiResult } from '../api/record-api.service';
import { Requests } from '../api/requests';
import type { DownloadFolder } from './download-api.service';

/** The sales documents that carry files, as the server names them. */
export type SalesDocument = 'invoice' | 'estimate' | 'proposal' | 'credit_note';

export interface Attachment {
  id: Id;
  attachment_key?: string;
  file_name: string;
  filetype: string;
  dateadded: string;
  visible_to_customer?: Flag;
  last_activity?: string | null;
}

/** An upload says "success" where everything else says "status". */
export type UploadAnswer = ApiResult & { success?: boolean };

/** Where the files of a record lie, and what can be done with them there. */
export interface FileCalls {
  folder: DownloadFolder;
  /** The field by which a file is found. */
  key: 'id' | 'attachment_key';
  upload?: (file: File) => Observable<UploadAnswer>;
  delete?: (file: Attachment) => Observable<ApiResult>;
  /** Turns over whether the customer sees a file. */
  toggle?: (file: Attachment) => Observable<ApiResult>;
  /** The server tells when something was last said of a file. */
  hasActivity?: boolean;
  /** A file opens with a choice of apps. */
  offersApps?: boolean;
}

@Injectable({ providedIn: 'root' })
export class AttachFileApiService {
  private readonly http = inject(HttpClient);
  private readonly requests = inject(Requests);
  private readonly misc = inject(MiscApiService);

  /** The files of a sales document. */
  filesOf(type: SalesDocument, rel_id: () => Id): FileCalls {
    return {
      folder: 'sales_attachment',
      key: 'attachment_key',
      upload: (file) => this.addAttachment(type, rel_id(), file),
      delete: ({ id }) => this.deleteAttachment(id, type),
      toggle: ({ id }) => this.misc.toggleFileVisibility(id),
    };
  }

  visibleToCustomerStatus(attachment_id: Id, status: 0 | 1): Observable<ApiResult> {
    const address = `/vandrix/v1/attachment/visible_to_customer/${attachment_id}/${status}`;
    return this.requests.ask(this.http.get<ApiResult>(address));
  }

  private addAttachment(type: SalesDocument, rel_id: Id, file: File): Observable<UploadAnswer> {
    const form = formOf({ type, rel_id, file });
    const address = '/vandrix/v1/misc/upload_sales_file';
    return this.requests.ask(this.http.post<UploadAnswer>(address, form));
  }

  /** The server takes the files of invoices and estimates back through its credit notes, too. */
  private deleteAttachment(id: Id, type: SalesDocument): Observable<ApiResult> {
    const kind = type === 'proposal' ? 'proposals' : 'credit_notes';
    return this.requests.askAndTell(
      this.http.delete<ApiResult>(`/vandrix/v1/${kind}/delete_attachment/${id}`),
    );
  }
}
