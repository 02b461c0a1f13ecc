/*
 * Checks when Overlays refuses to open a screen and what it leaves behind when opening fails. Each
 * test puts a stub in place of the ModalController and calls full, which leads into the same
 * private open as the other kinds of screen. What counts is whether create is reached, and whether
 * the service is ready for use afterwards.
 */
import { TestBed } from '@angular/core/testing';
import { Router } from '@angular/router';
import { ModalController } from '@ionic/angular/modal-controller';
import { provideTranslateService } from '@ngx-translate/core';
import { requestProviders } from '../../testing/requests';
import { TavToastService } from '../core/toast.service';
import { Overlays } from './overlays';

it('says that a screen cannot be had, and opens the next', async () => {
  const show = vi.fn();
  // Reaching create is all that the second call has to show, so it ends there and nothing after it
  // needs a stub.
  const create = vi.fn(async () => {
    throw new Error('Far enough');
  });
  TestBed.configureTestingModule({
    providers: [
      ...requestProviders,
      provideTranslateService(),
      { provide: TavToastService, useValue: { show } },
      { provide: ModalController, useValue: { create } },
    ],
  });
  const overlays = TestBed.inject(Overlays);
  const log = vi.spyOn(console, 'error').mockImplementation(() => undefined);
  await overlays.full(() => Promise.reject(new TypeError('Failed to fetch')));
  expect(show).toHaveBeenCalledWith('request_failed_connection', 'danger');
  log.mockRestore();
  // Were isOpening still set after the failed load, this call would resolve to undefined without
  // getting as far as create.
  await expect(overlays.full(async () => class {})).rejects.toThrow('Far enough');
});

it('opens nothing over a page that somebody has gone on to, or is on the way to', async () => {
  const create = vi.fn();
  const router = { url: '/admin/payments/list', currentNavigation: (): object | null => null };
  TestBed.configureTestingModule({
    providers: [
      ...requestProviders,
      provideTranslateService(),
      { provide: Router, useValue: router },
      { provide: ModalController, useValue: { create } },
    ],
  });
  const overlays = TestBed.inject(Overlays);
  const code = Promise.withResolvers<typeof Screen>();
  class Screen {}
  // This runs at once up to its first await, so it has noted '/admin/payments/list' before the
  // next line changes the url.
  const opening = overlays.full(() => code.promise);
  router.url = '/admin/expenses/list';
  code.resolve(Screen);
  // Once this is done, isOpening is false again, so the next call is refused because of the
  // navigation alone.
  await opening;
  router.currentNavigation = () => ({});
  await overlays.full(async () => Screen);
  expect(create).not.toHaveBeenCalled();
});

it('takes away a screen that fails as it opens', async () => {
  const modal = Object.assign(document.createElement('ion-modal'), {
    // It never settles, so only the failed present can make the service forget the modal.
    onWillDismiss: () => new Promise(() => undefined),
    present: () => Promise.reject(new Error('No such field')),
  });
  // The stubbed create attaches nothing; without this line, isConnected would be false from the
  // start and prove nothing.
  document.body.append(modal);
  TestBed.configureTestingModule({
    providers: [
      ...requestProviders,
      provideTranslateService(),
      { provide: ModalController, useValue: { create: async () => modal } },
    ],
  });
  const overlays = TestBed.inject(Overlays);
  await expect(overlays.full(async () => class {})).rejects.toThrow('No such field');
  expect(overlays.uppermost).toBeUndefined();
  expect(modal.isConnected).toBe(false);
});
