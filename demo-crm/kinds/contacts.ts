/*
 * Keeps the people who act for customers, each tied to one customer by userid. Creating a contact
 * settles the customer first; saving then fills in the e-mail switches and sorts out who is the
 * primary one among the customer's contacts. The seed walks through the customers and makes people
 * with names and phone numbers that suit the country. The picture routes share one check of right
 * and existence.
 */
import { moment, now } from '../dates.ts';
import type { Dice } from '../dice.ts';
import { Refusal } from '../http.ts';
import type { Installation, Row } from '../installation.ts';
import { accepted, type Call, demand, type Kind } from '../kind.ts';
import { pictureOf, PORTRAIT, takePicture } from '../uploads.ts';
import { phoneIn } from '../past/companies.ts';
import { sampleValues } from '../past/custom-values.ts';
import { type Land, LANDS } from '../past/lands.ts';
import { BUYERS, numbered, times } from '../past/seeds.ts';
import { fullName, inAddress } from '../people.ts';

/** What a contact wants to hear about by e-mail. */
const EMAILS = [
  'invoice_emails',
  'estimate_emails',
  'credit_note_emails',
  'project_emails',
  'ticket_emails',
  'task_emails',
  'contract_emails',
];

/** What a contact may open in the customers' area: the numbers of its sections. */
const SECTIONS = ['1', '2', '3', '4', '5', '6'];

const TITLES = ['', '', 'Owner', 'Head of purchasing', 'Accountant', 'Office manager', 'Site lead'];

const ofSameCustomer = (crm: Installation, { userid }: Row): Row[] =>
  crm.rows('contacts').filter((row) => row['userid'] === userid);

/**
 * Gives the customer's own userid instead of what was sent, so that comparing contacts by userid
 * with === works whatever type came in.
 */
function ownerOf({ crm }: Call, customer_id: unknown): string {
  const customer = crm.find('customers', customer_id);
  if (!customer) throw new Refusal('Customer not found');
  return customer['userid'];
}

/**
 * The full name is not stored. Search and sorting therefore get a function that works it out from
 * the row, where other entries just name a field.
 */
export const contacts: Kind = {
  feature: 'contacts',
  label: 'Contact',
  deletePath: 'v1/delete/contacts',
  switchPath: 'v1/contacts/change_contact_status',
  fieldto: 'contacts',
  customFields: {
    12: ['date_picker', 'Birthday'],
    13: ['multiselect', 'Speaks', 'English, German, French, Arabic, Japanese'],
    14: ['checkbox', 'Invite to *', 'Summer party, Trade fair, Webinars'],
    15: ['input', 'Assistant'],
  },
  fields: {
    firstname: 'text',
    lastname: 'text',
    title: 'text',
    email: 'email',
    phonenumber: 'text',
    direction: 'text',
    password: 'password',
    permissions: 'ids',
    is_primary: 'flag',
  },
  required: ['firstname', 'lastname', 'email'],
  search: [() => fullName, 'email', 'title', 'phonenumber'],
  sorts: { full_name: () => fullName },
  // The customer is read straight from the body, because customer_id is not among the fields.
  fresh: (call) => ({
    userid: ownerOf(call, call.body.values['customer_id']),
    active: '1',
    datecreated: now(),
    last_login: null,
    profile_image: null,
  }),
  // Changes other rows too: making one contact primary takes that from the rest of the same
  // customer.
  take: (row, sent, { crm }) => {
    // A switch that is on is there, whatever it says. One that is off is left out.
    for (const field of EMAILS) row[field] = field in sent ? '1' : '0';
    // The contact itself may be in the list already and must not count as another, or a sole
    // contact would not be seen as one.
    const others = ofSameCustomer(crm, row).filter(({ id }) => id !== row['id']);
    // A sole contact becomes the primary one even if the flag was sent as off. This has to come
    // before the next line, which reads the flag.
    if (!others.length) row['is_primary'] = '1';
    if (row['is_primary'] === '1') for (const other of others) other['is_primary'] = '0';
  },
  seed: (crm, dice) => {
    // Customers hold a country id and the lands go by code, so two maps are chained: id to code,
    // then code to land. A customer whose country leads to no land gets the first one.
    const lands = new Map(LANDS.map((land) => [land.code, land]));
    const codes = new Map(crm.rows('countries').map((row) => [row['country_id'], row['iso2']]));
    const customValues = sampleValues(crm, 'contacts', dice);
    return numbered(
      crm.rows('customers').flatMap((customer, index) => {
        const land = lands.get(codes.get(customer['country'])) ?? LANDS[0]!;
        // A company name may leave nothing that fits an address. Customer 17 then gets customer-17
        // as its site.
        const site = inAddress(customer['company']) || `customer-${customer['userid']}`;
        // The first customer has more than a page of them, and a few who buy nothing have none.
        const hasNone = index >= BUYERS && dice.chance(0.03);
        // The first customer is decided before anything else. The chance of having nobody is
        // rolled just for those from BUYERS on, so customers with sales have at least one contact.
        const count = index === 0 ? 24 : hasNone ? 0 : dice.pick([1, 1, 2, 2, 3, 4]);
        return times(count, (place) =>
          Object.assign(personAt(site, land, place, dice), {
            userid: customer['userid'],
            custom_fields: customValues(),
          }),
        );
      }),
    );
  },
  // Sections are stored as plain ids and told as objects: ['1', '3'] becomes two entries with
  // permission_id 1 and 3.
  show: (crm) => (row) => ({
    ...row,
    full_name: fullName(row),
    permissions: row['permissions'].map((permission_id: string) => ({ permission_id })),
    profile_url: pictureOf(crm, 'contacts', row['id'], row['profile_image']),
  }),
  routes: {
    'POST v1/contacts/profile_image/:id': (call) => {
      takePicture(call, 'contacts', editable(call));
      return accepted('Profile image uploaded successfully.');
    },
    'DELETE v1/contacts/profile_image/:id': (call) => {
      editable(call)['profile_image'] = null;
      return accepted('Profile image deleted successfully.');
    },
  },
};

/**
 * Place 0 is the customer's main person: primary, active, subscribed to every e-mail and without a
 * number in the address. Later places carry their number there, so two people called Anna at one
 * site become anna1 and anna2 and do not share an address.
 */
function personAt(site: string, land: Land, place: number, dice: Dice): Row {
  const firstname = dice.pick(land.firstnames);
  const person: Row = {
    firstname,
    lastname: dice.pick(land.lastnames),
    title: dice.pick(TITLES),
    email: `${inAddress(firstname) || 'office'}${place || ''}@${site}.example`,
    phonenumber: dice.chance(0.8) ? phoneIn(land, dice) : '',
    direction: land.language === 'arabic' ? 'rtl' : dice.pick(['', 'ltr']),
    password: '',
    is_primary: place ? '0' : '1',
    active: !place || dice.chance(0.9) ? '1' : '0',
    last_login: dice.chance(0.5) ? moment(-dice.between(0, 90), dice.between(0, 9)) : null,
    profile_image: dice.chance(0.3) ? PORTRAIT : null,
    permissions: SECTIONS.filter(() => dice.chance(0.7)),
  };
  for (const field of EMAILS) person[field] = !place || dice.chance(0.6) ? '1' : '0';
  return person;
}

/**
 * The right is checked before the lookup, so staff without it do not learn whether a contact
 * exists.
 */
function editable({ crm, staff, params }: Call): Row {
  demand(staff, 'contacts', 'edit');
  const row = crm.find('contacts', params['id']);
  if (!row) throw new Refusal('Contact not found');
  return row;
}
