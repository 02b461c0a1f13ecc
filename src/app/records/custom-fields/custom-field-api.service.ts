import { HttpClient } from '@angular/common/http';
import { inject, Injectable } from '@angular/core';
import { map, type Observable, tap } from 'rxjs';
import { AuthenticationService } from '../../core/authentication.service';
import type { Refusal } from '../../core/common-api.service';
import { StorageService } from '../../core/storage.service';
import type { Flag, Id, Written } from '../../core/values';
import { isRefusal, rowsOf } from '../api/record-api.service';
import { Requests } from '../api/requests';

export interface CustomFieldDefinition {
  custom_field_id: Id;
  label: string;
  type:
    | 'input'
    | 'number'
    | 'textarea'
    | 'select'
    | 'multiselect'
    | 'checkbox'
    | 'date_picker'
    | 'date_picker_time'
    | 'colorpicker';
  options?: string[] | null;
  /** Like an option, a number if it has nothing but digits. */
  value?: Written | Id[];
  required?: Flag;
}

@Injectable({ providedIn: 'root' })
export class CustomFieldApiService {
  private readonly http = inject(HttpClient);
  private readonly requests = inject(Requests);
  private readonly storage = inject(StorageService);
  private readonly session = inject(AuthenticationService);

  /** The fields of a kind of record, with the values of one record when it has an id. */
  get(id: Id | null | undefined, type: string): Observable<CustomFieldDefinition[]> {
    const path = `/vandrix/v1/custom_fields/${type}${id ? `/${encodeURIComponent(id)}` : ''}`;
    const key = `${this.session.IDENTIFIER}-custom_fields${type}`;
    return this.requests.ask(this.http.get<CustomFieldDefinition[] | Refusal>(path)).pipe(
      tap((answer) => {
        if (!id && !isRefusal(answer)) void this.storage.setObject(key, answer);
      }),
      map((answer) =>
        rowsOf(answer).map((field) => ({
          ...field,
          // Fields without choices may come with an empty text for them.
          options: Array.isArray(field.options) ? field.options.map(String) : [],
        })),
      ),
    );
  }
}
