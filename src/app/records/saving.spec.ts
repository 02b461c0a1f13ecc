/*
 * Runs one save for each status in the table and checks the toast's colour along with whether run
 * hands back the answer.
 */
import { TestBed } from '@angular/core/testing';
import { of } from 'rxjs';
import { requestProviders } from '../../testing/requests';
import { TavToastService } from '../core/toast.service';
import type { ApiResult } from './record-api.service';
import { Saving } from './saving';

it.each([
  [true, 'success'],
  [1, 'success'],
  ['1', 'success'],
  [false, 'danger'],
  [0, 'danger'],
  ['0', 'danger'],
  [undefined, 'danger'],
])('takes the status %j for %s', async (status, colour) => {
  // A new mock for each case, so the count of calls starts at zero.
  const show = vi.fn();
  TestBed.configureTestingModule({
    providers: [...requestProviders, { provide: TavToastService, useValue: { show } }],
  });
  const saving = TestBed.runInInjectionContext(() => new Saving());
  const answer = await saving.run(of({ status, message: 'Said' } as ApiResult));
  expect(show).toHaveBeenCalledExactlyOnceWith('Said', colour);
  // An answer comes back only with a 'success' toast; after 'danger' it is undefined.
  expect(!!answer).toBe(colour === 'success');
});
