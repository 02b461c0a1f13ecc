import { inject, Injectable } from '@angular/core';
import {
  catchError,
  defer,
  EMPTY,
  map,
  type MonoTypeOperatorFunction,
  type Observable,
  of,
  switchMap,
  tap,
  throwError,
  throwIfEmpty,
} from 'rxjs';
import { AuthenticationService } from '../../core/authentication.service';
import { Texts } from '../../core/texts';
import { TavToastService } from '../../core/toast.service';
import type { Answer } from '../../core/values';

/** Whether the server has done what it was asked to. PHP may write its true as a number or a text. */
export const isAccepted = (answer: Answer | null | undefined): boolean =>
  !!answer?.status && answer.status !== '0';

let isTriedAgain = false;

/** Asks once more for what nobody is waiting for by now. That it can't be had was told the first time. */
export function tryAgain<R>(read: () => R): R {
  isTriedAgain = true;
  try {
    return read();
  } finally {
    isTriedAgain = false;
  }
}

/** An answer without what was asked for is a failure, told in the server's own words if it has any. */
export const holding = <A>(isWhole: (answer: NoInfer<A>) => boolean): MonoTypeOperatorFunction<A> =>
  switchMap((answer) =>
    isWhole(answer) ? of(answer) : throwError(() => (answer as Answer | null)?.message ?? ''),
  );

/** Requests whose failures the user sees, and whose callers then only tidy up. */
@Injectable({ providedIn: 'root' })
export class Requests {
  private readonly session = inject(AuthenticationService);
  private readonly toasts = inject(TavToastService);
  private readonly texts = inject(Texts);

  /** Once the user has switched to another installation, it isn't sent any more, and no answer gets through. */
  ask<A>(request: Observable<A>, isQuiet = false): Observable<A> {
    const asked = this.session.BASE_URL;
    const isOvertaken = () => asked !== this.session.BASE_URL;
    // Some set out only after something else has come, such as the CRM's settings.
    const isSilent = isQuiet || isTriedAgain;
    return defer(() => {
      const isTold = !isSilent && !isTriedAgain;
      const tell = (text: unknown) =>
        isTold && !isOvertaken() && this.toasts.show(String(text), 'danger');
      // An expired sign-in gets no answer, and the sign-in screen says it all. Veils have to lift all the same.
      return (isOvertaken() ? EMPTY : request).pipe(tap({ error: tell }), throwIfEmpty());
    }).pipe(
      catchError(() => throwError(() => new Error('Shown to the user'))),
      map((answer) => {
        if (isOvertaken()) throw new Error('Another installation is active now');
        return answer;
      }),
    );
  }

  /** The same, and says what the server says to it. */
  askAndTell<A extends Answer | null>(request: Observable<A>): Observable<A> {
    return this.ask(request).pipe(tap((answer) => this.tell(answer)));
  }

  /** What somebody may not see any more are no rows, neither on the screen nor in the store. */
  askForRows<A>(request: Observable<A>, isAskedFor = !isTriedAgain): Observable<A | []> {
    const none: [] = [];
    const forbidden = () => this.texts.of('request_failed_forbidden');
    const allowed = request.pipe(
      catchError((text) => (text === forbidden() ? of(none) : throwError(() => text))),
    );
    return this.ask(allowed).pipe(
      tap((rows) => isAskedFor && rows === none && this.tell({ message: forbidden() })),
    );
  }

  /** Whatever is no acceptance is a failure; one without words gets the toast's own. */
  tell(answer: Answer | null): void {
    const isTaken = isAccepted(answer);
    const message = answer?.message ?? '';
    if (message || !isTaken) this.toasts.show(message, isTaken ? 'success' : 'danger');
  }
}
