import { Injectable } from '@angular/core';
import { Capacitor } from '@capacitor/core';
import { Preferences as PreferencesPlugin } from '@capacitor/preferences';

/** Where the plugin keeps a browser's preferences. */
const inBrowser = (key: string) => `CapacitorStorage.${key}`;

/**
 * The phone's own small store of texts. It survives what empties the key-value store. The first screen
 * waits for it, and in a browser the plugin would first have to fetch its code.
 */
@Injectable({ providedIn: 'root' })
export class Preferences {
  private readonly isBrowser = !Capacitor.isNativePlatform();

  async get(key: string): Promise<string | null> {
    if (this.isBrowser) return localStorage.getItem(inBrowser(key));
    return (await PreferencesPlugin.get({ key })).value;
  }

  async set(key: string, value: string): Promise<void> {
    if (this.isBrowser) localStorage.setItem(inBrowser(key), value);
    else await PreferencesPlugin.set({ key, value });
  }

  async remove(key: string): Promise<void> {
    if (this.isBrowser) localStorage.removeItem(inBrowser(key));
    else await PreferencesPlugin.remove({ key });
  }
}
