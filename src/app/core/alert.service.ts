import { inject, Injectable } from '@angular/core';
import { AlertController } from '@ionic/angular/alert-controller';
import { type TextKey, Texts } from './texts';

/** The question that comes before every deletion. */
@Injectable({ providedIn: 'root' })
export class TavAlertService {
  private readonly alerts = inject(AlertController);
  private readonly texts = inject(Texts);

  async deleteAlertMessage(): Promise<boolean> {
    const text = (key: TextKey) => this.texts.of(key);
    const alert = await this.alerts.create({
      mode: 'ios',
      header: text('delete_item_header_text'),
      subHeader: text('delete_item_sub_header_text'),
      buttons: [
        { text: text('cancel'), role: 'cancel' },
        { text: text('_delete'), role: 'confirm', cssClass: 'alert-delete' },
      ],
    });
    await alert.present();
    return (await alert.onDidDismiss()).role === 'confirm';
  }
}
