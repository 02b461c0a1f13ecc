/*
 * Reads, creates, changes and deletes reminders over HTTP. Reading goes by the record that carries
 * the reminders, while changing and deleting go by the reminder's own id. Each call passes through
 * Requests, which wraps the raw HTTP observable before the caller sees it.
 */
import { HttpClient } from '@angular/common/http';
import { inject, Injectable } from '@angular/core';
import { map, type Observable } from 'rxjs';
import type { Refusal } from '../../core/common-api.service';
import type { Flag, Id } from '../../core/values';
import { formOf } from '../api/encoding';
import { type ApiResult, type ListQuery, rowsOf, writeQuery } from '../api/record-api.service';
import { Requests } from '../api/requests';

/** The kinds of record that carry reminders, as the server names them. */
export type ReminderOwner =
  'invoice' | 'estimate' | 'proposal' | 'credit_note' | 'expense' | 'ticket' | 'task' | 'lead';

export interface Reminder {
  id: Id;
  rel_type: ReminderOwner;
  rel_id: Id;
  date: string;
  staff: Id;
  description?: string | null;
  isnotified?: Flag;
  notify_by_email?: Flag;
  firstname: string;
  lastname: string;
  profile_url?: string;
}

export interface ReminderForm {
  rel_type: ReminderOwner;
  rel_id: Id;
  date: string;
  staff: Id;
  description: string;
  notify_by_email: boolean | 0;
}

@Injectable({ providedIn: 'root' })
export class ReminderApiService {
  private readonly http = inject(HttpClient);
  private readonly requests = inject(Requests);
  private readonly path = '/vandrix/v1/reminders';

  /**
   * Here id is the carrying record's, not a reminder's: id 7 with 'invoice' asks under
   * /7/invoice/search. Encoding keeps a slash in the id from adding a path segment. The server may
   * answer with a refusal instead of rows, so rowsOf turns either into an array.
   */
  get(id: Id, rel_type: ReminderOwner, query: ListQuery = {}): Observable<Reminder[]> {
    const address = `${this.path}/${encodeURIComponent(id)}/${rel_type}/search?${writeQuery(query)}`;
    return this.requests.askForRows(this.http.get<Reminder[] | Refusal>(address)).pipe(map(rowsOf));
  }

  /**
   * Creating sends the value through formOf, whereas update hands HttpClient the plain object,
   * which goes out as JSON.
   */
  store(value: ReminderForm): Observable<ApiResult> {
    return this.requests.ask(this.http.post<ApiResult>(this.path, formOf(value)));
  }

  update(reminder_id: Id, value: ReminderForm): Observable<ApiResult> {
    return this.requests.ask(this.http.put<ApiResult>(`${this.path}/${reminder_id}`, value));
  }

  delete(reminder_id: Id): Observable<ApiResult> {
    return this.requests.askAndTell(this.http.delete<ApiResult>(`${this.path}/${reminder_id}`));
  }
}
