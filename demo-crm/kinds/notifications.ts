import { hoursAgo, timeAgo } from '../dates.ts';
import { escaped } from '../fields.ts';
import { Refusal } from '../http.ts';
import { accepted, type Kind, named } from '../kind.ts';
import { fullName, titleOf } from './names.ts';
import { anybody, numbered, times } from './seeds.ts';
import { photoOf } from './staffs.ts';

/** For each member of the staff. */
const COUNT = 40;

/** The text key of what has happened, where it leads, what it is about ("*") and whether a colleague did it. */
const NEWS: [key: string, link: string, kind: string, text: string, isByStaff?: boolean][] = [
  [
    'not_customer_viewed_invoice',
    'invoices/list_invoices/',
    'invoices',
    'The customer has opened *',
  ],
  ['not_invoice_payment_recorded', 'payments/payment/', 'payments', 'Payment * has arrived'],
  ['not_assigned_lead_to_you', '#leadid=', 'leads', 'has given you the lead *', true],
  ['not_task_assigned_to_you', '#taskid=', 'tasks', 'has given you the task *', true],
  [
    'not_customer_viewed_estimate',
    'estimates/list_estimates/',
    'estimates',
    'The customer has opened *',
  ],
  [
    'not_proposal_assigned_to_you',
    'proposals/list_proposals/',
    'proposals',
    'has given you the proposal *',
    true,
  ],
  ['not_note_on_invoice', 'invoices/invoice/', 'invoices', 'has written a note on *', true],
  [
    'not_customer_viewed_proposal',
    'proposals/list_proposals/',
    'proposals',
    'The customer has opened *',
  ],
];

/** Leads nowhere. */
const PASSWORD = {
  link: null,
  description: 'not_password_changed',
  text: 'Your password was changed',
  fromuserid: null,
};

export const notifications: Kind = {
  label: 'Notification',
  offers: ['search', 'read'],
  searchPath: 'v1/notifications/',
  isPrivate: true,
  isOwn: (row, { staffid }) => row['touserid'] === staffid,
  seed: (crm, dice) =>
    numbered(
      crm.rows('staffs').flatMap(({ staffid }, person) =>
        times(COUNT, (index) => {
          const [description, place, kind, text, isByStaff] = dice.pick(NEWS);
          const record = dice.pick(crm.rows(kind).slice(-30));
          const name = `<b>${escaped(titleOf(record))}</b>`;
          const news = {
            link: place + record['id'],
            description,
            text: text.replace('*', () => name),
            fromuserid: isByStaff ? anybody(dice) : null,
          };
          return {
            touserid: staffid,
            ...(index % 13 === 5 ? PASSWORD : news),
            isread: index < (person ? 2 : 7) ? 0 : 1,
            date: hoursAgo(index * index * 2 + 1),
          };
        }),
      ),
    ),
  show: (crm) => {
    const staff = crm.byId('staffs');
    return ({ text, fromuserid, date, isread, ...row }) => {
      const sender = staff.get(fromuserid);
      return {
        ...row,
        isread: Number(row['id']) % 2 ? isread : String(isread),
        from_fullname: sender ? fullName(sender) : '',
        profile_image: sender ? photoOf(crm, sender) : '',
        formatted_description: text,
        date: timeAgo(date),
      };
    };
  },
  routes: {
    /** A phone that wants to hear of them. */
    'POST v1/notifications': () => accepted('Device registered successfully.'),
    'GET v1/notifications/mark_all_as_read': ({ crm, staff }) => {
      for (const row of crm.rows('notifications')) {
        if (row['touserid'] === staff['staffid']) row['isread'] = 1;
      }
      return accepted('All notifications are read.');
    },
    'GET v1/notifications/mark_as/:id/:status': (call) => {
      const status = call.params['status']!;
      if (!['0', '1'].includes(status)) throw new Refusal('The status can only be 1 or 0.');
      named('notifications', notifications, call)['isread'] = Number(status);
      return accepted('Notification updated successfully.');
    },
  },
};
