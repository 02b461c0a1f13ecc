import { randomBytes } from 'node:crypto';
import type { Body, Part } from './http.ts';
import { Dice } from './dice.ts';
import type { Kind } from './kind.ts';
import * as tables from './kinds/index.ts';
import { kindCalled } from './relations.ts';
import { Troubles } from './troubles.ts';
import type { StoredFile } from './uploads.ts';

export type Row = Record<string, any>;

/** Every kind of record, by its name: whatever the files of `kinds/` export. */
export const kinds: Record<string, Kind> = { ...tables };

export interface Formats {
  dateformat: string;
  time_format: '12' | '24';
  decimal_separator: string;
  thousand_separator: string;
  currency: string;
}

export interface Profile {
  domain: string;
  color: string;
  background: string;
  hasLogo?: boolean;
  formats: Formats;
}

export interface LoggedRequest {
  method: string;
  path: string;
  headers: Record<string, unknown>;
  parts: Pick<Part, 'name' | 'value'>[];
  values: Record<string, unknown>;
}

/** One CRM with its own data. Everything in it is made on first use, so many can live side by side. */
export class Installation {
  readonly name: string;
  readonly address: string;
  readonly profile: Profile;
  readonly troubles = new Troubles();
  readonly requests: LoggedRequest[] = [];
  readonly settings: Row;
  /** What was uploaded, by its path. */
  readonly files = new Map<string, StoredFile>();
  readonly kinds = kinds;
  private readonly tables = new Map<string, Row[]>();
  /** The last id of a kind when something was deleted: no other record gets the id of one that has gone. */
  private readonly lastIds = new Map<string, number>();
  private readonly sessions = new Map<string, { staffid: string; key: string }>();
  private readonly codes = new Map<string, string>();
  private readonly parent?: Installation;

  constructor(name: string, address: string, profile: Profile, parent?: Installation) {
    this.name = name;
    this.address = address;
    this.profile = profile;
    this.parent = parent;
    this.settings = settingsOf(profile.formats);
  }

  /** Starts with the same records and goes its own way from there. It is ready sooner than a new one. */
  branch(name: string, address: string): Installation {
    return new Installation(name, address, this.profile, this);
  }

  /** The records of a kind, the very ones: whoever changes them changes the CRM. */
  rows(kind: string): Row[] {
    let rows = this.tables.get(kind);
    if (!rows) {
      rows =
        this.parent?.rows(kind).map((row) => ({ ...row })) ??
        kinds[kind]?.seed?.(this, new Dice(kind)).map(frozenInside) ??
        [];
      this.tables.set(kind, rows);
    }
    return rows;
  }

  remove(kind: string, isMeant: (row: Row) => boolean): void {
    this.lastIds.set(kind, Number(this.nextId(kind)) - 1);
    this.tables.set(
      kind,
      this.rows(kind).filter((row) => !isMeant(row)),
    );
  }

  /** Years of work at once: copies of the records of a kind, until there are so many. */
  fill(kind: string, count: number): void {
    const rows = this.rows(kind);
    const [stored, first] = [rows.length, Number(this.nextId(kind))];
    for (let more = 0; rows.length < count; more++) {
      rows.push({ ...rows[more % stored], [this.keyOf(kind)]: String(first + more) });
    }
  }

  /** The field that holds the ids of a kind. */
  keyOf(kind: string): string {
    return kinds[kind]?.key ?? 'id';
  }

  /** A record by its id. The kind may also have the name that it has in a relation, such as "invoice". */
  find(name: string, id: unknown): Row | undefined {
    const kind = kindCalled(name);
    const key = this.keyOf(kind);
    return this.rows(kind).find((row) => String(row[key]) === String(id));
  }

  /** The records of a kind by their ids, for whoever looks up many. */
  byId(kind: string): Map<string, Row> {
    const key = this.keyOf(kind);
    return new Map(this.rows(kind).map((row) => [row[key], row]));
  }

  nextId(kind: string): string {
    const key = this.keyOf(kind);
    const ids = this.rows(kind).map((row) => Number(row[key]));
    return String(Math.max(this.lastIds.get(kind) ?? 0, ...ids) + 1);
  }

  openSession(staffid: string): { token: string; key: string } {
    const [token, key] = [randomBytes(24).toString('hex'), randomBytes(12).toString('hex')];
    this.sessions.set(token, { staffid, key });
    return { token, key };
  }

  closeSessions(staffid: string): void {
    for (const [token, session] of this.sessions) {
      if (session.staffid === staffid) this.sessions.delete(token);
    }
  }

  signedIn(token: unknown, key: unknown): Row | undefined {
    const session = this.sessions.get(String(token));
    return session && session.key === key ? this.find('staffs', session.staffid) : undefined;
  }

  /** A code for one sign-in, as the CRM's web page shows it in a QR code. */
  issueCode(staffid: string): string {
    const code = randomBytes(8).toString('hex');
    this.codes.set(code, staffid);
    return code;
  }

  redeemCode(code: unknown): string | undefined {
    const staffid = this.codes.get(String(code));
    this.codes.delete(String(code));
    return staffid;
  }

  log(method: string, path: string, headers: Record<string, unknown>, body: Body): void {
    const parts = body.parts.map(({ name, value }) => ({ name, value }));
    this.requests.push({ method, path, headers, parts, values: body.values });
    if (this.requests.length > 500) this.requests.shift();
  }
}

/** Branches share the lists inside their records: a change replaces such a list, or fails loudly. */
function frozenInside(row: Row): Row {
  for (const value of Object.values(row)) if (typeof value === 'object') Object.freeze(value);
  return row;
}

function settingsOf(formats: Formats): Row {
  return {
    sales: {
      decimal_separator: formats.decimal_separator,
      thousand_separator: formats.thousand_separator,
      remove_decimals_on_zero: '0',
      invoices: { show_credits_applied_on_invoice: '1' },
    },
    localization: {
      dateformat: `${formats.dateformat}|${formats.dateformat.replace(/[A-Za-z]/g, '%$&')}`,
      time_format: formats.time_format,
    },
    invoice_prefix: 'INV-',
    estimate_prefix: 'EST-',
    credit_note_prefix: 'CN-',
    predefined_clientnote_invoice: 'Thank you for your business.',
    predefined_terms_invoice: 'Payment within 14 days of the invoice date.',
    predefined_clientnote_estimate: 'We look forward to working with you.',
    predefined_terms_estimate: 'This estimate is valid for 30 days.',
    predefined_clientnote_credit_note: '',
    predefined_terms_credit_note: '',
    orvane_current_version: '314',
    get_activated: {
      vandrix: { headers: { version: '2.0.0' } },
      ai_lead_manager: { activated: 1 },
    },
    secret_key: 'demo-secret',
  };
}
