/*
 * Makes the server calls for contracts: saving, copying, signature marks, PDF, comments, files and
 * templates. The methods build a path, and a body where one is needed, and leave the sending to
 * helpers inherited from `RecordApiService`: `rows` for lists, `act` for calls that need only an
 * address, `post`, `put` and `remove` for the other changes. Because it implements `CommentCalls`
 * and `FileListCalls`, the contract's screen can hand this service to its tabs as it is.
 */
import { Injectable } from '@angular/core';
import type { Observable } from 'rxjs';
import type { Id } from '../core/values';
import type { Attachment } from '../records/attachments/attach-file-api.service';
import type { FileListCalls } from '../records/attachments/files-tab';
import type { Comment, CommentCalls } from '../records/comments/comment';
import { formOf } from '../records/api/encoding';
import type { PdfAnswer } from '../records/view/pdf';
import { type ApiResult, RecordApiService } from '../records/api/record-api.service';
import type { Contract, ContractType } from './contract';

/** A contract as its editor sends it. */
export interface ContractForm {
  trash?: boolean;
  not_visible_to_client?: boolean;
}

@Injectable({ providedIn: 'root' })
export class ContractApiService
  extends RecordApiService<Contract>
  implements CommentCalls, FileListCalls
{
  constructor() {
    // A sort's `key` and `name` may differ, as with `client` and `client_string`, so neither can
    // stand in for the other. Only `id` brings a default order of its own.
    super({
      name: 'contracts',
      sorts: [
        { key: 'id', name: 'id', default_order: 'desc' },
        { key: 'subject', name: 'contract_subject' },
        { key: 'client', name: 'client_string' },
        { key: 'project_id', name: 'project' },
        { key: 'contract_value', name: 'contract_value' },
      ],
    });
  }

  /** The server takes any flag that is named for one that is on. */
  store({ trash, not_visible_to_client, ...rest }: ContractForm): Observable<ApiResult> {
    // Spreading `false` or `undefined` adds nothing, so a flag that is off disappears: `trash:
    // true` with `not_visible_to_client: false` leaves just `trash`.
    const flags = {
      ...(trash && { trash }),
      ...(not_visible_to_client && { not_visible_to_client }),
    };
    // `rest` holds whatever else the form has, though `ContractForm` declares only the two flags.
    // The flags stay in front of it.
    return this.post(formOf({ ...flags, ...rest }));
  }

  update(id: Id, value: ContractForm): Observable<ApiResult> {
    // Unlike in `store`, flags that are off stay in the value.
    return this.put(id, value);
  }

  getContractTypes(): Observable<ContractType[]> {
    return this.rows('contract_type');
  }

  getPDF(id: Id): Observable<PdfAnswer> {
    return this.act(`pdf/${id}?output_type=S`);
  }

  copy(id: Id): Observable<ApiResult> {
    return this.act(`copy/${id}`);
  }

  markAsSigned(id: Id): Observable<ApiResult> {
    return this.act(`mark_as_signed/${id}`);
  }

  unMarkAsSigned(id: Id): Observable<ApiResult> {
    return this.act(`unmark_as_signed/${id}`);
  }

  clearSignature(id: Id): Observable<ApiResult> {
    return this.act(`clear_signature/${id}`);
  }

  getComments(id: Id): Observable<Comment[]> {
    return this.rows(`comment/${id}`);
  }

  addComment(value: object): Observable<ApiResult> {
    // The path names no contract, so only the value can say which one the comment belongs to.
    return this.post(formOf(value), '/comment');
  }

  updateComment(id: Id, value: object): Observable<ApiResult> {
    return this.put(`comment/${id}`, value);
  }

  deleteComment(id: Id): Observable<ApiResult> {
    return this.remove(`comment/${id}`);
  }

  getFiles(id: Id): Observable<Attachment[]> {
    return this.rows(`files/${id}`);
  }

  uploadFile(id: Id, file: File): Observable<ApiResult> {
    // Here the contract is named in the path, and the form holds nothing but the file.
    return this.post(formOf({ file }), `/files/${id}`);
  }

  deleteFile(id: Id): Observable<ApiResult> {
    return this.remove(`files/${id}`);
  }

  getTemplates(id: Id): Observable<unknown> {
    return this.act(`template/${id}`);
  }

  addTemplate(value: object): Observable<ApiResult> {
    return this.post(formOf(value), '/template');
  }

  updateTemplate(id: Id, value: object): Observable<ApiResult> {
    return this.put(`template/${id}`, value);
  }

  /** A contract's screen takes them away here; it writes and reads them like those of proposals. */
  deleteTemplate(id: Id): Observable<ApiResult> {
    return this.remove(`template/${id}`);
  }
}
