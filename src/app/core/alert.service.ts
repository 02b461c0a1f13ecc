import { inject, Injectable } from '@angular/core';
import type { AlertOptions } from '@ionic/angular';
import { AlertController } from '@ionic/angular/alert-controller';
import { AuthenticationService } from './authentication.service';
import { type TextKey, Texts } from './texts';

/** Questions that have to be answered before anything else happens. */
@Injectable({ providedIn: 'root' })
export class TavAlertService {
  private readonly alerts = inject(AlertController);
  private readonly session = inject(AuthenticationService);
  private readonly texts = inject(Texts);
  private isAsking = false;

  /** The question that comes before every deletion. */
  async deleteAlertMessage(): Promise<boolean> {
    const text = (key: TextKey) => this.texts.of(key);
    const answer = await this.ask({
      header: text('delete_item_header_text'),
      subHeader: text('delete_item_sub_header_text'),
      buttons: [
        { text: text('cancel'), role: 'cancel' },
        { text: text('_delete'), role: 'confirm', cssClass: 'alert-delete' },
      ],
    });
    return answer?.role === 'confirm';
  }

  /** The button that was tapped, with what was entered. A second tap on what asks brings no second question. */
  async ask<T>(question: AlertOptions): Promise<{ role?: string; data?: T } | undefined> {
    if (this.isAsking) return undefined;
    this.isAsking = true;
    const owner = this.session.BASE_URL;
    try {
      const alert = await this.alerts.create({ mode: 'ios', ...question });
      await alert.present();
      // Of a long list only the beginning is in sight.
      alert.querySelector('[aria-checked="true"]')?.scrollIntoView({ block: 'center' });
      const answer = await alert.onDidDismiss<T>();
      // Nothing was asked about the installation that has taken over meanwhile.
      return owner === this.session.BASE_URL ? answer : undefined;
    } finally {
      this.isAsking = false;
    }
  }
}
