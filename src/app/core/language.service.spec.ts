/*
 * Starts the service offline with a copy of the English table in the phone's store, and checks how
 * that copy and the file shipped with the app are put together. Where both have a key the copy
 * wins, and the file adds what the copy lacks.
 */
import { TestBed } from '@angular/core/testing';
import { provideTranslateLoader, provideTranslateService } from '@ngx-translate/core';
import { of, throwError } from 'rxjs';
import { PhoneInMemory } from '../../testing/phone-fakes';
import { FirstScreen } from './first-screen';
import { LanguageService } from './language.service';
import { Texts } from './texts';

it.each([
  ['as long as the file can be read', of({ settings: 'New', profile: 'Profile' }), 'Profile'],
  ['unless the file is out of reach', throwError(() => new Error('Offline')), 'profile'],
])('lacks no text offline that is newer than the stored copy, %s', async (_, file, profile) => {
  const phone = new PhoneInMemory();
  phone.connected = false;
  phone.stored.set('translations_en', { settings: 'Settings' });
  class Files {
    getTranslation = () => file;
  }
  TestBed.configureTestingModule({
    providers: [
      ...phone.providers,
      provideTranslateService({ loader: provideTranslateLoader(Files) }),
      { provide: FirstScreen, useValue: { drawn: Promise.resolve() } },
    ],
  });
  await TestBed.inject(LanguageService).ready;
  const texts = TestBed.inject(Texts);
  // The file says "New" for "settings", yet the copy's "Settings" stays. "profile" is not in the
  // copy, so without the file its key is shown.
  expect([texts.of('settings'), texts.of('profile')]).toEqual(['Settings', profile]);
});
