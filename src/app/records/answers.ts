import { type Signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { catchError, firstValueFrom, type Observable, of } from 'rxjs';

/** The answer, or nothing when there was none. By then the service has told the user. */
export const answerTo = <A>(request: Observable<A>): Promise<A | undefined> =>
  firstValueFrom(request).catch(() => undefined);

/** What is offered to choose from: nothing until it has arrived, nor when it can't be had. */
export const offered = <T>(request: Observable<readonly T[]>): Signal<readonly T[]> =>
  toSignal(request.pipe(catchError(() => of([]))), { initialValue: [] });
