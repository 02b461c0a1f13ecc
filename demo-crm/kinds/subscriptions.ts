/*
 * Keeps customers' subscriptions, along with the statuses, plans and tax rates they refer to. A
 * new subscription has an empty status and no billing cycle; filtering and counting read that
 * empty status as a pseudo status, while the row itself stays blank. Saving goes through check,
 * which refuses references that cannot be found. Cancelling changes the row in place, and
 * next_billing_cycle and ends_at then decide whether a further invoice is foreseen. For showing,
 * each row is joined with its currency, customer, project, invoices so far and a next invoice
 * built on the spot.
 */
import { randomBytes } from 'node:crypto';
import { asSent } from '../answers.ts';
import { settle } from '../billing.ts';
import { currencyOf } from '../currencies.ts';
import { day, showDate } from '../dates.ts';
import { Refusal } from '../http.ts';
import type { Installation, Row } from '../installation.ts';
import { count } from '../figures.ts';
import { type Call, type Kind, ok } from '../kind.ts';
import { money } from '../money.ts';
import { charge, pastSubscriptions } from '../past/subscriptions.ts';
import { fieldOf, listOf } from '../query.ts';
import { table } from '../table.ts';

/** Until the customer subscribes, the payment provider knows of nothing and has no word for it. */
const NOT_SUBSCRIBED = 'not_subscribed';
/**
 * Statuses after which cancel refuses to do anything more.
 */
const OVER = ['canceled', 'incomplete_expired'];

export const subscription_statuses = table(
  ['id', 'color'],
  [
    ['active', '#84c529'],
    ['future', '#84c529'],
    ['past_due', '#ff6f00'],
    ['unpaid', '#fc2d42'],
    ['incomplete', '#ff6f00'],
    ['canceled', '#777'],
    ['incomplete_expired', '#777'],
    [NOT_SUBSCRIBED, '#777'],
  ],
);

const SERVICES: [name: string, amount: string][] = [
  ['Hosting', '145.00'],
  ['Support', '180.00'],
  ['Newsletter', '115.00'],
];

/** What somebody has set up at the payment provider: each service in each currency. */
export const stripe_plans: Kind = {
  offers: [],
  // Needs the currencies to be there first. The amount is the same figure in each currency,
  // without conversion. With a currency named EUR, Hosting gets the id plan_hosting_eur, so
  // currency names must differ by more than case.
  seed: (crm) =>
    SERVICES.flatMap(([service, amount]) =>
      crm.rows('currencies').map((currency) => ({
        id: `plan_${service}_${currency['name']}`.toLowerCase(),
        nickname: `${service}, monthly`,
        subtext: `${money(amount, currency)} / month`,
        service,
        amount,
        currency: currency['id'],
      })),
    ),
};

export const stripe_tax_rates = table(
  ['id', 'formated_dispaly_name', 'subtext', 'name', 'taxrate'],
  [
    ['txr_standard', 'VAT (19%)', 'Exclusive', 'VAT', '19.00'],
    ['txr_reduced', 'Reduced VAT (7%)', 'Exclusive', 'Reduced VAT', '7.00'],
    ['txr_city', 'City tax (2.5%)', 'Exclusive', 'City tax', '2.50'],
  ],
);

/**
 * Given the installation, this yields a function from row to text. Search, sorting and show share
 * it, so they agree on what a customer is called.
 */
const company = fieldOf('customers', 'clientid', 'company');
const projectName = fieldOf('projects', 'project_id', 'name');

/**
 * Compares the row to be saved with the stored one, found by the id in the route. Where none is
 * stored, the rule about changing the customer does not apply. It changes nothing, so a refusal
 * leaves no trace.
 */
function check(row: Row, { crm, params }: Call): void {
  const { clientid, project_id, currency, quantity } = row;
  const before = crm.find('subscriptions', params['id']);
  if (!crm.find('customers', clientid)) throw new Refusal('Customer not found');
  // The customer may still be changed until a billing cycle is set.
  if (before?.['next_billing_cycle'] && before['clientid'] !== clientid) {
    throw new Refusal('The customer of a running subscription stays.');
  }
  // An empty text or '0' becomes 0 and means no project, so only a real choice is compared with
  // the customer.
  if (Number(project_id) && crm.find('projects', project_id)?.['clientid'] !== clientid) {
    throw new Refusal('This project belongs to another customer.');
  }
  if (!crm.find('currencies', currency)) throw new Refusal('Currency not found');
  if (!crm.find('stripe_plans', row['stripe_plan_id'])) throw new Refusal('No such plan');
  // Only the empty text means no tax; other values have to be found among the rates.
  for (const id of [row['stripe_tax_id'], row['stripe_tax_id_2']]) {
    if (id !== '' && !crm.find('stripe_tax_rates', id)) throw new Refusal('No such tax rate');
  }
  // Written as a negation so that NaN is refused too: 'two' fails here just as '0' does, while '1'
  // passes.
  if (!(Number(quantity) >= 1)) throw new Refusal('The quantity must be at least 1.');
}

/**
 * Works on the stored row directly and returns the message to send. The refusals come before the
 * changes in each branch, so a refused call leaves the row as it was.
 */
function cancel(row: Row, { query }: Call): string {
  if (!row['stripe_subscription_id']) throw new Refusal('The customer has not subscribed.');
  // A set ends_at counts as cancelled even while the status still says active, so an ending
  // already arranged cannot be replaced by another.
  if (OVER.includes(row['status']) || row['ends_at']) {
    throw new Refusal('This subscription has been cancelled before.');
  }
  if (query.get('type') === 'immediately') {
    // With the billing cycle emptied, upcoming finds no further invoice.
    Object.assign(row, { status: 'canceled', next_billing_cycle: '' });
    return 'Subscription cancelled.';
  }
  if (query.get('type') !== 'at_period_end') throw new Refusal('Cancelled when?');
  if (!row['next_billing_cycle']) throw new Refusal('No period has begun yet.');
  // The status stays as it is until then; ends_at alone stops the next invoice from being
  // foreseen.
  row['ends_at'] = row['next_billing_cycle'];
  return 'The subscription ends with its period.';
}

/** What the next invoice would be, which has no number yet. */
function upcoming(crm: Installation, row: Row): Row | undefined {
  // Nothing follows before the first period has begun, nor once an ending is arranged.
  if (!row['next_billing_cycle'] || row['ends_at']) return undefined;
  // The fields ahead of the spread are defaults, which charge may override. The next billing cycle
  // serves as the date of the charge.
  const invoice = {
    allowed_payment_modes: [],
    recurring: '0',
    custom_fields: {},
    invoice_number: '',
    ...charge(crm, row, row['next_billing_cycle']),
  };
  // The return value is not used: what settle works out has to land in the invoice itself, so this
  // must precede the return.
  settle(invoice);
  return invoice;
}

export const subscriptions: Kind = {
  label: 'Subscription',
  feature: 'subscriptions',
  page: 'subscription',
  fields: {
    stripe_plan_id: 'text',
    quantity: 'text',
    date: 'date',
    name: 'text',
    description: 'lines',
    description_in_item: 'flag',
    clientid: 'text',
    project_id: 'text',
    stripe_tax_id: 'text',
    stripe_tax_id_2: 'text',
    terms: 'text',
    currency: 'text',
  },
  required: ['stripe_plan_id', 'quantity', 'name', 'clientid', 'currency'],
  search: ['name', company, projectName],
  filters: {
    // The stored status is empty before subscribing, so it is translated here in the same way as
    // in summary; both must change together.
    status: (wanted) => (row) => listOf(wanted).includes(row['status'] || NOT_SUBSCRIBED),
  },
  sorts: { company, project_name: projectName },
  // Nothing here is among the fields of the form. The empty texts matter: cancel, upcoming and the
  // filter all read them as not yet. The hash is 16 random bytes written as 32 hexadecimal digits.
  fresh: () => ({
    stripe_subscription_id: '',
    status: '',
    in_test_environment: '0',
    next_billing_cycle: '',
    date_subscribed: '',
    ends_at: '',
    hash: randomBytes(16).toString('hex'),
  }),
  take: (row, _, call) => check(row, call),
  // A subscription id blocks deletion unless the row is marked as a test; one that was never
  // subscribed to can go freely.
  beforeDelete: ({ stripe_subscription_id, in_test_environment }) => {
    if (stripe_subscription_id && in_test_environment !== '1') {
      throw new Refusal('The customer has subscribed: cancel it instead.');
    }
  },
  actions: { 'GET cancel/:id': cancel },
  routes: {
    'GET v1/subscriptions/get_plans': ({ crm }) =>
      ok({
        status: true,
        plans: { data: crm.rows('stripe_plans') },
        stripe_tax_rates: { data: crm.rows('stripe_tax_rates') },
      }),
  },
  // Statuses without any subscription are listed too, with a total of 0.
  summary: (call) =>
    call.crm.rows('subscription_statuses').map((status) => ({
      ...status,
      total: count(
        call,
        'subscriptions',
        (row) => (row['status'] || NOT_SUBSCRIBED) === status['id'],
      ),
    })),
  seed: pastSubscriptions,
  // The look-ups are prepared once and the returned function uses them for each row, so a long
  // list does not search all invoices again and again. The invoice groups are those of the moment
  // show was called.
  show: (crm, staff) => {
    const [companyOf, projectOf] = [company(crm), projectName(crm)];
    const invoices = Map.groupBy(crm.rows('invoices'), (row) => row['subscription_id']);
    const showInvoice = asSent('invoices', { crm, staff });
    return (row) => {
      // Where nothing follows, the answer holds an empty list rather than null.
      const next = upcoming(crm, row);
      return {
        ...row,
        ...currencyOf(crm, row['currency']),
        company: companyOf(row),
        project_name: projectOf(row) ?? '',
        subscription_error:
          row['status'] === 'unpaid' ? '<b>Payment failed:</b> the card has expired.' : '',
        upcoming_invoice: next ? showInvoice(next) : [],
        child_invoices: (invoices.get(row['id']) ?? []).map(showInvoice),
      };
    };
  },
  // The plan has to exist, which check ensures on saving. A quantity of 2 of the Hosting plan
  // prints as "2 x Hosting, monthly" followed by the price.
  printed: (row, crm) => {
    const plan = crm.find('stripe_plans', row['stripe_plan_id'])!;
    return [
      row['name'],
      '',
      `${row['quantity']} x ${plan['nickname']} ${plan['subtext']}`,
      `From ${showDate(crm, row['date'] ?? day(0), 'date')}`,
      '',
      row['terms'],
    ];
  },
};
