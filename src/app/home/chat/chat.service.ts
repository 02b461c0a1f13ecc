import { HttpClient } from '@angular/common/http';
import { inject, Injectable } from '@angular/core';
import { defer, type Observable, tap, throwError } from 'rxjs';
import { environment } from '../../../environment';
import { isPrivate } from '../../core/addresses';
import { Texts } from '../../core/texts';
import { TavToastService } from '../../core/toast.service';

/** With these the assistant looks into the CRM as the one who asks. */
export interface UserData {
  name?: string;
  site_url: string;
  api_url: string;
  token: string;
  key: string;
  secret_key?: string;
}

/** The AI assistant: the maker's own service, the same for every installation. */
@Injectable({ providedIn: 'root' })
export class ChatService {
  private readonly http = inject(HttpClient);
  private readonly toasts = inject(TavToastService);
  private readonly texts = inject(Texts);
  private readonly url = environment.assistantUrl;

  start(): Observable<{ thread_id?: string; message?: string } | null> {
    return this.ask(this.http.get(`${this.url}/start`));
  }

  chat(
    thread_id: string,
    message: string,
    userData: UserData,
  ): Observable<{ response?: string; message?: string } | null> {
    // Sign-ins go nowhere else, not even if the assistant's server says that it has moved.
    const options = { redirect: 'error' } as const;
    const body = { thread_id, message, userData };
    return this.ask(this.http.post(`${this.url}/chat`, body, options));
  }

  private ask<A>(request: Observable<A>): Observable<A> {
    return defer(() =>
      isPrivate(this.url) ? request : throwError(() => new Error('No https address')),
    ).pipe(
      tap({
        error: (failure: unknown) => {
          const text =
            typeof failure === 'string' ? failure : this.texts.of('assistant_unreachable');
          this.toasts.show(text, 'danger');
        },
      }),
    );
  }
}
