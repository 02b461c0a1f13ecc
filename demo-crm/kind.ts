import { showCustomFields, takeCustomFields } from './custom-fields.ts';
import type { Dice } from './dice.ts';
import { blank, type FieldType, isEmpty, labelOf, lineBreaks, readField } from './fields.ts';
import { type Answer, type Body, HttpFailure, Refusal } from './http.ts';
import type { Installation, Row } from './installation.ts';
import { type Listed, search } from './query.ts';

/** One request to one installation, by somebody who is signed in (but for open paths). */
export interface Call {
  crm: Installation;
  staff: Row;
  params: Record<string, string>;
  query: URLSearchParams;
  body: Body;
}

/** `GET v1/customers/:id`: the method, and the path behind `/vandrix/`. */
export type Routes = Record<string, (call: Call) => Answer>;

type Operation = 'search' | 'read' | 'create' | 'update' | 'delete';

/** A kind of record: what differs between kinds, as data. */
export interface Kind extends Listed {
  /** The field that holds the record's id. */
  key?: string;
  label?: string;
  /** The name under which rights are given for it; anybody signed in may do everything without one. */
  feature?: string;
  /** Everybody may see them, whatever their rights, because everybody picks from them. */
  isPublic?: boolean;
  /** What only staff with "view_own" may see. */
  isOwn?: (row: Row, staff: Row) => boolean;
  /** Nobody has to do with other people's, whatever their rights. */
  isPrivate?: boolean;

  /** What the REST API offers; everything, unless said otherwise. */
  offers?: Operation[];
  /** Where it lies: `v1/customers`, unless said otherwise. */
  path?: string;
  searchPath?: string;
  readPath?: string;
  deletePath?: string;
  /** Turns records on and off. */
  switchPath?: string;
  routes?: Routes;

  /** What a save may fill in. */
  fields?: Record<string, FieldType>;
  required?: string[];
  /** The name under which administrators add fields to it. */
  fieldto?: string;
  /** What a new record starts with, beside empty fields. */
  fresh?: (call: Call) => Row;
  /** Follows the fields into the record: checks and changes that only this kind has. */
  take?: (row: Row, sent: Row, call: Call) => void;
  /** Refuses, or clears away what goes with the record. */
  beforeDelete?: (row: Row, call: Call) => void;
  /** What a copy doesn't share with the record. Kinds without it can't be copied. */
  copy?: (row: Row, call: Call) => Row;

  seed?: (crm: Installation, dice: Dice) => Row[];
  /** The record as the server sends it, with what it works out itself. Made ready once for an answer. */
  show?: Show;
  /** How a single record differs from a row of a list. */
  showOne?: Show;
}

type Show = (crm: Installation, staff: Row) => (row: Row) => Row;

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

function visible(name: string, kind: Kind, { crm, staff }: Call): Row[] {
  const rows = crm.rows(name);
  const seesAll = kind.isPublic || isAllowed(staff, kind.feature, 'view');
  if (seesAll && !kind.isPrivate) return rows;
  demand(staff, kind.feature, 'view_own');
  return rows.filter((row) => kind.isOwn?.(row, staff));
}

/** The record that the address names, for somebody who may see it. */
export function named(name: string, kind: Kind, call: Call): Row {
  const row = call.crm.find(name, call.params['id']);
  if (!row) throw new Refusal(`${kind.label ?? 'Record'} not found`);
  if (!visible(name, kind, call).includes(row)) {
    throw new HttpFailure(403, 'This is not yours to see');
  }
  return row;
}

/** Makes ready to send records as the server sends them. */
export function asSent(kind: Kind, crm: Installation, staff: Row): (row: Row) => Row {
  const show = kind.show?.(crm, staff) ?? ((row: Row) => ({ ...row }));
  const customFields = kind.fieldto && showCustomFields(crm, kind.fieldto);
  const texts = Object.entries(kind.fields ?? {}).filter(([, type]) => type === 'lines');
  return (row) => {
    const { custom_fields: _, ...answer } = show(row);
    for (const [field] of texts) answer[field] = lineBreaks(answer[field]);
    return customFields ? { ...answer, customfields: customFields(row) } : answer;
  };
}

/** A page of the rows that somebody may see and that `belongs` lets through. */
export function page(
  name: string,
  kind: Kind,
  call: Call,
  belongs: (row: Row) => boolean = () => true,
): Answer {
  const rows = visible(name, kind, call).filter(belongs);
  const found = search(rows, kind, call.crm, call.query);
  if (!found.length) throw new Refusal('No data were found');
  return ok(found.map(asSent(kind, call.crm, call.staff)));
}

const isSameText = (a: unknown, b: unknown) =>
  !isEmpty(a) && String(a).toLowerCase() === String(b).toLowerCase();

/** The record with what was sent. The old one stays as it is, so a refused save leaves no trace. */
function filledIn(name: string, kind: Kind, old: Row, call: Call): Row {
  const { crm, body } = call;
  const row = { ...old };
  for (const [field, type] of Object.entries(kind.fields ?? {})) {
    const sent = body.values[field];
    // An empty password means that the old one stays.
    if (sent === undefined || (type === 'password' && isEmpty(sent))) continue;
    row[field] = readField(crm, type, sent, field);
    const others = type === 'email' ? crm.rows(name).filter((other) => other !== old) : [];
    if (others.some((other) => isSameText(other[field], sent))) {
      throw new Refusal('This email address is already in use.');
    }
  }
  const missing = kind.required?.find((field) => isEmpty(row[field]));
  if (missing) throw new Refusal(`The ${labelOf(missing)} field is required.`);
  if (kind.fieldto) {
    row['custom_fields'] = takeCustomFields(crm, kind.fieldto, row, body.values);
  }
  kind.take?.(row, body.values, call);
  return row;
}

export function create(name: string, kind: Kind, call: Call): Answer {
  demand(call.staff, kind.feature, 'create');
  const key = kind.key ?? 'id';
  const empty = Object.entries(kind.fields ?? {}).map(([field, type]) => [field, blank(type)]);
  const fresh = { ...Object.fromEntries(empty), ...kind.fresh?.(call) };
  const row = filledIn(name, kind, { [key]: call.crm.nextId(name), ...fresh }, call);
  call.crm.rows(name).unshift(row);
  return accepted(`${kind.label} added successfully.`, { insert_id: Number(row[key]) });
}

/** Everything that every kind can do: search, read, create, update, delete, and turn on and off. */
export function kindRoutes(name: string, kind: Kind): Routes {
  const path = kind.path ?? `v1/${name}`;
  const label = kind.label ?? 'Record';
  const existing = (call: Call) => named(name, kind, call);

  const operations: Record<Operation, Routes> = {
    search: { [`GET ${kind.searchPath ?? `${path}/search`}`]: (call) => page(name, kind, call) },
    read: {
      [`GET ${kind.readPath ?? path}/:id`]: (call) => {
        const one = { ...kind, show: kind.showOne ?? kind.show };
        return ok(asSent(one, call.crm, call.staff)(existing(call)));
      },
    },
    create: { [`POST ${path}`]: (call) => create(name, kind, call) },
    update: {
      [`PUT ${path}/:id`]: (call) => {
        demand(call.staff, kind.feature, 'edit');
        const row = existing(call);
        Object.assign(row, filledIn(name, kind, row, call));
        return accepted(`${label} updated successfully.`);
      },
    },
    delete: {
      [`DELETE ${kind.deletePath ?? path}/:id`]: (call) => {
        demand(call.staff, kind.feature, 'delete');
        const row = existing(call);
        kind.beforeDelete?.(row, call);
        call.crm.remove(name, (other) => other === row);
        return accepted(`${label} deleted successfully.`);
      },
    },
  };
  const offers = kind.offers ?? (Object.keys(operations) as Operation[]);
  const routes: Routes = Object.assign({}, ...offers.map((operation) => operations[operation]));

  if (kind.switchPath) {
    routes[`GET ${kind.switchPath}/:id/:status`] = (call) => {
      demand(call.staff, kind.feature, 'edit');
      const active = call.params['status']!;
      const row = existing(call);
      if (!['0', '1'].includes(active)) throw new Refusal('The status can only be 1 or 0.');
      row['active'] = active;
      return accepted(`${label} is ${active === '1' ? 'active' : 'inactive'} now.`);
    };
  }
  if (kind.copy) {
    routes[`GET ${path}/copy/:id`] = (call) => {
      demand(call.staff, kind.feature, 'create');
      const row = existing(call);
      const key = call.crm.keyOf(name);
      const copy = { ...row, ...kind.copy!(row, call), [key]: call.crm.nextId(name) };
      call.crm.rows(name).unshift(copy);
      return accepted(`${label} copied successfully.`, { insert_id: Number(copy[key]) });
    };
  }
  // Its own come first: `mark_all_as_read` is no record's id.
  return { ...kind.routes, ...routes };
}
