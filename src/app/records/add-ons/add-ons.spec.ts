/*
 * Runs the add-on service against a phone kept in memory and a server whose answers are given by
 * hand, so that they can arrive in another order than they were asked for. The tests cover the
 * address that is built, names that are turned away before a request, and which answers reach the
 * phone's storage. The last one checks titles and needs none of this.
 */
import { provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { AuthenticationService } from '../../core/authentication.service';
import { TavToastService } from '../../core/toast.service';
import { PhoneInMemory } from '../../../testing/phone-fakes';
import type { ListQuery } from '../api/record-api.service';
import { CustomApiService } from './custom-api.service';
import { titleOf } from './title-of';

describe('the way to add-on modules', () => {
  let phone: PhoneInMemory;
  let api: CustomApiService;
  let server: HttpTestingController;
  const session = { IDENTIFIER: 'north', BASE_URL: 'https://north.test' };

  beforeEach(() => {
    phone = new PhoneInMemory();
    TestBed.configureTestingModule({
      providers: [
        ...phone.providers,
        provideHttpClient(),
        provideHttpClientTesting(),
        provideTranslateService(),
        { provide: AuthenticationService, useValue: session },
        { provide: TavToastService, useValue: { show: vi.fn() } },
      ],
    });
    api = TestBed.inject(CustomApiService);
    server = TestBed.inject(HttpTestingController);
  });

  // HttpClient sends nothing until somebody subscribes, so this does it at once. The spy it
  // returns tells whether the request ended in an error.
  const ask = (module: string, endpoint: string, query: ListQuery = {}) => {
    const failed = vi.fn();
    api.get(module, endpoint, query).subscribe({ error: failed });
    return failed;
  };

  it('keeps each name within its own part of the address', () => {
    ask('a/b', 'c?d#e');
    const { request } = server.expectOne(() => true);
    expect(request.url).toMatch(/^\/vandrix\/v3\/custom_api\/a%2Fb\/c%3Fd%23e\?search=&/);
  });

  it.each([
    ['..', 'customers'],
    ['module', '.'],
  ])('asks nothing for %s/%s', (module, endpoint) => {
    // Encoding wouldn't help here: `encodeURIComponent` leaves dots as they are, so these names
    // have to be refused before an address is made of them.
    expect(ask(module, endpoint)).toHaveBeenCalled();
    server.expectNone(() => true);
  });

  it('stores the page that a list has opened with last, and no refusal', () => {
    ask('ai', 'calls', { isStored: true });
    ask('ai', 'calls', { isStored: true });
    const [first, last] = server.match(() => true);
    // The later request is answered first. When the older one then brings id 1, it is no longer
    // the latest of its key, and id 2 stays stored.
    last!.flush([{ id: 2, password: 'x' }]);
    first!.flush([{ id: 1 }]);
    ask('ai', 'calls', { isStored: true });
    // This refusal belongs to the latest request and was to be stored, so nothing but the check
    // for refusals keeps it from replacing the page.
    server.expectOne(() => true).flush({ status: false, message: 'Nothing here' });
    // The next page, a search, or the calls with one lead.
    ask('ai', 'calls', { isStored: false });
    server.expectOne(() => true).flush([{ id: 3 }]);
    expect([...phone.stored]).toEqual([['north-custom_api-ai-calls', [{ id: 2 }]]]);
  });
});

// Just the first underscore becomes a space, so "QUICK-quotes_of_2026" keeps its second one.
// Hyphens and underscores still separate words: "quick", "quotes" and "of" get their capitals one
// by one.
it.each([
  ['call_logs', 'Call Logs'],
  ['QUICK-quotes_of_2026', 'Quick-Quotes Of_2026'],
])('titles %s as %s', (endpoint, title) => {
  expect(titleOf(endpoint)).toBe(title);
});
