import { provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { firstValueFrom, NEVER, type Observable } from 'rxjs';
import { AuthenticationService } from '../app/core/authentication.service';
import { StorageService } from '../app/core/storage.service';
import { Texts } from '../app/core/texts';
import { TavToastService } from '../app/core/toast.service';

/** A service of records needs these to send something. */
export const requestProviders = [
  provideHttpClient(),
  provideHttpClientTesting(),
  {
    provide: AuthenticationService,
    useValue: { BASE_URL: 'https://north.test', renewed: NEVER },
  },
  { provide: StorageService, useValue: {} },
  { provide: TavToastService, useValue: {} },
  { provide: Texts, useValue: { of: (key: string) => key } },
];

/** The parts of a multipart body in their order, or the object of a JSON body. */
export async function bodyOf(request: Observable<unknown>): Promise<unknown> {
  const answered = firstValueFrom(request);
  const sent = TestBed.inject(HttpTestingController).expectOne(() => true);
  sent.flush({ status: true });
  await answered;
  const { body } = sent.request;
  return body instanceof FormData ? [...body].map((part) => part.join('=')) : body;
}
