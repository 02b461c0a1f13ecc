/*
 * Checks that the template service picks its address by the CRM's version, and only once the
 * settings have come: they start empty here, and `settled` fills them in.
 */
import { HttpTestingController } from '@angular/common/http/testing';
import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { SettingsHelper } from '../../core/settings-helper';
import { requestProviders } from '../../../testing/requests';
import { TemplateApiService } from './template-api.service';

// '314' is the first version with the newer path. The number 320 is compared as text, and a
// missing version becomes an empty text, which sorts before '314'.
it.each([
  ['314', 'v2'],
  [320, 'v2'],
  ['313', 'v1'],
  [undefined, 'v1'],
])('version %s of the CRM has its templates under %s', async (orvane_current_version, path) => {
  const current = signal({});
  // Whoever opens them at once is there before the settings.
  const settled = async () => current.set({ orvane_current_version });
  TestBed.configureTestingModule({
    providers: [...requestProviders, { provide: SettingsHelper, useValue: { current, settled } }],
  });
  TestBed.inject(TemplateApiService).search().subscribe();
  await settled();
  const { request } = TestBed.inject(HttpTestingController).expectOne(() => true);
  expect(request.url).toMatch(`/vandrix/${path}/templates/search`);
});
