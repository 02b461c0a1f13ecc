/*
 * Checks that a confirmed deletion counts only while the installation that was active when the
 * question was asked still is. The stubbed alert confirms by itself and sets BASE_URL just before
 * it does.
 */
import { TestBed } from '@angular/core/testing';
import { AlertController } from '@ionic/angular/alert-controller';
import { requestProviders } from '../../testing/requests';
import { TavAlertService } from './alert.service';
import { AuthenticationService } from './authentication.service';

it.each([
  ['https://north.test', true],
  ['https://south.test', false],
])('a yes that arrives while %s is the active one counts: %s', async (BASE_URL, counts) => {
  const alert = Object.assign(document.createElement('div'), {
    present: async () => undefined,
    onDidDismiss: async () => {
      // By now ask() has remembered north.test as the owner. With south.test the two differ, so
      // ask() gives undefined and the answer is false.
      Object.assign(TestBed.inject(AuthenticationService), { BASE_URL });
      return { role: 'confirm' };
    },
  });
  TestBed.configureTestingModule({
    providers: [
      ...requestProviders,
      { provide: AuthenticationService, useValue: { BASE_URL: 'https://north.test' } },
      { provide: AlertController, useValue: { create: async () => alert } },
    ],
  });
  expect(await TestBed.inject(TavAlertService).deleteAlertMessage()).toBe(counts);
});
