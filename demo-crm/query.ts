import { isEmpty } from './fields.ts';
import { HttpFailure } from './http.ts';
import type { Installation, Row } from './installation.ts';

/** Made ready once for a query, then asked for each row: it may look up other kinds first. */
export type Column = (crm: Installation) => (row: Row) => unknown;
export type Filter = (wanted: unknown, crm: Installation) => (row: Row) => boolean;

/** What a list can be asked for. Names without an entry are simply fields. */
export interface Listed {
  search?: (string | Column)[];
  filters?: Record<string, Filter>;
  sorts?: Record<string, Column>;
}

const field =
  (name: string): Column =>
  () =>
  (row) =>
    row[name];

/** A field of the record that a row refers to: its customer's company, say. */
export const fieldOf =
  (kind: string, idField: string, name: string): Column =>
  (crm) => {
    const records = crm.byId(kind);
    return (row) => records.get(String(row[idField]))?.[name];
  };

export const listOf = (wanted: unknown): string[] => [wanted].flat().map(String);

const hasValue =
  (name: string): Filter =>
  (wanted) => {
    const values = listOf(wanted);
    return (row) => values.includes(String(row[name]));
  };

/** The list query: search, filters and sort as the app sends them, limit and offset or the text "null". */
export function search(
  rows: Row[],
  { search: searched = [], filters = {}, sorts = {} }: Listed,
  crm: Installation,
  query: URLSearchParams,
): Row[] {
  const text = plain(query.get('search') ?? '');
  const columns = searched.map((column) =>
    (typeof column === 'string' ? field(column) : column)(crm),
  );
  const tests = Object.entries(readJson(query, 'filters'))
    .filter(([, wanted]) => !isEmpty(wanted))
    .map(([name, wanted]) => (filters[name] ?? hasValue(name))(wanted, crm));
  if (text) tests.push((row) => columns.some((column) => plain(column(row)).includes(text)));

  let found = rows.filter((row) => tests.every((test) => test(row)));
  const { sort_by, order } = readJson(query, 'sort');
  if (sort_by) found = sorted(found, (sorts[sort_by] ?? field(sort_by))(crm), order === 'desc');

  const [limit, offset] = [query.get('limit'), query.get('offset')].map((number) => Number(number));
  return limit ? found.slice(offset || 0, (offset || 0) + limit) : found;
}

const plainTexts = new Map<string, string>();

/** Letters without case and accents, as the database compares them. The same texts come again and again. */
export function plain(value: unknown): string {
  const text = String(value ?? '');
  let found = plainTexts.get(text);
  if (found === undefined) {
    found = text.toLowerCase().normalize('NFD').replace(/\p{M}/gu, '');
    plainTexts.set(text, found);
  }
  return found;
}

function sorted(rows: Row[], column: (row: Row) => unknown, isDescending: boolean): Row[] {
  const keyed = rows.map((row) => ({ row, key: plain(column(row)) }));
  const areNumbers = keyed.every(({ key }) => !Number.isNaN(Number(key)));
  const turn = isDescending ? -1 : 1;
  keyed.sort((a, b) => {
    if (areNumbers) return turn * (Number(a.key) - Number(b.key));
    return a.key === b.key ? 0 : a.key < b.key ? -turn : turn;
  });
  return keyed.map(({ row }) => row);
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
