import { inject, Injectable } from '@angular/core';
import { SecretStore } from '../phone/secret-store';
import { addressOf, isAbsolute, liesUnder, originOf } from './addresses';
import { Connections, type CrmConnection, type Installation, nameOf } from './connections';
import { signInKey } from './store-keys';
import { type Flag, type Id, readStored, sameId } from './values';

export interface PermissionEntry {
  feature: string;
  capability: string;
}

export interface StaffUser {
  staffid: Id;
  admin?: Flag;
  firstname?: string;
  lastname?: string;
  full_name?: string;
  email?: string;
  profile_image?: string;
  total_unread_notifications?: number;
  permissions?: PermissionEntry[];
}

/** The sign-in of one installation. */
export interface AuthRecord {
  token: string;
  key: string;
  data: StaffUser;
  /** The address that issued it. */
  issuer?: string;
  /** Its host, which is all that an earlier version noted. */
  origin?: string;
}

/** Some servers give somebody the same token at each of their addresses. */
const markOf = ({ issuer, token }: AuthRecord): string => `${issuer} ${token}`;

const isSameAddress = ([first, ...others]: Installation[]): boolean =>
  !!first && others.every(({ url }) => addressOf(url) === addressOf(first.url));

/**
 * The stored sign-ins, one for each installation. A server can report any identifier it likes, so a
 * sign-in is handed out only for the address that issued it.
 */
@Injectable({ providedIn: 'root' })
export class SignIns {
  private readonly secrets = inject(SecretStore);
  private readonly connections = inject(Connections);
  /** As they were last read or stored: an iPhone hands none out while it is locked. */
  private readonly known = new Map<string, AuthRecord | undefined>();
  /** The sign-ins of those who have left since the app started. */
  private readonly over = new Set<string>();

  /** A store that fails has those that it gave out before. If there is none, somebody signs in again. */
  async of(installation: Installation): Promise<AuthRecord | undefined> {
    const [name, issuer] = [nameOf(installation), addressOf(installation.url)];
    try {
      let stored = await this.read(name);
      if (stored?.issuer !== issuer) {
        await this.settle(installation.identifier);
        stored = await this.read(name);
      }
      this.known.set(name, stored);
    } catch (error) {
      console.error('Could not read the sign-in', error);
    }
    const record = this.known.get(name);
    return record?.issuer === issuer ? record : undefined;
  }

  async store(installation: Installation, record: AuthRecord): Promise<AuthRecord> {
    const name = nameOf(installation);
    const { token, key, data } = record;
    const issued = { token, key, data, issuer: addressOf(installation.url) };
    await this.secrets.set(signInKey(name), JSON.stringify(issued));
    this.known.set(name, issued);
    this.over.delete(markOf(issued));
    return issued;
  }

  /** False when another sign-in has taken its place since then; that one stays. */
  async end(owner: Installation, signIn: AuthRecord | undefined): Promise<boolean> {
    if (signIn) this.over.add(markOf(signIn));
    const stored = await this.of(owner);
    if (!stored) return true;
    if (stored.token !== signIn?.token) return false;
    await this.remove(nameOf(owner));
    return true;
  }

  isOver(signIn: AuthRecord): boolean {
    return this.over.has(markOf(signIn));
  }

  private async read(name: string): Promise<AuthRecord | undefined> {
    const record = readStored<AuthRecord>(await this.secrets.get(signInKey(name)));
    return record?.data && record;
  }

  private async remove(name: string): Promise<void> {
    this.known.delete(name);
    await this.secrets
      .remove(signInKey(name))
      .catch((error) => console.error('Could not remove the sign-in', error));
  }

  /**
   * Earlier versions kept one sign-in for all that report an identifier. It moves to the one that issued it; that of
   * an installation that was removed waits for it to come back.
   */
  private async settle(identifier: string): Promise<void> {
    const record = await this.read(identifier);
    if (!record) return;
    const owner = await this.issuerOf(record, identifier);
    if (!owner && record.issuer) return;
    if (owner && !(await this.read(nameOf(owner)))?.issuer) await this.store(owner, record);
    if (!owner || nameOf(owner) !== `${identifier}`) await this.remove(identifier);
  }

  /**
   * A sign-in without its whole address belongs to the installation that is registered when it is found. Where
   * several could be meant it is the one that it names itself, by where its photo lies, or else nobody's.
   */
  private async issuerOf(
    { data, issuer, origin }: AuthRecord,
    identifier: string,
  ): Promise<CrmConnection | undefined> {
    const known = (await this.connections.all()).filter((other) =>
      sameId(other.identifier, identifier),
    );
    if (issuer) return known.find(({ url }) => addressOf(url) === issuer);
    const possible = known.filter(({ url }) => !origin || originOf(url) === origin);
    if (isSameAddress(possible)) return possible[0];
    const photo = data.profile_image ?? '';
    const named = possible.filter(({ url }) => isAbsolute(photo) && liesUnder(photo, url));
    return isSameAddress(named) ? named[0] : undefined;
  }
}
