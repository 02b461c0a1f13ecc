/*
 * Sends the requests about tickets on top of the shared record service, from which it takes the
 * common calls such as `post` and `put`. New tickets and replies pass through `partsOf` and go out
 * as multipart forms, because they may carry files; an update hands its object on as it is. The
 * lists to choose from share `lookUp`, which deals with a refusal in one place.
 */
import { Injectable } from '@angular/core';
import { map, type Observable, tap } from 'rxjs';
import type { Refusal } from '../core/common-api.service';
import type { Id } from '../core/values';
import { formOf } from '../records/api/encoding';
import {
  type ApiResult,
  isRefusal,
  RecordApiService,
  rowsOf,
} from '../records/api/record-api.service';
import type { Department } from '../staffs/staff';
import type { Ticket, TicketFile, TicketPriority, TicketService, TicketStatus } from './ticket';

export interface WithFiles {
  attachments?: readonly File[];
}

@Injectable({ providedIn: 'root' })
export class TicketApiService extends RecordApiService<Ticket> {
  constructor() {
    super({
      name: 'tickets',
      sorts: [
        { key: 'ticketid', name: 'id' },
        { key: 'subject', name: 'ticket_dt_subject' },
        { key: 'tags', name: 'tags' },
        { key: 'department_name', name: 'ticket_dt_department' },
        { key: 'service_name', name: 'ticket_dt_service' },
        { key: 'contact_full_name', name: 'ticket_dt_submitter' },
        { key: 'status', name: 'ticket_dt_status' },
        { key: 'priority', name: 'ticket_dt_priority' },
        { key: 'lastreply', name: 'ticket_dt_last_reply' },
        { key: 'date', name: 'ticket_date_created', default_order: 'desc' },
      ],
    });
  }

  getDepartments = () => this.lookUp<Department>('departments');
  getPriorities = () => this.lookUp<TicketPriority>('priorities');
  getServices = () => this.lookUp<TicketService>('services');
  getStatuses = () => this.lookUp<TicketStatus>('statuses');

  store(value: WithFiles): Observable<ApiResult> {
    return this.post(partsOf(value));
  }

  update(id: Id, value: object): Observable<ApiResult> {
    return this.put(id, value);
  }

  addReply(id: Id, value: WithFiles): Observable<ApiResult> {
    return this.post(partsOf(value), `/add_reply/${id}`);
  }

  /**
   * Both arguments are ids, so a swap would still compile: the status comes first, then the
   * ticket. `markAsStatus(2, 15)` asks for `mark_action_status/2/15`.
   */
  markAsStatus(status: Id, id: Id): Observable<ApiResult> {
    return this.act(`mark_action_status/${status}/${id}`);
  }

  getFiles(id: Id): Observable<TicketFile[]> {
    return this.rows(`files/${id}`);
  }

  uploadFile(id: Id, file: File): Observable<ApiResult> {
    return this.post(formOf({ file }), `/files/${id}`);
  }

  deleteFile(id: Id): Observable<ApiResult> {
    return this.ask(this.http.delete<ApiResult>(`${this.path}/files/${id}`));
  }

  /**
   * The answer can be a refusal in place of the list. It is told first, then `rowsOf` makes rows
   * of either kind of answer, so callers needn't tell them apart.
   */
  private lookUp<R>(list: string): Observable<R[]> {
    return this.act<R[] | Refusal>(list).pipe(
      tap((answer) => isRefusal(answer) && this.requests.tell(answer)),
      map(rowsOf),
    );
  }
}

/** What nobody has given is left out, and each file takes its place in the list along. */
function partsOf({ attachments = [], ...value }: WithFiles): FormData {
  // Only null and undefined are dropped. An empty string, 0 and false stay: `{ service: '',
  // assigned: null }` leaves just `service`.
  const given = Object.entries(value).filter(([, each]) => each !== null && each !== undefined);
  // The index keeps the names apart. `Object.fromEntries` holds one value for a key, so two files
  // under the same name would leave only the last.
  const files = attachments.map((file, index) => [`attachments[${index}]`, file]);
  return formOf(Object.fromEntries([...given, ...files]) as object);
}
