/*
 * Defines the customers and their groups: what can be edited, searched, filtered and sorted, and
 * what happens around a change. Much of what a customer shows comes from contacts, groups and
 * sales documents. The functions for that work in two steps: given the installation they build a
 * lookup, and given a row they only read from it. Saving can carry a new address over to
 * documents, and deleting takes the contacts along, unless documents stand in the way.
 */
import { PAID } from '../billing.ts';
import { CLOSED } from '../credits.ts';
import { currencyOf } from '../currencies.ts';
import { day, now } from '../dates.ts';
import { isTicked } from '../fields.ts';
import { count } from '../figures.ts';
import { Refusal } from '../http.ts';
import type { Installation, Row } from '../installation.ts';
import type { Kind } from '../kind.ts';
import { type Column, type Filter, listOf } from '../query.ts';
import { companies } from '../past/companies.ts';
import { fullName } from '../people.ts';
import { table } from '../table.ts';

/** The customers' main contacts, by the customer's id. */
function primaryContacts(crm: Installation): Map<string, Row> {
  // A customer without a main contact has no entry. Should two contacts be marked, the later one
  // wins, as the map keeps the last row for an id.
  const primary = crm.rows('contacts').filter((row) => row['is_primary'] === '1');
  return new Map(primary.map((row) => [row['userid'], row]));
}

/**
 * Makes a column out of a question about the main contact. Search and sorting both use it. The map
 * is built in the outer step, so that a long list doesn't go through all contacts again for each
 * customer. Without a main contact the value is undefined.
 */
const ofPrimaryContact =
  (value: (contact: Row) => unknown): Column =>
  (crm) => {
    const contacts = primaryContacts(crm);
    return ({ userid }) => {
      const contact = contacts.get(userid);
      return contact && value(contact);
    };
  };

/**
 * Groups '1' and '3' become 'Wholesale,VIP'. An id that has no group any more leaves an empty
 * place between the commas, since join writes nothing for undefined.
 */
const groupNames: Column = (crm) => {
  const names = new Map(crm.rows('customer_groups').map(({ id, name }) => [id, name]));
  return ({ groups_in }) => groups_in.map((id: string) => names.get(id)).join();
};

/** Customers with a record of another kind that stands at one of the wanted statuses. */
const withStatus =
  (kind: string, ownerField = 'clientid'): Filter =>
  (wanted, crm) => {
    const statuses = listOf(wanted);
    // The status is compared as text, because kinds may hold it as a number. Rows without a
    // rel_type, such as invoices, pass the second test as well.
    const found = crm
      .rows(kind)
      .filter(({ status }) => statuses.includes(String(status)))
      // Proposals are also made to leads, whose ids are others.
      .filter(({ rel_type }) => rel_type !== 'lead');
    // A set, so that several matching documents of one customer count once and the test for each
    // customer stays quick.
    const owners = new Set(found.map((row) => row[ownerField]));
    return ({ userid }) => owners.has(userid);
  };

/** How many documents of each kind a customer has. Their amounts are in the customer's currency. */
function documentsOf(crm: Installation): (customer: Row) => Row {
  // The three names on the left follow the order of the kinds on the right; change both together.
  const [invoices, estimates, creditnotes] = ['invoices', 'estimates', 'credit_notes'].map((kind) =>
    Map.groupBy(crm.rows(kind), (row) => row['clientid']),
  );
  // A customer without documents of a kind is missing from its map and gets 0, which beforeDelete
  // relies on when it compares the counts.
  return ({ userid }) => ({
    invoices_available: invoices!.get(userid)?.length ?? 0,
    estimates_available: estimates!.get(userid)?.length ?? 0,
    creditnotes_available: creditnotes!.get(userid)?.length ?? 0,
  });
}

/** Where a new address goes when a tick asks for it, but for documents that are done with. */
const READDRESSED: [tick: string, kind: string, done?: string][] = [
  ['update_all_other_transactions', 'invoices', PAID],
  ['update_all_other_transactions', 'estimates'],
  ['update_credit_notes', 'credit_notes', CLOSED],
];

/**
 * The groups_in of a customer holds these ids as text, and groupNames turns them into the names.
 */
export const customer_groups = table(
  ['id', 'name'],
  [
    ['1', 'Wholesale'],
    ['2', 'Retail'],
    ['3', 'VIP'],
    ['4', 'Public sector'],
    ['5', 'Newsletter'],
  ],
  'v1/customer_groups',
);

/**
 * The numbers under customFields are the ids that the list in custom-fields.ts gives by position,
 * so the two have to agree.
 */
export const customers: Kind = {
  key: 'userid',
  feature: 'customers',
  label: 'Customer',
  deletePath: 'v1/delete/customers',
  switchPath: 'v1/customers/change_client_status',
  fieldto: 'customers',
  customFields: {
    5: ['select', 'Delivery terms *', 'Ex works, Free delivery, Collected'],
    6: ['number', 'Credit limit'],
    7: ['checkbox', 'Label colours', 'Red, Dark Red, Green, Dark Green'],
    8: ['multiselect', 'Interested in', 'Catalogue, Samples, Trade fairs, Web shop'],
    9: ['date_picker', 'Contract since'],
    10: ['date_picker_time', 'Next visit'],
    11: ['textarea', 'How to find them'],
  },
  fields: {
    company: 'text',
    vat: 'text',
    phonenumber: 'text',
    website: 'text',
    groups_in: 'ids',
    default_currency: 'text',
    default_language: 'text',
    address: 'lines',
    city: 'text',
    state: 'text',
    zip: 'text',
    country: 'text',
    billing_street: 'lines',
    billing_city: 'text',
    billing_state: 'text',
    billing_zip: 'text',
    billing_country: 'text',
    shipping_street: 'lines',
    shipping_city: 'text',
    shipping_state: 'text',
    shipping_zip: 'text',
    shipping_country: 'text',
    show_primary_contact: 'flag',
  },
  required: ['company'],
  search: [
    'company',
    'vat',
    'phonenumber',
    'city',
    ofPrimaryContact((contact) => `${fullName(contact)} ${contact['email']}`),
  ],
  filters: {
    // One group in common is enough: a customer in 2 and 3 is found when 3 and 5 are wanted.
    groups_in: (wanted) => {
      const groups = listOf(wanted);
      return ({ groups_in }) => groups_in.some((id: string) => groups.includes(id));
    },
    invoice_statuses: withStatus('invoices'),
    estimate_statuses: withStatus('estimates'),
    project_statuses: withStatus('projects'),
    proposal_statuses: withStatus('proposals', 'rel_id'),
  },
  sorts: {
    firstname: ofPrimaryContact(({ firstname }) => firstname),
    email: ofPrimaryContact(({ email }) => email),
    customerGroups: groupNames,
  },
  // The text '1' is what the summary counts as active.
  fresh: () => ({ active: '1', datecreated: now() }),
  // Without an earlier state there is nothing to readdress, so a new customer skips the loop.
  written: (row, { crm, body }, before) => {
    // Takes billing_city and shipping_zip, for example, but not the plain city, so the documents
    // get nothing else from the customer.
    const fields = Object.entries(row).filter(([field]) => /^(billing|shipping)_/.test(field));
    const addresses = Object.fromEntries(fields);
    // One tick stands in two entries and so reaches both invoices and estimates.
    for (const [tick, kind, done] of before ? READDRESSED : []) {
      if (!isTicked(body.values[tick])) continue;
      for (const document of crm.rows(kind)) {
        const isTheirs = document['clientid'] === row['userid'];
        // Paid invoices and closed credit notes keep the address they were written with. Estimates
        // have no final status in the table, so done is undefined there and those with any status
        // are changed.
        if (isTheirs && document['status'] !== done) Object.assign(document, addresses);
      }
    }
  },
  beforeDelete: (row, { crm }) => {
    // This comes before the contacts are removed, so a refusal leaves the customer as it was.
    if (Object.values(documentsOf(crm)(row)).some((count) => count > 0)) {
      throw new Refusal('This customer has invoices, estimates or credit notes.');
    }
    crm.remove('contacts', ({ userid }) => userid === row['userid']);
  },
  summary: (call) => {
    // Turned into text first, so that 1 and '1' both count as active.
    const isActive = (row: Row) => String(row['active']) === '1';
    // The last login is compared by its beginning, as a time of day may follow the date. Contacts
    // who have never logged in have none and aren't counted.
    return {
      total: count(call, 'customers'),
      active: count(call, 'customers', isActive),
      inactive: count(call, 'customers', (row) => !isActive(row)),
      contacts_active: count(call, 'contacts', isActive),
      contacts_inactive: count(call, 'contacts', (row) => !isActive(row)),
      contacts_last_login: count(call, 'contacts', (row) => row['last_login']?.startsWith(day(0))),
    };
  },
  seed: companies,
  talk: {
    notes: [
      'Prefers to be called in the morning.',
      'Agreed on <b>2 % discount</b> for payment within a week.',
      'Asked for the new catalogue.\nSend two copies.',
      'Back from holidays on the 14th',
      'The old address is still on the letterhead.\n\nCheck it before the next delivery.',
    ],
  },
  // The lookups are made once for all rows that the returned function is called with.
  show: (crm) => {
    const contacts = primaryContacts(crm);
    const documents = documentsOf(crm);
    // The plain list of ids is taken out and comes back as objects: ['1', '3'] is sent as
    // customer_groups with a groupid of '1' and one of '3'. What is spread later replaces fields
    // of the same name in the row.
    return ({ groups_in, ...row }) => {
      const contact = contacts.get(row['userid']);
      return {
        ...row,
        ...currencyOf(crm, row['default_currency']),
        email: contact?.['email'] ?? null,
        name: contact ? fullName(contact) : null,
        customer_groups: groups_in.map((groupid: string) => ({ groupid })),
        ...documents(row),
      };
    };
  },
};
