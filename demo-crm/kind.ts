import { type Answer, type Body, HttpFailure, Refusal } from './http.ts';
import type { Dice } from './dice.ts';
import type { Installation, Row } from './installation.ts';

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

type Filter = (row: Row, wanted: unknown, crm: Installation) => boolean;

/** A kind of record: what differs between kinds, as data. */
export interface Kind {
  /** The field that holds the record's id. */
  key?: string;
  /** The name under which rights are given for it; anybody signed in may do everything without one. */
  feature?: string;
  /** Where it lies: `v1/customers`, unless said otherwise. */
  path?: string;
  deletePath?: string;
  /** Fields that a search looks into. */
  search?: string[];
  filters?: Record<string, Filter>;
  /** Sort names that are not simply a field. */
  sorts?: Record<string, (row: Row) => string | number>;
  required?: string[];
  /** What only staff with "view_own" may see. */
  isOwn?: (row: Row, staff: Row) => boolean;
  seed?: (crm: Installation, dice: Dice) => Row[];
  /** The record as the server sends it, with what it works out itself. */
  show?: (row: Row, crm: Installation) => Row;
  /** Takes what was sent into the record. It is stored to the letter unless a kind says otherwise. */
  take?: (row: Row, sent: Row, call: Call) => void;
  label?: string;
  routes?: Routes;
}

export const ok = (json: unknown): Answer => ({ json });
export const accepted = (message: string, more: Row = {}): Answer =>
  ok({ status: true, message, ...more });

export function isAllowed(staff: Row, feature: string | undefined, capability: string): boolean {
  if (!feature || String(staff['admin']) === '1') return true;
  return (staff['permissions'] as Row[]).some(
    (entry) => entry['feature'] === feature && entry['capability'] === capability,
  );
}

export function demand(staff: Row, feature: string | undefined, capability: string): void {
  if (!isAllowed(staff, feature, capability)) {
    throw new HttpFailure(403, 'You do not have permission for this');
  }
}

/** Everything that every kind can do: search, read, create, update, delete. */
export function kindRoutes(name: string, kind: Kind): Routes {
  const path = kind.path ?? `v1/${name}`;
  const key = kind.key ?? 'id';
  const label = kind.label ?? 'Record';
  const show = (row: Row, crm: Installation) => ({ ...(kind.show?.(row, crm) ?? row) });

  const visible = ({ crm, staff }: Call): Row[] => {
    const rows = crm.rows(name);
    if (isAllowed(staff, kind.feature, 'view')) return rows;
    demand(staff, kind.feature, 'view_own');
    return rows.filter((row) => kind.isOwn?.(row, staff));
  };
  const existing = (call: Call): Row => {
    const row = call.crm.find(name, call.params['id']);
    if (!row) throw new Refusal(`${label} not found`);
    return row;
  };
  const take = (row: Row, call: Call) => {
    const sent = call.body.values;
    const missing = kind.required?.find((field) => isEmpty(sent[field] ?? row[field]));
    if (missing) throw new Refusal(`The ${missing.replaceAll('_', ' ')} field is required.`);
    if (kind.take) kind.take(row, sent, call);
    else Object.assign(row, sent);
  };

  return {
    [`GET ${path}/search`]: (call) => {
      const found = search(visible(call), kind, call);
      if (!found.length) throw new Refusal('No data were found');
      return ok(found.map((row) => show(row, call.crm)));
    },
    [`GET ${path}/:id`]: (call) => {
      const row = existing(call);
      if (!visible(call).includes(row)) throw new HttpFailure(403, 'This is not yours to see');
      return ok(show(row, call.crm));
    },
    [`POST ${path}`]: (call) => {
      demand(call.staff, kind.feature, 'create');
      const row: Row = { [key]: call.crm.nextId(name) };
      take(row, call);
      call.crm.rows(name).unshift(row);
      return accepted(`${label} added successfully.`, { insert_id: row[key] });
    },
    [`PUT ${path}/:id`]: (call) => {
      demand(call.staff, kind.feature, 'edit');
      take(existing(call), call);
      return accepted(`${label} updated successfully.`);
    },
    [`DELETE ${kind.deletePath ?? path}/:id`]: (call) => {
      demand(call.staff, kind.feature, 'delete');
      const rows = call.crm.rows(name);
      rows.splice(rows.indexOf(existing(call)), 1);
      return accepted(`${label} deleted successfully.`);
    },
    ...kind.routes,
  };
}

export const isEmpty = (value: unknown): boolean =>
  value === undefined || value === null || value === '' || value === 'null';

/** The list query: search, filters and sort as the app sends them, limit and offset or the text "null". */
export function search(rows: Row[], kind: Kind, { crm, query }: Call): Row[] {
  const text = (query.get('search') ?? '').trim().toLowerCase();
  const filters = Object.entries(readJson(query, 'filters'));
  const sort = readJson(query, 'sort') as { sort_by?: string; order?: string };

  let found = rows.filter(
    (row) =>
      (!text || kind.search?.some((field) => `${row[field] ?? ''}`.toLowerCase().includes(text))) &&
      filters.every(([name, wanted]) => {
        if (isEmpty(wanted) || (Array.isArray(wanted) && !wanted.length)) return true;
        return (kind.filters?.[name] ?? hasValue(name))(row, wanted, crm);
      }),
  );
  if (sort.sort_by) {
    const value = kind.sorts?.[sort.sort_by] ?? ((row: Row) => row[sort.sort_by!] ?? '');
    const turn = sort.order === 'desc' ? -1 : 1;
    found = found.toSorted((a, b) => turn * compare(value(a), value(b)));
  }
  const [limit, offset] = [query.get('limit'), query.get('offset')].map((number) => Number(number));
  return limit ? found.slice(offset || 0, (offset || 0) + limit) : found;
}

const hasValue =
  (field: string): Filter =>
  (row, wanted) =>
    [wanted].flat().some((value) => String(value) === String(row[field]));

function compare(a: string | number, b: string | number): number {
  const [x, y] = [Number(a), Number(b)];
  if (a !== '' && b !== '' && !Number.isNaN(x) && !Number.isNaN(y)) return x - y;
  return String(a).localeCompare(String(b), 'en', { sensitivity: 'base' });
}

function readJson(query: URLSearchParams, name: string): Row {
  const text = query.get(name);
  if (!text) return {};
  try {
    return JSON.parse(text) as Row;
  } catch {
    throw new HttpFailure(400, `The ${name} can not be read`);
  }
}
