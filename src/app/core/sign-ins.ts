import { inject, Injectable } from '@angular/core';
import { SecretStore } from '../phone/secret-store';
import { addressOf, originOf } from './addresses';
import { Connections, type Installation } from './connections';
import { signInKey } from './store-keys';
import { type Flag, type Id, sameId } from './values';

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

function asAuthRecord(text: string | null): AuthRecord | undefined {
  try {
    const record = JSON.parse(text ?? '') as AuthRecord | null;
    return record && typeof record === 'object' && record.data ? record : undefined;
  } catch {
    return undefined;
  }
}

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
  /** The tokens of those who have left since the app started. */
  private readonly over = new Set<string>();

  /** A store that fails has those that it gave out before. If there is none, somebody signs in again. */
  async of({ identifier, url }: Installation): Promise<AuthRecord | undefined> {
    try {
      const stored = asAuthRecord(await this.secrets.get(signInKey(identifier)));
      const record = stored && !stored.issuer ? await this.settle(identifier, stored) : stored;
      this.known.set(identifier, record);
    } catch (error) {
      console.error('Could not read the sign-in', error);
    }
    const record = this.known.get(identifier);
    return record?.issuer === addressOf(url) ? record : undefined;
  }

  async store({ identifier, url }: Installation, record: AuthRecord): Promise<AuthRecord> {
    const { token, key, data } = record;
    const issued = { token, key, data, issuer: addressOf(url) };
    await this.secrets.set(signInKey(identifier), JSON.stringify(issued));
    this.known.set(identifier, issued);
    this.over.delete(token);
    return issued;
  }

  /** False when another sign-in has taken its place since then; that one stays. */
  async end(owner: Installation, signIn: AuthRecord | undefined): Promise<boolean> {
    if (signIn) this.over.add(signIn.token);
    const stored = await this.of(owner);
    if (!stored) return true;
    if (stored.token !== signIn?.token) return false;
    await this.remove(owner.identifier);
    return true;
  }

  isOver({ token }: AuthRecord): boolean {
    return this.over.has(token);
  }

  private async remove(identifier: string): Promise<void> {
    this.known.delete(identifier);
    await this.secrets
      .remove(signInKey(identifier))
      .catch((error) => console.error('Could not remove the sign-in', error));
  }

  /**
   * A sign-in without its whole address belongs to the installation that is registered when it is found.
   * Where none is, or several could be meant, it belongs to nobody.
   */
  private async settle(identifier: string, record: AuthRecord): Promise<AuthRecord | undefined> {
    const known = (await this.connections.all()).filter(
      ({ identifier: other, url }) =>
        sameId(other, identifier) && (!record.origin || originOf(url) === record.origin),
    );
    const [owner] = known;
    if (owner && known.every(({ url }) => addressOf(url) === addressOf(owner.url))) {
      return this.store(owner, record);
    }
    await this.remove(identifier);
    return undefined;
  }
}
