import { HttpClient } from '@angular/common/http';
import { inject, Injectable } from '@angular/core';
import type { Observable } from 'rxjs';
import type { Id } from '../../core/values';
import type { ApiResult } from './record-api.service';
import { Requests } from './requests';

/** What the server keeps under `misc/` for all sales documents. */
@Injectable({ providedIn: 'root' })
export class MiscApiService {
  private readonly http = inject(HttpClient);
  private readonly requests = inject(Requests);

  /** Turns over whatever the file's visibility is now. */
  toggleFileVisibility(id: Id): Observable<ApiResult> {
    const address = `/vandrix/v1/misc/toggle_file_visibility/${id}`;
    return this.requests.ask(this.http.get<ApiResult>(address));
  }

  deleteSaleActivity(id: Id): Observable<ApiResult> {
    return this.requests.askAndTell(
      this.http.delete<ApiResult>(`/vandrix/v1/misc/delete_sale_activity/${id}`),
    );
  }
}
