/*
 * Checks when a shared list is fetched, dropped and fetched again. Each test sets `answer`, calls
 * use() and lets the pending promises finish; the signal it was given then shows what has arrived.
 * Setting `auth` changes the token that the lookup compares, and the two subjects set off a new
 * attempt after a failure. The last two tests run on fake timers, because there the lookup's own
 * pause decides.
 */
import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { EMPTY, type Observable, of, Subject, throwError } from 'rxjs';
import { AuthenticationService } from '../../core/authentication.service';
import { Network } from '../../phone/network';
import { Lookup } from './lookup';

describe('a list that screens share', () => {
  const auth = signal({ token: 'ann' });
  // Lookups of earlier tests still listen to this subject; they stay quiet because their last read
  // succeeded.
  const network = { changes: new Subject<boolean>() };
  const renewed = new Subject<void>();
  const settle = () => new Promise((done) => setTimeout(done));
  let answer: Observable<string[]>;
  let lookup: Lookup<string>;

  beforeEach(() => {
    auth.set({ token: 'ann' });
    const session = {
      get auth() {
        return auth();
      },
      isAuthenticated: { value: true },
      renewed,
    };
    TestBed.configureTestingModule({
      providers: [
        { provide: AuthenticationService, useValue: session },
        { provide: Network, useValue: network },
      ],
    });
    // The function reads `answer` at each fetch, so a test can change it between two attempts.
    lookup = TestBed.runInInjectionContext(() => new Lookup<string>(() => answer));
  });

  it('is read anew for the next person, also when the last one left before it came', async () => {
    answer = of(['of Ann']);
    expect(lookup.use()()).toEqual([]);
    await settle();
    expect(lookup.use()()).toEqual(['of Ann']);

    answer = EMPTY;
    auth.set({ token: 'bea' });
    // The changed token empties the list before use() returns, so Ann's entries don't show while
    // Bea's are on their way.
    expect(lookup.use()()).toEqual([]);
    await settle();

    answer = of(['of Cem']);
    auth.set({ token: 'cem' });
    lookup.use();
    await settle();
    expect(lookup.use()()).toEqual(['of Cem']);
  });

  it('comes to the screens that lack it when the network returns', async () => {
    answer = throwError(() => 'No internet connection');
    const shown = lookup.use();
    await settle();
    answer = of(['euro']);
    network.changes.next(true);
    await settle();
    expect(shown()).toEqual(['euro']);
  });

  it('comes to them when somebody renews the sign-in that had expired', async () => {
    answer = EMPTY;
    const shown = lookup.use();
    await settle();
    answer = of(['euro']);
    // A new token alone fetches nothing, as the lookup compares tokens in use(); the event after
    // it leads there.
    auth.set({ token: 'ann, anew' });
    renewed.next();
    await settle();
    expect(shown()).toEqual(['euro']);
  });

  it('comes to them also when the phone has not noticed that the network was gone', async () => {
    vi.useFakeTimers();
    onTestFinished(() => void vi.useRealTimers());
    answer = throwError(() => 'No answer');
    const shown = lookup.use();
    await vi.advanceTimersByTimeAsync(10_000);
    answer = of(['euro']);
    await vi.advanceTimersByTimeAsync(20_000);
    expect(shown()).toEqual(['euro']);
  });

  it('is asked for once an hour, however long it fails', async () => {
    vi.useFakeTimers();
    onTestFinished(() => void vi.useRealTimers());
    answer = throwError(() => 'Forbidden');
    lookup.use();
    for (let tries = 0; tries < 30; tries++) await vi.advanceTimersToNextTimerAsync();
    const before = Date.now();
    await vi.advanceTimersToNextTimerAsync();
    expect(Date.now() - before).toBe(3_600_000);
    network.changes.next(true);
    await vi.advanceTimersByTimeAsync(0);
    // The network's return asks at once and fails again. That clears the hourly timer before
    // setting another, so one is left, not two.
    expect(vi.getTimerCount()).toBe(1);
  });
});
