/*
 * Replaces the app's storage, preferences, network and device services with objects that work in
 * memory. A test puts `providers` into its setup, fills or reads the maps, and sets the switches
 * to play a lost connection, a full store or one that fails. The switches are looked at when a
 * fake is called, so they can be changed in the middle of a test.
 */
import type { Provider } from '@angular/core';
import { Subject } from 'rxjs';
import { StorageService } from '../app/core/storage.service';
import { Device } from '../app/phone/device';
import { Network } from '../app/phone/network';
import { Preferences } from '../app/phone/preferences';

/** A phone in memory: its two stores, its network and its name. */
export class PhoneInMemory {
  readonly stored = new Map<string, unknown>();
  readonly preferences = new Map<string, string>();
  readonly tab = new Map<string, string>();
  connected = true;
  /**
   * A full store doesn't throw: `setObject` leaves the old value in place and answers false.
   */
  storeIsFull = false;
  /** The store can't be read: that is not the same as nothing stored. */
  storeFails = false;
  /**
   * Fails only the reading of keys that end in `-auth-token`. Other keys can still be read, and
   * writing goes on.
   */
  keystoreFails = false;

  readonly providers: Provider[] = [
    {
      provide: StorageService,
      useValue: {
        read: async (key: string) => {
          if (this.storeFails) throw new Error('The store is gone');
          // Values are copied on the way in and out, so a test that changes an object later
          // doesn't change what is stored. A missing key gives null.
          return structuredClone(this.stored.get(key) ?? null);
        },
        // `storeFails` doesn't count here: only `read` throws.
        getObject: async (key: string) => structuredClone(this.stored.get(key) ?? null),
        setObject: async (key: string, value: unknown) => {
          if (!this.storeIsFull) this.stored.set(key, structuredClone(value));
          return !this.storeIsFull;
        },
        getRecent: () => undefined,
        removeStorageData: async () => this.forget((key) => key !== 'base_url-key'),
        // The dash ends the identifier: 'ticket' removes 'ticket-1' but not 'tickets-1'.
        removeRecordsOf: async (identifier: string) =>
          this.forget((key) => key.startsWith(`${identifier}-`)),
      },
    },
    {
      provide: Preferences,
      useValue: {
        get: async (key: string) => {
          if (this.keystoreFails && key.endsWith('-auth-token')) throw new Error('No key');
          return this.preferences.get(key) ?? null;
        },
        set: async (key: string, value: string) => void this.preferences.set(key, value),
        remove: async (key: string) => void this.preferences.delete(key),
        // The tab's values are had at once, without a promise, and apart from `preferences`.
        getOfTab: (key: string) => this.tab.get(key) ?? null,
        setOfTab: (key: string, value: string) => void this.tab.set(key, value),
      },
    },
    {
      provide: Network,
      useValue: { isConnected: async () => this.connected, changes: new Subject<boolean>() },
    },
    { provide: Device, useValue: { id: async () => 'phone-1', info: async () => ({}) } },
  ];

  private forget(isMeant: (key: string) => boolean): void {
    for (const key of [...this.stored.keys()].filter(isMeant)) this.stored.delete(key);
  }
}
