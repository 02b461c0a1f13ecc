/*
 * Tells the app's version, sends it to the background, hides its splash picture and opens its page
 * in the store.
 */
import { inject, Injectable } from '@angular/core';
import { App } from '@capacitor/app';
import { SplashScreen } from '@capacitor/splash-screen';
import { environment } from '../../environment';
import { Phone } from './phone';

/** The app as the phone knows it: its version, its splash picture, its page in the store. */
@Injectable({ providedIn: 'root' })
export class InstalledApp {
  private readonly phone = inject(Phone);

  async version(): Promise<string> {
    return (await App.getInfo()).version;
  }

  minimize(): Promise<void> {
    return App.minimizeApp();
  }

  hideSplash(): Promise<void> {
    return SplashScreen.hide();
  }

  async openStoreListing(): Promise<void> {
    // Imported on demand, so the plugin's code is loaded when somebody wants the store.
    const { AppUpdate } = await import('@capawesome/capacitor-app-update');
    const { androidPackage, iosAppId } = environment.store;
    // Android finds the page by package name; everything else goes by the App Store's id.
    await AppUpdate.openAppStore(
      this.phone.isAndroid ? { androidPackageName: androidPackage } : { appId: iosAppId },
    );
  }
}
