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
  switchMap,
  take,
} from 'rxjs';
import { Network } from '../phone/network';

/** The answer, or nothing when there was none. By then the service has told the user. */
export const answerTo = <A>(request: Observable<A>): Promise<A | undefined> =>
  firstValueFrom(request).catch(() => undefined);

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

/**
 * What can't be had is asked for again when the network returns, as the record is. Whoever shows that something
 * is on its way says what to show `instead` as long as it isn't.
 */
export function untilAnswered<T>(...instead: T[]): MonoTypeOperatorFunction<T> {
  const returns = inject(Network).changes.pipe(filter((isConnected) => isConnected));
  return catchError((_, again) =>
    concat(
      of(...instead),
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
