import { Injectable } from '@angular/core';
import { Capacitor } from '@capacitor/core';
import { Preferences as PreferencesPlugin } from '@capacitor/preferences';

/** Where the plugin keeps a browser's preferences. */
const inBrowser = (key: string) => `CapacitorStorage.${key}`;

function attempt<T>(use: () => T): T | undefined {
  try {
    return use();
  } catch (error) {
    console.warn('The browser keeps nothing', error);
    return undefined;
  }
}

/**
 * The phone's own small store of texts. It survives what empties the key-value store. The first screen
 * waits for it, and in a browser the plugin would first have to fetch its code.
 */
@Injectable({ providedIn: 'root' })
export class Preferences {
  private readonly isBrowser = !Capacitor.isNativePlatform();
  /** What the browser doesn't take, be it full or not allowed to keep anything: that lasts until the app ends. */
  private readonly unkept = new Map<string, string>();

  async get(key: string): Promise<string | null> {
    if (!this.isBrowser) return (await PreferencesPlugin.get({ key })).value;
    return this.unkept.get(key) ?? attempt(() => localStorage.getItem(inBrowser(key))) ?? null;
  }

  async set(key: string, value: string): Promise<void> {
    if (!this.isBrowser) return PreferencesPlugin.set({ key, value });
    this.unkept.set(key, value);
    attempt(() => {
      localStorage.setItem(inBrowser(key), value);
      this.unkept.delete(key);
    });
  }

  async remove(key: string): Promise<void> {
    if (!this.isBrowser) return PreferencesPlugin.remove({ key });
    this.unkept.delete(key);
    attempt(() => localStorage.removeItem(inBrowser(key)));
  }

  /** What a browser's tab keeps for itself. It outlasts a reload, and no other tab sees it. */
  getOfTab(key: string): string | null {
    return attempt(() => sessionStorage.getItem(key)) ?? null;
  }

  setOfTab(key: string, value: string): void {
    attempt(() => sessionStorage.setItem(key, value));
  }
}
