import { inject, Injectable } from '@angular/core';
import { addressOf, parseUrl, type ScannedAddress } from '../core/addresses';
import { TavAlertService } from '../core/alert.service';
import type { CrmConnection } from '../core/connections';
import { Texts } from '../core/texts';
import { Scanner } from '../phone/scanner';

/** The installation whose page the code was shown on. */
export function installationOf({ protocol, hostname, port, pathname }: ScannedAddress): string {
  return `${protocol}//${hostname}${port && `:${port}`}${pathname.split('/admin/vandrix/', 1)[0]}`;
}

/** An address without what people leave out or mistake as they type it. */
const placeOf = (address: string): string => addressOf(address).replace(/^https?:\/\/(www\.)?/, '');

type Addresses = Pick<CrmConnection, 'url' | 'entered'>;

/**
 * Whether the active installation has shown the code. It may have another name for itself than those that it was
 * connected under, but a server can claim any name: that of another one that is `known` counts for nothing.
 */
export function isShownBy(
  active: Addresses & Pick<CrmConnection, 'domain'>,
  scanned: ScannedAddress,
  known: Addresses[],
): boolean {
  const { url, domain } = active;
  const shown = placeOf(installationOf(scanned));
  // What lives at an address comes before what that once led on to.
  for (const name of ['url', 'entered'] as const) {
    const isThere = (installation: Addresses) => placeOf(installation[name] ?? '') === shown;
    if (known.some(isThere)) return isThere(active);
  }
  const own = new URL(url);
  own.hostname = domain;
  return placeOf(own.href) === shown;
}

/** Reads the address in a QR code. Whatever goes wrong on the way ends the scan without a word. */
@Injectable({ providedIn: 'root' })
export class AddressScanner {
  private readonly scanner = inject(Scanner);
  private readonly alerts = inject(TavAlertService);
  private readonly texts = inject(Texts);
  private isScanning = false;

  isSupported(): Promise<boolean> {
    return this.scanner.isSupported().catch(() => false);
  }

  /** It takes a moment to open: a second tap brings no second scan. */
  async scan(): Promise<ScannedAddress | undefined> {
    if (this.isScanning) return undefined;
    this.isScanning = true;
    try {
      if (await this.scanner.askPermission()) return parseUrl((await this.scanner.scan()) ?? '');
      await this.presentAlert();
    } catch (error) {
      console.info('The scan gave nothing', error);
    } finally {
      this.isScanning = false;
    }
    return undefined;
  }

  private async presentAlert(): Promise<void> {
    await this.alerts.ask({
      header: this.texts.of('permission_denied'),
      message: this.texts.of('grant_camera_permission'),
      buttons: [{ text: this.texts.of('ok'), role: 'cancel' }],
    });
  }
}
