/*
 * Stores, changes and deletes to-dos over HTTP, with each request passing through the shared
 * Requests helper before the caller gets its Observable.
 */
import { HttpClient } from '@angular/common/http';
import { inject, Injectable } from '@angular/core';
import type { Observable } from 'rxjs';
import type { Id } from '../../core/values';
import { formOf } from '../../records/api/encoding';
import type { ApiResult } from '../../records/api/record-api.service';
import { Requests } from '../../records/api/requests';

export interface TodoForm {
  description: string;
}

/** The staff member's own list. The dashboard brings its rows and ticks them. */
@Injectable({ providedIn: 'root' })
export class TodoApiService {
  private readonly http = inject(HttpClient);
  private readonly requests = inject(Requests);
  private readonly path = '/vandrix/v1/todo';

  store(value: TodoForm): Observable<ApiResult> {
    return this.requests.ask(this.http.post<ApiResult>(this.path, formOf(value)));
  }

  update(todoid: Id, value: TodoForm): Observable<ApiResult> {
    return this.requests.ask(this.http.put<ApiResult>(`${this.path}/${todoid}`, value));
  }

  delete(todoid: Id): Observable<ApiResult> {
    return this.requests.askAndTell(this.http.delete<ApiResult>(`${this.path}/${todoid}`));
  }
}
