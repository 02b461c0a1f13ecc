import { HttpClient } from '@angular/common/http';
import { inject, Injectable } from '@angular/core';
import { map, type Observable, throwError } from 'rxjs';
import { AuthenticationService } from '../../core/authentication.service';
import type { Refusal } from '../../core/common-api.service';
import { StorageService } from '../../core/storage.service';
import {
  isRefusal,
  type ListQuery,
  rowsOf,
  withoutPassword,
  writeQuery,
} from '../api/record-api.service';
import { Requests } from '../api/requests';

/** The way to the add-on modules of the CRM. A module answers at several endpoints, each a list of records. */
@Injectable({ providedIn: 'root' })
export class CustomApiService {
  private readonly http = inject(HttpClient);
  private readonly requests = inject(Requests);
  private readonly storage = inject(StorageService);
  private readonly session = inject(AuthenticationService);

  /** The last request of each list; an older one that answers later is not stored. */
  private readonly latest = new Map<string, ListQuery>();

  get<T extends object>(module: string, endpoint: string, query: ListQuery = {}): Observable<T[]> {
    const names = [module, endpoint];
    // The browser would read these as the way to another folder of the server.
    if (names.some((name) => name === '.' || name === '..')) {
      return this.requests.ask(throwError(() => `Not Found: ${names.join('/')}`));
    }
    const key = this.keyOf(module, endpoint);
    this.latest.set(key, query);
    const path = names.map(encodeURIComponent).join('/');
    const address = `/vandrix/v3/custom_api/${path}?${writeQuery(query)}`;
    return this.requests.askForRows(this.http.get<T[] | Refusal>(address)).pipe(
      map((answer) => {
        const rows = rowsOf(answer).map(withoutPassword);
        const isStored = query.isStored && !isRefusal(answer) && this.latest.get(key) === query;
        if (isStored) void this.storage.setObject(key, rows);
        return rows;
      }),
    );
  }

  /** The first page as it last came from the active installation. */
  stored<T extends object>(module: string, endpoint: string): Promise<T[] | null> {
    return this.storage.getObject<T[]>(this.keyOf(module, endpoint));
  }

  private keyOf(module: string, endpoint: string): string {
    return `${this.session.IDENTIFIER}-custom_api-${module}-${endpoint}`;
  }
}
