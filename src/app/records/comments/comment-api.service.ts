import { HttpClient } from '@angular/common/http';
import { inject, Injectable } from '@angular/core';
import { map, type Observable } from 'rxjs';
import type { Refusal } from '../../core/common-api.service';
import type { Id } from '../../core/values';
import { formOf } from '../encoding';
import { type ApiResult, rowsOf } from '../record-api.service';
import { Requests } from '../requests';

/** The kinds of record that can be commented on, as the server names them. */
export type CommentOwner = 'proposals' | 'contracts' | 'tasks';

/** Under which name each of them sends the record that is commented on. */
const ID_NAMES: Record<CommentOwner, string> = {
  proposals: 'proposalid',
  contracts: 'contract_id',
  tasks: 'taskid',
};

/** What somebody said about a record. Not every kind tells who and when. */
export interface Comment {
  id: Id;
  content: string;
  full_name?: string | null;
  lastname?: string | null;
  profile_url?: string;
  time_ago?: string;
}

@Injectable({ providedIn: 'root' })
export class CommentApiService {
  private readonly http = inject(HttpClient);
  private readonly requests = inject(Requests);

  get(owner: CommentOwner, rel_id: Id): Observable<Comment[]> {
    const request = this.http.get<Comment[] | Refusal>(`${pathOf(owner)}/${rel_id}`);
    return this.requests.ask(request).pipe(map(rowsOf));
  }

  store(owner: CommentOwner, rel_id: Id, content: string): Observable<ApiResult> {
    const form = formOf({ [ID_NAMES[owner]]: rel_id, content });
    return this.requests.ask(this.http.post<ApiResult>(pathOf(owner), form));
  }

  update(owner: CommentOwner, rel_id: Id, id: Id, content: string): Observable<ApiResult> {
    const value = { [ID_NAMES[owner]]: rel_id, content };
    return this.requests.ask(this.http.put<ApiResult>(`${pathOf(owner)}/${id}`, value));
  }

  delete(owner: CommentOwner, id: Id): Observable<ApiResult> {
    return this.requests.askAndTell(this.http.delete<ApiResult>(`${pathOf(owner)}/${id}`));
  }
}

const pathOf = (owner: CommentOwner): string => `/vandrix/v1/${owner}/comment`;
