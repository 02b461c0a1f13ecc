import { inject, Injectable, Injector } from '@angular/core';
import type { ToastOptions } from '@ionic/angular';
import { FirstScreen } from './first-screen';
import { keepWords, readReferences } from './markup';
import { Texts } from './texts';

/** Sign-in and the like, menus and questions: they have no header, and their buttons at the foot. */
const ENDS_IN_BUTTONS = '.entry, .action-sheet-wrapper, .alert-wrapper';
/** A few lines of a message, below the phone's own bar. */
const ROOM = 160;

/**
 * At the foot, a message would lie over the buttons of whoever has to go on after a refusal, be it in an editor
 * or on the sign-in screen that is still on its way. So it comes from the top, below the header, or above a low
 * sheet, where nothing can be tapped. Somebody who has saved is through, and an editor is closing.
 */
function placeFor(isSuccess: boolean): Pick<ToastOptions, 'position' | 'positionAnchor'> {
  const places = document.querySelectorAll<HTMLElement>(`ion-header, ${ENDS_IN_BUTTONS}`);
  const uppermost = [...places].filter(({ offsetParent }) => offsetParent).at(-1);
  if (!uppermost || uppermost.matches(ENDS_IN_BUTTONS)) return { position: 'top' };
  if (isSuccess) return { position: 'bottom' };
  const hasRoomAbove = uppermost.getBoundingClientRect().top > ROOM;
  return { position: 'top', positionAnchor: hasRoomAbove ? undefined : uppermost };
}

/** The app's one toast: a new one takes the place of the one before it. */
@Injectable({ providedIn: 'root' })
export class TavToastService {
  private readonly injector = inject(Injector);
  /** Loaded behind the first screen, so that it is there when the network isn't. */
  private readonly controller = inject(FirstScreen)
    .drawn.then(() => import('@ionic/angular/toast-controller'))
    .then(({ ToastController }) => this.injector.get(ToastController));
  private readonly texts = inject(Texts);
  private turn = 0;
  private last: Promise<HTMLIonToastElement | undefined> = Promise.resolve(undefined);

  show(messageData: string, color: 'success' | 'danger' = 'success', duration = 3000): void {
    const options: ToastOptions = {
      message: readReferences(this.sanitizeMessage(keepWords(messageData))) || this.textFor(color),
      icon: 'alert-circle-outline',
      buttons: [
        {
          icon: 'close-outline',
          role: 'cancel',
          htmlAttributes: { 'aria-label': this.texts.of('close') },
        },
      ],
      cssClass: ['tav-toast', `tav-toast-${color}`],
      duration,
    };
    this.replaceWith(options, color === 'success');
  }

  /** A server that refuses doesn't always say why. */
  private textFor(color: string): string {
    return color === 'danger' ? this.texts.of('request_failed_unknown') : '';
  }

  showConnection(message: string, connected = false, duration = 3000): void {
    const icon = connected ? 'wifi-outline' : 'wifi-off';
    this.replaceWith({ message, icon, duration, cssClass: 'tav-toast' }, false);
  }

  sanitizeMessage(messageData: string): string {
    return String(messageData ?? '').replace(/<[^>]+>/g, '');
  }

  hide(): void {
    void this.last.then((toast) => toast?.dismiss());
  }

  private replaceWith(options: ToastOptions, isSuccess: boolean): void {
    this.hide();
    const turn = ++this.turn;
    this.last = this.last
      .then(async () => {
        // Of several that come at once, as when the network goes, only the last is worth the reading.
        if (turn !== this.turn) return undefined;
        const toasts = await this.controller;
        const toast = await toasts.create({
          ...options,
          mode: 'ios',
          animated: true,
          ...placeFor(isSuccess),
        });
        await toast.present();
        return toast;
      })
      .catch(() => undefined);
  }
}
