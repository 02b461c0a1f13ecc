import { computed, inject, type Signal } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import {
  catchError,
  concat,
  filter,
  firstValueFrom,
  type MonoTypeOperatorFunction,
  type Observable,
  of,
  retry,
  switchMap,
  take,
} from 'rxjs';
import { Network } from '../phone/network';

/** The answer, or nothing when there was none. By then the service has told the user. */
export const answerTo = <A>(request: Observable<A>): Promise<A | undefined> =>
  firstValueFrom(request).catch(() => undefined);

const returnOfNetwork = () => inject(Network).changes.pipe(filter((isConnected) => isConnected));

/** Has something read anew when the network returns, if there was none to read it with. */
export class Overdue {
  private readonly network = inject(Network);
  private isDue = false;

  constructor(read: () => unknown) {
    this.network.changes
      .pipe(
        filter((isConnected) => isConnected && this.isDue),
        takeUntilDestroyed(),
      )
      .subscribe(() => {
        this.isDue = false;
        read();
      });
  }

  /** What the reading brought. The server's refusals stand: asked again, it would only repeat them. */
  async note(answer: unknown): Promise<void> {
    this.isDue = answer === undefined && !(await this.network.isConnected());
  }
}

/** What can't be had is asked for again when the network returns, as the record is. */
export function untilAnswered<T>(): MonoTypeOperatorFunction<T> {
  const returns = returnOfNetwork();
  return retry({ delay: () => returns });
}

/** As `untilAnswered`, for whoever shows that something is on its way: what failed is no longer. */
export function emptyUntilAnswered<T>(): MonoTypeOperatorFunction<readonly T[]> {
  const returns = returnOfNetwork();
  return catchError((_, again) =>
    concat(
      of([]),
      returns.pipe(
        take(1),
        switchMap(() => again),
      ),
    ),
  );
}

/** Nothing until it has arrived. */
export function arriving<T>(request: Observable<T>): Signal<T | undefined> {
  return toSignal(request.pipe(untilAnswered()));
}

/** What is offered to choose from. */
export function offered<T>(request: Observable<readonly T[]>): Signal<readonly T[]> {
  const arrived = arriving(request);
  return computed(() => arrived() ?? []);
}
