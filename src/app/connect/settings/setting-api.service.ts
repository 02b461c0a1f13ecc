/*
 * Reads and writes the push notification choices under an address made of a type and a
 * notification token. Both calls share one address builder and one failure handler, and nothing is
 * sent until the caller subscribes.
 */
import { HttpClient } from '@angular/common/http';
import { inject, Injectable } from '@angular/core';
import { type MonoTypeOperatorFunction, type Observable, tap } from 'rxjs';
import { environment } from '../../../environment';
import { TavToastService } from '../../core/toast.service';
import type { Answer } from '../../core/values';

/** Which kinds of push notification this phone wants. */
export type NotificationPreferences = Record<
  | 'ticket_notification'
  | 'invoice_notification'
  | 'task_notification'
  | 'lead_notification'
  | 'proposal_notification'
  | 'project_notification',
  boolean
>;

/**
 * `data` may be missing, null or incomplete, so a reader needs a fallback for each kind of
 * notification.
 */
interface StoredPreferences {
  data?: Partial<NotificationPreferences> | null;
}

/** The settings that the maker's back end keeps for each phone. */
@Injectable({ providedIn: 'root' })
export class SettingApiService {
  private readonly http = inject(HttpClient);
  private readonly toasts = inject(TavToastService);

  get(type = '', notification_token = ''): Observable<StoredPreferences | null> {
    return this.http
      .get<StoredPreferences | null>(this.address(type, notification_token))
      .pipe(this.showFailure());
  }

  update(
    type: string,
    notification_token: string,
    formData: NotificationPreferences,
  ): Observable<Answer> {
    // The body is already a string, which `HttpClient` would label as plain text; the header is
    // what declares it as JSON.
    return this.http
      .post<Answer>(this.address(type, notification_token), JSON.stringify(formData), {
        headers: { 'content-type': 'application/json' },
      })
      .pipe(this.showFailure());
  }

  private address(type: string, notification_token: string): string {
    // Encoding keeps the token in one path segment: `a/b` becomes `a%2Fb`.
    return `${environment.makerUrl}/settings/${type}/${encodeURIComponent(notification_token)}`;
  }

  private showFailure<T>(): MonoTypeOperatorFunction<T> {
    // `tap` only looks on: after the toast the error still reaches the subscriber, who has to
    // handle it too.
    return tap({ error: (text) => this.toasts.show(text, 'danger') });
  }
}
