/*
 * Runs the real service against a mocked HTTP backend and a phone in memory. An answer without
 * figures must fail, show a toast and leave the storage empty, so that figures kept earlier aren't
 * overwritten by it.
 */
import { provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { firstValueFrom } from 'rxjs';
import { PhoneInMemory } from '../../../testing/phone-fakes';
import { TavToastService } from '../../core/toast.service';
import { DashboardApiService } from './dashboard-api.service';

it.each([
  [null, ''],
  [{}, ''],
  [[], ''],
  [{ status: 0, message: 'Closed' }, 'Closed'],
])('takes %j for no figures', async (answer, message) => {
  const phone = new PhoneInMemory();
  const show = vi.fn();
  TestBed.configureTestingModule({
    providers: [
      ...phone.providers,
      provideHttpClient(),
      provideHttpClientTesting(),
      provideTranslateService(),
      { provide: TavToastService, useValue: { show } },
    ],
  });
  // Subscribes at once, so the request is already out when expectOne looks for it. The promise is
  // awaited after the flush, as it can't settle before.
  const figures = firstValueFrom(TestBed.inject(DashboardApiService).get());
  TestBed.inject(HttpTestingController).expectOne('/vandrix/v2/dashboard').flush(answer);
  await expect(figures).rejects.toThrow();
  expect(show).toHaveBeenCalledWith(message, 'danger');
  expect(phone.stored.size).toBe(0);
});
