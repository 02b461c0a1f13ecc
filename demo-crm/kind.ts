import type { CustomFields } from './custom-fields.ts';
import type { Dice } from './dice.ts';
import type { FieldType } from './fields.ts';
import { type Answer, type Body, HttpFailure, Refusal } from './http.ts';
import type { Installation, Row } from './installation.ts';
import type { Listed } from './query.ts';

/** One request to one installation, by somebody who is signed in (but for open paths). */
export interface Call {
  crm: Installation;
  staff: Row;
  params: Record<string, string>;
  query: URLSearchParams;
  body: Body;
}

/** Who looks, and where. */
export type Viewer = Pick<Call, 'crm' | 'staff'>;

/** `GET v1/customers/:id`: the method, and the path behind `/vandrix/`. */
export type Routes = Record<string, (call: Call) => Answer>;

export type Operation = 'search' | 'read' | 'create' | 'update' | 'delete';

/** What the user is told, and what else the answer carries, such as `insert_id`. */
export type Done = string | { message: string; [more: string]: unknown };

/** A kind of record: what differs between kinds, as data. `protocol.ts` makes the REST API of it. */
export interface Kind extends Listed {
  /** The field that holds the record's id. */
  key?: string;
  label?: string;
  /** The name under which rights are given for it; anybody signed in may do everything without one. */
  feature?: string;
  /** Everybody may see them, whatever their rights, because everybody picks from them. */
  isPublic?: boolean;
  /** What staff with "view_own" may see: what they have written themselves, unless said otherwise. */
  isOwn?: (row: Row, staff: Row, crm: Installation) => boolean;
  /** Nobody has to do with other people's, whatever their rights. */
  isPrivate?: boolean;

  /** What the REST API offers; everything, unless said otherwise. */
  offers?: Operation[];
  /** Where it lies: `v1/customers`, unless said otherwise. */
  path?: string;
  /** Where versions of the CRM before this one had it. */
  olderPath?: string;
  searchPath?: string;
  readPath?: string;
  deletePath?: string;
  /** Turns records on and off. */
  switchPath?: string;
  /** Where the whole table goes out as it is: short lists that people choose from. */
  wholePath?: string;
  /** What staff do with a record beside writing it: `GET mark_as_sent/:id`, behind the kind's path. */
  actions?: Record<string, (row: Row, call: Call) => Done>;
  routes?: Routes;

  /** What a save may fill in. */
  fields?: Record<string, FieldType>;
  required?: string[];
  /** The name under which administrators add fields to it, and those fields by their ids. */
  fieldto?: string;
  customFields?: CustomFields;
  /** What a new record starts with, beside empty fields. */
  fresh?: (call: Call) => Row;
  /** Follows the fields into the record: checks and changes that only this kind has. */
  take?: (row: Row, sent: Row, call: Call) => void;
  /** Follows a record that is written: what others have to learn of it. A new one has no `before`. */
  written?: (row: Row, call: Call, before?: Row) => void;
  /** Refuses, or clears away what goes with the record. */
  beforeDelete?: (row: Row, call: Call) => void;
  /** What a copy doesn't share with the record. Kinds without it can't be copied. */
  copy?: (row: Row, call: Call) => Row;

  /** The record as the server sends it, with what it works out itself. Made ready once for an answer. */
  show?: Show;
  /** How a single record differs from a row of a list. */
  showOne?: Show;
  /** The record on paper, line by line: its PDF, and the page that customers open. */
  printed?: (row: Row, crm: Installation) => string[];
  /** The first word of that page's address: `/invoice/<id>/<hash>`. */
  page?: string;
  /** What `common/<kind>_summary` tells of them all. */
  summary?: (call: Call) => unknown;

  files?: Files;
  comments?: Comments;
  /** What had happened to a record before anybody signed in, the latest first. Kinds with it have a log. */
  history?: (row: Row, crm: Installation) => Event[];

  seed?: (crm: Installation, dice: Dice) => Row[];
  /** What people write on such records, of which their past is made up. */
  talk?: Talk;
  /** What the staff is told of them: the text's key, where it leads, and who did what to the record "*". */
  news?: [key: string, link: string, text: string, isByStaff?: boolean][];
}

type Show = (crm: Installation, staff: Row) => (row: Row) => Row;

export interface Files {
  /** The folder of the download address, and the field that finds a file there. */
  folder: string;
  key: 'id' | 'attachment_key' | 'rel_id';
  /** Where files are listed, uploaded and deleted. Sales documents share another way. */
  path?: string;
}

export interface Comments {
  /** The field that names the record. */
  owner: string;
  /** Their line breaks go out as they are, without "<br />". */
  isPlain?: boolean;
}

/** Nobody in particular did what has no `staffid`. */
export interface Event {
  description: string;
  date: string;
  staffid?: string;
}

export interface Talk {
  notes?: string[];
  reminders?: string[];
  comments?: string[];
  tasks?: string[];
  files?: string[];
}

export const ok = (json: unknown): Answer => ({ json });
export const accepted = (message: string, more: Row = {}): Answer =>
  ok({ status: true, message, ...more });

export function isAllowed(staff: Row, feature: string | undefined, capability: string): boolean {
  if (!feature || staff['administrator'] === '1') return true;
  return (staff['permissions'] as Row[]).some(
    (entry) => entry['feature'] === feature && entry['capability'] === capability,
  );
}

export function demand(staff: Row, feature: string | undefined, capability: string): void {
  if (!isAllowed(staff, feature, capability)) {
    throw new HttpFailure(403, 'You do not have permission for this');
  }
}

export const hasWritten = (row: Row, { staffid }: Row): boolean => row['addedfrom'] === staffid;

/** The records of a kind that somebody may see: none for whoever has no right. */
export function seen(name: string, { crm, staff }: Viewer): Row[] {
  const kind = crm.kinds[name]!;
  const rows = crm.rows(name);
  const seesAll = kind.isPublic || isAllowed(staff, kind.feature, 'view');
  if (seesAll && !kind.isPrivate) return rows;
  if (!isAllowed(staff, kind.feature, 'view_own')) return [];
  const { isOwn = hasWritten } = kind;
  return rows.filter((row) => isOwn(row, staff, crm));
}

/** The same for somebody who asks for them, and has to have the right. */
export function visible(name: string, call: Viewer): Row[] {
  const { isPublic, feature } = call.crm.kinds[name]!;
  if (!isPublic && !isAllowed(call.staff, feature, 'view')) demand(call.staff, feature, 'view_own');
  return seen(name, call);
}

/** A record of a kind, for somebody who may see it: the one that the address names, unless told otherwise. */
export function named(name: string, call: Call, id: unknown = call.params['id']): Row {
  const row = call.crm.find(name, id);
  if (!row) throw new Refusal(`${call.crm.kinds[name]?.label ?? 'Record'} not found`);
  if (!visible(name, call).includes(row)) throw new HttpFailure(403, 'This is not yours to see');
  return row;
}

/** A mark in an address that can only be on or off. */
export function switchIn({ params }: Call, name = 'status'): '0' | '1' {
  const mark = params[name];
  if (mark !== '0' && mark !== '1') throw new Refusal(`The ${name} can only be 1 or 0.`);
  return mark;
}
