/*
 * Reads, stores, changes and deletes the notes of a record over HTTP. Each method builds its
 * request and hands it to Requests, whose observable the caller gets. A new note goes to one of
 * two paths, depending on the kind of record, while changing and deleting address the note by its
 * own id.
 */
import { HttpClient } from '@angular/common/http';
import { inject, Injectable } from '@angular/core';
import { map, type Observable } from 'rxjs';
import type { Refusal } from '../../core/common-api.service';
import type { Id } from '../../core/values';
import { formOf } from '../api/encoding';
import { Requests } from '../api/requests';
import { type ApiResult, rowsOf } from '../api/record-api.service';

/** The kinds of record that carry notes, as the server names them. */
export type NoteOwner =
  | 'customer'
  | 'staff'
  | 'lead'
  | 'invoice'
  | 'estimate'
  | 'proposal'
  | 'project'
  | 'ticket'
  | 'contracts';

export interface Note {
  id: Id;
  rel_type: NoteOwner;
  rel_id: Id;
  description: string;
  dateadded: string;
  date_contacted?: string | null;
  firstname: string;
  lastname: string;
  profile_url?: string;
}

export interface NoteForm {
  rel_type: NoteOwner;
  rel_id: Id;
  description: string;
  contacted_indicator: string;
  custom_contact_date: string;
}

@Injectable({ providedIn: 'root' })
export class NoteApiService {
  private readonly http = inject(HttpClient);
  private readonly requests = inject(Requests);

  get(rel_type: NoteOwner, rel_id: Id): Observable<Note[]> {
    // The id is encoded because it is written straight into the query; the kind is one of the
    // plain words of NoteOwner and needs no encoding.
    const query = `rel_type=${rel_type}&rel_id=${encodeURIComponent(rel_id)}`;
    const request = this.http.get<Note[] | Refusal>(`/vandrix/v1/notes?${query}`);
    return this.requests.askForRows(request).pipe(map(rowsOf));
  }

  /** A lead's note also tells whether somebody got in touch. */
  store({ contacted_indicator, custom_contact_date, ...note }: NoteForm): Observable<ApiResult> {
    // The contact fields were split off in the parameters and come back for a lead only: 'lead'
    // posts them to leads/add_note, while 'invoice' posts just rel_type, rel_id and description to
    // notes.
    const [path, value] =
      note.rel_type === 'lead'
        ? ['leads/add_note', { ...note, contacted_indicator, custom_contact_date }]
        : ['notes', note];
    return this.requests.ask(this.http.post<ApiResult>(`/vandrix/v1/${path}`, formOf(value)));
  }

  update(note_id: Id, value: NoteForm): Observable<ApiResult> {
    // The form goes out whole, contact fields included, and as a plain object, which HttpClient
    // sends as JSON; store passes its value through formOf instead.
    return this.requests.ask(this.http.put<ApiResult>(`/vandrix/v1/notes/${note_id}`, value));
  }

  delete(note_id: Id): Observable<ApiResult> {
    return this.requests.askAndTell(this.http.delete<ApiResult>(`/vandrix/v1/notes/${note_id}`));
  }
}
