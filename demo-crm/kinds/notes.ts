import { moment, now, readDate } from '../dates.ts';
import { create, type Kind, page } from '../kind.ts';
import { isAbout, relation } from '../relations.ts';
import { anybody, numbered, recordsOf, times } from './seeds.ts';
import { signature } from './staffs.ts';

const OWNERS = [
  'customer',
  'staff',
  'lead',
  'invoice',
  'estimate',
  'proposal',
  'project',
  'ticket',
  'contracts',
];

const TEXTS = [
  'Prefers to be called in the morning.',
  'Agreed on <b>2 % discount</b> for payment within a week.',
  'Asked for the new catalogue.\nSend two copies.',
  'Back from holidays on the 14th',
  'The old address is still on the letterhead.\n\nCheck it before the next delivery.',
];

export const notes: Kind = {
  feature: 'notes',
  label: 'Note',
  offers: ['create', 'update', 'delete'],
  fields: { description: 'lines' },
  required: ['description'],
  fresh: (call) => {
    const { contacted_indicator, custom_contact_date } = call.body.values;
    return {
      ...relation(call),
      staffid: call.staff['staffid'],
      dateadded: now(),
      date_contacted:
        contacted_indicator === 'yes' ? readDate(call.crm, custom_contact_date, 'datetime') : null,
    };
  },
  seed: (crm, dice) =>
    numbered(
      recordsOf(crm, OWNERS).flatMap((owner) =>
        times(dice.pick([0, 0, 0, 1, 2, 4]), (index) => ({
          ...owner,
          description: dice.pick(TEXTS),
          staffid: anybody(dice),
          dateadded: moment(-index * 9 - dice.between(0, 8), dice.between(8, 17)),
          date_contacted:
            owner['rel_type'] === 'lead' && dice.chance(0.5) ? moment(-index * 9 - 9) : null,
        })),
      ),
    ),
  show:
    (crm) =>
    ({ staffid, ...row }) => ({ ...row, ...signature(crm, staffid) }),
  routes: {
    'GET v1/notes': (call) =>
      page('notes', notes, call, isAbout(call.query.get('rel_type'), call.query.get('rel_id'))),
    'POST v1/leads/add_note': (call) => create('notes', notes, call),
  },
};
