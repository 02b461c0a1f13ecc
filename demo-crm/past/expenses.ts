/*
 * Makes up 80 expenses at even distances over about a year. Each is drawn at random from a
 * category of purchases, half of them for a customer; then fixed places in the sequence are
 * overwritten, some with a repetition and some with a line from a real invoice. That last step
 * goes through purchasesOnInvoices(), which searches the invoices in their stored order, so these
 * must exist already and be sorted with the oldest first.
 */
import { CANCELLED, DRAFT } from '../billing.ts';
import { ownCurrency } from '../currencies.ts';
import { day, daysSince } from '../dates.ts';
import type { Dice } from '../dice.ts';
import type { Installation, Row } from '../installation.ts';
import { sampleValues } from './custom-values.ts';
import { anybody, client, times } from './seeds.ts';

/**
 * Together with the step of 4.5 days this sets the span: the first expense is 360 days old, the
 * last one 5.
 */
const COUNT = 80;
/** One in so many was bought for a customer, who has been billed for it. */
const BILLED = 8;

/** What is bought in each category, and what it costs about. */
const PURCHASES: [category: string, names: string[], least: number, most: number][] = [
  ['1', ['Train to the fair', 'Taxi from the station', 'Night in a hotel'], 18, 240],
  ['2', ['Printer paper', 'Ink and envelopes', 'Two desk lamps'], 9, 130],
  ['3', ['Drawing program', 'Storage for the photographs', 'Licence for the fonts'], 12, 90],
  ['4', ['Lunch with the customer', 'Coffee for the workshop'], 14, 120],
  ['5', ['Oak boards', 'Paint, two colours', 'Screws and brackets'], 25, 900],
  ['6', ['Roof terrace, half a day', 'Pictures of the rooms'], 180, 650],
];

const NOTES = [
  '',
  '',
  'The receipt is on paper, too.',
  'Paid by card.\nHalf of it comes back after the fair.',
];

/**
 * Each expense starts with these fields. A repetition is spread over them afterwards and brings
 * its own recurring and next_date along.
 */
const ONCE: Row = {
  recurring: '0',
  repeat_every: '0',
  recurring_type: null,
  custom_recurring: '0',
  cycles: '0',
  next_date: null,
};
const REPETITIONS: Row[] = [
  { repeat_every: '1', recurring_type: 'month', custom_recurring: '0', cycles: '8' },
  { repeat_every: '2', recurring_type: 'week', custom_recurring: '0', cycles: '0' },
  { repeat_every: '10', recurring_type: 'day', custom_recurring: 1, cycles: 3 },
];

/** What was spent in the last year, the oldest first. */
export function pastExpenses(crm: Installation, dice: Dice): Row[] {
  const customers = crm.byId('customers');
  // Without a customer the lookup below uses the key undefined, which finds no project unless one
  // lacks its clientid.
  const projects = Map.groupBy(crm.rows('projects'), ({ clientid }) => clientid);
  const customValues = sampleValues(crm, 'expenses', dice);
  const billed = purchasesOnInvoices(crm);
  return times(COUNT, (index) => {
    const [category, names, least, most] = dice.pick(PURCHASES);
    const customer = dice.chance(0.5) ? customers.get(client(dice)) : undefined;
    // Missing without a customer; then, as with '0' or an empty string, Number(own) is falsy and
    // the company's own currency is used.
    const own = customer?.['default_currency'];
    const project = dice.chance(0.6) ? projects.get(customer?.['userid'])?.[0] : undefined;
    const age = Math.round((COUNT - index) * 4.5);
    // Later spreads win over earlier fields, and spreading false or undefined adds nothing. Places
    // 9, 20, 31 and so on repeat; places 2, 10, 18 and so on ask for an invoice. Place 42 meets
    // both conditions, and the billed fields leave its repetition untouched.
    return {
      expenseid: String(index + 1),
      expense_name: dice.pick(names),
      note: dice.pick(NOTES),
      category,
      date: day(-age),
      amount: (dice.between(least * 100, most * 100) / 100).toFixed(2),
      billable: customer && dice.chance(0.7) ? '1' : '0',
      clientid: customer?.['userid'] ?? '0',
      project_id: project?.['id'] ?? '0',
      tax: dice.pick(['0', '1', '1', '2']),
      tax2: dice.chance(0.1) ? '3' : '0',
      paymentmode: dice.pick(['0', '1', '2', '2', '3']),
      reference_no: dice.chance(0.5) ? `PH-${dice.between(1000, 9999)}` : '',
      create_invoice_billable: '0',
      send_invoice_to_customer: '0',
      currency: Number(own) ? own : ownCurrency(crm)['id'],
      addedfrom: anybody(dice),
      invoiceid: null,
      recurring_from: null,
      ...ONCE,
      ...(index % 11 === 9 && {
        ...dice.pick(REPETITIONS),
        recurring: 1,
        next_date: day(dice.between(2, 20)),
      }),
      custom_fields: customValues(),
      ...(index % BILLED === 2 && billed(age)),
    };
  });
}

/** Finds single pieces on the invoices of some time ago: they were bought shortly before. */
function purchasesOnInvoices(crm: Installation): (age: number) => Row | undefined {
  const taxes = crm.rows('taxes');
  // Invoice lines keep the name and rate of a tax, not its id, so the way back needs both to
  // match. A missing second tax or one without a match gives undefined, which becomes '0' below.
  const taxOf = (tax?: Row) =>
    taxes.find(({ name, taxrate }) => name === tax?.['name'] && taxrate === tax?.['taxrate'])?.[
      'id'
    ];
  // Only the first line is looked at, and its quantity must be 1, because its rate is then taken
  // as the whole amount of the expense.
  const isMeant = ({ status, subscription_id, items }: Row) =>
    ![CANCELLED, DRAFT].includes(status) && !subscription_id && items[0]['qty'] === '1';
  const invoices = crm.rows('invoices').filter(isMeant);
  return (age) => {
    // The first match in the order of the rows is the oldest invoice that is younger than the
    // purchase: for an expense 100 days old and invoices of 130, 100, 96 and 90 days it is the one
    // of 96.
    const invoice = invoices.find(({ date }) => daysSince(date) < age);
    // Nothing has been billed since the purchase: the caller spreads undefined, and the expense
    // stays as it was drawn.
    if (!invoice) return undefined;
    const [{ description, rate, taxrate }] = invoice['items'];
    const { clientid, project_id, currency } = invoice;
    // These fields replace what was drawn, so that customer, project, currency and taxes agree
    // with the invoice. An invoice without a project has an empty string there, an expense '0'.
    return {
      expense_name: description,
      category: '5',
      amount: rate,
      billable: '1',
      clientid,
      project_id: project_id || '0',
      currency,
      invoiceid: invoice['id'],
      tax: taxOf(taxrate[0]) ?? '0',
      tax2: taxOf(taxrate[1]) ?? '0',
    };
  };
}
