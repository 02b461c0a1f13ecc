/*
 * Decides whether a blocking or a dismissible notice is due and shows it as an alert.
 * `checkForUpdate` fetches a notice file and looks at maintenance first, then at the app's
 * version; `checkModuleUpdate` compares the module version found in the CRM's settings with the
 * supported one. Both end in `presentAlert`, whose flags settle whether the alert can be closed
 * and whether its button leads to the CRM in the browser or to the store listing.
 */
import { HttpClient } from '@angular/common/http';
import { inject, Injectable } from '@angular/core';
import { AlertController } from '@ionic/angular/alert-controller';
import { NavController } from '@ionic/angular/nav-controller';
import { firstValueFrom } from 'rxjs';
import { environment } from '../../environment';
import { InstalledApp } from '../phone/installed-app';
import { Phone } from '../phone/phone';
import { WebBrowser } from '../phone/web-browser';
import { AuthenticationService } from './authentication.service';
import { Connections } from './connections';
import { LanguageService } from './language.service';
import { escapeMarkup, plainFormatting } from './markup';
import type { CrmSettings } from './settings-helper';
import { type Flag, isOn } from './values';
import { Texts } from './texts';

interface AppUpdateNotice {
  app_maintenance_enabled?: Flag;
  app_maintenance_title?: string;
  app_maintenance_msg?: string;
  app_update_enabled?: Flag;
  current_app_version?: string;
  major_update_title?: string;
  major_update_msg?: string;
  major_update_btn?: string;
  minor_update_title?: string;
  minor_update_msg?: string;
  minor_update_btn?: string;
}

const SUPPORTED_MODULE_VERSION = '2.0.0';
const MODULE = 'TAV Mobile APP Connector';

/**
 * "3.10.0" becomes [3, 10, 0], so 10 counts as more than 9, which a comparison of texts would get
 * wrong. A part that doesn't begin with a number becomes NaN.
 */
const partsOf = (version: string) => version.split('.').map((part) => parseInt(part, 10));

/** Tells that the app or the server's module is out of date, or the app down for maintenance. */
@Injectable({ providedIn: 'root' })
export class UpdateService {
  private readonly http = inject(HttpClient);
  private readonly alerts = inject(AlertController);
  private readonly navigation = inject(NavController);
  private readonly connections = inject(Connections);
  private readonly texts = inject(Texts);
  private readonly language = inject(LanguageService);
  private readonly session = inject(AuthenticationService);
  private readonly phone = inject(Phone);
  private readonly app = inject(InstalledApp);
  private readonly browser = inject(WebBrowser);

  async checkForUpdate(): Promise<void> {
    try {
      const address = `${environment.makerUrl}/app-update.json`;
      const notice = await firstValueFrom(this.http.get<AppUpdateNotice>(address));
      // The alert's button labels are looked up at once, without waiting, so the texts have to be
      // loaded before any alert is built.
      await this.language.ready;
      if (isOn(notice.app_maintenance_enabled)) {
        const { app_maintenance_title = '', app_maintenance_msg = '' } = notice;
        // Maintenance ends the check here, so no update notice comes on top of it. With no button
        // text and no leave to close, this alert has no button and ignores taps beside it.
        return await this.presentAlert(app_maintenance_title, app_maintenance_msg);
      }
      if (this.phone.isDesktop || !isOn(notice.app_update_enabled)) return;
      await this.compareApp(await this.app.version(), notice);
    } catch (error) {
      console.warn('No update notice', error);
    }
  }

  checkModuleUpdate(settings: CrmSettings | null): void {
    // Settings that are null or lack the module give an empty text, and then no notice is shown. A
    // version that arrives as a number is made text, as the comparison splits it.
    const version = String(settings?.get_activated?.vandrix?.headers?.version ?? '');
    if (!version || this.version_compare(version, SUPPORTED_MODULE_VERSION) >= 0) return;
    const [installed, supported] = [version, SUPPORTED_MODULE_VERSION].map(
      (number) => `<b>${MODULE} ${escapeMarkup(number)}</b>`,
    );
    const current = `Your CRM is currently working on ${installed}`;
    // A lower major number, such as 1.9.9 against 2.0.0, gives a notice that can't be put off.
    // Where the first part isn't a number this is false, and the notice that can be closed
    // follows.
    if (partsOf(version)[0]! < partsOf(SUPPORTED_MODULE_VERSION)[0]!) {
      const message = `${current} which is not compatible anymore with the current version of app please update your module to at-least ${supported} or higher to keep using the Mobile APP.`;
      void this.presentAlert('New Major Module Update', message, 'Update Now', false, true);
    } else {
      const message = `${current}.<br><br> Please update your module to the latest version ${supported} or higher to get some bug fixes and/or new features<br><br><b>Note:</b> your app may crash on some point if you don't update the module.`;
      void this.presentAlert('New Module update', message, 'Update Now', true, true);
    }
  }

  async presentAlert(
    header: string,
    message: string,
    buttonText = '',
    allowClose = false,
    openCRM = false,
  ): Promise<void> {
    // Returning false keeps the alert open after the tap, so a blocking notice is still there when
    // the user comes back from the browser or the store.
    const act = () => {
      void (openCRM ? this.browser.open(this.session.BASE_URL ?? '') : this.openStoreListing());
      return false;
    };
    // One company's module is no hindrance to working for another.
    const isOfOneCompany = openCRM && !allowClose;
    // The accounts are read just for the blocking module notice, and the button to switch appears
    // from two accounts on. If the list can't be read, it counts as empty and the notice comes
    // without that button.
    const known = isOfOneCompany ? await this.connections.all().catch(() => []) : [];
    // Unlike `act`, this returns nothing, so the alert closes and leaves the account screen free.
    const openAccounts = () => void this.navigation.navigateForward('/settings/account');
    const formatted = plainFormatting(message);
    const alert = await this.alerts.create({
      mode: 'ios',
      cssClass: ['updates-alert', openCRM ? '' : 'app-notice'],
      header,
      subHeader: 'Updates',
      message: formatted.textContent ?? '',
      backdropDismiss: allowClose,
      buttons: [
        ...(buttonText ? [{ text: buttonText, handler: act }] : []),
        ...(known.length > 1
          ? [{ text: this.texts.of('manage_account'), handler: openAccounts }]
          : []),
        ...(allowClose ? [{ text: this.texts.of('maybe_later'), role: 'cancel' }] : []),
      ],
    });
    // The control kit takes nothing but text. What it has written stays as it is from now on.
    alert.querySelector('.alert-message')?.replaceChildren(formatted);
    // Presented after the formatted message has taken the place of the plain text, so the plain
    // one isn't seen first.
    await alert.present();
  }

  /** -1, 0 or 1, as `a` is lower than, equal to or higher than `b`. Parts without a number are equal. */
  version_compare(a: string, b: string): number {
    if (a === b) return 0;
    const [left, right] = [partsOf(a), partsOf(b)];
    // Only the parts that both have are compared, and the first difference decides. NaN is neither
    // higher nor lower, so such a part is passed over.
    for (let i = 0; i < Math.min(left.length, right.length); i++) {
      if (left[i]! > right[i]!) return 1;
      if (left[i]! < right[i]!) return -1;
    }
    // With equal parts the longer version is the higher one: 3.9 against 3.9.0 gives -1.
    return Math.sign(left.length - right.length);
  }

  openStoreListing(): Promise<void> {
    return this.app.openStoreListing();
  }

  private async compareApp(installed: string, notice: AppUpdateNotice): Promise<void> {
    const newest = notice.current_app_version ?? '';
    // The defaults fill in parts that are missing, so "4" counts as 4.0.
    const [major = 0, minor = 0] = partsOf(installed);
    const [newMajor = 0, newMinor = 0] = partsOf(newest);
    // A higher minor number is enough for the blocking notice: from 3.9.2 to 3.10.0 blocks, while
    // from 3.9.2 to 3.9.5 falls to the branch below and can be closed. An empty newest version
    // parses to NaN and fails both tests.
    if (newMajor > major || (newMajor === major && newMinor > minor)) {
      const { major_update_title = '', major_update_msg = '', major_update_btn } = notice;
      await this.presentAlert(major_update_title, major_update_msg, major_update_btn);
    } else if (newest && this.version_compare(installed, newest) === -1) {
      const { minor_update_title = '', minor_update_msg = '', minor_update_btn } = notice;
      await this.presentAlert(minor_update_title, minor_update_msg, minor_update_btn, true);
    }
  }
}
