import { Injectable } from '@angular/core';
import { BASE_URL_KEY } from './store-keys';

/** The key-value store. A store that fails costs its callers a copy, never an error. */
@Injectable({ providedIn: 'root' })
export class StorageService {
  private opened?: Promise<LocalForage>;
  private readonly recent = new Map<string, unknown>();

  /** Opened at the first use; whatever is asked meanwhile waits for it. */
  private get store(): Promise<LocalForage> {
    return (this.opened ??= import('localforage').then(({ default: localforage }) =>
      localforage.createInstance({
        name: '__my_orvanecrm_db',
        driver: [localforage.INDEXEDDB, localforage.LOCALSTORAGE],
      }),
    ));
  }

  async setObject(key: string, value: unknown): Promise<boolean> {
    this.recent.set(key, value);
    try {
      await (await this.store).setItem(key, value);
      return true;
    } catch (error) {
      console.error(`Could not store ${key}`, error);
      return false;
    }
  }

  /** Nothing when nothing is stored, and a failure when the store fails: for whom that is not the same. */
  async read<T>(key: string): Promise<T | null> {
    try {
      return await (await this.store).getItem<T>(key);
    } catch {
      // Phones close it behind the app's back; then it has to be opened anew.
      this.opened = undefined;
      return (await this.store).getItem<T>(key);
    }
  }

  async getObject<T>(key: string): Promise<T | null> {
    try {
      return await this.read<T>(key);
    } catch (error) {
      console.error(`Could not read ${key}`, error);
      return null;
    }
  }

  /** What is at hand without waiting, for screens that show it in their first frame. */
  getRecent<T>(key: string): T | undefined {
    return this.recent.get(key) as T | undefined;
  }

  /** Brings everything to hand. Newer values stay. */
  async recall(): Promise<void> {
    try {
      await (
        await this.store
      ).iterate((value, key) => {
        if (!this.recent.has(key)) this.recent.set(key, value);
      });
    } catch (error) {
      console.error('Could not read the store', error);
    }
  }

  /** Empties the store but for the installation list. */
  removeStorageData(): Promise<void> {
    return this.removeAll((key) => key !== BASE_URL_KEY);
  }

  /** Removes what was stored of one installation's records. */
  removeRecordsOf(identifier: string): Promise<void> {
    return this.removeAll((key) => key.startsWith(`${identifier}-`));
  }

  private async removeAll(isMeant: (key: string) => boolean): Promise<void> {
    for (const key of [...this.recent.keys()].filter(isMeant)) this.recent.delete(key);
    try {
      const store = await this.store;
      const keys = (await store.keys()).filter(isMeant);
      await Promise.all(keys.map((key) => store.removeItem(key)));
    } catch (error) {
      console.error('Could not empty the store', error);
    }
  }
}
