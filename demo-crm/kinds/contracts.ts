/*
 * Defines contracts: how they are checked, copied, marked as signed, shown and printed. Rows store
 * ids of customer, project and type, which are turned into names when a contract is shown,
 * searched or sorted. New contracts and copies take the same starting values, so a copy begins
 * unsigned with a hash of its own. Every save goes through one check of the references. Templates
 * belong to a contract and go when it goes.
 */
import { randomBytes } from 'node:crypto';
import { currencyOf } from '../currencies.ts';
import { day, daysSince, now, showDate } from '../dates.ts';
import { Refusal } from '../http.ts';
import type { Row } from '../installation.ts';
import { accepted, type Call, demand, type Kind } from '../kind.ts';
import { money } from '../money.ts';
import { pastContracts } from '../past/contracts.ts';
import { fieldOf } from '../query.ts';
import { checkReferences } from '../relations.ts';
import { table } from '../table.ts';

export const contract_types = table(
  ['id', 'name'],
  [
    ['1', 'Maintenance'],
    ['2', 'Subscription'],
    ['3', 'Works'],
    ['4', 'Rent'],
  ],
  'v1/contracts/contract_type',
);

/**
 * A row holds just the customer's id, so the name to search and sort by has to be fetched from the
 * other list.
 */
const company = fieldOf('customers', 'client', 'company');
const projectName = fieldOf('projects', 'project_id', 'name');

/**
 * Id 42 gives CON-000042. Padding does not cut, so an id of more than six digits stays whole.
 */
const numberOf = ({ id }: Row): string => `CON-${String(id).padStart(6, '0')}`;

/** What a new contract has, and a copy of its own. */
const newcomer = ({ staff }: Call): Row => ({
  signed: '0',
  marked_as_signed: '0',
  dateadded: now(),
  hash: randomBytes(16).toString('hex'),
  addedfrom: staff['staffid'],
});

/** A text without its markup, line by line. */
const plainText = (markup: string): string[] =>
  markup
    .replace(/<(?:\/p|\/li|br ?\/?)>/g, '\n')
    .replace(/<[^>]+>/g, '')
    .trim()
    .split('\n');

/** The project may run for another customer. */
function check(row: Row, { crm }: Call): void {
  // The customer must exist whenever a contract is saved, so one whose customer was deleted can't
  // be saved again until it names another.
  if (!crm.find('customers', row['client'])) throw new Refusal('Customer not found');
  checkReferences(crm, row, { project_id: 'projects', contract_type: 'contract_types' });
}

/**
 * Two flags are kept apart: "signed" stands for the customer's signature, "marked_as_signed" for
 * the word of staff. Marking is refused once there is a signature, and leaves "signed" alone.
 */
function markAsSigned(row: Row): string {
  if (row['signed'] === '1') throw new Refusal('The customer has signed already.');
  row['marked_as_signed'] = '1';
  return 'Marked as signed.';
}

/**
 * Touches the signature alone; a mark set by staff has an action of its own to remove it.
 */
function clearSignature(row: Row): string {
  if (row['signed'] !== '1') throw new Refusal('There is no signature.');
  row['signed'] = '0';
  return 'Signature cleared.';
}

function deleteTemplate({ crm, staff, params }: Call) {
  demand(staff, 'templates', 'delete');
  const row = crm.find('templates', params['id']);
  // A template of another kind is answered like one that does not exist, so this route deletes
  // none but those of contracts.
  if (row?.['rel_type'] !== 'contracts') throw new Refusal('Template not found');
  crm.remove('templates', (other) => other === row);
  return accepted('Template deleted successfully.');
}

export const contracts: Kind = {
  feature: 'contracts',
  label: 'Contract',
  page: 'contract',
  fieldto: 'contracts',
  customFields: {
    62: ['input', 'Folder'],
    63: ['select', 'Notice period', 'Four weeks, Three months, End of the year'],
    64: ['checkbox', 'Annexes', 'Price list, General terms, Drawings'],
  },
  fields: {
    trash: 'flag',
    not_visible_to_client: 'flag',
    subject: 'text',
    client: 'text',
    project_id: 'text',
    datestart: 'date',
    dateend: 'date',
    contract_value: 'decimal',
    contract_type: 'text',
    description: 'text',
  },
  required: ['subject', 'client', 'datestart'],
  search: ['subject', company, () => numberOf],
  sorts: { client: company, project_id: projectName },
  fresh: newcomer,
  take: (row, _, call) => check(row, call),
  // A copy starts today and runs as long as the original. If that began 100 days ago and ends in
  // 265 days, the difference is 100 - (-265) = 365, so the copy ends 365 days from now. Without an
  // end date it stays open.
  copy: ({ datestart, dateend }, call) => ({
    ...newcomer(call),
    datestart: day(0),
    dateend: dateend && day(daysSince(datestart) - daysSince(dateend)),
  }),
  // Ids are compared within one rel_type, since a template of another kind may carry the same
  // rel_id.
  beforeDelete: ({ id }, { crm }) =>
    crm.remove('templates', (row) => row['rel_type'] === 'contracts' && row['rel_id'] === id),
  seed: pastContracts,
  // The lookups are made once and shared by all rows that the returned function shows, instead of
  // searching the lists again for each row.
  show: (crm) => {
    const [customers, projects] = [crm.byId('customers'), crm.byId('projects')];
    const types = crm.byId('contract_types');
    return (row) => {
      // Customers can be deleted, and their contracts stay.
      const client = customers.get(row['client']);
      const project = projects.get(row['project_id']);
      // The stored row is spread first, so that the fields below replace ids with what they stand
      // for. A missing customer or project becomes null, a missing type an empty text.
      return {
        ...row,
        ...currencyOf(crm, client?.['default_currency']),
        contract_number: numberOf(row),
        client: client ? { userid: client['userid'], company: client['company'] } : null,
        project: project ? { name: project['name'] } : null,
        project_data: project ? { id: project['id'] } : null,
        contract_type: types.get(row['contract_type']) ?? '',
      };
    };
  },
  // Returns the lines of the paper, where an empty text is a blank line. A deleted customer leaves
  // the name empty, and without an end date the "to" is dropped. The description loses its markup:
  // "<p>One</p><p>Two</p>" prints as two lines.
  printed: (row, crm) => {
    const { subject, client, datestart, dateend, contract_value, description } = row;
    const { company = '', default_currency } = crm.find('customers', client) ?? {};
    const until = dateend ? ` to ${showDate(crm, dateend, 'date')}` : '';
    return [
      `CONTRACT ${numberOf(row)}`,
      ...['', subject, '', `With: ${company}`],
      `From ${showDate(crm, datestart, 'date')}${until}`,
      `Value: ${money(contract_value, currencyOf(crm, default_currency))}`,
      ...['', ...plainText(description)],
    ];
  },
  files: { folder: 'contract_attachment', key: 'attachment_key', path: 'v1/contracts/files' },
  comments: { owner: 'contract_id' },
  actions: {
    'GET mark_as_signed/:id': markAsSigned,
    'GET unmark_as_signed/:id': (row) => {
      row['marked_as_signed'] = '0';
      return 'No longer marked as signed.';
    },
    'GET clear_signature/:id': clearSignature,
  },
  routes: { 'DELETE v1/contracts/template/:id': deleteTemplate },
  talk: {
    notes: ['The lawyer has read it.', 'Renewed twice already.\nAsk for a longer term.'],
    comments: [
      'They would like to change the notice to two months.',
      'Fine with us.\nThe new text is above.',
      'Who signs while the owner is away?',
    ],
    tasks: ['Call before the notice runs out', 'Send the signed copy'],
    files: ['Signed copy.pdf', 'Price list.pdf', 'General terms.pdf'],
  },
};
