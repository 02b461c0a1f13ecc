import { inject, Injectable, Injector } from '@angular/core';
import type { ToastOptions } from '@ionic/angular';
import { FirstScreen } from './first-screen';
import { Texts } from './texts';

/** Sign-in and the like have their buttons at the foot, where a message would lie over them. */
const endsInButtons = () => !!document.querySelector('.ion-page:not(.ion-page-hidden) .entry');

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
    this.replaceWith({
      message: this.sanitizeMessage(messageData) || this.textFor(color),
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
    });
  }

  /** A server that refuses doesn't always say why. */
  private textFor(color: string): string {
    return color === 'danger' ? this.texts.of('request_failed_unknown') : '';
  }

  showConnection(message: string, connected = false, duration = 3000): void {
    const icon = connected ? 'wifi-outline' : 'wifi-off';
    this.replaceWith({ message, icon, duration, cssClass: 'tav-toast' });
  }

  sanitizeMessage(messageData: string): string {
    return String(messageData ?? '').replace(/<[^>]+>/g, '');
  }

  hide(): void {
    void this.last.then((toast) => toast?.dismiss());
  }

  private replaceWith(options: ToastOptions): void {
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
          position: endsInButtons() ? 'top' : 'bottom',
        });
        await toast.present();
        return toast;
      })
      .catch(() => undefined);
  }
}
