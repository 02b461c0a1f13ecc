/*
 * Checks how lost readings are repeated: by `Overdue` for what a screen reads itself, and by
 * `arriving` for choices held in a signal. The tests set off the causes by hand, through the two
 * subjects for a returned network and a renewed sign-in, and through fake timers for the pauses.
 * Call `begin` before anything is injected, since it sets up the providers. The subjects and spies
 * are shared by all tests, and `begin` resets `read` but not `show`.
 */
import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { defer, EMPTY, of, Subject, throwError } from 'rxjs';
import { AuthenticationService } from '../../core/authentication.service';
import { TavToastService } from '../../core/toast.service';
import { Network } from '../../phone/network';
import { answerTo, arriving, Overdue } from './answers';
import { Requests } from './requests';

let isConnected: boolean;
const changes = new Subject<boolean>();
const renewed = new Subject<void>();
const read = vi.fn();
const show = vi.fn();

function begin(): Overdue {
  // `isConnected` is looked up at the time of the call, so a test can change it after `begin`.
  const network = { changes, isConnected: async () => isConnected };
  TestBed.configureTestingModule({
    providers: [
      provideTranslateService(),
      { provide: Network, useValue: network },
      { provide: AuthenticationService, useValue: { renewed } },
      { provide: TavToastService, useValue: { show } },
    ],
  });
  read.mockReset();
  return TestBed.runInInjectionContext(() => new Overdue(read));
}

it('reads anew what was lost with the network, also when that has returned first', async () => {
  isConnected = false;
  const overdue = begin();
  await overdue.note(undefined);
  expect(read).not.toHaveBeenCalled();
  isConnected = true;
  changes.next(true);
  expect(read).toHaveBeenCalledTimes(1);

  // The server refuses: that stands.
  await overdue.note(undefined);
  expect(read).toHaveBeenCalledTimes(1);

  // Nothing is due at this moment, so `Overdue` just remembers when the network returned. The
  // failure noted next falls within a minute of that and is read anew at once. That uses up the
  // remembered time, so the one after it stands.
  changes.next(true);
  await overdue.note(undefined);
  expect(read).toHaveBeenCalledTimes(2);
  await overdue.note(undefined);
  expect(read).toHaveBeenCalledTimes(2);
});

it('reads anew what an expired sign-in got no answer to, once it is renewed', async () => {
  isConnected = true;
  const overdue = begin();
  // With a network, this failure isn't due when one returns, but it still counts as missing, and
  // that is what a renewed sign-in goes by.
  await overdue.note(undefined);
  expect(read).not.toHaveBeenCalled();
  renewed.next();
  expect(read).toHaveBeenCalledTimes(1);
  await overdue.note([]);
  renewed.next();
  expect(read).toHaveBeenCalledTimes(1);
});

it('repeats a reading that fails to bring what was just saved', async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  isConnected = true;
  const overdue = begin();
  await overdue.note(undefined);
  await vi.runAllTimersAsync();
  expect(read).not.toHaveBeenCalled();

  overdue.awaitSaved();
  await overdue.note(undefined);
  await vi.runAllTimersAsync();
  expect(read).toHaveBeenCalledTimes(1);
  // Somebody has pulled at the list meanwhile.
  await overdue.note(undefined);
  // An answer cancels the pending repeat and ends the waiting for what was saved, so the failure
  // after it starts no timer.
  await overdue.note([]);
  await overdue.note(undefined);
  await vi.runAllTimersAsync();
  expect(read).toHaveBeenCalledTimes(1);

  // It ends with a server that stays out of order, and with the screen.
  overdue.awaitSaved();
  // Now each repeat fails as well. The pauses are 3, 6, 12 and 24 seconds, and these four readings
  // with the one before make five.
  read.mockImplementation(() => overdue.note(undefined));
  await overdue.note(undefined);
  await vi.runAllTimersAsync();
  expect(read).toHaveBeenCalledTimes(5);
  overdue.awaitSaved();
  await overdue.note(undefined);
  // Destroys the context while a repeat is pending, which has to clear its timer.
  TestBed.resetTestingModule();
  await vi.runAllTimersAsync();
  expect(read).toHaveBeenCalledTimes(5);
});

it('asks until there is an answer for all that there is to show', async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  isConnected = true;
  const overdue = begin();
  overdue.awaitSaved(true);
  // The count includes the call under way, so the ninth reading brings the answer. That is well
  // past the four repeats at which it would end without `true`.
  read.mockImplementation(() => overdue.note(read.mock.calls.length < 9 ? undefined : []));
  await overdue.note(undefined);
  await vi.runAllTimersAsync();
  expect(read).toHaveBeenCalledTimes(9);
});

it('says once that what was saved could not be read, however often it is tried', async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  isConnected = true;
  const overdue = begin();
  const requests = TestBed.inject(Requests);
  const ask = () => answerTo(requests.ask(throwError(() => 'Forbidden')));
  read.mockImplementation(() => ask().then((answer) => overdue.note(answer)));
  overdue.awaitSaved();
  // The first reading, followed by four repeats. All five fail, but the repeats run within
  // `tryAgain` and show no further message.
  read();
  await vi.runAllTimersAsync();
  expect(read).toHaveBeenCalledTimes(5);
  expect(show).toHaveBeenCalledTimes(1);
  // Whatever somebody asks for then is told again.
  await ask();
  expect(show).toHaveBeenCalledTimes(2);
});

it('asks again for choices that a weak network has lost, and tells of it once', async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  begin();
  // The test before has left its calls on this spy.
  show.mockReset();
  let tries = 0;
  // `defer` runs anew for each subscription, so every try counts. They come at 0, 3, 9 and 21
  // seconds, and the fourth succeeds within the minute below.
  const request = defer(() => (++tries < 4 ? throwError(() => 'No answer') : of(['euro'])));
  const choices = TestBed.runInInjectionContext(() =>
    arriving(TestBed.inject(Requests).ask(request)),
  );
  await vi.advanceTimersByTimeAsync(60_000);
  expect(choices()).toEqual(['euro']);
  expect(show).toHaveBeenCalledTimes(1);
});

it('asks for them once an hour, however long they fail', async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  begin();
  TestBed.runInInjectionContext(() => arriving(throwError(() => 'Forbidden')));
  // The pause doubles from 3 seconds and would pass an hour at the twelfth. Thirty rounds also go
  // beyond the twenty-first, which without that limit would be 3,145,728,000 ms, more than a
  // browser's timer can hold.
  for (let tries = 0; tries < 30; tries++) await vi.advanceTimersToNextTimerAsync();
  const before = Date.now();
  await vi.advanceTimersToNextTimerAsync();
  expect(Date.now() - before).toBe(3_600_000);
});

it('asks again for choices that an expired sign-in got no answer to, once it is renewed', async () => {
  begin();
  let isExpired = true;
  // An expired sign-in completes without a value and without an error. `arriving` has to turn that
  // into a failure, or it would never ask again.
  const request = defer(() => (isExpired ? EMPTY : of(['euro'])));
  const choices = TestBed.runInInjectionContext(() => arriving(request));
  expect(choices()).toBeUndefined();
  isExpired = false;
  renewed.next();
  expect(choices()).toEqual(['euro']);
});
