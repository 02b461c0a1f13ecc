/*
 * Turns stored invoices into what leaves the CRM: records for lists, a single record, printed
 * lines and a web page. showInvoices prepares its lookups once and returns a function for one row;
 * showInvoice wraps that function and changes the types of some fields. printedInvoice makes the
 * text that invoicePage then sets into HTML, so a change to the paper shows on the customer's page
 * as well.
 */
import { daysOverdue } from '../billing.ts';
import { showDate } from '../dates.ts';
import { printed } from '../documents.ts';
import { escaped, lineBreaks } from '../fields.ts';
import { type Answer, HttpFailure } from '../http.ts';
import type { Installation, Row } from '../installation.ts';
import { asSent, isAllowed } from '../kind.ts';
import { money } from '../money.ts';
import { customers } from './customers.ts';
import { currencyOf } from './lookups.ts';

/** How invoices leave the CRM: as records, on paper, and as the page that a customer opens. */

/** How notes, files and the log refer to an invoice. */
export const about = ({ id }: Row): Row => ({ rel_type: 'invoice', rel_id: id });

/** An address as HTML, the way it stands on the invoice. */
function addressIn(crm: Installation, invoice: Row, part: 'billing' | 'shipping'): string {
  // The part is the prefix of the field names, so 'billing' reads billing_street, billing_city and
  // so on. The order of the names must match the destructuring.
  const [street, city, state, zip, country] = ['street', 'city', 'state', 'zip', 'country'].map(
    (field) => invoice[`${part}_${field}`],
  );
  // The invoice holds the id of a country; an unknown one gives undefined and its line is left
  // out.
  const land = crm.find('countries', country)?.['short_name'];
  const lines = [street, [city, state, zip].filter(Boolean).join(' '), land];
  // Each line is escaped before lineBreaks works on the whole. The other way round, the break tags
  // would be escaped and show up as text.
  return String(lineBreaks(lines.filter(Boolean).map(escaped).join('\n')));
}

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

/** Invoices as whole records, in lists, too. Ids, amounts and flags are texts there. */
export function showInvoices(crm: Installation, staff: Row): (row: Row) => Row {
  const [clients, projects] = [crm.byId('customers'), crm.byId('projects')];
  const showClient = asSent(customers, crm, staff);
  // Files of other records fall together under one key that is no invoice's id, so a customer's
  // file with the same number does not land on an invoice.
  const files = Map.groupBy(crm.rows('attachments'), (row) =>
    row['rel_type'] === 'invoice' ? row['rel_id'] : '',
  );
  // Groups invoices by the one they recur from, which serves both for counting and for listing
  // them. An invoice with three of them has total_cycles '3', one without gets '0'.
  const children = Map.groupBy(crm.rows('invoices'), (row) => row['is_recurring_from']);
  const recurrence = ({ id, cycles }: Row) => ({
    cycles,
    total_cycles: String(children.get(id)?.length ?? 0),
  });
  const mayDelete = isAllowed(staff, 'invoices', 'delete');

  // Calls itself for the invoices that recur from this one, so they are shown in full inside it.
  // This ends as long as no invoice descends from itself.
  const show = (row: Row): Row => {
    const client = clients.get(row['clientid'])!;
    const format = currencyOf(crm, row['currency']);
    const project = projects.get(row['project_id']);
    // There are three cases: an invoice made from another one gets that one, a recurring invoice
    // is its own parent, and a plain one gets false. Spreading false adds nothing, so a plain
    // invoice has no recurring_invoice at all, and the comparison with row is true only in the
    // second case.
    const parent = row['is_recurring_from']
      ? crm.find('invoices', row['is_recurring_from'])
      : row['recurring'] !== '0' && row;
    // Both flags have to be '1'; otherwise ship_to stays empty even if an address is stored.
    const hasShipping = row['include_shipping'] === '1' && row['show_shipping_on_invoice'] === '1';
    return {
      ...row,
      ...format,
      items: row['items'].map((line: Row) => ({
        ...line,
        ...about(row),
        // Unlike other texts, a line's comes back from the app with the breaks that it went out with.
        long_description: line['long_description'].replace(/(?<!<br \/>|\r)\r?\n/g, '<br />$&'),
      })),
      allowed_payment_modes: row['allowed_payment_modes'].join(),
      client: showClient(client),
      company: client['company'],
      bill_to: `<b>${escaped(client['company'])}</b><br />${addressIn(crm, row, 'billing')}`,
      ship_to: hasShipping ? addressIn(crm, row, 'shipping') : '',
      project_data: project ? { id: project['id'], name: project['name'] } : null,
      project_name: project?.['name'] ?? '',
      duedate: row['duedate'] ?? '0000-00-00',
      get_total_days_overdue: daysOverdue(row),
      // There are no credit notes to take credits from yet.
      credits_applied: 0,
      applied_credits: [],
      ...(parent && { recurring_invoice: recurrence(parent) }),
      show_recurring_invoice_info: parent === row,
      invoice_recurring_invoices: (children.get(row['id']) ?? []).map(show),
      attachments: files.get(row['id']) ?? [],
      email_data: emailFor(row, format),
      deleteable: mayDelete && !Number(row['total_paid']),
    };
  };
  return show;
}

/**
 * These fields go through Number, where null becomes 0 but a missing field becomes NaN, so a name
 * added here should exist on each invoice.
 */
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

/** A single invoice comes with numbers where lists have texts. */
export function showInvoice(crm: Installation, staff: Row): (row: Row) => Row {
  // The later keys win over those of show: the payment modes go back from a joined text to the
  // list, and a missing due date is no longer given as zeros.
  const show = showInvoices(crm, staff);
  return (row) => ({
    ...show(row),
    ...Object.fromEntries(NUMBERS.map((field) => [field, Number(row[field])])),
    allowed_payment_modes: row['allowed_payment_modes'],
    duedate: row['duedate'],
  });
}

/** The invoice as the customer gets it. */
export function printedInvoice(crm: Installation, row: Row): string[] {
  // The customer has to exist, as the destructuring would throw otherwise.
  const { company, vat } = crm.find('customers', row['clientid'])!;
  const format = currencyOf(crm, row['currency']);
  // An invoice without a due date prints a dash instead of passing nothing to showDate.
  const date = (field: string) => (row[field] ? showDate(crm, row[field], 'date') : '-');
  const place = ['billing_zip', 'billing_city']
    .map((field) => row[field])
    .join(' ')
    .trim();
  const head = [company, ...String(row['billing_street']).split(/\r?\n/), place, vat];
  const dates = [`Invoice Date: ${date('date')}`, `Due Date: ${date('duedate')}`];
  const title = `INVOICE ${row['invoice_number']}`;
  // Only the head is filtered, so the blank line between address and dates stays.
  return printed(title, [...head.filter(Boolean), '', ...dates], row, format);
}

/** What the customer sees under the link in the e-mail. */
export function invoicePage(crm: Installation, id = '', hash = ''): Answer {
  const row = crm.find('invoices', id);
  // An unknown id gives undefined, which cannot equal the hash, as its default makes it a text.
  // Wrong id and wrong hash thus end in the same 404, and row exists from here on.
  if (row?.['hash'] !== hash) throw new HttpFailure(404, 'Nothing is here');
  // The text is escaped as a whole after joining; the line breaks survive that and are kept by the
  // pre element.
  const text = escaped(printedInvoice(crm, row).join('\n'));
  const head = '<meta charset="utf-8"><meta name="viewport" content="width=device-width">';
  const title = `<title>${row['invoice_number']}</title>`;
  return { type: 'text/html', bytes: `<!doctype html>${head}${title}<pre>${text}</pre>` };
}
