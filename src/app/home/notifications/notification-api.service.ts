/*
 * Reads notifications, marks them as read or unread, and registers a device for push messages.
 * Reading and marking go through Requests, while storeDevice posts by itself and shows its own
 * errors. The methods return observables, and their HTTP requests start when somebody subscribes.
 */
import { HttpClient } from '@angular/common/http';
import { inject, Injectable } from '@angular/core';
import { EMPTY, map, type Observable, tap } from 'rxjs';
import { AuthenticationService } from '../../core/authentication.service';
import type { Refusal } from '../../core/common-api.service';
import { TavToastService } from '../../core/toast.service';
import type { Id } from '../../core/values';
import {
  type ApiResult,
  isList,
  type ListQuery,
  rowsOf,
} from '../../records/api/record-api.service';
import { holding, Requests } from '../../records/api/requests';
import type { Notification } from './notification';

export interface DeviceRegistration {
  token: string;
  device_id: string;
  additional_data: string;
}

@Injectable({ providedIn: 'root' })
export class NotificationApiService {
  private readonly http = inject(HttpClient);
  private readonly requests = inject(Requests);
  private readonly session = inject(AuthenticationService);
  private readonly toasts = inject(TavToastService);
  private readonly path = '/vandrix/v1/notifications';

  /** A page of them, or the one of an id, which comes as a list, too. */
  get(asked: ListQuery | Id): Observable<Notification[]> {
    // An object is a query, anything else an id. A limit of 15 and an offset of 30 end in
    // /?limit=15&offset=30, the id 7 in /7. An id is encoded, so that a slash in it can't change
    // the path.
    const address =
      typeof asked === 'object'
        ? `${this.path}/?limit=${asked.limit}&offset=${asked.offset}`
        : `${this.path}/${encodeURIComponent(asked)}`;
    const request = this.http.get<Notification[] | Refusal | null>(address).pipe(holding(isList));
    return this.requests.askForRows(request).pipe(map(rowsOf));
  }

  markAllRead(): Observable<ApiResult> {
    return this.requests.askAndTell(this.http.get<ApiResult>(`${this.path}/mark_all_as_read`));
  }

  /** 1 marks as read, 0 as unread. */
  markAsReadUnread(id: Id, action: 0 | 1): Observable<ApiResult | null> {
    // Unlike markAllRead, this doesn't use askAndTell: the caller has to look at the answer and
    // tell of a refusal.
    return this.requests.ask(
      this.http.get<ApiResult | null>(`${this.path}/mark_as/${id}/${action}`),
    );
  }

  /** Tells the active installation where to send its push notifications. */
  storeDevice({ token, device_id, additional_data }: DeviceRegistration): Observable<unknown> {
    // Read when the method is called, not on subscription. With nobody signed in, the result
    // completes without a value and no request goes out.
    const staff = this.session.auth?.data;
    if (!staff) return EMPTY;
    const form = new FormData();
    form.append('token', token);
    form.append('device_id', device_id);
    form.append('additional_data', additional_data);
    form.append('user_id', String(staff.staffid));
    // The toast doesn't use up the error: it still reaches the subscriber, who has to handle it.
    return this.http
      .post(this.path, form)
      .pipe(tap({ error: (text) => this.toasts.show(text, 'danger') }));
  }
}
