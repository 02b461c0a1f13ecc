/*
 * Checks what the user is told, and what the caller gets, when requests succeed, are refused, get
 * no answer or come too late. The real Requests runs here, reached directly or through a record
 * service, Saving or the staff choices, while the toast's `show` is a mock that counts the
 * messages. Where a test overrides HttpClient, it does so before it injects anything, since
 * TestBed takes no overrides after that.
 */
import { HttpClient } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { defer, EMPTY, firstValueFrom, lastValueFrom, of, throwError } from 'rxjs';
import { requestProviders } from '../../../testing/requests';
import { AuthenticationService } from '../../core/authentication.service';
import { TavToastService } from '../../core/toast.service';
import { answerTo } from './answers';
import { type ApiResult, RecordApiService } from './record-api.service';
import { Requests } from './requests';
import { Saving } from '../editor/saving';
import { StaffChoices } from '../fields/staff-choices.service';

class Calls extends RecordApiService<object> {
  constructor() {
    super({ name: 'calls' });
  }
}

const show = vi.fn();

beforeEach(() => {
  // The mock outlives a single test, so its calls have to be forgotten before the next one counts
  // them.
  show.mockClear();
  TestBed.configureTestingModule({
    providers: [...requestProviders, { provide: TavToastService, useValue: { show } }],
  });
});

// The text '0' is truthy in JavaScript, so isAccepted has to rule it out by name; a missing status
// counts as a refusal.
it.each([
  [true, 'success'],
  [1, 'success'],
  ['1', 'success'],
  [false, 'danger'],
  [0, 'danger'],
  ['0', 'danger'],
  [undefined, 'danger'],
])('takes the status %j for %s', async (status, colour) => {
  const saving = TestBed.runInInjectionContext(() => new Saving());
  const answer = await saving.run(of({ status, message: 'Said' } as ApiResult));
  expect(show).toHaveBeenCalledExactlyOnceWith('Said', colour);
  expect(!!answer).toBe(colour === 'success');
});

// The number is how many toasts are due. `isStored: false` still marks a list's request, because
// search() checks whether the field is there and not its value.
it.each([
  ['is offered to choose from', {}, 0],
  ['is searched for', { search: 'north' }, 1],
  ['a list asks for', { isStored: false }, 1],
])('finds nothing where somebody may not see what %s', async (_, query, toldTimes) => {
  const get = () => throwError(() => 'request_failed_forbidden');
  TestBed.overrideProvider(HttpClient, { useValue: { get } });
  const calls = TestBed.runInInjectionContext(() => new Calls());
  expect(await firstValueFrom(calls.search(query))).toEqual([]);
  expect(show).toHaveBeenCalledTimes(toldTimes);
});

it('fails without a word where an expired sign-in gets no answer', async () => {
  const answer = TestBed.inject(Requests).ask(EMPTY);
  // With a default value, a stream that merely ends empty would resolve to 'none'. The rejection
  // therefore proves that ask() itself turned the silence into a failure.
  await expect(lastValueFrom(answer, { defaultValue: 'none' })).rejects.toThrow();
  expect(show).not.toHaveBeenCalled();
});

it('offers nobody, and no complaint, where somebody may not see the staff', async () => {
  const get = () => throwError(() => 'request_failed_forbidden');
  TestBed.overrideProvider(HttpClient, { useValue: { get } });
  expect(await firstValueFrom(TestBed.inject(StaffChoices).all())).toEqual([]);
  expect(show).not.toHaveBeenCalled();
});

it('sends nothing that has waited until another installation is the active one', async () => {
  const send = vi.fn(() => of({ status: true }));
  const requests = TestBed.inject(Requests);
  // ask() notes the address now, but defer calls `send` only on subscription, which comes after
  // the switch.
  const madeBefore = requests.ask(defer(send));
  const saving = TestBed.runInInjectionContext(() => new Saving());
  Object.assign(TestBed.inject(AuthenticationService), { BASE_URL: 'https://south.test' });
  expect(await answerTo(madeBefore)).toBeUndefined();
  // This request is made after the switch, so ask() would let it through; it is the older Saving
  // that must hold it back.
  expect(await saving.run(requests.ask(defer(send)))).toBeUndefined();
  expect(send).not.toHaveBeenCalled();
  expect(show).not.toHaveBeenCalled();
});
