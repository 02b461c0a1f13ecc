import { randomUUID } from 'node:crypto';
import { DatabaseSync, type SQLInputValue } from 'node:sqlite';
import { expect, type Page } from '@playwright/test';

type Options = Record<string, unknown>;
type Plugin = Record<string, (options: Options) => unknown>;

/** What a push notification of an installation carries. */
export interface Push {
  action_url?: string;
  domain?: string;
  identifier?: string;
}

/** The part of the phone that lives in the page: the bridge, as the native shell would put it there. */
interface Bridge {
  CapacitorCustomPlatform: { name: string };
  Capacitor: object;
  callPhone(plugin: string, method: string, options: Options): Promise<unknown>;
  tellApp(event: string, data: unknown): void;
}

/**
 * An Android phone around the page. Its plugins speak the native bridge's own protocol, so the app
 * runs as it is. What they keep survives a restart of the app. Preferences and network are left to
 * the plugins' web versions.
 */
export class Phone {
  readonly deviceId = `phone-${randomUUID().slice(0, 8)}`;
  appVersion = '3.9.2';
  isSplashShown = true;
  isAppInSight = true;
  badge?: number;

  mayPush: 'granted' | 'prompt' | 'denied' = 'granted';
  pushToken = 'push-token-1';
  /** Whether notifications of the app lie in the tray. */
  hasNews = false;

  mayUseCamera: 'granted' | 'denied' = 'granted';
  /** The text of the QR code in front of the camera. */
  inSight = '';
  /** The photo that the user takes, as a data address; none when they think better of it. They may take their time. */
  photo?: string | Promise<string>;

  /** The keystore. */
  readonly secrets = new Map<string, string>();
  readonly databases = new Map<string, DatabaseSync>();
  /** The app's files in the documents folder. */
  readonly documents = new Set<string>();
  /** Those of other apps, which lie there too: no app can touch another's. */
  readonly foreignDocuments = new Set<string>();
  isFull = false;
  /** The file that the phone has shown last. */
  shownFile?: string;
  /** As what it was shown, and whether by the usual app for that. */
  shownAs?: Options;
  /** An iPhone's viewer answers only its last call, and that when the file is closed. */
  isIPhone = false;
  readonly closings: (() => void)[] = [];
  /** The app's page in the store, each time that it was opened. */
  readonly storeVisits: Options[] = [];

  private readonly page: Page;
  /** To databases. They outlive the page: the phone may begin that anew while the app runs on. */
  private readonly connections = new Set<unknown>();
  private readonly plugins: Record<string, Plugin> = {
    App: {
      getInfo: () => ({ version: this.appVersion }),
      minimizeApp: () => void (this.isAppInSight = false),
    },
    AppUpdate: { openAppStore: (options) => void this.storeVisits.push(options) },
    Badge: {
      isSupported: () => ({ isSupported: true }),
      checkPermissions: () => ({ display: 'granted' }),
      set: ({ count }) => void (this.badge = count as number),
    },
    BarcodeScanner: {
      isSupported: () => ({ supported: true }),
      requestPermissions: () => ({ camera: this.mayUseCamera }),
      isGoogleBarcodeScannerModuleAvailable: () => ({ available: true }),
      scan: () => ({ barcodes: this.inSight ? [{ rawValue: this.inSight }] : [] }),
    },
    Camera: {
      getPhoto: async () => {
        if (!this.photo) throw new Error('User cancelled photos app');
        return { dataUrl: await this.photo, format: 'jpeg' };
      },
    },
    CapacitorSQLite: {
      checkConnectionsConsistency: ({ dbNames }) => {
        if (!(dbNames as string[]).length) this.connections.clear();
        return { result: false };
      },
      createConnection: ({ database }) => {
        if (this.connections.has(database))
          throw new Error(`Connection ${database} already exists`);
        this.connections.add(database);
      },
      open: () => undefined,
      execute: ({ database, statements }) => this.database(database).exec(statements as string),
      query: ({ database, statement, values }) => ({
        values: this.database(database)
          .prepare(statement as string)
          .all(...(values as SQLInputValue[])),
      }),
      run: ({ database, statement, values }) => ({
        changes: this.database(database)
          .prepare(statement as string)
          .run(...(values as SQLInputValue[])),
      }),
    },
    Device: {
      getId: () => ({ identifier: this.deviceId }),
      getInfo: () => ({ platform: 'android', model: 'Pocket 5' }),
    },
    Filesystem: {
      writeFile: ({ path }) => {
        this.documents.add(path as string);
        if (this.isFull) throw new Error('No space left on device');
      },
      deleteFile: ({ path }) => {
        if (!this.documents.delete(path as string)) throw new Error('File does not exist');
      },
      rename: ({ from, to }) => {
        if (this.foreignDocuments.has(to as string)) throw new Error('Permission denied');
        if (!this.documents.delete(from as string)) throw new Error('File does not exist');
        this.documents.add(to as string);
      },
      getUri: ({ path }) => ({ uri: `file:///${encodeURIComponent(path as string)}` }),
    },
    FileOpener: {
      open: ({ filePath, ...how }) => {
        this.shownFile = decodeURIComponent(new URL(filePath as string).pathname);
        this.shownAs = how;
        if (this.isIPhone) return new Promise<void>((done) => this.closings.push(done));
      },
    },
    PushNotifications: {
      checkPermissions: () => ({ receive: this.mayPush }),
      requestPermissions: () => ({ receive: (this.mayPush = 'granted') }),
      removeAllDeliveredNotifications: () => void (this.hasNews = false),
      register: () => {
        const token = { value: this.pushToken };
        // The test may be over before the token arrives.
        this.tell('PushNotifications.registration', token).catch(() => undefined);
      },
    },
    SecureStorage: {
      internalGetItem: ({ prefixedKey }) => ({
        data: this.secrets.get(keyIn(prefixedKey)) ?? null,
      }),
      internalSetItem: ({ prefixedKey, data }) =>
        void this.secrets.set(keyIn(prefixedKey), data as string),
      internalRemoveItem: ({ prefixedKey }) => ({
        success: this.secrets.delete(keyIn(prefixedKey)),
      }),
    },
    SplashScreen: { hide: () => void (this.isSplashShown = false) },
  };

  constructor(page: Page) {
    this.page = page;
  }

  /** Has to come before the app starts. */
  async wrapAround(): Promise<void> {
    await this.page.exposeFunction(
      'callPhone',
      (plugin: string, method: string, options: Options = {}) =>
        this.plugins[plugin]![method]!(options),
    );
    const headers = Object.entries(this.plugins).map(([name, plugin]) => ({
      name,
      methods: [
        ...Object.keys(plugin).map((method) => ({ name: method, rtype: 'promise' })),
        { name: 'addListener', rtype: 'callback' },
        { name: 'removeListener', rtype: 'promise' },
      ],
    }));
    await this.page.addInitScript((PluginHeaders) => {
      const bridge = globalThis as unknown as Bridge;
      const listeners: Record<string, ((data: unknown) => void)[]> = {};
      /** The phone keeps what nobody has heard yet, such as the tap that started the app. */
      const unheard: Record<string, unknown[]> = {};

      bridge.tellApp = (event, data) => {
        if (listeners[event]) listeners[event].forEach((listener) => listener(data));
        else (unheard[event] ??= []).push(data);
      };
      bridge.CapacitorCustomPlatform = { name: 'android' };
      bridge.Capacitor = {
        PluginHeaders,
        isNativePlatform: () => true,
        nativePromise: (plugin: string, method: string, options: Options) =>
          bridge.callPhone(plugin, method, options),
        nativeCallback: (
          plugin: string,
          _method: string,
          { eventName }: { eventName: string },
          listener: (data: unknown) => void,
        ) => {
          const event = `${plugin}.${eventName}`;
          (listeners[event] ??= []).push(listener);
          unheard[event]?.splice(0).forEach(listener);
          return event;
        },
      };
    }, headers);
  }

  /** The user taps a notification that an installation has sent. */
  tapNotification(data: Push): Promise<void> {
    return this.tell('PushNotifications.pushNotificationActionPerformed', {
      actionId: 'tap',
      notification: { data },
    });
  }

  /** The phone's own button or gesture, again until it is heard: an app that has just begun doesn't listen yet. */
  async goBack(): Promise<void> {
    const press = () =>
      this.page.evaluate(() => {
        let isHeard = false;
        document.addEventListener('ionBackButton', () => (isHeard = true), { once: true });
        document.dispatchEvent(new Event('backbutton'));
        return isHeard;
      });
    await expect.poll(press).toBe(true);
  }

  private tell(event: string, data: unknown): Promise<void> {
    return this.page.evaluate(
      ([event, data]) => (globalThis as unknown as Bridge).tellApp(event, data),
      [event, data] as const,
    );
  }

  private database(name: unknown): DatabaseSync {
    const key = String(name);
    const database = this.databases.get(key) ?? new DatabaseSync(':memory:');
    this.databases.set(key, database);
    return database;
  }
}

const keyIn = (prefixedKey: unknown) => String(prefixedKey).replace('capacitor-storage_', '');
