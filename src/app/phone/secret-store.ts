import { inject, Injectable } from '@angular/core';
import type { SecureStoragePlugin } from '@aparajita/capacitor-secure-storage';
import { Phone } from './phone';
import { Preferences } from './preferences';

/**
 * Where sign-ins lie: the keychain or keystore of a phone. A browser has no such place, so there
 * they lie with the preferences.
 */
@Injectable({ providedIn: 'root' })
export class SecretStore {
  private readonly phone = inject(Phone);
  private readonly preferences = inject(Preferences);
  private plugin?: Promise<{ store: SecureStoragePlugin }>;

  async get(key: string): Promise<string | null> {
    if (!this.phone.isPhoneApp) return this.preferences.get(key);
    const { store } = await this.protectedStore();
    return (await store.getItem(key)) ?? this.moveFromPreferences(key, store);
  }

  async set(key: string, value: string): Promise<void> {
    if (!this.phone.isPhoneApp) return this.preferences.set(key, value);
    const { store } = await this.protectedStore();
    return store.setItem(key, value);
  }

  async remove(key: string): Promise<void> {
    await this.preferences.remove(key);
    if (!this.phone.isPhoneApp) return;
    const { store } = await this.protectedStore();
    await store.removeItem(key);
  }

  /** An iPhone's keychain outlives the app's removal: whoever installs it anew starts without old sign-ins. */
  async clear(): Promise<void> {
    if (!this.phone.isPhoneApp || this.phone.isAndroid) return;
    const { store } = await this.protectedStore();
    await store.clear();
  }

  /** Versions before this one kept sign-ins with the preferences. */
  private async moveFromPreferences(key: string, store: SecureStoragePlugin) {
    const value = await this.preferences.get(key);
    if (value === null) return null;
    await store.setItem(key, value);
    await this.preferences.remove(key);
    return value;
  }

  /** Wrapped, because a promise would take the plugin itself for another promise. */
  private protectedStore(): Promise<{ store: SecureStoragePlugin }> {
    return (this.plugin ??= import('@aparajita/capacitor-secure-storage').then(
      async ({ KeychainAccess, SecureStorage: store }) => {
        // Kept out of backups, which somebody may restore on another phone.
        await store.setDefaultKeychainAccess(KeychainAccess.whenUnlockedThisDeviceOnly);
        return { store };
      },
    ));
  }
}
