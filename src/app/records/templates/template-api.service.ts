import { HttpClient } from '@angular/common/http';
import { inject, Injectable } from '@angular/core';
import { defer, map, type Observable, switchMap } from 'rxjs';
import type { Refusal } from '../../core/common-api.service';
import { SettingsHelper } from '../../core/settings-helper';
import type { Id } from '../../core/values';
import { formOf } from '../api/encoding';
import { type ApiResult, type ListQuery, rowsOf, writeQuery } from '../api/record-api.service';
import { Requests } from '../api/requests';

/** The kinds of record that carry templates, as the server names them. */
export type TemplateOwner = 'proposals' | 'contracts';

/** A formatted text with a title, kept with a record. */
export interface Template {
  id: Id;
  rel_type: TemplateOwner;
  rel_id: Id;
  name: string;
  content: string;
}

export type TemplateForm = Omit<Template, 'id'>;

/** Of this version on, the CRM keeps templates under newer addresses. It compares as text. */
const NEWER = '314';

@Injectable({ providedIn: 'root' })
export class TemplateApiService {
  private readonly http = inject(HttpClient);
  private readonly requests = inject(Requests);
  private readonly settings = inject(SettingsHelper);

  private get path(): string {
    const isNewer = String(this.settings.current()?.orvane_current_version ?? '') >= NEWER;
    return `/vandrix/${isNewer ? 'v2' : 'v1'}/templates`;
  }

  get(id: Id): Observable<Template | Refusal> {
    const address = `${this.path}/${encodeURIComponent(id)}`;
    return this.requests.ask(this.http.get<Template | Refusal>(address));
  }

  search(query: ListQuery = {}): Observable<Template[]> {
    const read = () =>
      this.http.get<Template[] | Refusal>(`${this.path}/search?${writeQuery(query)}`);
    const request = this.requests.askForRows(defer(read));
    // Until the settings have come, nobody knows the version.
    return defer(() => this.settings.settled()).pipe(
      switchMap(() => request),
      map(rowsOf),
    );
  }

  store(value: TemplateForm): Observable<ApiResult> {
    return this.requests.ask(this.http.post<ApiResult>(this.path, formOf(value)));
  }

  update(template_id: Id, value: TemplateForm): Observable<ApiResult> {
    return this.requests.ask(this.http.put<ApiResult>(`${this.path}/${template_id}`, value));
  }

  delete(template_id: Id): Observable<ApiResult> {
    return this.requests.askAndTell(this.http.delete<ApiResult>(`${this.path}/${template_id}`));
  }
}
