/*
 * Describes leads and what can happen to them: being marked lost or junk, gaining activity
 * entries, and becoming a customer. A lead's clientid is the hinge: it is null until convert fills
 * it in, and from then on the lead can neither be converted again nor be marked. The routes are
 * thin wrappers that call mark, convert or log and then word the answer. Failed rules are thrown
 * as Refusal.
 */
import { currencyOf } from '../currencies.ts';
import { fieldsOf } from '../custom-fields.ts';
import { now } from '../dates.ts';
import { escaped, isEmpty, isTicked, lineBreaks } from '../fields.ts';
import { perStatus } from '../figures.ts';
import { filesFor } from '../files.ts';
import { Refusal } from '../http.ts';
import type { Row } from '../installation.ts';
import {
  accepted,
  type Call,
  demand,
  hasWritten,
  type Kind,
  named,
  ok,
  switchIn,
} from '../kind.ts';
import { log } from '../activity.ts';
import { prospects } from '../past/prospects.ts';
import { add } from '../protocol.ts';
import { fieldOf } from '../query.ts';
import { checkReferences } from '../relations.ts';
import { table } from '../table.ts';

/**
 * The won status has id '1' but stands last, at the end of the path a lead takes. WON below has to
 * stay equal to that id.
 */
export const lead_statuses = table(
  ['id', 'name', 'color'],
  [
    ['2', 'New', '#28b8da'],
    ['3', 'Contacted', '#757575'],
    ['4', 'Qualified', '#84c529'],
    ['1', 'Customer', '#7cb342'],
  ],
  'v1/lead_statuses',
);

export const lead_sources = table(
  ['id', 'name'],
  [
    ['1', 'Web form'],
    ['2', 'Trade fair'],
    ['3', 'Recommended'],
    ['4', 'Cold call'],
    ['5', 'Newsletter'],
  ],
  'v1/lead_sources',
);

/** The status that a lead takes when it becomes a customer. */
const WON = '1';

/** Lost and junk are marks beside the status. Who has become a customer is neither. */
function mark(field: 'lost' | 'junk', call: Call): Row {
  // The right to edit is demanded before the lead is looked up, so somebody without it gets that
  // refusal whether the lead exists or not.
  demand(call.staff, 'leads', 'edit');
  const row = named('leads', call);
  const isOn = switchIn(call);
  // Only setting a mark is refused for a customer; taking one off still works.
  if (isOn === '1' && row['clientid']) throw new Refusal('This lead is a customer already.');
  row[field] = isOn;
  log(call, 'leads', row, isOn === '1' ? `marked as ${field}` : `took the mark "${field}" off`);
  return row;
}

/** A customer with the person as their main contact. Refused for one, neither is there. */
function convert(call: Call): Row {
  const { crm, body } = call;
  demand(call.staff, 'leads', 'edit');
  // The lead's id comes from the body here, under leadid, while mark leaves it to named to find
  // the id.
  const lead = named('leads', call, body.values['leadid']);
  if (lead['clientid']) throw new Refusal('This lead is a customer already.');
  // Makes a copy of the call with extra values and leaves the original alone. The customer and the
  // contact are thus both made from what was sent, and custom_fields goes only to the customer. On
  // equal names the extra value wins.
  const sendingAlso = (more: Row) => ({
    ...call,
    body: { ...body, values: { ...body.values, ...more } },
  });
  // Nobody is asked for what administrators want to know of customers: the first choice has to do.
  const answers = fieldsOf(crm, 'customers').map(({ id, options }) => [id, options[0] ?? '']);
  // Ids of custom fields are paired with their first option, or with '' where there are no
  // options. A field offering Catalogue, Samples and Visit would get Catalogue.
  const custom_fields = { customers: Object.fromEntries(answers) };
  const customer = add('customers', sendingAlso({ custom_fields }));
  // The contact needs the customer's userid, so the customer has to be added first. If the contact
  // is refused, the customer is removed again and the error goes on to the caller.
  try {
    add('contacts', sendingAlso({ customer_id: customer['userid'] }));
  } catch (error) {
    // Compares by identity, which relies on add handing back the very row that is stored.
    crm.remove('customers', (row) => row === customer);
    throw error;
  }
  // The lead changes only after both records exist, so a refusal leaves it as it was. Setting
  // clientid is what blocks a second conversion, and both marks are cleared because a customer
  // carries neither.
  Object.assign(lead, { clientid: customer['userid'], status: WON, lost: '0', junk: '0' });
  // What was offered to the lead is offered to the customer from now on.
  for (const proposal of crm.rows('proposals')) {
    // Both type and id have to match, since a proposal to a customer can carry the same id number
    // as this lead.
    if (proposal['rel_type'] !== 'lead' || proposal['rel_id'] !== lead['id']) continue;
    Object.assign(proposal, { rel_type: 'customer', rel_id: customer['userid'] });
  }
  log(call, 'leads', lead, `made a customer of the lead`);
  return customer;
}

export const leads: Kind = {
  feature: 'leads',
  label: 'Lead',
  fieldto: 'leads',
  customFields: {
    40: ['date_picker', 'Decides by'],
    41: ['input', 'Second contact'],
    42: ['checkbox', 'Asked for', 'Catalogue, Samples, Visit'],
  },
  fields: {
    status: 'text',
    source: 'text',
    name: 'text',
    assigned: 'text',
    title: 'text',
    email: 'email',
    website: 'text',
    phonenumber: 'text',
    lead_value: 'decimal',
    company: 'text',
    default_language: 'text',
    description: 'lines',
    is_public: 'flag',
    address: 'lines',
    city: 'text',
    state: 'text',
    zip: 'text',
    country: 'text',
    tags: 'text',
  },
  required: ['name', 'status', 'source'],
  search: ['name', 'company', 'email', 'phonenumber', 'tags'],
  filters: {
    /** Whom one may still sell to. */
    active: () => (row) => row['lost'] !== '1' && row['junk'] !== '1' && !row['clientid'],
  },
  sorts: {
    assigned_firstname: fieldOf('staffs', 'assigned', 'firstname'),
    status_name: fieldOf('lead_statuses', 'status', 'name'),
    source_name: fieldOf('lead_sources', 'source', 'name'),
  },
  // A lead counts as one's own in three ways: having written it, being assigned to it, or the lead
  // being public.
  isOwn: (row, staff) =>
    hasWritten(row, staff) || row['assigned'] === staff['staffid'] || row['is_public'] === '1',
  // The contact time is set only when contacted_today is ticked; otherwise it starts as null. The
  // other marks start as '0', the text that the active filter and mark compare with.
  fresh: ({ body, staff }) => ({
    addedfrom: staff['staffid'],
    dateadded: now(),
    lastcontact: isTicked(body.values['contacted_today']) ? now() : null,
    lost: '0',
    junk: '0',
    clientid: null,
  }),
  // Status, source and assignee are ids into other tables and are checked before the lead is kept.
  // Later lookups, such as the one in written, count on the status being there.
  take: (row, _, { crm }) =>
    checkReferences(crm, row, {
      status: 'lead_statuses',
      source: 'lead_sources',
      assigned: 'staffs',
    }),
  written: (row, call, before) => {
    // There is no earlier row when a lead is created, so only a real move from one status to
    // another is logged. The conversion assigns the status itself and logs its own entry.
    if (before && before['status'] !== row['status']) {
      const { name } = call.crm.find('lead_statuses', row['status'])!;
      log(call, 'leads', row, `moved the lead to <b>${name}</b>`);
    }
  },
  history: ({ dateadded, assigned }) => [
    { description: 'created the lead', date: dateadded, staffid: assigned },
  ],
  files: { folder: 'lead_attachment', key: 'id', path: 'v1/leads/attachments' },
  summary: perStatus('leads', 'lead_statuses'),
  seed: prospects,
  talk: {
    notes: [
      'Decides with the partner.\nCall back after the summer season.',
      'Has an offer from somebody else, 8 % below ours.',
      'Met at the fair in hall 4.',
    ],
    tasks: ['Put an offer together', 'Send samples', 'Find out who decides'],
    reminders: ['Send the catalogue', 'Ask about the samples', 'Call back'],
    files: ['Floor plan.pdf', 'Wish list.pdf'],
  },
  news: [['not_assigned_lead_to_you', '#leadid=', 'has given you the lead *', true]],
  show: (crm) => {
    // The indexes are fetched once for all rows of an answer, not anew for each lead.
    const [statuses, sources] = [crm.byId('lead_statuses'), crm.byId('lead_sources')];
    const files = filesFor(crm, 'leads');
    return (row) => {
      const status = statuses.get(row['status']);
      return {
        ...row,
        ...currencyOf(crm, undefined),
        status_name: status?.['name'] ?? '',
        color: status?.['color'] ?? '',
        source_name: sources.get(row['source'])?.['name'] ?? '',
        attachments: files(row),
      };
    };
  },
  routes: {
    'GET v1/leads/mark_as_lost/:status/:id': (call) => {
      mark('lost', call);
      return accepted('Lead updated successfully.');
    },
    'GET v1/leads/mark_as_junk/:status/:id': (call) => {
      try {
        mark('junk', call);
        return accepted('Lead updated successfully.');
      } catch (error) {
        // The one call that says "error" instead of "message".
        if (!(error instanceof Refusal)) throw error;
        // A refusal becomes an ordinary answer with status false, while other errors are thrown
        // on.
        return ok({ status: false, error: error.message });
      }
    },
    'POST v1/leads/convert_to_customer': (call) => {
      convert(call);
      return accepted('Lead converted to customer successfully.');
    },
    'POST v1/leads/add_activity': (call) => {
      const { leadid, activity } = call.body.values;
      const lead = named('leads', call, leadid);
      if (isEmpty(activity)) throw new Refusal('The activity field is required.');
      // Escaping comes first; the other way round, markup put in for the line breaks would be
      // escaped as well.
      log(call, 'leads', lead, String(lineBreaks(escaped(activity))));
      return accepted('Activity added successfully.');
    },
  },
};
