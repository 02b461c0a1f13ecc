import { inject, Injectable } from '@angular/core';
import { Capacitor } from '@capacitor/core';
import { Platform } from '@ionic/angular/platform';

/** What the app runs on. These are different questions: a phone's browser is handheld, but no phone app. */
@Injectable({ providedIn: 'root' })
export class Phone {
  private readonly platform = inject(Platform);

  readonly isPhoneApp = Capacitor.isNativePlatform();
  readonly isAndroid = Capacitor.getPlatform() === 'android';
  readonly isDesktop = this.platform.is('desktop');

  ready(): Promise<unknown> {
    return this.platform.ready();
  }
}
