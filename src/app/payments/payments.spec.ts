/*
 * Checks that a failed search reaches its caller whether quiet or not, while the toast is shown
 * only when it isn't quiet.
 */
import { HttpTestingController } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { TavToastService } from '../core/toast.service';
import { requestProviders } from '../../testing/requests';
import { PaymentApiService } from './payment-api.service';

it.each([
  [undefined, 1],
  [true, 0],
])('a search that is quiet (%s) and fails is told %i times', (isQuiet, times) => {
  const show = vi.fn();
  TestBed.configureTestingModule({
    providers: [...requestProviders, { provide: TavToastService, useValue: { show } }],
  });
  const failed = vi.fn();
  // HttpClient sends a request only once someone subscribes, so this comes before expectOne, which
  // would otherwise find none.
  TestBed.inject(PaymentApiService).search({ isQuiet }).subscribe({ error: failed });
  const request = TestBed.inject(HttpTestingController).expectOne(() => true);
  request.flush(null, { status: 403, statusText: 'Forbidden' });
  expect(failed).toHaveBeenCalledOnce();
  expect(show).toHaveBeenCalledTimes(times);
});
