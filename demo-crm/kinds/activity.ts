/*
 * Makes up and serves the logs of invoices, estimates and leads. One factory builds the seed and
 * the display for the types it is given, and the two kinds spread its result and add their own
 * routes, each narrowed to a single record. New sales entries are put at the head of the same list
 * that the seed fills.
 */
import { daysSince, moment, now, timeAgo } from '../dates.ts';
import type { Installation, Row } from '../installation.ts';
import { type Kind, page } from '../kind.ts';
import { isAbout } from '../relations.ts';
import { fullName } from './names.ts';
import { anybody, numbered, recordsOf } from './seeds.ts';
import { signature } from './staffs.ts';

/** What has happened to a record, the latest first. Nobody in particular did what has no name. */
const HISTORY: Record<string, [description: string, isByStaff?: boolean][]> = {
  invoice: [
    ['The customer has opened the invoice'],
    ['sent the invoice to <b>the main contact</b>', true],
    ['created the invoice', true],
  ],
  estimate: [
    ['changed the status to <b>Sent</b>', true],
    ['created the estimate', true],
  ],
  lead: [
    ['changed the status to <b>Contacted</b>', true],
    ['assigned the lead to <a href="#">Tobias Achterberg</a>', true],
    ['The lead came in through the web form'],
  ],
};

const history = (...types: string[]): Kind => ({
  seed: (crm, dice) =>
    numbered(
      recordsOf(crm, types).flatMap((owner) => {
        // The lookup has to succeed, as recordsOf has just named this record.
        const { date, sent } = crm.find(owner['rel_type'], owner['rel_id'])!;
        // The age is that of the oldest event. A record without a date gets one by dice.
        const age = date ? daysSince(date) : dice.between(10, 40);
        // What nobody has sent has only been written.
        const events = HISTORY[owner['rel_type']]!.slice(sent === '0' ? -1 : 0);
        return events.map(([description, isByStaff], index) => {
          // Events stand latest first, so the turn counts backwards and the oldest has turn 0.
          // With three events and an age of 10, the turns 2, 1, 0 land on the days -6, -8 and -10.
          // With an age of 1 the first two are both capped at day 0, and the second argument, 10
          // against 9, still keeps them in order.
          const turn = events.length - 1 - index;
          return {
            ...owner,
            description,
            staffid: isByStaff ? anybody(dice) : null,
            date: moment(Math.min(0, turn * 2 - age), 8 + turn),
          };
        });
      }),
    ),
  show:
    (crm) =>
    ({ id, description, date, staffid }) => {
      // What is left of the signature without the picture is the name in parts, which fullName
      // joins.
      const { profile_url, ...name } = signature(crm, staffid);
      return { id, description, time_ago: timeAgo(date), full_name: fullName(name), profile_url };
    },
});

/** Invoices and estimates share a log. */
export const sales_activities: Kind = {
  ...history('invoice', 'estimate'),
  feature: 'invoices',
  label: 'Activity',
  offers: ['delete'],
  deletePath: 'v1/misc/delete_sale_activity',
  routes: {
    'GET v1/invoices/activity/:id': (call) =>
      page('sales_activities', sales_activities, call, isAbout('invoice', call.params['id'])),
    'GET v1/estimates/activity/:id': (call) =>
      page('sales_activities', sales_activities, call, isAbout('estimate', call.params['id'])),
  },
};

/** Leads have a log of their own, with ids of its own. */
export const lead_activities: Kind = {
  ...history('lead'),
  feature: 'leads',
  offers: [],
  routes: {
    'GET v1/leads/activity/:id': (call) =>
      page('lead_activities', lead_activities, call, isAbout('lead', call.params['id'])),
  },
};

export function logSale(crm: Installation, staff: Row, about: Row, description: string): void {
  const entry = { ...about, description, staffid: staff['staffid'], date: now() };
  // The entry is spread after the id, so "about" must carry just the link to the record: an id in
  // it would replace the new one.
  crm.rows('sales_activities').unshift({ id: crm.nextId('sales_activities'), ...entry });
}
