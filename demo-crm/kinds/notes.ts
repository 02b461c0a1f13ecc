/*
 * Keeps the notes written on other records, such as leads. A note stores which record it belongs
 * to, and the list is fetched by that type and id. Leads have their own path for adding one, which
 * goes through the same create.
 */
import { pageOn } from '../answers.ts';
import { now, readDate } from '../dates.ts';
import type { Kind } from '../kind.ts';
import { anybody, since, talkedOf, times } from '../past/seeds.ts';
import { signature } from '../people.ts';
import { create } from '../protocol.ts';
import { relation } from '../relations.ts';

export const notes: Kind = {
  feature: 'notes',
  label: 'Note',
  offers: ['create', 'update', 'delete'],
  fields: { description: 'lines' },
  required: ['description'],
  fresh: (call) => {
    // A contact date counts only with contacted_indicator 'yes'; otherwise null is stored, even if
    // a date was sent.
    const { contacted_indicator, custom_contact_date } = call.body.values;
    return {
      ...relation(call),
      staffid: call.staff['staffid'],
      dateadded: now(),
      date_contacted:
        contacted_indicator === 'yes' ? readDate(call.crm, custom_contact_date, 'datetime') : null,
    };
  },
  seed: (crm) =>
    talkedOf(crm, 'notes', (texts, dice, record) =>
      times(dice.pick([0, 0, 0, 1, 2, 4]), () => ({
        description: dice.pick(texts),
        staffid: anybody(dice),
        dateadded: since(record, dice),
        date_contacted: null,
      })),
    ),
  show:
    (crm) =>
    ({ staffid, ...row }) => ({ ...row, ...signature(crm, staffid) }),
  routes: {
    'GET v1/notes': (call) =>
      pageOn(call, 'notes', call.query.get('rel_type'), call.query.get('rel_id')),
    'POST v1/leads/add_note': (call) => create('notes', call),
  },
};
