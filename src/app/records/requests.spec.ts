/*
 * Checks what the user is told about requests: the toast after a save, and the toast after a
 * search that fails. Real services run against Angular's HTTP testing backend, with only the toast
 * service replaced by a mock.
 */
import { HttpTestingController } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { of } from 'rxjs';
import { requestProviders } from '../../testing/requests';
import { TavToastService } from '../core/toast.service';
import { type ApiResult, RecordApiService } from './record-api.service';
import { Saving } from './saving';

class Calls extends RecordApiService<object> {
  constructor() {
    super({ name: 'calls' });
  }
}

/**
 * Shared by all tests here, so its calls must be cleared before each one or the counts would add
 * up.
 */
const show = vi.fn();

beforeEach(() => {
  show.mockClear();
  TestBed.configureTestingModule({
    providers: [...requestProviders, { provide: TavToastService, useValue: { show } }],
  });
});

it.each([
  [true, 'success'],
  [1, 'success'],
  ['1', 'success'],
  [false, 'danger'],
  [0, 'danger'],
  ['0', 'danger'],
  [undefined, 'danger'],
])('takes the status %j for %s', async (status, colour) => {
  // Saving calls inject in its field initializers, so it can be constructed only in an injection
  // context.
  const saving = TestBed.runInInjectionContext(() => new Saving());
  const answer = await saving.run(of({ status, message: 'Said' } as ApiResult));
  expect(show).toHaveBeenCalledExactlyOnceWith('Said', colour);
  expect(!!answer).toBe(colour === 'success');
});

it.each([
  [undefined, 1],
  [true, 0],
])('tells of a search that is quiet (%s) and fails %i times', (isQuiet, times) => {
  const failed = vi.fn();
  const calls = TestBed.runInInjectionContext(() => new Calls());
  // Subscribing is what sends the request; expectOne would find none before it.
  calls.search({ isQuiet }).subscribe({ error: failed });
  const request = TestBed.inject(HttpTestingController).expectOne(() => true);
  request.flush(null, { status: 403, statusText: 'Forbidden' });
  // The error reaches the subscriber either way; being quiet only spares the user the toast.
  expect(failed).toHaveBeenCalledOnce();
  expect(show).toHaveBeenCalledTimes(times);
});
