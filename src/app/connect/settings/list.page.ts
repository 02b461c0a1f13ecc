/*
 * Shows the settings menu: links to the settings screens, the language and, in the phone app, its
 * version. The page starts with English and no version, and replaces them as the preferences and
 * the phone answer. The language is held as a whole row of the table, but it is looked up and
 * handed on by its short code. A new one is picked in an alert and passed to LanguageService.
 */
import { ChangeDetectionStrategy, Component, inject, signal } from '@angular/core';
import { RouterLink } from '@angular/router';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonMenuButton } from '@ionic/angular/ion-menu-button';
import { IonRouterLink } from '@ionic/angular/ion-router-link';
import { IonTitle } from '@ionic/angular/ion-title';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { TavAlertService } from '../../core/alert.service';
import { LanguageService } from '../../core/language.service';
import { LANGUAGE_DATA } from '../../core/store-keys';
import { InstalledApp } from '../../phone/installed-app';
import { Phone } from '../../phone/phone';
import { Preferences } from '../../phone/preferences';
import { type LanguageOption, languages } from './languages';
import { TextPipe, Texts, type TextKey } from '../../core/texts';

/**
 * The titles are text keys and must be spelled as the texts have them, such as account_Settings
 * with its capital S.
 */
const SCREENS: { link: string; icon: string; title: TextKey }[] = [
  { link: '/settings/notification', icon: 'bell', title: 'notification_settings' },
  { link: '/settings/account', icon: 'person', title: 'account_Settings' },
  { link: '/settings/dark-mode', icon: 'moon', title: 'dark_mode' },
  { link: '/settings/themes', icon: 'palette', title: 'themes' },
];

@Component({
  selector: 'app-list',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    IonButtons,
    IonContent,
    IonHeader,
    IonIcon,
    IonItem,
    IonLabel,
    IonMenuButton,
    IonRouterLink,
    IonTitle,
    IonToolbar,
    RouterLink,
    TextPipe,
  ],
  templateUrl: './list.page.html',
})
export class ListPage {
  private readonly preferences = inject(Preferences);
  private readonly language = inject(LanguageService);
  private readonly alerts = inject(TavAlertService);
  private readonly texts = inject(Texts);
  private readonly phone = inject(Phone);
  private readonly app = inject(InstalledApp);

  protected readonly screens = SCREENS;
  /**
   * The lookup uses only the module's table, so it can run while the fields are still being set.
   */
  protected readonly selectedLanguage = signal(this.rowOf('en'));
  protected readonly app_version = signal('');

  async ngOnInit(): Promise<void> {
    // With nothing stored, English is taken. A stored code that the table lacks gives undefined,
    // and then no radio button is checked in the alert.
    this.selectedLanguage.set(this.rowOf((await this.preferences.get(LANGUAGE_DATA)) ?? 'en'));
    await this.phone.ready();
    // Asked only once the phone is ready. Outside the phone app the version stays empty.
    if (!this.phone.isPhoneApp) return;
    try {
      this.app_version.set(await this.app.version());
    } catch (error) {
      console.warn('No app version', error);
    }
  }

  protected async changeLanguage(): Promise<void> {
    const answer = await this.alerts.ask<{ values?: LanguageOption }>({
      header: this.texts.of('change_language'),
      inputs: languages.map((row) => ({
        type: 'radio',
        label: row.label,
        value: row,
        checked: row.id === this.selectedLanguage()?.id,
      })),
      buttons: [
        { text: this.texts.of('cancel'), role: 'cancel' },
        { text: this.texts.of('ok'), role: 'confirm' },
      ],
    });
    // With radio inputs, an Ionic alert returns the value of the checked one here. That value is
    // the whole row, so its short code needs no second lookup.
    const chosen = answer?.data?.values;
    // Cancelling changes nothing, nor does confirming with no language checked.
    if (answer?.role !== 'confirm' || !chosen) return;
    this.selectedLanguage.set(chosen);
    // This page reads LANGUAGE_DATA at its start but doesn't write it; it only hands the code to
    // the service.
    this.language.changeLanguage(chosen.short);
  }

  private rowOf(short: string): LanguageOption | undefined {
    return languages.find((row) => row.short === short);
  }
}
