/*
 * Opens an address in Capacitor's in-app browser; the popover style concerns iOS.
 */
import { Injectable } from '@angular/core';
import { Browser } from '@capacitor/browser';

@Injectable({ providedIn: 'root' })
export class WebBrowser {
  open(url: string): Promise<void> {
    return Browser.open({ url, presentationStyle: 'popover' });
  }
}
