import { inject, Injectable } from '@angular/core';
import { BarcodeScanner } from '@capacitor-mlkit/barcode-scanning';
import { Phone } from './phone';

@Injectable({ providedIn: 'root' })
export class Scanner {
  private readonly phone = inject(Phone);

  /** A phone's browser may know barcodes, but it has no full-screen scan to offer. */
  async isSupported(): Promise<boolean> {
    return this.phone.isPhoneApp && (await BarcodeScanner.isSupported()).supported;
  }

  async askPermission(): Promise<boolean> {
    const { camera } = await BarcodeScanner.requestPermissions();
    return camera === 'granted' || camera === 'limited';
  }

  /** The text of the first code found. Android scans with a system module that may have to come first. */
  async scan(): Promise<string | undefined> {
    if (this.phone.isAndroid) {
      const { available } = await BarcodeScanner.isGoogleBarcodeScannerModuleAvailable();
      if (!available) await BarcodeScanner.installGoogleBarcodeScannerModule();
    }
    return (await BarcodeScanner.scan()).barcodes[0]?.rawValue;
  }
}
