import { Injectable } from '@angular/core';
import { Preferences as PreferencesPlugin } from '@capacitor/preferences';

/** The phone's own small store of texts. It survives what empties the key-value store. */
@Injectable({ providedIn: 'root' })
export class Preferences {
  async get(key: string): Promise<string | null> {
    return (await PreferencesPlugin.get({ key })).value;
  }

  set(key: string, value: string): Promise<void> {
    return PreferencesPlugin.set({ key, value });
  }

  remove(key: string): Promise<void> {
    return PreferencesPlugin.remove({ key });
  }
}
