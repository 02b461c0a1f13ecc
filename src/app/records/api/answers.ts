import { computed, DestroyRef, inject, type Signal, signal } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import {
  catchError,
  concat,
  filter,
  firstValueFrom,
  type MonoTypeOperatorFunction,
  Observable,
  of,
  race,
  retry,
  switchMap,
  take,
  throwIfEmpty,
  timeout,
  timer,
} from 'rxjs';
import { AuthenticationService } from '../../core/authentication.service';
import { Network } from '../../phone/network';
import { tryAgain } from './requests';

/** The answer, or nothing when there was none. By then the service has told the user. */
export const answerTo = <A>(request: Observable<A>): Promise<A | undefined> =>
  firstValueFrom(request).catch(() => undefined);

/** How long somebody waits for news of what they see, before they go on with that. */
const PATIENCE = 3_000;

/** The same, and nothing after that time. */
export const answerInTime = <A>(request: Observable<A>): Promise<A | undefined> =>
  answerTo(request.pipe(timeout(PATIENCE)));

/**
 * Whether something was read so lately that a colleague has hardly changed it since: whoever changes it doesn't wait
 * for another reading.
 */
export const isRecent = (readAt: number): boolean => Date.now() - readAt < 60_000;

/** When a row was read that was handed over to its record's screen. */
export const readTimes = new WeakMap<object, number>();

/** As long as a request may have been under way that set out before the network returned. */
const LATE = 60_000;

/** Before the first of further tries. */
export const PAUSE = 3_000;
/** The most between two tries: to a browser, more than 24 days are no time at all. */
const HOUR = 3_600_000;
/** Before each of the others. */
export const longer = (pause: number) => Math.min(2 * pause, HOUR);
const TRIES = 4;

/** Asks again for what nobody else would tell of. */
export const persistently = <T>(): MonoTypeOperatorFunction<T> =>
  retry({ count: TRIES, delay: (_, tries) => timer(PAUSE * 2 ** (tries - 1)) });

/** Has something read anew when the network returns, or an expired sign-in is renewed, if it was lost without them. */
export class Overdue {
  private readonly network = inject(Network);
  private readonly place = inject(DestroyRef);
  /** The last reading brought nothing. */
  isMissing = false;
  /** The same, to be told in its place, until somebody asks anew or has the network or their sign-in back. */
  readonly isLost = signal(false);
  private isDue = false;
  /** Without it, there is nothing to show. */
  private isAll = false;
  private returned = 0;
  private tries = 0;
  private next?: ReturnType<typeof setTimeout>;

  constructor(
    private readonly read: () => unknown,
    /** From the first reading on, where a screen can't do without: one that fails is repeated, as below. */
    private isAwaited = false,
  ) {
    this.network.changes
      .pipe(
        filter((isConnected) => isConnected),
        takeUntilDestroyed(),
      )
      .subscribe(() => this.goOn(this.isDue));
    inject(AuthenticationService)
      .renewed.pipe(takeUntilDestroyed())
      .subscribe(() => this.goOn(this.isMissing));
    this.place.onDestroy(() => clearTimeout(this.next));
  }

  /**
   * The next reading brings what was just saved. Whoever doesn't see that saves it again, so a reading that
   * fails is repeated, also when there is a network. One that brings all that there is to show is so until there is
   * an answer.
   */
  awaitSaved(isAll = false): void {
    this.isAwaited = true;
    this.isAll ||= isAll;
    this.tries = 0;
  }

  /** What the reading brought. The server's refusals stand: asked again, it would only repeat them. */
  async note(answer: unknown): Promise<void> {
    clearTimeout(this.next);
    this.isMissing = answer === undefined;
    this.isLost.set(this.isMissing);
    this.isAwaited &&= this.isMissing;
    this.isAll &&= this.isMissing;
    this.isDue = answer === undefined && !(await this.network.isConnected());
    if (answer !== undefined || this.isDue || this.place.destroyed) return;
    // Lost with the old network, it has failed in the new one.
    if (Date.now() - this.returned < LATE) this.goOn(true);
    else if (this.isAwaited && (this.isAll || this.tries < TRIES)) {
      const pause = Math.min(PAUSE * 2 ** this.tries++, HOUR);
      this.next = setTimeout(() => tryAgain(() => this.readAnew()), pause);
    }
  }

  private goOn(isDue: boolean): void {
    if (isDue) {
      this.isLost.set(false);
      this.readAnew();
    } else this.returned = Date.now();
  }

  private readAnew(): void {
    this.isDue = false;
    this.returned = 0;
    this.read();
  }
}

/**
 * What can't be had is asked for again when the network returns, as the record is, and now and then meanwhile: a weak
 * one goes without the phone's noticing. So it is when somebody signs in over what they were writing: an expired
 * sign-in gets no answers. It is told once. Whoever shows that something is on its way says what to show `instead`
 * as long as it isn't.
 */
export function untilAnswered<T>(...instead: T[]): MonoTypeOperatorFunction<T> {
  const returns = inject(Network).changes.pipe(filter((isConnected) => isConnected));
  const { renewed } = inject(AuthenticationService);
  return (request) => {
    let pause = PAUSE;
    const repeat = catchError<T, Observable<T>>((_, again) =>
      concat(
        of(...instead),
        race(returns, renewed, timer(pause)).pipe(
          take(1),
          switchMap(() => {
            pause = longer(pause);
            return new Observable<T>((asking) => tryAgain(() => again.subscribe(asking)));
          }),
        ),
      ),
    );
    return request.pipe(throwIfEmpty(), repeat);
  };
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
