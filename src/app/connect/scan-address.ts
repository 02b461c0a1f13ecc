import { inject, Injectable } from '@angular/core';
import { AlertController } from '@ionic/angular/alert-controller';
import { parseUrl, type ScannedAddress } from '../core/addresses';
import { Texts } from '../core/texts';
import { Scanner } from '../phone/scanner';

/** The installation whose page the code was shown on. */
export function installationOf({ protocol, hostname, port, pathname }: ScannedAddress): string {
  return `${protocol}//${hostname}${port && `:${port}`}${pathname.split('/admin/vandrix/', 1)[0]}`;
}

/** Reads the address in a QR code. Whatever goes wrong on the way ends the scan without a word. */
@Injectable({ providedIn: 'root' })
export class AddressScanner {
  private readonly scanner = inject(Scanner);
  private readonly alerts = inject(AlertController);
  private readonly texts = inject(Texts);

  isSupported(): Promise<boolean> {
    return this.scanner.isSupported().catch(() => false);
  }

  async scan(): Promise<ScannedAddress | undefined> {
    try {
      if (!(await this.scanner.askPermission())) {
        await this.presentAlert();
        return undefined;
      }
      return parseUrl((await this.scanner.scan()) ?? '');
    } catch (error) {
      console.info('The scan gave nothing', error);
      return undefined;
    }
  }

  private async presentAlert(): Promise<void> {
    const alert = await this.alerts.create({
      mode: 'ios',
      header: this.texts.of('permission_denied'),
      message: this.texts.of('grant_camera_permission'),
      buttons: ['OK'],
    });
    await alert.present();
  }
}
