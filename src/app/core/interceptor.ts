import {
  HttpErrorResponse,
  type HttpEvent,
  type HttpHandlerFn,
  type HttpInterceptorFn,
  type HttpRequest,
  HttpResponse,
} from '@angular/common/http';
import { inject, Injectable } from '@angular/core';
import {
  catchError,
  EMPTY,
  filter,
  from,
  map,
  type Observable,
  of,
  switchMap,
  throwError,
  timeout,
} from 'rxjs';
import { environment } from '../../environment';
import { Network } from '../phone/network';
import { isAbsolute, liesUnder, pathOf } from './addresses';
import { AuthenticationService } from './authentication.service';
import type { CrmConnection } from './connections';
import { sendAppEvent } from './events';
import { mayHaveAdded, messageOf } from './failures';
import { LanguageService } from './language.service';
import { asMeant } from './php-answers';
import { type AuthRecord, SignIns } from './sign-ins';
import { type TextKey, Texts } from './texts';
import { TavToastService } from './toast.service';

const TOKEN_NOT_VALID = 'Token Not Valid';
const NO_DATA = 'No data were found';

/** How long a server may be silent; longer when it has files to take in. */
const PATIENCE = 60_000;

const FAILURES: Record<number, TextKey> = {
  0: 'request_failed_connection',
  400: 'request_failed_bad_request',
  403: 'request_failed_forbidden',
  404: 'request_failed_not_found',
  405: 'request_failed_method',
  500: 'request_failed_server',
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

const isTokenRefused = (failure: HttpErrorResponse): boolean =>
  failure.status === 404 && messageOf(failure) === TOKEN_NOT_VALID;

const isSignInRefused = (failure: HttpErrorResponse): boolean =>
  failure.status === 401 || isTokenRefused(failure);

/** Some servers call it a failure that a list is empty. It is an answer like any other, but no file. */
const isEmptyList = ({ responseType }: HttpRequest<unknown>, failure: HttpErrorResponse): boolean =>
  responseType === 'json' && failure.status === 404 && messageOf(failure) === NO_DATA;

const carriesFiles = ({ body }: HttpRequest<unknown>): boolean =>
  body instanceof FormData && [...body.values()].some((value) => value instanceof Blob);

const readAsMeant = (event: HttpEvent<unknown>): HttpEvent<unknown> =>
  event instanceof HttpResponse ? event.clone({ body: asMeant(event.body) }) : event;

/** What the server says in place of a file arrives as a file, too. */
async function readInside(failure: HttpErrorResponse): Promise<never> {
  const { headers, status, statusText, url } = failure;
  const error: unknown = await (failure.error as Blob)
    .text()
    .then(JSON.parse)
    .catch(() => null);
  throw new HttpErrorResponse({ error, headers, status, statusText, url: url ?? undefined });
}

/** A server that falls silent counts as one that can't be reached. A file on its way here is a sign of life. */
function send(request: HttpRequest<unknown>, next: HttpHandlerFn): Observable<HttpEvent<unknown>> {
  const reportDownloadProgress = request.responseType === 'blob';
  const silence = new HttpErrorResponse({ status: 0, url: request.url });
  return next(request.clone({ reportDownloadProgress })).pipe(
    timeout({
      each: carriesFiles(request) ? 5 * PATIENCE : PATIENCE,
      with: () => throwError(() => silence),
    }),
    catchError((failure: HttpErrorResponse) =>
      failure.error instanceof Blob ? readInside(failure) : throwError(() => failure),
    ),
  );
}

/** Sends every request to the active installation, signed, and turns failures into messages. */
@Injectable({ providedIn: 'root' })
export class Interceptor {
  private readonly network = inject(Network);
  private readonly signIns = inject(SignIns);
  private readonly session = inject(AuthenticationService);
  private readonly toasts = inject(TavToastService);
  private readonly language = inject(LanguageService);
  private readonly texts = inject(Texts);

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
    // Read before anything is waited for: a request belongs to the installation that is active when it is
    // made, wherever the user goes meanwhile.
    const active = this.session.active() ?? (await this.session.ready.then(this.session.active));
    if (!(await this.network.isConnected())) return this.fail('no_internet_connection');

    const url = isAbsolute(request.url) ? request.url : (active?.url ?? '') + request.url;
    const addressed = request.clone({ url });
    const path = pathOf(url);
    if (liesUnder(url, environment.assistantUrl)) return send(addressed, next);
    if (UNSIGNED.some((test) => test.test(path))) {
      return send(addressed, next).pipe(map(readAsMeant));
    }
    const signIn = active && liesUnder(url, active.url) ? await this.signIns.of(active) : undefined;
    if (active && signIn) {
      const signed = this.addToken(addressed, signIn.token, signIn.key);
      return this.watch(signed, next, active, signIn);
    }
    const isOwn = !!active && liesUnder(url, active.url);
    if (isOwn) void this.session.dropSignIn(active, undefined);
    return send(addressed, next).pipe(
      catchError((failure: HttpErrorResponse) =>
        // Nobody is signed in there, and the sign-in screen is on its way: that says it all.
        isOwn && isSignInRefused(failure) ? EMPTY : this.explain(failure),
      ),
    );
  }

  /** Whoever has signed out meanwhile hears no answer, and leaves none behind. */
  private watch(
    request: HttpRequest<unknown>,
    next: HttpHandlerFn,
    owner: CrmConnection,
    signIn: AuthRecord,
  ): Observable<HttpEvent<unknown>> {
    return send(request, next).pipe(
      catchError((failure: HttpErrorResponse) => {
        if (this.signIns.isOver(signIn)) return EMPTY;
        if (isEmptyList(request, failure)) {
          return of(new HttpResponse({ body: failure.error as unknown }));
        }
        if (failure.status === 401) this.toasts.show(messageOf(failure) ?? '', 'danger');
        if (isSignInRefused(failure)) void this.session.dropSignIn(owner, signIn);
        if (isTokenRefused(failure)) return throwError(() => TOKEN_NOT_VALID);
        if (!mayHaveAdded(request, failure)) return this.explain(failure);
        // Whoever simply tries again may have it twice.
        sendAppEvent('admin:answer_lost');
        return this.fail('request_failed_unanswered');
      }),
      filter(() => !this.signIns.isOver(signIn)),
      map(readAsMeant),
    );
  }

  private explain(failure: HttpErrorResponse): Observable<never> {
    const message = failure.status === 401 && messageOf(failure);
    if (message) return throwError(() => message);
    return this.fail(FAILURES[failure.status] ?? 'request_failed_unknown');
  }

  /** A start may fail before the texts are there. */
  private fail(key: TextKey): Observable<never> {
    return from(this.language.ready).pipe(switchMap(() => throwError(() => this.texts.of(key))));
  }
}

export const requestLayer: HttpInterceptorFn = (request, next) =>
  inject(Interceptor).intercept(request, next);
