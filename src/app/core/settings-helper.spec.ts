/*
 * Drives SettingsHelper with fakes for the CRM, session, storage and toasts, and checks what it
 * knows and what it remembers. `settings` decides how a request is answered: at once, with an
 * error, or later through a Subject. `active` switches the installation. Each test calls `begin`
 * before it sets an answer, since that resets the mocks.
 */
import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { of, Subject, throwError } from 'rxjs';
import { AuthenticationService } from './authentication.service';
import { CommonApiService } from './common-api.service';
import { type CrmSettings, SettingsHelper } from './settings-helper';
import { StorageService } from './storage.service';
import { TavToastService } from './toast.service';
import { UpdateService } from './update.service';

const known = { localization: { dateformat: 'd.m.Y' } };
const settings = vi.fn();
const show = vi.fn();
const active = signal('north');
/**
 * `begin` doesn't empty this, so formats that one test has stored are still there in the next.
 */
const stored = new Map<string, unknown>();

function begin(): SettingsHelper {
  settings.mockReset();
  show.mockReset();
  active.set('north');
  const session = {
    // Getters that read the signal let the helper's computed values follow `active.set`; plain
    // values would leave them at north.
    get BASE_URL() {
      return `https://${active()}.test`;
    },
    get IDENTIFIER() {
      return active();
    },
  };
  const storage = {
    getObject: async (key: string) => stored.get(key) ?? null,
    setObject: (key: string, value: unknown) => stored.set(key, value),
  };
  TestBed.configureTestingModule({
    providers: [
      { provide: CommonApiService, useValue: { settings } },
      { provide: AuthenticationService, useValue: session },
      { provide: StorageService, useValue: storage },
      { provide: TavToastService, useValue: { show } },
      { provide: UpdateService, useValue: { checkModuleUpdate: () => undefined } },
    ],
  });
  return TestBed.inject(SettingsHelper);
}

// An empty version has to become NaN, which is neither at least 294 nor below it. Number('') would
// be 0 and count as below.
it.each([
  ['313', true, false],
  [293, false, true],
  [undefined, false, false],
  ['', false, false],
])(
  'a CRM of version %s reaches 294: %s, and is below it: %s',
  async (version, reaches, isBelow) => {
    const helper = begin();
    settings.mockReturnValue(of({ ...known, orvane_current_version: version }));
    await helper.settled();
    expect([helper.reaches(294), helper.isBelow(294)]).toEqual([reaches, isBelow]);
  },
);

it('asks for settings until it has them', async () => {
  const helper = begin();
  settings.mockReturnValue(throwError(() => 'Offline'));
  expect(await helper.settled()).toBe(false);
  for (const wrong of [null, {}, [], { status: false, message: 'No' }]) {
    settings.mockReturnValue(of(wrong));
    expect(await helper.settled()).toBe(false);
    expect(helper.current()).toBeNull();
  }
  expect(show).not.toHaveBeenCalled();
  // Whoever begins to write could not tell why that can't be saved.
  expect(await helper.settled(true)).toBe(false);
  expect(show).toHaveBeenCalledWith('No', 'danger');
  settings.mockReturnValue(of(known));
  // The second call finds the request of the first under way and shares its answer.
  expect(await Promise.all([helper.settled(), helper.settled()])).toEqual([true, true]);
  expect(await helper.settled()).toBe(true);
  // One call offline, four with wrong answers, one for the writer and one shared by the pair make
  // 7; the last `settled` asks nothing, as the settings are known.
  expect(settings).toHaveBeenCalledTimes(7);
});

it('keeps the settings of each installation apart, and remembers how each writes', async () => {
  stored.set('south-formats', { localization: { dateformat: 'm/d/Y' } });
  const helper = begin();
  settings.mockReturnValue(of(known));
  await helper.settled();

  const late = new Subject<CrmSettings>();
  settings.mockReturnValue(late);
  helper.get();
  active.set('south');
  expect(helper.current()).toBeNull();
  expect(helper.formats()).toBeNull();
  // The open request belongs to north, so `settled` doesn't wait for it but asks again for south.
  settings.mockReturnValue(of(null));
  expect(await helper.settled()).toBe(false);
  late.next({ secret_key: 'of the north' });
  // An effect reads the stored formats of south asynchronously, so they aren't there right after
  // the switch.
  await vi.waitUntil(() => helper.formats());
  expect(helper.formats()).toEqual(stored.get('south-formats'));
  expect(helper.current()).toBeNull();

  active.set('north');
  expect(helper.formats()).toMatchObject(known);
  expect(stored.get('north-formats')).toMatchObject(known);
});

it('has them read anew for whoever begins to write, and goes on with the old ones on a weak network', async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const helper = begin();
  settings.mockReturnValue(of(known));
  await helper.settled();

  const slow = new Subject<CrmSettings>();
  settings.mockReturnValue(slow);
  const reading = Promise.withResolvers<void>();
  const isSettled = vi.fn();
  void helper.settled(true, reading.promise).then(isSettled);
  // With the record still loading, the wait has no end of its own; the 1000 ms of grace only start
  // once `reading` resolves.
  await vi.advanceTimersByTimeAsync(30_000);
  expect(isSettled).not.toHaveBeenCalled();
  reading.resolve();
  await vi.advanceTimersByTimeAsync(1000);
  expect(isSettled).toHaveBeenCalledWith(true);

  const news = { localization: { dateformat: 'Y-m-d' } };
  settings.mockReturnValue(of(news));
  expect(await helper.settled(true)).toBe(true);
  // What was asked for earlier is older, also when it comes later.
  slow.next(known);
  // Lets the late answer run through its promises first; otherwise the check would pass before it
  // had been handled. It is turn 2, and turn 3 has been answered.
  await vi.advanceTimersByTimeAsync(0);
  expect(helper.formats()).toEqual(news);
});
