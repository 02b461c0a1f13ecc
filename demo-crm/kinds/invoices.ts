import { randomBytes } from 'node:crypto';
import { CANCELLED, DRAFT, invoiceNumber, nextInvoiceNumber, settle, UNPAID } from '../billing.ts';
import { day, daysSince, now } from '../dates.ts';
import { balance, linesAfter, withIds } from '../documents.ts';
import { escaped, isTicked } from '../fields.ts';
import { type Answer, Refusal } from '../http.ts';
import type { Installation, Row } from '../installation.ts';
import { accepted, type Call, demand, type Kind, named, ok } from '../kind.ts';
import { paper } from '../paper.ts';
import type { Column } from '../query.ts';
import { logSale } from './activity.ts';
import { pastInvoices } from './past-invoices.ts';
import { about, printedInvoice, showInvoice, showInvoices } from './shown-invoices.ts';

function checkNumber({ id, number }: Row, crm: Installation): void {
  if (!/^\d+$/.test(number)) throw new Refusal('The invoice number has to be a whole number.');
  const isTaken = (other: Row) => other['id'] !== id && Number(other['number']) === Number(number);
  if (crm.rows('invoices').some(isTaken)) {
    throw new Refusal(`The invoice number ${number} is already in use.`);
  }
}

const fieldOf =
  (kind: string, idField: string, field: string): Column =>
  (crm) => {
    const records = crm.byId(kind);
    return (row) => records.get(row[idField])?.[field];
  };
const company = fieldOf('customers', 'clientid', 'company');
const projectName = fieldOf('projects', 'project_id', 'name');

/** What staff do with an invoice beside writing it. */
const doing =
  (message: string, what: (row: Row, call: Call) => string) =>
  (call: Call): Answer => {
    demand(call.staff, 'invoices', 'edit');
    const row = named('invoices', invoices, call);
    const description = what(row, call);
    settle(row);
    logSale(call.crm, call.staff, about(row), description);
    return accepted(message);
  };

function send(row: Row, { crm, body }: Call): string {
  const ids = [body.values['sent_to'] ?? []].flat().map(String);
  const contacts = crm
    .rows('contacts')
    .filter(({ id, userid }) => userid === row['clientid'] && ids.includes(id));
  if (!contacts.length) throw new Refusal('Choose at least one contact of the customer.');
  row['sent'] = '1';
  return `sent the invoice to <b>${contacts.map(({ email }) => escaped(email)).join(', ')}</b>`;
}

function cancel(row: Row): string {
  if (Number(row['total_paid'])) throw new Refusal('An invoice with payments stays valid.');
  row['status'] = CANCELLED;
  return 'cancelled the invoice';
}

export const invoices: Kind = {
  feature: 'invoices',
  label: 'Invoice',
  searchPath: 'v2/invoices/search',
  readPath: 'v2/invoices',
  fieldto: 'invoice',
  fields: {
    clientid: 'text',
    project_id: 'text',
    number: 'text',
    date: 'date',
    duedate: 'date',
    cancel_overdue_reminders: 'flag',
    allowed_payment_modes: 'ids',
    currency: 'text',
    sale_agent: 'text',
    recurring: 'text',
    repeat_every_custom: 'text',
    repeat_type_custom: 'text',
    cycles: 'text',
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
    show_shipping_on_invoice: 'flag',
    shipping_street: 'lines',
    shipping_city: 'text',
    shipping_state: 'text',
    shipping_zip: 'text',
    shipping_country: 'text',
    tags: 'text',
  },
  required: ['clientid', 'number', 'date', 'currency', 'allowed_payment_modes'],
  search: ['invoice_number', company, projectName, 'tags', 'total'],
  sorts: { company, project_name: projectName },
  fresh: ({ crm, staff, body }) => ({
    ...newcomer(crm, staff),
    status: isTicked(body.values['save_as_draft']) ? DRAFT : UNPAID,
    items: [],
  }),
  take: (row, sent, { crm, staff }) => {
    const isNew = !crm.find('invoices', row['id']);
    if (!crm.find('customers', row['clientid'])) throw new Refusal('Customer not found');
    if (!crm.find('currencies', row['currency'])) throw new Refusal('Currency not found');
    checkNumber(row, crm);
    row['invoice_number'] = invoiceNumber(row);
    row['items'] = linesAfter(crm, 'invoices', row, sent);
    if (!row['items'].length) throw new Refusal('An invoice needs at least one item.');
    balance(row);
    settle(row);
    logSale(crm, staff, about(row), `${isNew ? 'created' : 'changed'} the invoice`);
  },
  copy: (row, { crm, staff }) => {
    const number = nextInvoiceNumber(crm);
    const copy: Row = {
      ...newcomer(crm, staff),
      number,
      date: day(0),
      duedate: row['duedate'] && day(daysSince(row['date']) - daysSince(row['duedate'])),
      items: withIds(crm, 'invoices', row['items']),
      recurring: '0',
      total: row['total'],
    };
    copy['invoice_number'] = invoiceNumber(copy);
    settle(copy);
    return copy;
  },
  beforeDelete: (row, { crm }) => {
    if (Number(row['total_paid']))
      throw new Refusal('An invoice with payments can not be deleted.');
    for (const other of crm.rows('invoices')) {
      if (other['is_recurring_from'] === row['id']) other['is_recurring_from'] = null;
    }
  },
  seed: pastInvoices,
  show: showInvoices,
  showOne: showInvoice,
  routes: {
    'GET v1/invoices/pdf/:id': (call) => {
      const row = named('invoices', invoices, call);
      return ok({ status: true, pdf: paper(printedInvoice(call.crm, row)).toString('base64') });
    },
    'POST v1/invoices/send_to_email/:id': doing('Invoice sent successfully.', send),
    'GET v1/invoices/mark_as_sent/:id': doing('Marked as sent.', (row) => {
      row['sent'] = '1';
      return 'marked the invoice as sent';
    }),
    'GET v1/invoices/mark_as_cancelled/:id': doing('Invoice cancelled.', cancel),
    'GET v1/invoices/unmark_as_cancelled/:id': doing('Invoice is valid again.', (row) => {
      if (row['status'] === CANCELLED) row['status'] = UNPAID;
      return 'took back the cancellation';
    }),
  },
};

/** What every new invoice starts with, however it came about. */
const newcomer = (crm: Installation, staff: Row): Row => ({
  status: UNPAID,
  sent: '0',
  total_paid: '0.00',
  is_recurring_from: null,
  prefix: crm.settings['invoice_prefix'],
  hash: randomBytes(16).toString('hex'),
  addedfrom: staff['staffid'],
  datecreated: now(),
});
