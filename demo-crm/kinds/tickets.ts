/*
 * Keeps support tickets, the replies to them, and the short lists of statuses, priorities and
 * services that they point to. What is sent for a ticket passes through take, which settles
 * whether it is a contact's or a stranger's before it checks addresses and references. Staff
 * answer through reply, which adds to ticket_replies and may move the ticket to another status.
 * For reading, show joins a ticket with its contact, customer, replies and files, so that a screen
 * needs one row only.
 */
import { now, timeAgo } from '../dates.ts';
import { isEmpty } from '../fields.ts';
import { perStatus } from '../figures.ts';
import { attach, filesFor } from '../files.ts';
import { Refusal } from '../http.ts';
import type { Installation, Row } from '../installation.ts';
import { type Call, type Kind, ok } from '../kind.ts';
import { pastReplies, pastTickets } from '../past/tickets.ts';
import { fullName, signature } from '../people.ts';
import { type Column, fieldOf, listOf } from '../query.ts';
import { aboutRow, checkReferences } from '../relations.ts';
import { table } from '../table.ts';
import { filesIn, pictureOf } from '../uploads.ts';

/**
 * Tickets store these ids as text, and show expects to find the one that a ticket names. The route
 * gives the id out as ticketstatusid and leaves the colour away. It stands after the spread, so it
 * would replace any routes that came out of table().
 */
export const ticket_statuses: Kind = {
  ...table(
    ['id', 'name', 'color'],
    [
      ['1', 'Open', '#ff2d42'],
      ['2', 'In progress', '#22c55e'],
      ['3', 'Answered', '#2563eb'],
      ['4', 'On Hold', '#64748b'],
      ['5', 'Closed', '#03a9f4'],
    ],
  ),
  routes: {
    'GET v1/tickets/statuses': ({ crm }) =>
      ok(crm.rows('ticket_statuses').map(({ id, name }) => ({ ticketstatusid: id, name }))),
  },
};

export const ticket_priorities = table(
  ['priorityid', 'name'],
  [
    ['1', 'Low'],
    ['2', 'Medium'],
    ['3', 'High'],
    ['4', 'Urgent'],
  ],
  'v1/tickets/priorities',
);

export const ticket_services = table(
  ['serviceid', 'name'],
  [
    ['1', 'Delivery'],
    ['2', 'Billing'],
    ['3', 'Repairs'],
    ['4', 'Web shop'],
  ],
  'v1/tickets/services',
);

/**
 * Rows come in through the ticket's add_reply action and go when beforeDelete clears up after
 * their ticket.
 */
export const ticket_replies: Kind = { offers: [], seed: pastReplies };

/** Who a ticket is from: a contact, or somebody whose name was typed in. */
const submitter: Column = (crm) => {
  const contacts = crm.byId('contacts');
  // A contactid that finds nobody, like the '0' that take stores, leads to the typed name. It is
  // passed on as a first name so that fullName can write both.
  return ({ contactid, name }) => fullName(contacts.get(contactid) ?? { firstname: name });
};

/** How a letter is signed, whoever wrote it. */
function author(crm: Installation, admin: unknown, contact: Row | undefined, name: string): Row {
  // A filled admin means that staff wrote the letter; contact and name then play no part.
  if (admin) {
    const { full_name, profile_url } = signature(crm, admin);
    return { submitter: full_name, from_name: full_name, profile_image: profile_url };
  }
  // A picture can only be there if the contact is, which is what contact! below relies on.
  const picture = contact?.['profile_image'];
  return {
    submitter: name,
    from_name: name,
    profile_image: picture ? pictureOf(crm, 'contacts', contact!['id'], picture) : null,
  };
}

/** A file as screens preview it. */
const previewed = (crm: Installation, { id, file_name, filetype, ...file }: Row): Row => ({
  id,
  file_name,
  filetype,
  is_image: filetype.startsWith('image/'),
  mime_class: `mime mime-${filetype.split('/').pop()}`,
  src: `${crm.address}/uploads/files/${file['attachment_key']}`,
});

/** The record's screen shows a row of a list as it is, so that rows bring their thread along. */
function show(crm: Installation): (row: Row) => Row {
  // These lookups are made once for a whole list and shared by its rows. The replies are grouped
  // at this moment, so a letter added later needs a new call of show to appear.
  const [contacts, customers] = [crm.byId('contacts'), crm.byId('customers')];
  const replies = Map.groupBy(crm.rows('ticket_replies'), ({ ticketid }) => ticketid);
  const files = filesFor(crm, 'tickets');
  const nameIn = (table: string, id: unknown) => crm.find(table, id)?.['name'] ?? '';
  const order_by = crm.settings['ticket_replies_order'] ?? 'asc';

  // The comparison is strict: undefined asks for the files of the ticket itself, which have no
  // reply_id, and an id asks for those that came with that reply.
  const filesWith = (own: Row[], reply: unknown) =>
    own.filter(({ reply_id }) => reply_id === reply).map((file) => previewed(crm, file));

  // The typed name and address are taken out here because the answer uses "email" for the
  // contact's own address. They go out as from_name and ticket_email instead.
  return ({ name, email, ...ticket }) => {
    const contact = contacts.get(ticket['contactid']);
    const { firstname = '', lastname = '' } = contact ?? {};
    const status = crm.find('ticket_statuses', ticket['status'])!;
    const own = files(ticket);
    // Dates are compared as text, and any order but 'asc' turns the result round. toSorted makes a
    // copy, so the grouped rows keep their order.
    const thread = (replies.get(ticket['ticketid']) ?? []).toSorted(
      (a, b) => a['date'].localeCompare(b['date']) * (order_by === 'asc' ? 1 : -1),
    );
    // The newest letter is the last one when the order is 'asc' and the first one otherwise.
    // Without replies this is null, and so is lastreply_time_ago.
    const last = thread.at(order_by === 'asc' ? -1 : 0)?.['date'] ?? null;
    const from = contact ? fullName(contact) : name;
    return {
      ...ticket,
      firstname,
      lastname,
      user_firstname: firstname,
      user_lastname: lastname,
      email: contact?.['email'] ?? null,
      company: customers.get(ticket['userid'])?.['company'] ?? null,
      from_name: name,
      ticket_email: email,
      profile_image: author(crm, ticket['admin'], contact, from)['profile_image'],
      department_name: nameIn('departments', ticket['department']),
      service_name: nameIn('ticket_services', ticket['service']),
      priority_name: nameIn('ticket_priorities', ticket['priority']),
      status_name: status['name'],
      statuscolor: status['color'],
      assigned_name: signature(crm, ticket['assigned'])['full_name'],
      lastreply: last,
      lastreply_time_ago: last && timeAgo(last),
      attachments: filesWith(own, undefined),
      ticket_replies: {
        order_by,
        data: thread.map((reply) => ({
          ...reply,
          ...author(crm, reply['admin'], contact, from),
          attachments: filesWith(own, reply['id']),
        })),
      },
    };
  };
}

/** Several addresses stand between commas. */
function checkAddresses(sent: unknown): void {
  if (isEmpty(sent)) return;
  const wrong = String(sent)
    .split(',')
    .find((address) => !/^[^\s@]+@[^\s@]+\.[^\s@]+$/.test(address.trim()));
  if (wrong !== undefined) throw new Refusal(`"${wrong.trim()}" is no email address.`);
}

/**
 * A ticket is a contact's, or somebody's whose name and address come instead. Whose contact it is has to be
 * sent along: nobody looks that up.
 */
function take(row: Row, sent: Row, call: Call): void {
  const { crm } = call;
  // A contact is meant if one is sent, or if no name is. An update that sends neither therefore
  // looks up the contact the row already has, and if there is none, the row's own name and address
  // must do.
  const isForContact = !isEmpty(sent['contactid']) || isEmpty(sent['name']);
  const contact = isForContact && crm.find('contacts', row['contactid']);
  if (contact) {
    // Each branch empties the other side, so that a ticket which changes hands never keeps both a
    // contact and a typed name.
    Object.assign(row, { name: null, email: null });
  } else if (isEmpty(row['name']) || isEmpty(row['email'])) {
    throw new Refusal('Choose a contact, or enter a name and an email address.');
  } else {
    Object.assign(row, { contactid: '0', userid: '0' });
  }
  checkAddresses(row['email']);
  checkAddresses(row['cc']);
  // This also catches a priority that was sent empty, which the default in fresh does not.
  row['priority'] ||= '2';
  checkReferences(crm, row, {
    department: 'departments',
    priority: 'ticket_priorities',
    service: 'ticket_services',
    assigned: 'staffs',
  });
  // Files come last, so that a ticket refused by the checks above has attached nothing.
  const files = filesIn(call);
  if (files.length) attach(call, aboutRow(crm, 'tickets', row), files);
}

const statusIn = (crm: Installation, id: unknown): Row => {
  const status = crm.find('ticket_statuses', id);
  if (!status) throw new Refusal('Status not found');
  return status;
};

/**
 * Everything that can be refused by the checks on message, addresses and status comes before the
 * first change, so a refused reply leaves the ticket, its thread and its files as they were.
 */
function reply(ticket: Row, call: Call): string {
  const { crm, staff, body } = call;
  const { message, status, email, cc } = body.values;
  if (isEmpty(message)) throw new Refusal('The message field is required.');
  checkAddresses(email);
  checkAddresses(cc);
  // Without a status the ticket keeps the one it has.
  const next = isEmpty(status) ? ticket['status'] : statusIn(crm, status)['id'];
  const { ticketid } = ticket;
  // The id is drawn before the letter exists because the files have to carry it as their reply_id.
  const id = crm.nextId('ticket_replies');
  const files = filesIn(call);
  if (files.length) attach(call, { ...aboutRow(crm, 'tickets', ticket), reply_id: id }, files);
  // With admin filled, author signs the letter as staff and not as the contact.
  const letter = { id, ticketid, message: String(message), date: now(), admin: staff['staffid'] };
  crm.rows('ticket_replies').push(letter);
  ticket['status'] = next;
  return 'Reply added successfully.';
}

export const tickets: Kind = {
  key: 'ticketid',
  feature: 'tickets',
  label: 'Ticket',
  fieldto: 'tickets',
  customFields: {
    60: ['input', 'Serial number'],
    61: ['select', 'Warranty', 'Yes, No, Unknown'],
  },
  // A ticket counts as own for whoever is in admin, which fresh fills with its maker, and for
  // whoever it is assigned to.
  isOwn: ({ admin, assigned }, { staffid }) => [admin, assigned].includes(staffid),
  fields: {
    subject: 'text',
    name: 'text',
    contactid: 'text',
    userid: 'text',
    email: 'text',
    department: 'text',
    cc: 'text',
    assigned: 'text',
    priority: 'text',
    service: 'text',
    message: 'text',
    project_id: 'text',
    tags: 'text',
  },
  required: ['subject', 'department'],
  search: ['ticketid', 'subject', 'tags', submitter, fieldOf('customers', 'userid', 'company')],
  filters: { clientid: (wanted) => (row) => listOf(wanted).includes(row['userid']) },
  sorts: {
    contact_full_name: submitter,
    department_name: fieldOf('departments', 'department', 'name'),
    service_name: fieldOf('ticket_services', 'service', 'name'),
  },
  fresh: ({ staff }) => ({ status: '1', priority: '2', date: now(), admin: staff['staffid'] }),
  take,
  // Replies know their ticket by its number only, so they would stay behind without this.
  beforeDelete: ({ ticketid }, { crm }) =>
    crm.remove('ticket_replies', (row) => row['ticketid'] === ticketid),
  seed: pastTickets,
  show,
  summary: perStatus('tickets', 'ticket_statuses'),
  files: { folder: 'ticket', key: 'id', path: 'v1/tickets/files' },
  actions: {
    'GET mark_action_status/:status/:id': (ticket, { crm, params }) => {
      // An unknown status throws here, before the ticket is touched.
      const status = statusIn(crm, params['status']);
      ticket['status'] = status['id'];
      return `The ticket is ${status['name']} now.`;
    },
    'POST add_reply/:id': reply,
  },
  talk: {
    notes: ['Second time this month.', 'Very patient.\nA voucher would be kind.'],
    reminders: ['Ask whether it works', 'Write before the weekend'],
    tasks: ['Send the spare part', 'Call the haulier', 'Look at it on site'],
    files: ['Delivery note.pdf', 'Photos.pdf'],
  },
  news: [['not_assigned_ticket_to_you', 'tickets/ticket/', 'has given you the ticket *', true]],
};
