/*
 * Makes up subscriptions and turns existing invoices into the ones that they would have brought.
 * pastSubscriptions draws the plans and dates, charge writes what one invoice of a subscription
 * holds, and billSubscriptions lays that over invoices which nothing else claims. The
 * subscriptions must be in the installation before they are billed, and customers, projects, plans
 * and tax rates before that. Invoices are changed in place, so their number and ids stay as they
 * were.
 */
import { settle, UNPAID } from '../billing.ts';
import { day, stepsFrom } from '../dates.ts';
import type { Dice } from '../dice.ts';
import { balance, reckon } from '../documents.ts';
import { lineBreaks } from '../fields.ts';
import type { Installation, Row } from '../installation.ts';
import { ownCurrency } from '../currencies.ts';
import { COMPANIES } from './names.ts';
import { numbered, times } from './seeds.ts';

const COUNT = 34;

/** What becomes of ten subscriptions. */
const FATES = [
  'active',
  'active',
  '',
  'past_due',
  'active',
  'unpaid',
  'future',
  'canceled',
  'incomplete',
  'incomplete_expired',
];

/** Those that bring invoices, or did. */
const BILLED = ['active', 'past_due', 'unpaid', 'canceled'];

const DETAILS: Record<string, string> = {
  Hosting: 'The shop on a server of its own.\nBackups every night.',
  Support: 'Updates, and four hours of small changes a month.',
  Newsletter: '',
};

/** The subscriptions that an installation starts with, the oldest first. */
export function pastSubscriptions(crm: Installation, dice: Dice): Row[] {
  const customers = crm.byId('customers');
  const projects = Map.groupBy(crm.rows('projects'), ({ clientid }) => clientid);
  return numbered(
    times(COUNT, (index) => {
      // Goes through the oldest customers in turn and starts again with the first if there are
      // fewer of them than subscriptions.
      const customer = customers.get(String((index % COMPANIES.length) + 1))!;
      // A customer's '0' means no currency of their own, and as a text it would count as true
      // without Number.
      const currency = Number(customer['default_currency'])
        ? customer['default_currency']
        : ownCurrency(crm)['id'];
      // A plan has one currency, so only those in the customer's fit. Each currency in use here
      // needs at least one plan, or there is nothing to pick.
      const plans = crm.rows('stripe_plans').filter((plan) => plan['currency'] === currency);
      const plan = dice.pick(plans);
      const status = FATES[index % FATES.length]!;
      // A future one starts 5 to 25 days from now. The others started 1 to 27 days ago and whole
      // months before that: six for the first, as 34 / 5 is rounded down, and none for the last
      // four.
      const date =
        status === 'future'
          ? day(dice.between(5, 25))
          : stepsFrom(day(-dice.between(1, 27)), -Math.floor((COUNT - index) / 5), 'month');
      // An empty status is a subscription that the customer has not taken up: it has no Stripe id,
      // no next billing day and no day of subscribing.
      const isTaken = status !== '';
      // The beginning of the word covers 'incomplete_expired' as well. Nothing more is billed on
      // these.
      const isOver = status === 'canceled' || status.startsWith('incomplete');
      return {
        name: `${plan['service']} for the web shop`,
        description: DETAILS[plan['service']],
        description_in_item: dice.chance(0.5) ? '1' : '0',
        quantity: dice.pick(['1', '1', '1', '2', '5']),
        date,
        clientid: customer['userid'],
        project_id: dice.chance(0.5) ? (projects.get(customer['userid'])?.[0]?.['id'] ?? '') : '',
        currency,
        stripe_plan_id: plan['id'],
        stripe_tax_id: dice.pick(['', 'txr_standard', 'txr_standard', 'txr_reduced']),
        stripe_tax_id_2: dice.chance(0.15) ? 'txr_city' : '',
        stripe_subscription_id: isTaken ? `sub_${dice.roll().toString(36).slice(2, 16)}` : '',
        status,
        next_billing_cycle: isTaken && !isOver ? nextBilling(date) : '',
        date_subscribed: isTaken ? (status === 'future' ? day(-2) : date) : '',
        ends_at: '',
        hash: `${index + 1}${dice.roll().toString(36).slice(2)}`,
        in_test_environment: index === 7 ? '1' : '0',
        terms: 'Billed in advance, to be cancelled at any time.',
      };
    }),
  );
}

/** The first billing day that is still to come. */
function nextBilling(first: string): string {
  // A first day in the future is returned as it is. Today counts as past: from 12 March, with
  // today 12 May, the result is 12 June. Steps count from the first day, not from the last result,
  // so a short month can't shift the months after it.
  let date = first;
  for (let month = 1; date <= day(0); month++) date = stepsFrom(first, month, 'month');
  return date;
}

/** What an invoice holds that a subscription brings. */
export function charge(crm: Installation, subscription: Row, date: string): Row {
  const { id, clientid, project_id, currency, quantity, description } = subscription;
  const plan = crm.find('stripe_plans', subscription['stripe_plan_id'])!;
  // A tax id that finds no rate adds nothing, so the line has none, one or two taxes.
  const taxes = [subscription['stripe_tax_id'], subscription['stripe_tax_id_2']].flatMap(
    (id) => crm.find('stripe_tax_rates', id) ?? [],
  );
  // The invoice carries its own copy of the billing and shipping fields.
  const address = Object.entries(crm.find('customers', clientid)!).filter(([field]) =>
    /^(billing|shipping)_/.test(field),
  );
  const invoice: Row = {
    ...Object.fromEntries(address),
    subscription_id: id,
    clientid,
    project_id,
    currency,
    date,
    duedate: date,
    datecreated: `${date} 04:00:00`,
    items: [
      {
        description: subscription['name'],
        // With the breaks that a save of the document would write.
        long_description:
          subscription['description_in_item'] === '1' ? String(lineBreaks(description)) : '',
        qty: quantity,
        rate: plan['amount'],
        unit: '',
        taxrate: taxes.map(({ name, taxrate }) => ({ name, taxrate })),
      },
    ],
    discount_type: '',
    discount_percent: '0.00',
    discount_total: '0.00',
    adjustment: '0.00',
    status: UNPAID,
    sent: '1',
    total_paid: '0.00',
    include_shipping: '0',
    adminnote: '',
    tags: '',
    show_quantity_as: '1',
  };
  // Needs the finished lines, discount and adjustment, and balance comes after it so that the
  // total is in place by then.
  const { subtotal, total } = reckon(invoice);
  Object.assign(invoice, { subtotal: subtotal.toCents(), total: total.toCents() });
  balance(invoice);
  return invoice;
}

/** Puts the invoices that subscriptions have brought in the place of others. */
export function billSubscriptions(crm: Installation, invoices: Row[]): void {
  // Free is an invoice that no subscription has taken, that neither repeats nor came from one that
  // does, and that has nine lines at most. Once charged it has a subscription_id, so the next
  // search passes it over.
  const isFree = (row: Row) =>
    !row['subscription_id'] &&
    !row['is_recurring_from'] &&
    row['recurring'] === '0' &&
    !row['items'][9];
  for (const subscription of crm.rows('subscriptions')) {
    const { date: first, status } = subscription;
    if (!BILLED.includes(status)) continue;
    let last: Row | undefined;
    // A cancelled subscription brings two invoices at most. For the others the loop has no end of
    // its own: it stops at the first billing day after today or when no free invoice is left.
    for (let month = 0; month < (status === 'canceled' ? 2 : Infinity); month++) {
      const date = stepsFrom(first, month, 'month');
      // The first free one from the billing day on; it then takes that day as its own date.
      const found = invoices.find((row) => row['date'] >= date && isFree(row));
      if (date > day(0) || !found) break;
      // The first line keeps its id and gets the new content, and any other lines go. The
      // invoice's own id stays too, since charge returns none.
      const [{ id }] = found['items'];
      const { items, ...rest } = charge(crm, subscription, date);
      Object.assign(found, rest, { items: [{ id, ...items[0] }], total_paid: rest['total'] });
      // Paid in full at first. The last one is remembered because a refused card concerns only
      // that one.
      settle((last = found));
    }
    // The card was refused.
    if (last && status !== 'active' && status !== 'canceled') {
      // Only 'past_due' and 'unpaid' come here. The invoice was settled as paid, so it has to be
      // settled again with the new sum.
      last['total_paid'] = '0.00';
      settle(last);
    }
  }
}
