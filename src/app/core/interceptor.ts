import {
  HttpErrorResponse,
  type HttpEvent,
  type HttpHandlerFn,
  type HttpInterceptorFn,
  type HttpRequest,
} from '@angular/common/http';
import { inject, Injectable } from '@angular/core';
import { catchError, from, type Observable, switchMap, throwError } from 'rxjs';
import { environment } from '../../environment';
import { Network } from '../phone/network';
import { isAbsolute, liesUnder, pathOf } from './addresses';
import { AuthenticationService } from './authentication.service';
import { Connections, type CrmConnection } from './connections';
import { type AuthRecord, SignIns } from './sign-ins';
import { TavToastService } from './toast.service';

const OFFLINE = 'No internet connection available.';
const TOKEN_NOT_VALID = 'Token Not Valid';

const FAILURES: Record<number, string> = {
  0: 'Failed to connect to the server. Please try again later.',
  400: 'Bad Request: The server could not understand the request.',
  403: 'Forbidden: The user does not have permission to access the requested resource.',
  404: 'Not Found: The requested resource was not found.',
  405: 'Method Not Allowed: This method is not allowed for the requested resource.',
  500: 'Internal Server Error: Something unexpected happened on the server.',
};

/** Requests that travel without a sign-in and whose callers read the server's own failure. */
const UNSIGNED = [
  /\/login\/logout/,
  /\/login\/forgot_password/,
  /\/validate_url$/,
  /\/login\/auth$/,
  /\/app-update\.json$/,
  /\/login\/qr_code_otp/,
];

const messageOf = (failure: HttpErrorResponse): string => failure.error?.message ?? '';

const isTokenRefused = (failure: HttpErrorResponse): boolean =>
  failure.status === 404 && messageOf(failure) === TOKEN_NOT_VALID;

function textOf(failure: HttpErrorResponse): string {
  if (failure.status === 401) return messageOf(failure);
  return FAILURES[failure.status] ?? 'An unknown error occurred. Please try again later.';
}

/** Sends every request to the active installation, signed, and turns failures into messages. */
@Injectable({ providedIn: 'root' })
export class Interceptor {
  private readonly network = inject(Network);
  private readonly connections = inject(Connections);
  private readonly signIns = inject(SignIns);
  private readonly session = inject(AuthenticationService);
  private readonly toasts = inject(TavToastService);

  intercept(request: HttpRequest<unknown>, next: HttpHandlerFn): Observable<HttpEvent<unknown>> {
    return from(this.route(request, next)).pipe(switchMap((answer) => answer));
  }

  addToken<T>(request: HttpRequest<T>, token: string, key: string): HttpRequest<T> {
    if (!token || !key) return request;
    return request.clone({ setHeaders: { Authorization: token, 'X-API-KEY': key } });
  }

  private async route(
    request: HttpRequest<unknown>,
    next: HttpHandlerFn,
  ): Promise<Observable<HttpEvent<unknown>>> {
    // Address and sign-in come from this one reading, so that a switch can't part them.
    const [active, connected] = await Promise.all([
      this.connections.active(),
      this.network.isConnected(),
    ]);
    if (!connected) return throwError(() => OFFLINE);

    const url = isAbsolute(request.url) ? request.url : (active?.url ?? '') + request.url;
    const addressed = request.clone({ url });
    const path = pathOf(url);
    if (UNSIGNED.some((test) => test.test(path)) || liesUnder(url, environment.assistantUrl)) {
      return next(addressed);
    }
    if (!active || !liesUnder(url, active.url)) return this.withTexts(next(addressed));

    const signIn = await this.signIns.of(active);
    if (!signIn) {
      void this.session.dropSignIn(active, undefined);
      return this.withTexts(next(addressed));
    }
    const signed = this.addToken(addressed, signIn.token, signIn.key);
    return this.withTexts(next(signed), (failure) => this.rejected(failure, active, signIn));
  }

  private withTexts(
    answer: Observable<HttpEvent<unknown>>,
    onFailure?: (failure: HttpErrorResponse) => void,
  ): Observable<HttpEvent<unknown>> {
    return answer.pipe(
      catchError((failure: HttpErrorResponse) => {
        onFailure?.(failure);
        const text = onFailure && isTokenRefused(failure) ? TOKEN_NOT_VALID : textOf(failure);
        return throwError(() => text);
      }),
    );
  }

  private rejected(failure: HttpErrorResponse, owner: CrmConnection, signIn: AuthRecord): void {
    if (failure.status === 401) this.toasts.show(messageOf(failure), 'danger');
    if (failure.status === 401 || isTokenRefused(failure)) {
      void this.session.dropSignIn(owner, signIn);
    }
  }
}

export const requestLayer: HttpInterceptorFn = (request, next) =>
  inject(Interceptor).intercept(request, next);
