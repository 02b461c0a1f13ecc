/*
 * Derives proposals from documents that exist already, so that lines, sums and taxes agree without
 * being reckoned again. Invoices and estimates give the offers that were accepted and led to them,
 * further invoices serve as patterns for open offers, and leads get offers patterned on invoices
 * in the installation's own currency. All pass through one inner function, are then sorted by age
 * and numbered. Customers, contacts, leads, invoices and estimates have to be there first.
 */
import { ownCurrency } from '../currencies.ts';
import { day, daysSince } from '../dates.ts';
import type { Dice } from '../dice.ts';
import type { Installation, Row } from '../installation.ts';
import { fullName } from '../people.ts';
import { ACCEPTED, DECLINED, DRAFT, OPEN, REVISED, SENT } from '../proposals.ts';
import { sampleValues } from './custom-values.ts';
import { anybody, numbered } from './seeds.ts';

const SUBJECTS = [
  'New shop window',
  'Yearly maintenance',
  'Refit of the sales room',
  'Signs for the whole front',
  'Move to the new hall',
  'Web shop with newsletter',
];

/** For how many days somebody may think about it. */
const DAYS = 30;

/** What an offer has in common with the document that it led to, or might have led to. */
const SHARED = [
  ...['items', 'currency', 'discount_type', 'discount_percent', 'discount_total', 'adjustment'],
  ...['subtotal', 'total', 'taxes', 'total_tax', 'show_quantity_as'],
];

/**
 * Leaves out documents with nine lines or more, then takes each step-th of the rest: with a step
 * of 5 the fifth, the tenth and so on. Fewer rows than the step give an empty list.
 */
const some = (rows: Row[], step: number): Row[] =>
  rows.filter(({ items }) => items.length < 9).filter((_, index) => index % step === step - 1);

/** Offers to customers, of which some were billed or became an estimate, and to leads; the oldest first. */
export function pastProposals(crm: Installation, dice: Dice): Row[] {
  const customValues = sampleValues(crm, 'proposal', dice);
  // What the caller passes as rest comes last and wins, which is how an accepted offer replaces
  // the drawn status. The age also sets the term: 10 days old means open until day(20), 40 days
  // old means it ran out at day(-10).
  const write = (source: Row, age: number, rest: Row): Row => ({
    ...Object.fromEntries(SHARED.map((field) => [field, source[field]])),
    subject: dice.pick(SUBJECTS),
    date: day(-age),
    datecreated: `${day(-age)} 11:20:00`,
    open_till: dice.chance(0.9) ? day(DAYS - age) : null,
    status: statusAfter(age, dice),
    assigned: dice.chance(0.8) ? anybody(dice) : '0',
    addedfrom: anybody(dice),
    allow_comments: dice.chance(0.7) ? '1' : '0',
    tags: dice.pick(['', '', 'refit', 'refit,urgent', 'trade fair']),
    project_id: '',
    estimate_id: null,
    invoice_id: null,
    hash: `p${dice.roll().toString(36).slice(2)}`,
    custom_fields: customValues(),
    ...rest,
  });

  const toCustomer = customersIn(crm);
  // Invoices that a recurring one brought forth have no offer of their own.
  const invoices = crm.rows('invoices').filter(({ is_recurring_from }) => !is_recurring_from);
  // An offer comes before its invoice: for one of 50 days ago and a draw of 10, it is dated 60
  // days ago.
  const billed = some(invoices, 18).map((source) =>
    write(source, daysSince(source['date']) + dice.between(3, 25), {
      ...toCustomer(source),
      invoice_id: source['id'],
      status: ACCEPTED,
    }),
  );
  const estimated = some(crm.rows('estimates'), 12).map((source) =>
    write(source, daysSince(source['date']) + dice.between(3, 25), {
      ...toCustomer(source),
      estimate_id: source['id'],
      status: ACCEPTED,
    }),
  );
  // The invoice is only a pattern here, so no invoice_id is set and the status follows from the
  // age. Skipping three shifts the choice: with no long documents among them, this takes the 17th
  // and the 31st, while the billed ones are the 18th and the 36th.
  const offered = some(invoices.slice(3), 14).map((source) =>
    write(source, dice.between(0, 60), toCustomer(source)),
  );
  const { id: own } = ownCurrency(crm);
  // toLead names no currency, so an offer to a lead keeps that of its pattern. Several leads may
  // share a pattern.
  const goods = some(
    invoices.filter(({ currency }) => currency === own),
    5,
  );
  // Only leads that are still open, without a customer and neither lost nor junk, and of these the
  // first, the fifth and so on.
  const toLeads = crm
    .rows('leads')
    .filter(({ clientid, lost, junk }) => !clientid && lost === '0' && junk === '0')
    .filter((_, index) => index % 4 === 0)
    .map((lead) => write(dice.pick(goods), dice.between(0, 40), toLead(lead)));

  const rows = [...billed, ...estimated, ...offered, ...toLeads];
  // Has to come before the numbering, so that a higher id never belongs to an older offer.
  rows.sort((a, b) => daysSince(b['date']) - daysSince(a['date']));
  let line = 0;
  return numbered(rows).map((row) => ({
    ...row,
    items: row['items'].map((item: Row) => ({ ...item, id: String(++line) })),
  }));
}

/** The customer whom a document bills, as a proposal addresses them. */
function customersIn(crm: Installation): (document: Row) => Row {
  const customers = crm.byId('customers');
  const contacts = new Map(
    crm
      .rows('contacts')
      .filter(({ is_primary }) => is_primary === '1')
      .map((contact) => [contact['userid'], contact]),
  );
  // Without a primary contact the company's name and a made-up office address stand in. An empty
  // email of a contact stays empty, as only null or undefined is replaced.
  return ({ clientid, project_id }) => {
    const customer = customers.get(clientid)!;
    const contact = contacts.get(clientid);
    return {
      rel_type: 'customer',
      rel_id: clientid,
      project_id: project_id || '',
      proposal_to: contact ? fullName(contact) : customer['company'],
      email: contact?.['email'] ?? `office@customer-${clientid}.example`,
      phone: customer['phonenumber'],
      address: customer['billing_street'],
      city: customer['billing_city'],
      state: customer['billing_state'],
      zip: customer['billing_zip'],
      country: customer['billing_country'],
    };
  };
}

function toLead({ id, name, email, phonenumber, address, city, state, zip, country }: Row): Row {
  const where = { address, city, state, zip, country };
  return { rel_type: 'lead', rel_id: id, proposal_to: name, email, phone: phonenumber, ...where };
}

/**
 * Thirty days still count as within the term. After that no draft, open or revised offer is left,
 * and declined takes two of the four places.
 */
const statusAfter = (age: number, dice: Dice): string =>
  dice.pick(
    age > DAYS
      ? [DECLINED, DECLINED, SENT, ACCEPTED]
      : [DRAFT, SENT, SENT, OPEN, REVISED, ACCEPTED],
  );
