/*
 * Keeps proposals to customers and leads, from the draft to the estimate or invoice made from
 * them. A body goes through take, which checks the references, builds the lines and then the
 * totals. The two fields estimate_id and invoice_id tell whether a proposal was converted; convert
 * sets one of them, and mark and convert refuse once either is filled. Lists and single records
 * share show, with showOne changing some texts to numbers and adding the hash and the files.
 */
import { randomBytes } from 'node:crypto';
import { asSent } from '../answers.ts';
import { currencyOf } from '../currencies.ts';
import { day, daysSince, now, showDate } from '../dates.ts';
import { balance, linesAfter, printed, withIds } from '../documents.ts';
import { checkAddress, isTicked } from '../fields.ts';
import { filesFor } from '../files.ts';
import { Refusal } from '../http.ts';
import type { Installation, Row } from '../installation.ts';
import { accepted, type Call, demand, hasWritten, type Kind, named } from '../kind.ts';
import { pastProposals } from '../past/proposals.ts';
import { ACCEPTED, DECLINED, DRAFT, numberOf, OPEN, REVISED, SENT } from '../proposals.ts';
import { create } from '../protocol.ts';
import { aboutRow, checkProject, checkReferences, wordFor } from '../relations.ts';
import { showLines } from '../sales.ts';
import { table } from '../table.ts';

/** In the order in which they are offered. */
export const proposal_statuses = table(
  ['id', 'name', 'status_class'],
  [
    [DRAFT, 'Draft', 'muted'],
    [SENT, 'Sent', 'info'],
    [OPEN, 'Open', 'muted'],
    [REVISED, 'Revised', 'info'],
    [DECLINED, 'Declined', 'danger'],
    [ACCEPTED, 'Accepted', 'success'],
  ],
);

/** A single proposal has numbers where lists have texts. */
const NUMBERS = ['id', 'status', 'rel_id', 'currency', 'assigned', 'total', 'allow_comments'];

/**
 * Either id is enough. Both start as null in newcomer, and convert fills one.
 */
const isConverted = ({ estimate_id, invoice_id }: Row) => !!estimate_id || !!invoice_id;

/**
 * What a proposal must not inherit. Both fresh and copy spread it, so a copy gets its own hash of
 * 32 hex digits, its own author and date, and no link to the document that the original became.
 */
const newcomer = ({ staff }: Pick<Call, 'staff'>): Row => ({
  hash: randomBytes(16).toString('hex'),
  datecreated: now(),
  addedfrom: staff['staffid'],
  estimate_id: null,
  invoice_id: null,
});

/**
 * Throws at the first thing that is wrong and returns nothing. It reads the row as it will be
 * stored, so values that take changes, such as the status, have to be set before.
 */
function check(row: Row, crm: Installation): void {
  const { rel_type, rel_id, project_id, currency, status, email } = row;
  // The type is tested first, so crm.find is asked only about customers and leads and not about
  // whatever name was sent.
  if (!['customer', 'lead'].includes(rel_type) || !crm.find(rel_type, rel_id)) {
    throw new Refusal(`There is no ${rel_type} number ${rel_id}.`);
  }
  checkAddress(email, 'email');
  if (!crm.find('currencies', currency)) throw new Refusal('Currency not found');
  if (!crm.find('proposal_statuses', status)) throw new Refusal(`There is no status ${status}.`);
  checkReferences(crm, row, { assigned: 'staffs' });
  checkProject(crm, project_id);
}

/**
 * The returned text is the message of the answer. A converted proposal is refused before the
 * status is looked up, so not even setting it to accepted again goes through.
 */
function mark(row: Row, { crm, params }: Call): string {
  if (isConverted(row)) throw new Refusal('A proposal that was converted stays accepted.');
  const status = crm.find('proposal_statuses', params['status']);
  if (!status) throw new Refusal(`There is no status ${params['status']}.`);
  row['status'] = status['id'];
  return `Marked as ${status['name']}.`;
}

function remind(call: Call) {
  demand(call.staff, 'proposals', 'edit');
  const row = named('proposals', call);
  const { open_till, status } = row;
  // The date has to lie after today: a proposal that runs out today is refused, like one without
  // an end. Of the statuses, only sent and open ones pass, as a draft or an answered proposal
  // waits for nobody.
  if (!open_till || open_till <= day(0) || ![SENT, OPEN].includes(status)) {
    throw new Refusal('Nobody has to be reminded of this proposal.');
  }
  row['is_expiry_notified'] = '1';
  return accepted('Expiration reminder sent successfully.');
}

/** Writes the document that was sent, as if somebody had written it there, and notes it on the proposal. */
function convert(kind: 'estimates' | 'invoices', call: Call) {
  // The checks come before anything is written. A lead is refused because estimates and invoices
  // are made out to a customer, and rel_id would be the number of a lead.
  const proposal = named('proposals', call);
  const { rel_type, rel_id } = proposal;
  if (isConverted(proposal)) throw new Refusal('This proposal was converted already.');
  if (rel_type !== 'customer') throw new Refusal('Convert the lead to a customer first.');
  const { values } = call.body;
  // The comparison is strict, so the client has to arrive as the same text that the proposal
  // holds.
  if (values['clientid'] !== rel_id) throw new Refusal('The proposal was made to somebody else.');
  // Several ids come in one part here.
  const allowed_payment_modes = String(values['allowed_payment_modes'] ?? '').split(',');
  // A text such as '1,3' becomes ['1', '3']. The values are spread into a new object, so the body
  // of the original call stays as it was.
  const body = { ...call.body, values: { ...values, allowed_payment_modes } };
  // If create throws, the lines below are not reached and the proposal stays unconverted and open
  // for another try.
  const answer = create(kind, { ...call, body });
  // Relies on create putting the new record at the front of its table. If it were added at the
  // end, the proposal would be tied to some other document.
  const made = call.crm.rows(kind)[0]!;
  // The key is built from the kind and has to come out as estimate_id or invoice_id, the names
  // that isConverted reads. Setting it and the status together keeps a converted proposal
  // accepted.
  Object.assign(proposal, { [`${wordFor(kind)}_id`]: made['id'], status: ACCEPTED });
  return answer;
}

/** Who it is made to, and what for. */
function onPaper(row: Row, crm: Installation): string[] {
  const { subject, proposal_to, address, zip, city, date, open_till, currency } = row;
  // If zip or city is empty, trim removes the leftover blank; if both are, the line falls out in
  // the filter below.
  const place = `${zip} ${city}`.trim();
  // Empty lines are dropped here, before the blank separators are put between the blocks;
  // filtering the finished list would remove those, too.
  const head = [proposal_to, ...String(address).split(/\r?\n/), place].filter(Boolean);
  const until = open_till ? [`Open till: ${showDate(crm, open_till, 'date')}`] : [];
  const dates = [`Date: ${showDate(crm, date, 'date')}`, ...until];
  const title = `PROPOSAL ${numberOf(row)}`;
  return printed(title, [...head, '', ...dates, '', subject], row, currencyOf(crm, currency));
}

export const proposals: Kind = {
  feature: 'proposals',
  label: 'Proposal',
  page: 'proposal',
  // A proposal belongs to its author and to the person it is assigned to, so handing it over does
  // not take it from whoever wrote it.
  isOwn: (row, staff) => hasWritten(row, staff) || row['assigned'] === staff['staffid'],
  fieldto: 'proposal',
  customFields: { 54: ['input', 'Place'], 55: ['select', 'Competitor', 'None, One, Several'] },
  fields: {
    subject: 'text',
    rel_type: 'text',
    rel_id: 'text',
    project_id: 'text',
    date: 'date',
    open_till: 'date',
    currency: 'text',
    discount_type: 'text',
    discount_percent: 'decimal',
    discount_total: 'decimal',
    adjustment: 'decimal',
    subtotal: 'decimal',
    total: 'decimal',
    allow_comments: 'flag',
    status: 'text',
    assigned: 'text',
    proposal_to: 'text',
    email: 'text',
    phone: 'text',
    show_quantity_as: 'text',
    address: 'lines',
    city: 'text',
    state: 'text',
    zip: 'text',
    country: 'text',
    tags: 'text',
  },
  required: ['subject', 'rel_type', 'rel_id', 'date', 'currency', 'proposal_to', 'email'],
  search: [() => numberOf, 'subject', 'proposal_to', 'email', 'total', 'tags'],
  filters: {
    // Takes one agent or several, and compares as text because assigned is stored that way.
    sale_agent: (wanted) => (row) => [wanted].flat().map(String).includes(row['assigned']),
  },
  sorts: { proposal_id: () => (row) => row['id'] },
  // Starting as a draft gives check a valid status when none was sent, and the empty list gives
  // the lines something to start from.
  fresh: (call) => ({ ...newcomer(call), status: DRAFT, items: [] }),
  // The order counts. The draft status is set before check looks at it, and balance comes last
  // because it is given the row with its new lines. A proposal left without lines is refused
  // before that.
  take: (row, sent, { crm }) => {
    if (isTicked(sent['save_as_draft'])) row['status'] = DRAFT;
    check(row, crm);
    row['items'] = linesAfter(crm, 'proposals', row, sent);
    if (!row['items'].length) throw new Refusal('The proposal needs at least one item.');
    balance(row);
  },
  // Keeps the length of the offer, not its end. If the original was dated 10 days ago and runs for
  // another 20, that is 10 - (-20) = 30, so the copy is open until 30 days from today. Without an
  // end it stays without one.
  copy: (row, call) => {
    const { date, open_till } = row;
    return {
      ...newcomer(call),
      status: DRAFT,
      date: day(0),
      open_till: open_till && day(daysSince(date) - daysSince(open_till)),
      items: withIds(call.crm, 'proposals', row['items']),
    };
  },
  printed: onPaper,
  files: { folder: 'sales_attachment', key: 'attachment_key' },
  comments: { owner: 'proposalid' },
  seed: pastProposals,
  // Lists tell neither the files nor the key to the customer's page.
  show: (crm, staff) => {
    // The maps are built once per call of show, so a long list does not search the tables again
    // for each row.
    const [clients, projects] = [crm.byId('customers'), crm.byId('projects')];
    const [estimates, invoices] = [crm.byId('estimates'), crm.byId('invoices')];
    const showClient = asSent('customers', { crm, staff });
    return ({ hash: _, ...row }) => {
      // rel_id is the number of a lead if rel_type says so. Without this test, lead 3 would be
      // shown with the data of customer 3.
      const client = row['rel_type'] === 'customer' ? clients.get(row['rel_id']) : undefined;
      const project = projects.get(row['project_id']);
      return {
        ...row,
        ...currencyOf(crm, row['currency']),
        proposal_number: numberOf(row),
        items: showLines(aboutRow(crm, 'proposals', row), row['items']),
        client: client ? showClient(client) : null,
        project_data: project ? { id: project['id'], name: project['name'] } : null,
        formated_estimate_id: estimates.get(row['estimate_id'])?.['estimate_number'] ?? '',
        formated_invoice_id: invoices.get(row['invoice_id'])?.['invoice_number'] ?? '',
      };
    };
  },
  // The parts are spread in order, and later ones win: the numbers replace the texts from show,
  // and the hash that show took out is put back. Number turns null into 0, so an empty field
  // arrives as 0 here.
  showOne: (crm, staff) => {
    const show = crm.kinds['proposals']!.show!(crm, staff);
    const files = filesFor(crm, 'proposals');
    return (row) => ({
      ...show(row),
      ...Object.fromEntries(NUMBERS.map((field) => [field, Number(row[field])])),
      hash: row['hash'],
      attachments: files(row),
    });
  },
  actions: { 'GET mark_action_status/:status/:id': mark },
  routes: {
    'DELETE v1/proposals/send_expiry_reminder/:id': remind,
    'POST v1/proposals/convert_to_estimate/:id': (call) => convert('estimates', call),
    'POST v1/proposals/convert_to_invoice/:id': (call) => convert('invoices', call),
  },
  talk: {
    comments: [
      'They would like to pay by the quarter. I said that we can do it without a surcharge.',
      'Second version sent after the call on Monday.\n\nChanges: oak instead of ash, one lamp less.',
      'Can somebody check the hourly rate? It should be the one from last year.',
    ],
    notes: [
      'Decides with the landlord.\nCall again on Thursday.',
      'Price is fine, the date is not.',
    ],
    reminders: ['Ask whether they have read it', 'Call before it runs out'],
    tasks: ['Draw a sketch for the proposal', 'Ask the supplier for a better price'],
    files: ['Sketch.pdf', 'Colour samples.pdf'],
  },
  news: [
    [
      'not_proposal_assigned_to_you',
      'proposals/list_proposals/',
      'has given you the proposal *',
      true,
    ],
    ['not_customer_viewed_proposal', 'proposals/list_proposals/', 'The customer has opened *'],
  ],
};
