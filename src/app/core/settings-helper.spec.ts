import { TestBed } from '@angular/core/testing';
import { of, Subject, throwError } from 'rxjs';
import { AuthenticationService } from './authentication.service';
import { CommonApiService } from './common-api.service';
import { type CrmSettings, SettingsHelper } from './settings-helper';
import { StorageService } from './storage.service';
import { UpdateService } from './update.service';

it.each([
  ['313', true, false],
  [293, false, true],
  [undefined, false, false],
  ['', false, false],
])('a CRM of version %s reaches 294: %s, and is below it: %s', (version, reaches, isBelow) => {
  TestBed.configureTestingModule({
    providers: [CommonApiService, AuthenticationService, UpdateService].map((provide) => ({
      provide,
      useValue: {},
    })),
  });
  const helper = TestBed.inject(SettingsHelper);
  helper.settings.next({ orvane_current_version: version });
  expect([helper.reaches(294), helper.isBelow(294)]).toEqual([reaches, isBelow]);
});

it('asks for settings until it has them, for those of each installation, and remembers how each writes', async () => {
  const known = { localization: { dateformat: 'd.m.Y' } };
  const settings = vi.fn();
  const session = { BASE_URL: 'https://north.test', IDENTIFIER: 'north' };
  const stored = new Map<string, unknown>();
  const storage = {
    getRecent: (key: string) => stored.get(key),
    getObject: () => Promise.resolve(null),
    setObject: (key: string, value: unknown) => stored.set(key, value),
  };
  TestBed.configureTestingModule({
    providers: [
      { provide: CommonApiService, useValue: { settings } },
      { provide: AuthenticationService, useValue: session },
      { provide: StorageService, useValue: storage },
      { provide: UpdateService, useValue: { checkModuleUpdate: () => undefined } },
    ],
  });
  const helper = TestBed.inject(SettingsHelper);

  settings.mockReturnValue(throwError(() => 'Offline'));
  expect(await helper.settled()).toBe(false);
  for (const wrong of [null, {}, [], { status: false, message: 'No' }]) {
    settings.mockReturnValue(of(wrong));
    expect(await helper.settled()).toBe(false);
    expect(helper.current()).toBeNull();
  }
  settings.mockReturnValue(of(known));
  expect(await Promise.all([helper.settled(), helper.settled()])).toEqual([true, true]);
  expect(await helper.settled()).toBe(true);
  expect(settings).toHaveBeenCalledTimes(6);

  const late = new Subject<CrmSettings>();
  settings.mockReturnValue(late);
  helper.get();
  Object.assign(session, { BASE_URL: 'https://south.test', IDENTIFIER: 'south' });
  settings.mockReturnValue(of(null));
  expect(await helper.settled()).toBe(false);
  expect(helper.current()).toBeNull();
  late.next({ secret_key: 'of the north' });
  await new Promise((done) => setTimeout(done));
  expect(helper.current()).toBeNull();
  expect(helper.formats()).toBeNull();

  Object.assign(session, { BASE_URL: 'https://north.test', IDENTIFIER: 'north' });
  expect(await helper.settled()).toBe(false);
  expect(helper.formats()).toMatchObject(known);
});
