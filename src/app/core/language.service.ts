import { inject, Injectable } from '@angular/core';
import { TranslateLoader, TranslateService, type TranslationObject } from '@ngx-translate/core';
import { BehaviorSubject, firstValueFrom, from, type Observable } from 'rxjs';
import { Network } from '../phone/network';
import { Preferences } from '../phone/preferences';
import { FirstScreen } from './first-screen';
import { StorageService } from './storage.service';
import { LANGUAGE_DATA } from './store-keys';

const copyKey = (lang: string) => `translations_${lang}`;

/** The files ship with the app. They are the first thing it reads, so nothing else is set up for them. */
@Injectable()
export class TranslationFiles extends TranslateLoader {
  getTranslation(lang: string): Observable<TranslationObject> {
    return from(this.read(lang));
  }

  private async read(lang: string): Promise<TranslationObject> {
    const answer = await fetch(`./assets/i18n/${lang}.json`);
    if (!answer.ok) throw new Error(`HTTP ${answer.status}`);
    return answer.json();
  }
}

/** Which language the screens speak. A copy of each table that was loaded serves an offline start. */
@Injectable({ providedIn: 'root' })
export class LanguageService {
  private readonly texts = inject(TranslateService);
  private readonly files = inject(TranslateLoader);
  private readonly preferences = inject(Preferences);
  private readonly storage = inject(StorageService);
  private readonly network = inject(Network);
  private readonly firstScreen = inject(FirstScreen);

  readonly lang = new BehaviorSubject('en');

  private start?: Promise<void>;

  /**
   * Settled once the first table has been read, or could not be. Whoever asks first begins it: the welcome
   * screen has no use for it, and stands sooner.
   */
  get ready(): Promise<void> {
    return (this.start ??= this.defaultLanguage());
  }

  private async defaultLanguage(): Promise<void> {
    await this.restore().catch((error) => console.error('No texts', error));
  }

  changeLanguage(lang: string): void {
    void this.loadTranslationsFromServer(lang);
    this.lang.next(lang);
    void this.preferences.set(LANGUAGE_DATA, lang);
  }

  private async restore(): Promise<void> {
    const [stored, connected] = await Promise.all([
      this.preferences.get(LANGUAGE_DATA),
      this.network.isConnected(),
    ]);
    const lang = stored || 'en';
    this.lang.next(lang);
    if (connected || !(await this.loadTranslationsFromStorage(lang))) {
      await this.loadTranslationsFromServer(lang);
    }
    // Only now: naming the fallback first would fetch the same table a second time.
    this.texts.setFallbackLang(lang);
  }

  private async loadTranslationsFromServer(lang: string): Promise<void> {
    try {
      const table = await firstValueFrom(this.texts.use(lang));
      void this.storeTranslations(lang, table);
    } catch (error) {
      console.error(`Could not load the texts of ${lang}`, error);
    }
  }

  private async storeTranslations(lang: string, table: object): Promise<void> {
    await this.firstScreen.drawn;
    await this.storage.setObject(copyKey(lang), table);
  }

  private async loadTranslationsFromStorage(lang: string): Promise<boolean> {
    const table = await this.storage.getObject<TranslationObject>(copyKey(lang));
    if (!table) return false;
    // An earlier version of the app may have left the copy. What it didn't say yet is in the file.
    const shipped = await firstValueFrom(this.files.getTranslation(lang)).catch(() => ({}));
    this.texts.setTranslation(lang, { ...shipped, ...table });
    this.texts.use(lang);
    return true;
  }
}
