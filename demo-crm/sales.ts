import { randomBytes } from 'node:crypto';
import { asSent } from './answers.ts';
import { currencyOf } from './currencies.ts';
import { day, daysSince, moment, now, showDate } from './dates.ts';
import { balance, linesAfter, printed, withIds } from './documents.ts';
import { blank, escaped, type FieldType, lineBreaks } from './fields.ts';
import { filesFor } from './files.ts';
import { Refusal } from './http.ts';
import type { Installation, Row } from './installation.ts';
import { type Call, demand, type Event, hasWritten, type Kind } from './kind.ts';
import { fieldOf } from './query.ts';
import { aboutRow, checkProject, wordFor } from './relations.ts';

/**
 * What invoices, estimates and credit notes have in common: somebody who is billed, a number, lines
 * and sums, and the way in which they leave the CRM.
 */

const fields: Record<string, FieldType> = {
  clientid: 'text',
  project_id: 'text',
  number: 'text',
  date: 'date',
  currency: 'text',
  discount_type: 'text',
  discount_percent: 'decimal',
  discount_total: 'decimal',
  adjustment: 'decimal',
  subtotal: 'decimal',
  total: 'decimal',
  adminnote: 'lines',
  show_quantity_as: 'text',
  clientnote: 'lines',
  terms: 'lines',
  billing_street: 'lines',
  billing_city: 'text',
  billing_state: 'text',
  billing_zip: 'text',
  billing_country: 'text',
  include_shipping: 'flag',
  shipping_street: 'lines',
  shipping_city: 'text',
  shipping_state: 'text',
  shipping_zip: 'text',
  shipping_country: 'text',
};

const company = fieldOf('customers', 'clientid', 'company');
const projectName = fieldOf('projects', 'project_id', 'name');

const padded = (number: unknown) => String(number).padStart(6, '0');

/** One more than the highest. */
export function nextNumber(crm: Installation, kind: string): string {
  const numbers = crm.rows(kind).map(({ number }) => Number(number));
  return padded(Math.max(0, ...numbers) + 1);
}

/** The number as people write it, under its own name: `invoice_number` is "INV-000042". */
export const wholeNumber = (kind: string, { prefix, number }: Row): Row => ({
  [`${wordFor(kind)}_number`]: prefix + padded(number),
});

/** What every new document starts with, however it came about. */
const newcomer = (kind: string, { crm, staff }: Pick<Call, 'crm' | 'staff'>): Row => ({
  sent: '0',
  prefix: crm.settings[`${wordFor(kind)}_prefix`],
  hash: randomBytes(16).toString('hex'),
  addedfrom: staff['staffid'],
  datecreated: now(),
  items: [],
});

function check(kind: string, row: Row, crm: Installation): void {
  const label = crm.kinds[kind]!.label!.toLowerCase();
  const { id, number, clientid, project_id, currency } = row;
  if (!crm.find('customers', clientid)) throw new Refusal('Customer not found');
  if (!crm.find('currencies', currency)) throw new Refusal('Currency not found');
  if (!/^\d+$/.test(number)) throw new Refusal(`The ${label} number has to be a whole number.`);
  const isTaken = (other: Row) => other['id'] !== id && Number(other['number']) === Number(number);
  if (crm.rows(kind).some(isTaken)) {
    throw new Refusal(`The ${label} number ${number} is already in use.`);
  }
  checkProject(crm, project_id);
}

/** An address as HTML, the way it stands on the document. */
function addressIn(crm: Installation, row: Row, part: 'billing' | 'shipping'): string {
  const [street, city, state, zip, country] = ['street', 'city', 'state', 'zip', 'country'].map(
    (field) => row[`${part}_${field}`],
  );
  const land = crm.find('countries', country)?.['short_name'];
  const lines = [street, [city, state, zip].filter(Boolean).join(' '), land];
  return String(lineBreaks(lines.filter(Boolean).map(escaped).join('\n')));
}

/** Lines as the server sends them, which know their document. */
export const showLines = (about: Row, lines: Row[]): Row[] =>
  lines.map((line, index) => ({
    ...line,
    ...about,
    item_order: String(index + 1),
    // Unlike other texts, a line's comes back from the app with the breaks that it went out with.
    long_description: line['long_description'].replace(/(?<!<br \/>|\r)\r?\n/g, '<br />$&'),
  }));

/** Documents as whole records, in lists, too. Ids, amounts and flags are texts there. */
function showDocuments(kind: string, crm: Installation, staff: Row): (row: Row) => Row {
  const [clients, projects] = [crm.byId('customers'), crm.byId('projects')];
  const showClient = asSent('customers', { crm, staff });
  const files = filesFor(crm, kind);
  return (row) => {
    const client = clients.get(row['clientid'])!;
    const project = projects.get(row['project_id']);
    const hasShipping =
      row['include_shipping'] === '1' && row[`show_shipping_on_${wordFor(kind)}`] === '1';
    return {
      ...row,
      ...currencyOf(crm, row['currency']),
      items: showLines(aboutRow(crm, kind, row), row['items']),
      client: showClient(client),
      company: client['company'],
      bill_to: `<b>${escaped(client['company'])}</b><br />${addressIn(crm, row, 'billing')}`,
      ship_to: hasShipping ? addressIn(crm, row, 'shipping') : '',
      project_data: project ? { id: project['id'], name: project['name'] } : null,
      project_name: project?.['name'] ?? '',
      attachments: files(row),
    };
  };
}

/** The document as the customer gets it. */
function onPaper(kind: string, row: Row, crm: Installation): string[] {
  const { company, vat } = crm.find('customers', row['clientid'])!;
  const { label, fields = {} } = crm.kinds[kind]!;
  const dates = Object.entries(fields).flatMap(([field, type]) =>
    type === 'date' && row[field] ? [`${DATES[field]}: ${showDate(crm, row[field], 'date')}`] : [],
  );
  const place = `${row['billing_zip']} ${row['billing_city']}`.trim();
  const head = [company, ...String(row['billing_street']).split(/\r?\n/), place, vat];
  const title = `${label!.toUpperCase()} ${row[`${wordFor(kind)}_number`]}`;
  const lines = [...head.filter(Boolean), '', ...dates];
  return printed(title, lines, row, currencyOf(crm, row['currency']));
}

const DATES: Record<string, string> = {
  date: 'Date',
  duedate: 'Due Date',
  expirydate: 'Valid until',
};

/** Written on one day, sent on the same, and opened on the next. */
function historyOf(label: string, { datecreated, addedfrom, sent }: Row): Event[] {
  const age = -Math.max(0, daysSince(datecreated.slice(0, 10)));
  const written = { description: `created the ${label}`, staffid: addedfrom, date: datecreated };
  if (sent === '0') return [written];
  const name = `sent the ${label} to <b>the main contact</b>`;
  return [
    { description: `The customer has opened the ${label}`, date: moment(Math.min(0, age + 1), 8) },
    { description: name, staffid: addedfrom, date: moment(age, 18) },
    written,
  ];
}

/** A kind of sales document: what all share, and what `own` adds to it. */
export function salesDocument(kind: string, own: Kind & { label: string }): Kind {
  const word = wordFor(kind);
  const label = own.label.toLowerCase();
  return {
    feature: kind,
    fieldto: word,
    files: { folder: 'sales_attachment', key: 'attachment_key' },
    isOwn: (row, staff) => hasWritten(row, staff) || row['sale_agent'] === staff['staffid'],
    ...own,
    fields: { ...fields, [`show_shipping_on_${word}`]: 'flag', ...own.fields },
    required: ['clientid', 'number', 'date', 'currency', ...(own.required ?? [])],
    search: [`${word}_number`, company, projectName, 'total', ...(own.search ?? [])],
    sorts: { company, project_name: projectName, ...own.sorts },
    fresh: (call) => ({ ...newcomer(kind, call), ...own.fresh?.(call) }),
    take: (row, sent, call) => {
      check(kind, row, call.crm);
      Object.assign(row, wholeNumber(kind, row));
      row['items'] = linesAfter(call.crm, kind, row, sent);
      if (!row['items'].length) throw new Refusal(`The ${label} needs at least one item.`);
      balance(row);
      own.take?.(row, sent, call);
    },
    copy: own.copy && ((row, call) => ({ ...renewed(kind, row, call), ...own.copy!(row, call) })),
    show: (crm, staff) => {
      const [all, rest] = [showDocuments(kind, crm, staff), own.show?.(crm, staff)];
      return (row) => ({ ...all(row), ...rest?.(row) });
    },
    showOne: (crm, staff) => {
      const [all, rest] = [crm.kinds[kind]!.show!(crm, staff), own.showOne?.(crm, staff)];
      return (row) => ({ ...all(row), ...rest?.(row) });
    },
    printed: (row, crm) => onPaper(kind, row, crm),
    history: (row, crm) => [...(own.history?.(row, crm) ?? []), ...historyOf(label, row)],
  };
}

/** What a document of today has that was made of another. */
function renewed(kind: string, source: Row, call: Pick<Call, 'crm' | 'staff'>): Row {
  const number = nextNumber(call.crm, kind);
  const items = withIds(call.crm, kind, source['items']);
  const row = { ...newcomer(kind, call), number, date: day(0), items };
  return { ...row, ...wholeNumber(kind, row) };
}

/** What a document was made of can be made into another one once the document has gone. */
export function setFree({ id }: Row, crm: Installation, origins: [kind: string, field: string][]) {
  for (const [kind, field] of origins) {
    for (const row of crm.rows(kind)) if (row[field] === id) row[field] = null;
  }
}

/** Writes a document with the customer, the lines and the sums of another one, of whatever kind. */
export function issue(kind: string, source: Row, changes: Row, call: Call): Row {
  const { crm, staff } = call;
  const { feature, fields: own = {}, fresh, written } = crm.kinds[kind]!;
  demand(staff, feature, 'create');
  const taken = Object.entries(own).map(([field, type]) => [
    field,
    field in fields ? (source[field] ?? blank(type)) : blank(type),
  ]);
  const row: Row = {
    id: crm.nextId(kind),
    custom_fields: {},
    ...Object.fromEntries(taken),
    taxes: source['taxes'],
    total_tax: source['total_tax'],
    ...fresh?.(call),
    ...renewed(kind, source, call),
    ...changes,
  };
  crm.rows(kind).unshift(row);
  written?.(row, call);
  return row;
}
