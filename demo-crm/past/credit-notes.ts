/*
 * Invents credit notes on the basis of invoices that are already in the installation. Invoices
 * that report applied credit get a note that covers the amount, and some that still await payment
 * get one that nobody has drawn on. writer() fills in a row, has it added up, lets refundsOf() pay
 * back part of the rest and closes it. Ids and numbers come last, once all rows are sorted by
 * date, so the invoices must carry their items, dates and credits_applied beforehand.
 */
import { isAwaitingPayment } from '../billing.ts';
import { close, VOID } from '../credits.ts';
import { day, daysSince } from '../dates.ts';
import type { Dice } from '../dice.ts';
import { balance, reckon } from '../documents.ts';
import type { Installation, Row } from '../installation.ts';
import { Decimal } from '../money.ts';
import { wholeNumber } from '../sales.ts';
import { sampleValues } from './custom-values.ts';
import { anybody, numbered } from './seeds.ts';

const REASONS = [
  'Came back in its box.',
  'Was broken on arrival.<br />\nThe customer kept it.',
  'One less than ordered',
  '',
];

/** What invoices say that they have taken, and some credit that nobody has used yet; the oldest first. */
export function pastCreditNotes(crm: Installation, dice: Dice): Row[] {
  const write = writer(crm, dice);
  const invoices = crm.rows('invoices');
  // The amounts are strings, and '0.00' is truthy as a string, so they go through Number() before
  // they are tested.
  const used = invoices
    .filter(({ credits_applied }) => Number(credits_applied))
    .map((invoice) => write(invoice, invoice['credits_applied']));
  // The index counts within the invoices that passed the first filter: of ten such invoices, those
  // at 0, 4 and 8 get a note. The amount '0.00' leaves its applied list empty.
  const unused = invoices
    .filter((invoice) => isAwaitingPayment(invoice) && !Number(invoice['credits_applied']))
    .filter((_, index) => index % 4 === 0)
    .map((invoice) => write(invoice, '0.00'));
  // Comparing as text gives the order in time as long as the dates run year, month, day with
  // leading zeros.
  const rows = [...used, ...unused].sort((a, b) => a['date'].localeCompare(b['date']));
  // These counters run on across all notes, so an id is unique among all lines, credits or refunds
  // and does not start again with each note.
  let [line, credit, refund] = [0, 0, 0];
  return numbered(rows).map((row, index) => {
    const number = String(index + 1).padStart(6, '0');
    // The rows come from writer() without a number, so wholeNumber() is handed a copy that has
    // one. In the maps below the id stands first in the object: an entry that brought its own id
    // would keep it.
    return {
      ...row,
      number,
      ...wholeNumber('credit_notes', { ...row, number }),
      items: row['items'].map((item: Row) => ({ id: String(++line), ...item })),
      applied: row['applied'].map((entry: Row) => ({ id: String(++credit), ...entry })),
      refunds: row['refunds'].map((entry: Row) => ({ id: String(++refund), ...entry })),
    };
  });
}

/** Writes the credit note of which an invoice has taken an amount: for things that came back before. */
function writer(crm: Installation, dice: Dice): (invoice: Row, amount: string) => Row {
  const customValues = sampleValues(crm, 'credit_note', dice);
  return (invoice, amount) => {
    const { clientid, project_id, currency, billing_street, billing_city } = invoice;
    const { billing_state, billing_zip, billing_country } = invoice;
    const age = daysSince(invoice['date']);
    // The goods came back before the invoice that uses the credit: for an invoice 30 days old and
    // a draw of 5 the note is 35 days old.
    const date = day(-age - dice.between(1, 20));
    const sold = dice.pick<Row>(invoice['items']);
    // Enough for the invoice, in whole tens.
    const rate = (Math.ceil(Number(amount) / 10) + dice.between(2, 60)) * 10;
    // The rate above exceeds the amount by at least 20: 123.45 gives 13 tens, and the smallest
    // draw of 2 makes it (13 + 2) * 10 = 150.
    const row: Row = {
      prefix: crm.settings['credit_note_prefix'],
      status: '1',
      sent: '1',
      date,
      datecreated: `${date} 1${dice.between(0, 6)}:40:00`,
      addedfrom: anybody(dice),
      clientid,
      project_id,
      currency,
      reference_no: dice.chance(0.4) ? `RET-${dice.between(100, 999)}` : '',
      items: [
        {
          description: sold['description'],
          long_description: dice.pick(REASONS),
          qty: '1',
          rate: `${rate}.00`,
          unit: '',
          taxrate: sold['taxrate'],
        },
      ],
      discount_type: '',
      discount_percent: '0.00',
      discount_total: '0.00',
      adjustment: '0.00',
      adminnote: dice.chance(0.2) ? 'Checked by the warehouse.\nThe shelf is free again.' : '',
      show_quantity_as: '1',
      clientnote: dice.chance(0.3)
        ? 'We set this off against your next invoices.\nWhat is left can be paid back at any time.'
        : '',
      terms: '',
      billing_street,
      billing_city,
      billing_state,
      billing_zip,
      billing_country,
      include_shipping: '0',
      show_shipping_on_credit_note: '0',
      shipping_street: '',
      shipping_city: '',
      shipping_state: '',
      shipping_zip: '',
      shipping_country: '',
      custom_fields: customValues(),
      applied: Number(amount) ? [{ invoice_id: invoice['id'], date: invoice['date'], amount }] : [],
      refunds: [],
    };
    // The total has to be in the row before refundsOf() reads it. close() comes after the refunds
    // and the status, so that it is given both in their final state.
    const figures = reckon(row);
    row['subtotal'] = figures.subtotal.toCents();
    row['total'] = figures.total.toCents();
    balance(row, figures);
    row['refunds'] = refundsOf(row, amount, -age, dice);
    // A note becomes void only if no invoice has used it and nothing was paid back from it.
    if (!Number(amount) && !row['refunds'].length && dice.chance(0.3)) row['status'] = VOID;
    close(row);
    return row;
  };
}

/** Some customers have had the rest paid back, or half of it. */
function refundsOf({ total }: Row, used: string, until: number, dice: Dice): Row[] {
  const share = dice.pick([0, 0, 50, 100]);
  const rest = Decimal.of(total).minus(Decimal.of(used));
  // With a total of 300.00, 120.00 used and a share of 50, the rest is 180.00 and 90.00 goes back.
  const amount = rest.percent(Decimal.of(share)).toCents();
  // until is the date of the invoice as days from today, zero or less. From -30 a draw of 8 leads
  // to day(-22); from -3 it would lead into the future, so Math.min stops at today.
  const refunded_on = day(Math.min(0, until + dice.between(1, 10)));
  const payment_mode = dice.pick(['1', '1', '2', '3']);
  const note = share === 50 ? 'The rest stays with us.\nThey order again in spring.' : '';
  return share ? [{ amount, refunded_on, payment_mode, note }] : [];
}
