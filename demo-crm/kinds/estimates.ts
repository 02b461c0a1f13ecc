/*
 * Defines estimates and the statuses they go through, on top of what salesDocument gives to sales
 * documents. Staff can mark an estimate or turn it into an invoice, and both write to the activity
 * log. The field invoiceid ties it together: once bill has set it, the estimate can't be marked,
 * billed again or deleted. The summary adds up the estimates status by status.
 */
import { log } from '../activity.ts';
import { DRAFT as DRAFT_INVOICE, UNPAID } from '../billing.ts';
import { ownCurrency } from '../currencies.ts';
import { day, daysSince } from '../dates.ts';
import { isTicked } from '../fields.ts';
import { amount, chart, standingAt, sum } from '../figures.ts';
import { Refusal } from '../http.ts';
import type { Installation, Row } from '../installation.ts';
import { type Call, type Kind, switchIn } from '../kind.ts';
import { ACCEPTED, DECLINED, DRAFT, EXPIRED, SENT } from '../estimates.ts';
import { pastEstimates } from '../past/estimates.ts';
import { issue, salesDocument, setFree } from '../sales.ts';
import { table } from '../table.ts';

/** In the order in which they are offered. */
export const estimate_statuses = table(
  ['id', 'name', 'status_class'],
  [
    [DRAFT, 'Draft', 'muted'],
    [SENT, 'Sent', 'info'],
    [EXPIRED, 'Expired', 'warning'],
    [DECLINED, 'Declined', 'danger'],
    [ACCEPTED, 'Accepted', 'success'],
  ],
);

/** A single estimate has numbers where lists have texts. */
const NUMBERS = ['id', 'status', 'clientid', 'project_id', 'currency', 'total', 'include_shipping'];

/**
 * Serves as a lookup for mark and as a mere check for take, which ignores the result. An unknown
 * id ends the call with a refusal.
 */
const statusCalled = (crm: Installation, id: unknown): Row => {
  const status = crm.find('estimate_statuses', id);
  if (!status) throw new Refusal(`There is no status ${id}.`);
  return status;
};

/**
 * The refusals come before the first change, so a wrong status leaves the row untouched. The
 * stored id is that of the status found, not the text from the address. Marking as sent also sets
 * the field sent, and a later mark doesn't take that back.
 */
function mark(row: Row, call: Call): string {
  if (row['invoiceid']) throw new Refusal('An estimate with an invoice stays accepted.');
  const { id, name } = statusCalled(call.crm, call.params['status']);
  row['status'] = id;
  if (id === SENT) row['sent'] = '1';
  log(call, 'estimates', row, `marked the estimate as <b>${name}</b>`);
  return `Marked as ${name}.`;
}

/** Bills what was offered. The customer has accepted it by that. */
function bill(row: Row, call: Call) {
  // Has to come before issue, or a second call would make a second invoice.
  if (row['invoiceid']) throw new Refusal('This estimate has an invoice already.');
  // Passed on by name along with the terms of the invoice, which are due 14 days from today.
  const { sale_agent, tags } = row;
  const invoice = issue(
    'invoices',
    row,
    {
      status: switchIn(call, 'draft') === '1' ? DRAFT_INVOICE : UNPAID,
      duedate: day(14),
      allowed_payment_modes: call.crm.rows('payment_modes').map(({ id }) => id),
      recurring: '0',
      cycles: '0',
      sale_agent,
      tags,
    },
    call,
  );
  // Follows issue because it needs the id of the new invoice. The status is set here directly, as
  // mark refuses any estimate that has an invoice.
  Object.assign(row, { invoiceid: invoice['id'], status: ACCEPTED });
  log(call, 'estimates', row, `made the invoice <b>${invoice['invoice_number']}</b> of it`);
  return {
    message: 'Estimate converted to invoice successfully.',
    insert_id: Number(invoice['id']),
  };
}

/**
 * The hooks below hold what is special to estimates; salesDocument receives them together with the
 * name of the kind.
 */
export const estimates: Kind = salesDocument('estimates', {
  label: 'Estimate',
  page: 'estimate',
  customFields: { 23: ['input', 'Site'], 24: ['select', 'Heard of us', 'Fair, Friends, Web'] },
  fields: {
    expirydate: 'date',
    status: 'text',
    reference_no: 'text',
    sale_agent: 'text',
    tags: 'text',
  },
  search: ['reference_no', 'tags'],
  // Without an invoiceid the estimate is open to marking, billing and deleting.
  fresh: () => ({ status: DRAFT, invoiceid: null }),
  // The tick for a draft wins over a status sent with it, and the check comes last, so it covers
  // whichever of the two remains.
  take: (row, sent, { crm }) => {
    if (isTicked(sent['save_as_draft'])) row['status'] = DRAFT;
    statusCalled(crm, row['status']);
  },
  // The copy is valid for as long as the first one was. If that was dated 10 days ago and expires
  // in 4, the sum is 10 - (-4), so the copy expires 14 days from today. An empty expiry date stays
  // empty.
  copy: ({ date, expirydate }) => ({
    status: DRAFT,
    invoiceid: null,
    expirydate: expirydate && day(daysSince(date) - daysSince(expirydate)),
  }),
  // The refusal comes first, so the proposals that refer to the estimate are only touched when it
  // really goes.
  beforeDelete: (row, { crm }) => {
    if (row['invoiceid']) throw new Refusal('An estimate with an invoice can not be deleted.');
    setFree(row, crm, [['proposals', 'estimate_id']]);
  },
  seed: pastEstimates,
  // The invoices are indexed once for all rows. An estimate without an invoice gets an empty
  // number, and one without a project gets '0'.
  show: (crm) => {
    const invoices = crm.byId('invoices');
    return (row) => ({
      project_id: row['project_id'] || '0',
      invoice_number: invoices.get(row['invoiceid'])?.['invoice_number'] ?? '',
    });
  },
  // Number makes 0 of null and of an empty text, but NaN of a field that is missing, so add only
  // names that each row has. An undefined company is dropped when the answer is written as JSON.
  showOne: () => (row) => ({
    company: undefined,
    ...Object.fromEntries(NUMBERS.map((field) => [field, Number(row[field])])),
  }),
  summary: (call) => {
    const { crm } = call;
    const { id } = ownCurrency(crm);
    return {
      stats: crm.rows('estimate_statuses').map((status) => {
        // Estimates in other currencies are found too, but left out of the sum: with 100 in the
        // own currency and 50 in another, the total shows 100.
        const rows = standingAt(call, 'estimates', status);
        const own = rows.filter(({ currency }) => currency === id);
        const { status_class } = status;
        return {
          status: status['id'],
          status_class,
          formatted_total: amount(crm, sum(own, 'total')),
        };
      }),
      chart: chart(call, 'estimates', 'estimate_statuses'),
    };
  },
  actions: {
    'GET mark_action_status/:status/:id': mark,
    'GET convert_to_invoice/:id/:draft': bill,
  },
  talk: {
    notes: [
      'They compare us with two others.\nThe price matters less than the date.',
      'Asked for the same with oak instead of beech.',
    ],
    reminders: ['Ask whether they have decided', 'Send the samples before the meeting'],
    tasks: ['Measure once more on site', 'Ask the supplier for the delivery time'],
    files: ['Sketch.pdf', 'Measurements.pdf'],
  },
  news: [
    ['not_customer_viewed_estimate', 'estimates/list_estimates/', 'The customer has opened *'],
  ],
});
