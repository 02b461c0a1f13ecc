import { inject, Injectable } from '@angular/core';
import { Preferences } from '../phone/preferences';
import { addressOf } from './addresses';
import { readStored, sameId } from './values';
import { StorageService } from './storage.service';
import { BASE_URL_COPY_KEY, BASE_URL_KEY, TAB_URL_KEY } from './store-keys';

/** One CRM installation that the user has registered. */
export interface CrmConnection {
  url: string;
  /** What was typed or scanned for it. That may only lead on to the address above. */
  entered?: string;
  /** As the server reports it. Two addresses of one company have the same, and a server may report anybody's. */
  identifier: string;
  /** What it goes by on this phone, where another one goes by the identifier. */
  keptAs?: string;
  domain: string;
  /** Chosen last, in whichever tab of a browser. */
  active: boolean;
  color?: string;
  background?: string;
  company_logo?: string;
  company_logo_dark?: string;
}

/** What tells one installation from another: a server may report any identifier it likes. */
export type Installation = Pick<CrmConnection, 'identifier' | 'keptAs' | 'url'>;

/** The name under which the phone keeps what is an installation's own: sign-in, rows, conversation. */
export const nameOf = ({ identifier, keptAs }: Installation): string => `${keptAs ?? identifier}`;

export const isSameInstallation = (a?: Installation, b?: Installation): boolean =>
  !!a && !!b && a.url === b.url && sameId(a.identifier, b.identifier);

export const activeOf = (connections: CrmConnection[]): CrmConnection | undefined =>
  connections.findLast((connection) => connection.active);

/** The list as it is to be, or false where it stays as it is. */
type Change = (connections: CrmConnection[]) => CrmConnection[] | false;

/** Nothing where something else has come to stand. */
const listIn = (stored: unknown): CrmConnection[] | undefined =>
  Array.isArray(stored) ? stored.filter((connection) => connection?.url) : undefined;

/** The first that reports an identifier goes by it, and any other by its address, too. */
function withOwnNames(connections: CrmConnection[]): CrmConnection[] {
  const named: CrmConnection[] = [];
  for (const connection of connections) {
    const address = addressOf(connection.url);
    const others = named.filter(({ url }) => addressOf(url) !== address);
    let name = nameOf(connection);
    while (others.some((other) => nameOf(other) === name)) name += ` ${address}`;
    named.push(name === nameOf(connection) ? connection : { ...connection, keptAs: name });
  }
  return named;
}

/**
 * The installation list. Whoever changes it reads it anew first, so that no change is lost; a list that
 * can't be read is no empty one, and stays as it is.
 */
@Injectable({ providedIn: 'root' })
export class Connections {
  private readonly storage = inject(StorageService);
  private readonly preferences = inject(Preferences);

  async all(): Promise<CrmConnection[]> {
    const stored = listIn(await this.storage.read(BASE_URL_KEY));
    if (stored) void this.preferences.set(BASE_URL_COPY_KEY, JSON.stringify(stored));
    const copy = stored ?? listIn(readStored(await this.preferences.get(BASE_URL_COPY_KEY)));
    return withOwnNames(copy ?? []);
  }

  /** A new tab of a browser begins with what was chosen last. From then on it has its own. */
  async active(): Promise<CrmConnection | undefined> {
    const connections = await this.all();
    const own = this.preferences.getOfTab(TAB_URL_KEY);
    return connections.find(({ url }) => url === own) ?? activeOf(connections);
  }

  /** Whatever other tabs choose, this one is back there when it is loaded anew. */
  stayWith({ url }: Installation): void {
    this.preferences.setOfTab(TAB_URL_KEY, url);
  }

  /** Appends an installation and makes it the active one. False when the list can't be stored. */
  add(connection: Omit<CrmConnection, 'active'>): Promise<boolean> {
    return this.choose(connection, (connections) => [
      ...connections.map((other) => ({ ...other, active: false })),
      { ...connection, active: true },
    ]);
  }

  /** False when the installation isn't on the list, or the list can't be stored. */
  activate(chosen: Installation): Promise<boolean> {
    return this.choose(
      chosen,
      (connections) =>
        connections.some((connection) => isSameInstallation(connection, chosen)) &&
        connections.map((connection) => ({
          ...connection,
          active: isSameInstallation(connection, chosen),
        })),
    );
  }

  /** Takes an installation off the list. When it was the active one, the first that remains follows. */
  remove(installation: Installation): Promise<boolean> {
    return this.change((connections) => {
      const remaining = connections.filter(
        (connection) => !isSameInstallation(connection, installation),
      );
      if (remaining[0] && !activeOf(remaining)) remaining[0] = { ...remaining[0], active: true };
      return remaining;
    });
  }

  private async choose(chosen: Installation, next: Change): Promise<boolean> {
    const isStored = await this.change(next);
    if (isStored) this.stayWith(chosen);
    return isStored;
  }

  private async change(next: Change): Promise<boolean> {
    try {
      const connections = next(await this.all());
      return !!connections && (await this.storage.setObject(BASE_URL_KEY, connections));
    } catch (error) {
      console.error('The installation list stays as it is', error);
      return false;
    }
  }
}
