import { inject, Injectable } from '@angular/core';
import { SecretStore } from '../phone/secret-store';
import { originOf } from './addresses';
import type { CrmConnection } from './connections';
import { signInKey } from './store-keys';
import type { Flag, Id } from './values';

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

/** The sign-in of one installation, with the origin that issued it. */
export interface AuthRecord {
  token: string;
  key: string;
  data: StaffUser;
  origin?: string;
}

type Owner = Pick<CrmConnection, 'identifier' | 'url'>;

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
 * sign-in is handed out only for the origin that issued it.
 */
@Injectable({ providedIn: 'root' })
export class SignIns {
  private readonly secrets = inject(SecretStore);

  async of({ identifier, url }: Owner): Promise<AuthRecord | undefined> {
    const record = asAuthRecord(await this.secrets.get(signInKey(identifier)));
    if (record?.origin && record.origin !== originOf(url)) return undefined;
    return record;
  }

  store({ identifier, url }: Owner, record: AuthRecord): Promise<void> {
    const stored = JSON.stringify({ ...record, origin: originOf(url) });
    return this.secrets.set(signInKey(identifier), stored);
  }

  remove({ identifier }: Owner): Promise<void> {
    return this.secrets.remove(signInKey(identifier));
  }

  /**
   * Versions before this one noted no origin. Such a sign-in belongs to the installation that is
   * registered when it is found; one without an installation belongs to nobody who connects later.
   */
  async settleOrigin(owner: Owner, isRegistered: boolean): Promise<void> {
    const record = await this.of(owner);
    if (!record || record.origin) return;
    await (isRegistered ? this.store(owner, record) : this.remove(owner));
  }
}
