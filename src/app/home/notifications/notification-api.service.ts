import { HttpClient } from '@angular/common/http';
import { inject, Injectable } from '@angular/core';
import { type Observable, tap } from 'rxjs';
import { AuthenticationService } from '../../core/authentication.service';
import { TavToastService } from '../../core/toast.service';

export interface DeviceRegistration {
  token: string;
  device_id: string;
  additional_data: string;
}

@Injectable({ providedIn: 'root' })
export class NotificationApiService {
  private readonly http = inject(HttpClient);
  private readonly session = inject(AuthenticationService);
  private readonly toasts = inject(TavToastService);

  /** Tells the active installation where to send its push notifications. */
  storeDevice({ token, device_id, additional_data }: DeviceRegistration): Observable<unknown> {
    const form = new FormData();
    form.append('token', token);
    form.append('device_id', device_id);
    form.append('additional_data', additional_data);
    form.append('user_id', String(this.session.auth?.data.staffid ?? ''));
    return this.http
      .post('/vandrix/v1/notifications', form)
      .pipe(tap({ error: (text) => this.toasts.show(text, 'danger') }));
  }
}
