/*
 * Writes 400 invoices in several passes over one array, whose rows the later passes change in
 * place. writer() draws customer, lines and conditions, with dates that move towards today;
 * repeat() copies the content of five rows onto later ones; then each row gets its line ids, and
 * close() adds it up and decides on payment and credit. billSubscriptions() is handed the finished
 * rows. Copies must come before close(), or they would take over the parent's sums and payment.
 * Customers, projects, taxes and items have to be in the installation first.
 */
import { CANCELLED, DRAFT, settle, UNPAID } from '../billing.ts';
import { ownCurrency } from '../currencies.ts';
import { day, daysSince, stepsFrom } from '../dates.ts';
import type { Dice } from '../dice.ts';
import { balance, reckon } from '../documents.ts';
import type { Installation, Row } from '../installation.ts';
import { Decimal } from '../money.ts';
import { wholeNumber } from '../sales.ts';
import { sampleValues } from './custom-values.ts';
import { anybody, client, times } from './seeds.ts';
import { billSubscriptions } from './subscriptions.ts';

/**
 * The places in RECURRENCES and the number in LONG lie within this count. With fewer than 392 rows
 * the last recurrence would find no parent, and repeat() would throw.
 */
const COUNT = 400;
/**
 * The age of a row is this span times the remaining share to the power of 1.3, which crowds
 * invoices towards today. The first is 424 days old, the one halfway 173 instead of 213, and the
 * last is from today.
 */
const DAYS = 425;
/** The invoice with this number has as many lines. */
const LONG = 200;
/** One in so many has taken credit. */
const CREDITED = 14;

const DETAILS = [
  'Measured on site.',
  'As discussed on the phone.<br />\nThe old parts stay with the customer.',
  'Includes:<br />\n- delivery to the first floor<br />\n- assembly<br />\n- removal of the packaging<br />\n<br />\nPlease have a parking space free from 8 to 10 in the morning, and somebody on site who can sign for the goods.',
];

const NOTES = [
  'Please quote the invoice number when you pay.\nOur bank has moved: the new account is below.',
  'Thank you for your patience with the delivery!',
];

/**
 * One of these is spread over the defaults of a row, so it sets either a percentage or a fixed
 * sum. close() later writes the discount that was worked out into discount_total, whichever it
 * was.
 */
const DISCOUNTS: Row[] = [
  { discount_type: 'before_tax', discount_percent: '10.00' },
  { discount_type: 'after_tax', discount_percent: '2.50' },
  { discount_type: 'before_tax', discount_total: '25.00' },
  { discount_type: 'after_tax', discount_total: '9.99' },
];

/** Those that repeat themselves: the place among all, how often, and how many times at most. */
const RECURRENCES: [place: number, recurrence: Row][] = [
  [4, { recurring: '1', cycles: '0' }],
  [17, { recurring: '3', cycles: '4' }],
  [150, { recurring: '1', cycles: '12' }],
  [260, { recurring: 'custom', repeat_every_custom: '2', repeat_type_custom: 'week', cycles: '9' }],
  [391, { recurring: '12', cycles: '0' }],
];

/** The invoices of the last fourteen months, the oldest first. */
export function pastInvoices(crm: Installation, dice: Dice): Row[] {
  const write = writer(crm, dice);
  const rows = times(COUNT, (index) => write(index));
  for (const [place, recurrence] of RECURRENCES) repeat(rows, rows[place]!, recurrence);
  // Runs on over all invoices, so line ids are unique among them. The map makes new arrays and new
  // lines, which matters because a parent and its copies share one items array until here.
  let line = 0;
  for (const row of rows) {
    row['items'] = row['items'].map((item: Row) => ({ id: String(++line), ...item }));
    close(row, dice);
  }
  billSubscriptions(crm, rows);
  return rows;
}

function writer(crm: Installation, dice: Dice): (index: number) => Row {
  const customers = crm.byId('customers');
  const projects = Map.groupBy(crm.rows('projects'), ({ clientid }) => clientid);
  const taxes = crm.byId('taxes');
  const items = crm.rows('items');
  const customValues = sampleValues(crm, 'invoice', dice);
  // Draws one line in the currency with the given id: the item's price for that currency if it has
  // one, else its plain rate. Taxes are copied by name and rate; a tax id that is empty or unknown
  // drops out, so the list has no entry, one or two.
  const line = (currency: string): Row => {
    const item = dice.pick(items);
    return {
      description: item['description'],
      long_description: dice.chance(0.15) ? dice.pick(DETAILS) : '',
      qty: item['unit'] === 'h' ? dice.pick(['0.5', '1.5', '2', '8']) : String(dice.between(1, 6)),
      rate: item[`rate_currency_${currency}`] || item['rate'],
      unit: item['unit'],
      taxrate: [item['tax'], item['tax2']].flatMap((id) => {
        const tax = taxes.get(id);
        return tax ? [{ name: tax['name'], taxrate: tax['taxrate'] }] : [];
      }),
    };
  };

  return (index) => {
    // The customers must include each id that client() can draw, since nothing here handles a
    // missing one.
    const customer = customers.get(client(dice))!;
    const { billing_street, billing_city, billing_state, billing_zip, billing_country } = customer;
    const { shipping_street, shipping_city, shipping_state, shipping_zip, shipping_country } =
      customer;
    // Both '0' and an empty string mean that the customer has no currency of their own.
    const currency = Number(customer['default_currency'])
      ? customer['default_currency']
      : ownCurrency(crm)['id'];
    const number = String(index + 1).padStart(6, '0');
    const hasShipping = shipping_street && dice.chance(0.5) ? '1' : '0';
    // Place 199 carries the number 000200 and gets 200 lines; the others get between one and
    // eight.
    const count = index + 1 === LONG ? LONG : dice.pick([1, 1, 2, 2, 3, 3, 4, 5, 8]);
    const row: Row = {
      id: String(index + 1),
      prefix: crm.settings['invoice_prefix'],
      number,
      status: UNPAID,
      sent: '1',
      date: day(-Math.round(DAYS * (1 - (index + 1) / COUNT) ** 1.3)),
      clientid: customer['userid'],
      project_id: dice.chance(0.5) ? (projects.get(customer['userid'])?.[0]?.['id'] ?? '') : '',
      currency,
      sale_agent: dice.chance(0.7) ? anybody(dice) : '',
      addedfrom: anybody(dice),
      hash: `${number}${dice.roll().toString(36).slice(2)}`,
      cancel_overdue_reminders: dice.chance(0.1) ? '1' : '0',
      allowed_payment_modes: dice.pick([['1', '2', '3', '12'], ['1', '12'], ['1']]),
      recurring: '0',
      repeat_every_custom: '',
      repeat_type_custom: 'day',
      cycles: '0',
      is_recurring_from: null,
      items: times(count, () => line(currency)),
      discount_type: '',
      discount_percent: '0.00',
      discount_total: '0.00',
      ...(dice.chance(0.12) && dice.pick(DISCOUNTS)),
      adjustment: dice.chance(0.06) ? dice.pick(['-5.00', '2.50', '-0.37']) : '0.00',
      tags: dice.pick(['', '', '', 'shop', 'shop,urgent', 'trade fair']),
      adminnote: dice.chance(0.1) ? 'Asked for a copy on paper.\nSent on the same day.' : '',
      show_quantity_as: dice.pick(['1', '1', '1', '2', '3']),
      clientnote: dice.chance(0.2)
        ? dice.pick(NOTES)
        : crm.settings['predefined_clientnote_invoice'],
      terms: crm.settings['predefined_terms_invoice'],
      billing_street,
      billing_city,
      billing_state,
      billing_zip,
      billing_country,
      include_shipping: hasShipping,
      show_shipping_on_invoice: hasShipping,
      shipping_street,
      shipping_city,
      shipping_state,
      shipping_zip,
      shipping_country,
      custom_fields: customValues(),
    };
    // wholeNumber() is given the complete row, with prefix, number and date in it, and what it
    // returns is merged into that same row.
    return Object.assign(row, wholeNumber('invoices', row));
  };
}

/** Puts the invoices that a recurring one has brought forth in the place of others. */
function repeat(rows: Row[], parent: Row, recurrence: Row): void {
  // What a copy keeps of its own. Id, number and hash identify a single invoice and would
  // otherwise occur twice.
  const own = ['id', 'number', 'invoice_number', 'hash'];
  // Taken before the recurrence is put on the parent, so that the copies keep the parent's earlier
  // recurring of '0' and do not repeat themselves in turn.
  const content = Object.entries(parent).filter(([field]) => !own.includes(field));
  Object.assign(parent, recurrence);
  const [every, unit] =
    recurrence['recurring'] === 'custom'
      ? [Number(recurrence['repeat_every_custom']), recurrence['repeat_type_custom']]
      : [Number(recurrence['recurring']), 'month'];
  // Cycles of '0' become Infinity, that is, no limit; the loop then ends when no later invoice is
  // left.
  for (let turn = 1; turn <= (Number(recurrence['cycles']) || Infinity); turn++) {
    // Counted from the parent each time rather than from the previous copy: every 3 months with 4
    // cycles gives 3, 6, 9 and 12 months after the parent's date.
    const date = stepsFrom(parent['date'], turn * every, unit);
    // Takes over the first invoice from that day on which is not a copy already, so the total
    // number of invoices stays the same. Its date is then set to the exact day.
    const child = rows.find((row) => row['date'] >= date && !row['is_recurring_from']);
    if (!child) return;
    Object.assign(child, Object.fromEntries(content), { date, is_recurring_from: parent['id'] });
  }
}

/** Adds up an invoice, and lets time do its work: most of the old ones are paid. */
function close(row: Row, dice: Dice): void {
  const age = daysSince(row['date']);
  const figures = reckon(row);
  const { subtotal, discount, total } = figures;
  row['subtotal'] = subtotal.toCents();
  row['discount_total'] = discount.toCents();
  row['total'] = total.toCents();
  balance(row, figures);

  // The term counts from the date of the invoice: at an age of 20 days and a term of 14 it was due
  // 6 days ago. One in ten or so has no due date.
  row['duedate'] = dice.chance(0.9) ? day(dice.pick([14, 14, 30]) - age) : null;
  row['datecreated'] = `${row['date']} ${dice.between(10, 17)}:15:00`;
  row['total_paid'] = '0.00';
  row['credits_applied'] = '0.00';
  // Cancelled invoices and drafts skip the last branch and stay unpaid. For the rest the chance of
  // payment grows with age: none today, 0.5 after 15 days, 0.85 from 26 days on and 0.99 beyond
  // 120.
  if (dice.chance(0.03)) row['status'] = CANCELLED;
  else if (age < 30 && dice.chance(0.2)) Object.assign(row, { status: DRAFT, sent: '0' });
  else if (dice.chance(age > 120 ? 0.99 : Math.min(0.85, age / 30))) {
    // Part payments occur only below 120 days: of 250.00 that is 100.00.
    const share = age < 120 && dice.chance(0.12) ? 40 : 100;
    row['total_paid'] = total.percent(Decimal.of(share)).toCents();
  }
  // Numbers 14, 28 and so on up to 392. The payment must be known by now, because the credit is
  // taken out of it, and settle() must come after both.
  if (Number(row['number']) % CREDITED === 0) giveCredit(row, total);
  settle(row);
}

/** Goods that somebody had sent back took the place of part of their money. */
function giveCredit(row: Row, total: Decimal): void {
  // An unpaid invoice, a draft or a cancelled one takes no credit, so its credits_applied remains
  // '0.00'.
  if (!Number(row['total_paid'])) return;
  row['credits_applied'] = total.percent(Decimal.of(10)).toCents();
  // Payment and credit together still make the sum paid before: 200.00 paid in full becomes 20.00
  // credit and 180.00 paid. With a part payment of 40 percent it is 20.00 and 60.00, so the
  // payment cannot fall below zero.
  const paid = Decimal.of(row['total_paid']).minus(Decimal.of(row['credits_applied']));
  row['total_paid'] = paid.toCents();
}
