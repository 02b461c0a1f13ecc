import { HttpTestingController } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { SettingsHelper } from '../../core/settings-helper';
import { requestProviders } from '../../../testing/requests';
import { TemplateApiService } from './template-api.service';

it.each([
  ['314', 'v2'],
  [320, 'v2'],
  ['313', 'v1'],
  [undefined, 'v1'],
])('version %s of the CRM has its templates under %s', (orvane_current_version, path) => {
  const current = () => orvane_current_version && { orvane_current_version };
  TestBed.configureTestingModule({
    providers: [...requestProviders, { provide: SettingsHelper, useValue: { current } }],
  });
  TestBed.inject(TemplateApiService).search().subscribe();
  const { request } = TestBed.inject(HttpTestingController).expectOne(() => true);
  expect(request.url).toMatch(`/vandrix/${path}/templates/search`);
});
