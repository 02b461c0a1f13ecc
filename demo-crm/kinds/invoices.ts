/*
 * Defines invoices on top of what salesDocument gives: their fields, what staff can do with them
 * and how they are sent to the app. The actions share one wrapper that makes the change, settles
 * the invoice and logs it. Payments limit what is possible, as an invoice that isBegun finds begun
 * can be neither cancelled nor deleted. Recurring invoices are linked by is_recurring_from, from
 * which show works out the family of each invoice. Lists get texts, while showOne puts numbers in
 * their place for a single invoice.
 */
import { log } from '../activity.ts';
import { asSent } from '../answers.ts';
import { CANCELLED, daysOverdue, DRAFT, isBegun, settle, UNPAID } from '../billing.ts';
import { creditsByInvoice } from '../credits.ts';
import { currencyOf, ownCurrency } from '../currencies.ts';
import { day, daysSince } from '../dates.ts';
import { escaped, isTicked } from '../fields.ts';
import { chart, invoiceStats } from '../figures.ts';
import { Refusal } from '../http.ts';
import type { Row } from '../installation.ts';
import { type Call, isAllowed, type Kind } from '../kind.ts';
import { money } from '../money.ts';
import { pastInvoices } from '../past/invoices.ts';
import { salesDocument, setFree } from '../sales.ts';
import { table } from '../table.ts';

/** What staff do with an invoice beside writing it. */
const doing =
  (message: string, what: (row: Row, call: Call) => string) => (row: Row, call: Call) => {
    // The change comes first because it can refuse, and then nothing is settled or logged.
    // Settling follows it, so that it works on the new state. The returned text goes into the log,
    // and the message is the answer to the caller.
    const description = what(row, call);
    settle(row);
    log(call, 'invoices', row, description);
    return message;
  };

function send(row: Row, { crm, body }: Call): string {
  // The form may send nothing, one id or several: undefined becomes [], '7' becomes ['7'] and a
  // list stays flat.
  const ids = [body.values['sent_to'] ?? []].flat().map(String);
  // Ids that belong to another customer's contacts are dropped without a word, and only if none is
  // left does the call fail.
  const contacts = crm
    .rows('contacts')
    .filter(({ id, userid }) => userid === row['clientid'] && ids.includes(id));
  if (!contacts.length) throw new Refusal('Choose at least one contact of the customer.');
  row['sent'] = '1';
  // The log entry contains markup, so the addresses are escaped before they go into it.
  return `sent the invoice to <b>${contacts.map(({ email }) => escaped(email)).join(', ')}</b>`;
}

function cancel(row: Row): string {
  // Checked before the status changes, so a refusal leaves the invoice valid.
  if (isBegun(row)) throw new Refusal('An invoice with payments stays valid.');
  row['status'] = CANCELLED;
  return 'cancelled the invoice';
}

/**
 * Prepares the text that the app offers for sending; nothing is sent here. The format is the
 * currency's, which money needs to write the amount.
 */
function emailFor({ invoice_number, total_left_to_pay }: Row, format: Row): Row {
  return {
    template: {
      message:
        `<p>Dear customer,</p><p>please find the invoice <b>${invoice_number}</b> attached. ` +
        `The amount due is <b>${money(total_left_to_pay, format)}</b>.</p><p>Kind regards</p>`,
    },
    template_name: 'invoice-send-to-client',
  };
}

/** A single invoice has numbers where lists have texts. */
const NUMBERS = [
  'id',
  'status',
  'sent',
  'clientid',
  'currency',
  'subtotal',
  'total',
  'total_left_to_pay',
  'discount_percent',
  'discount_total',
  'adjustment',
  'cancel_overdue_reminders',
  'include_shipping',
  'show_shipping_on_invoice',
];

/** Nobody asks how many are cancelled. */
export const invoice_statuses = table(
  ['id', 'name'],
  [
    ['1', 'Unpaid'],
    ['2', 'Paid'],
    ['3', 'Partially Paid'],
    ['4', 'Overdue'],
    ['6', 'Draft'],
  ],
);

/**
 * The ids 16 and 17 are the positions of the two invoice fields in the list of custom-fields.ts
 * and have to follow it.
 */
export const invoices: Kind = salesDocument('invoices', {
  label: 'Invoice',
  page: 'invoice',
  searchPath: 'v2/invoices/search',
  readPath: 'v2/invoices',
  customFields: {
    16: ['input', 'Purchase order'],
    17: ['select', 'Cost centre', 'North, South, Abroad'],
  },
  fields: {
    duedate: 'date',
    cancel_overdue_reminders: 'flag',
    allowed_payment_modes: 'ids',
    sale_agent: 'text',
    recurring: 'text',
    repeat_every_custom: 'text',
    repeat_type_custom: 'text',
    cycles: 'text',
    tags: 'text',
  },
  required: ['allowed_payment_modes'],
  search: ['tags'],
  // The sums begin as texts with two decimals.
  fresh: ({ body }) => ({
    status: isTicked(body.values['save_as_draft']) ? DRAFT : UNPAID,
    total_paid: '0.00',
    credits_applied: '0.00',
    is_recurring_from: null,
  }),
  written: settle,
  // The copy owes everything again, whatever has been paid on the first one, and doesn't recur.
  // The time for payment keeps its length: dated 30 days ago and due 16 days ago gives 30 - 16, so
  // the copy is due in 14 days. No due date stays none.
  copy: ({ date, duedate }) => ({
    status: UNPAID,
    total_paid: '0.00',
    credits_applied: '0.00',
    recurring: '0',
    is_recurring_from: null,
    duedate: duedate && day(daysSince(date) - daysSince(duedate)),
  }),
  // These are the fields in which other records name an invoice. A new kind that refers to
  // invoices needs an entry here. The refusal comes first, so that no link is touched in vain.
  beforeDelete: (row, { crm }) => {
    if (isBegun(row)) throw new Refusal('An invoice with payments can not be deleted.');
    setFree(row, crm, [
      ['invoices', 'is_recurring_from'],
      ['estimates', 'invoiceid'],
      ['expenses', 'invoiceid'],
      ['proposals', 'invoice_id'],
    ]);
  },
  seed: pastInvoices,
  show: (crm, staff) => {
    // Invoices that came from no other are grouped under a key that is no id, so looking up an id
    // never finds them.
    const children = Map.groupBy(crm.rows('invoices'), (row) => row['is_recurring_from']);
    const recurrence = ({ id, cycles }: Row) => ({
      cycles,
      total_cycles: String(children.get(id)?.length ?? 0),
    });
    // The right is the same for every row, so it is asked for once.
    const mayDelete = isAllowed(staff, 'invoices', 'delete');
    const credits = creditsByInvoice(crm);
    return (row) => {
      const own = children.get(row['id']) ?? [];
      // An invoice made by repetition points to the one it came from, one that recurs is its own
      // parent, and any other has false. If 12 recurs and 15 and 18 came from it, all three show a
      // total_cycles of '2', but only 12 has show_recurring_invoice_info.
      const parent = row['is_recurring_from']
        ? crm.find('invoices', row['is_recurring_from'])
        : row['recurring'] !== '0' && row;
      // A false or missing parent spreads to nothing, so recurring_invoice is absent then. For
      // deleteable the same test is used as in beforeDelete, so the app doesn't offer what would
      // be refused.
      return {
        allowed_payment_modes: row['allowed_payment_modes'].join(),
        duedate: row['duedate'] ?? '0000-00-00',
        get_total_days_overdue: daysOverdue(row),
        applied_credits: credits.get(row['id']) ?? [],
        ...(parent && { recurring_invoice: recurrence(parent) }),
        show_recurring_invoice_info: parent === row,
        invoice_recurring_invoices: own.length ? own.map(asSent('invoices', { crm, staff })) : [],
        email_data: emailFor(row, currencyOf(crm, row['currency'])),
        deleteable: mayDelete && !isBegun(row),
      };
    };
  },
  // The payment modes are given as a list and not joined, and a missing due date stays as it is
  // instead of becoming zeros.
  showOne: () => (row) => ({
    ...Object.fromEntries(NUMBERS.map((field) => [field, Number(row[field])])),
    allowed_payment_modes: row['allowed_payment_modes'],
    duedate: row['duedate'],
  }),
  // The currency is taken out, so that only the figures go into stats.
  summary: (call) => {
    const { currency: _, ...stats } = invoiceStats(call, ownCurrency(call.crm));
    return { stats, chart: chart(call, 'invoices', 'invoice_statuses') };
  },
  actions: {
    'POST send_to_email/:id': doing('Invoice sent successfully.', send),
    'GET mark_as_sent/:id': doing('Marked as sent.', (row) => {
      row['sent'] = '1';
      return 'marked the invoice as sent';
    }),
    'GET mark_as_cancelled/:id': doing('Invoice cancelled.', cancel),
    'GET unmark_as_cancelled/:id': doing('Invoice is valid again.', (row) => {
      // Any other status is left alone. UNPAID is just the starting point, since the wrapper
      // settles the invoice right after this.
      if (row['status'] === CANCELLED) row['status'] = UNPAID;
      return 'took back the cancellation';
    }),
  },
  talk: {
    notes: [
      'The bookkeeper is away until Monday.\nAsk for Ms Ellery.',
      'They pay on the 15th of each month, whatever the due date says.',
      'Sent a copy on paper as well.',
      'Agreed on <b>2 % discount</b> for payment within a week.',
    ],
    reminders: [
      'Call about the payment',
      'Ask whether the goods have arrived',
      'Send a kind word first, then the letter',
      'Follow up.\nHave the figures of last year at hand.',
    ],
    tasks: ['Check the delivery against the invoice', 'Ask for the missing order number'],
    files: ['Delivery note.pdf', 'Signed order.pdf', 'Größen & Maße.pdf'],
  },
  news: [
    ['not_customer_viewed_invoice', 'invoices/list_invoices/', 'The customer has opened *'],
    ['not_note_on_invoice', 'invoices/invoice/', 'has written a note on *', true],
  ],
});
