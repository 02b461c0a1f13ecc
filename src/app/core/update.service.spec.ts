/*
 * Checks how the update service compares versions, which notice it picks for a module's version,
 * and that a notice waits for the language. The alert controller is a fake whose `create` hands
 * back a plain element with a `present`, so the calls to `create` show what would have appeared.
 */
import { TestBed } from '@angular/core/testing';
import { provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { AlertController } from '@ionic/angular/alert-controller';
import { provideTranslateService } from '@ngx-translate/core';
import { PhoneInMemory } from '../../testing/phone-fakes';
import { LanguageService } from './language.service';
import { UpdateService } from './update.service';

describe('UpdateService', () => {
  const create = vi.fn(async () =>
    Object.assign(document.createElement('div'), { present: async () => undefined }),
  );
  // Stands for the language being loaded; a test that needs a notice from `checkForUpdate` has to
  // resolve it.
  let texts: PromiseWithResolvers<void>;
  let updates: UpdateService;

  beforeEach(() => {
    create.mockClear();
    texts = Promise.withResolvers();
    TestBed.configureTestingModule({
      providers: [
        ...new PhoneInMemory().providers,
        provideHttpClient(),
        provideHttpClientTesting(),
        provideTranslateService(),
        { provide: AlertController, useValue: { create } },
        { provide: LanguageService, useValue: { ready: texts.promise } },
      ],
    });
    updates = TestBed.inject(UpdateService);
  });

  // A missing part makes a version lower, even if the other one has 0 there. "x" parses to NaN,
  // which is neither higher nor lower, and "2b" parses to 2.
  it.each([
    ['3.9.2', '3.10.0', -1],
    ['3.9', '3.9.0', -1],
    ['3.9.0', '3.9', 1],
    ['3.9.x', '3.9.1', 0],
    ['3.9.2b', '3.9.2', 0],
  ])('compares %s with %s: %s', (a, b, result) => {
    expect(updates.version_compare(a, b)).toBe(result);
  });

  // 1.9 as a number is turned into text first. The one with markup has no readable major number,
  // so it gets the milder notice for being shorter than 2.0.0.
  it.each([
    ['1.9.9', 'New Major Module Update'],
    ['2.0', 'New Module update'],
    [1.9, 'New Major Module Update'],
    ['2.0.0', undefined],
    ['3.0.0', undefined],
    ['<img src=x>1', 'New Module update'],
  ])('tells of the module at %s: %s', async (version, header) => {
    updates.checkModuleUpdate({ get_activated: { vandrix: { headers: { version } } } });
    // `checkModuleUpdate` returns nothing to wait for, so a timer lets its pending promises finish
    // first.
    await new Promise((done) => setTimeout(done));
    if (header) expect(create).toHaveBeenCalledWith(expect.objectContaining({ header }));
    else expect(create).not.toHaveBeenCalled();
  });

  it('shows no notice before there are texts for its buttons', async () => {
    const shown = updates.checkForUpdate();
    const [request] = TestBed.inject(HttpTestingController).match(() => true);
    request!.flush({ app_maintenance_enabled: 1 });
    await new Promise((done) => setTimeout(done));
    expect(create).not.toHaveBeenCalled();
    texts.resolve();
    await shown;
    expect(create).toHaveBeenCalledOnce();
  });
});
