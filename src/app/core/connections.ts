import { inject, Injectable } from '@angular/core';
import { sameId } from './values';
import { StorageService } from './storage.service';
import { BASE_URL_KEY } from './store-keys';

/** One CRM installation that the user has registered. */
export interface CrmConnection {
  url: string;
  identifier: string;
  domain: string;
  active: boolean;
  color?: string;
  background?: string;
  company_logo?: string;
  company_logo_dark?: string;
}

export const activeOf = (connections: CrmConnection[]): CrmConnection | undefined =>
  connections.findLast((connection) => connection.active);

/** The installation list. Whoever changes it reads it anew first, so that no change is lost. */
@Injectable({ providedIn: 'root' })
export class Connections {
  private readonly storage = inject(StorageService);

  async all(): Promise<CrmConnection[]> {
    return (await this.storage.getObject<CrmConnection[]>(BASE_URL_KEY)) ?? [];
  }

  async active(): Promise<CrmConnection | undefined> {
    return activeOf(await this.all());
  }

  /** Appends an installation and makes it the active one. False when the list can't be stored. */
  async add(connection: Omit<CrmConnection, 'active'>): Promise<boolean> {
    const others = (await this.all()).map((other) => ({ ...other, active: false }));
    return this.storage.setObject(BASE_URL_KEY, [...others, { ...connection, active: true }]);
  }

  /** False when no installation has this identifier, or the list can't be stored. */
  async activate(identifier: string): Promise<boolean> {
    const connections = await this.all();
    if (!connections.some((connection) => sameId(connection.identifier, identifier))) return false;
    return this.storage.setObject(
      BASE_URL_KEY,
      connections.map((connection) => ({
        ...connection,
        active: sameId(connection.identifier, identifier),
      })),
    );
  }

  /** Takes an installation off the list. When it was the active one, the first that remains follows. */
  async remove({ identifier, url }: CrmConnection): Promise<boolean> {
    const connections = await this.all();
    const removed = connections.findIndex(
      (connection) => connection.url === url && sameId(connection.identifier, identifier),
    );
    const remaining = connections.filter((_, index) => index !== removed);
    if (remaining[0] && !activeOf(remaining)) remaining[0] = { ...remaining[0], active: true };
    return this.storage.setObject(BASE_URL_KEY, remaining);
  }
}
