/*
 * Keeps reminders that staff set on other records. The record comes from the call through
 * relation, not from the fields sent, so the body cannot choose it. take checks the person to be
 * reminded, and show adds that person's signature to the row.
 */
import { pageOn } from '../answers.ts';
import { moment } from '../dates.ts';
import { Refusal } from '../http.ts';
import type { Kind } from '../kind.ts';
import { anybody, talkedOf, times } from '../past/seeds.ts';
import { signature } from '../people.ts';
import { relation } from '../relations.ts';

export const reminders: Kind = {
  feature: 'reminders',
  label: 'Reminder',
  offers: ['create', 'update', 'delete'],
  fields: {
    date: 'datetime',
    staff: 'text',
    description: 'lines',
    notify_by_email: 'flag',
  },
  required: ['date', 'staff', 'description'],
  search: ['description'],
  // A new reminder has not been notified about yet.
  fresh: (call) => ({ ...relation(call), isnotified: 0 }),
  take: ({ staff }, _, { crm }) => {
    if (!crm.find('staffs', staff)) throw new Refusal(`There is no staff number ${staff}.`);
  },
  seed: (crm) =>
    talkedOf(crm, 'reminders', (texts, dice, { id }) => {
      // The first record of each kind has more than a page of them.
      const count = id === '1' ? 23 : dice.pick([0, 0, 0, 1, 2, 3]);
      // For the other records three of the six faces are 0, so about half of them get no reminder.
      return times(count, () => {
        // The sign of days settles isnotified below: a past reminder was notified, one for today
        // or later was not. The flag is a number or a text by chance.
        const days = dice.between(-20, 40);
        return {
          date: moment(days, dice.between(8, 17), dice.pick([0, 30])),
          staff: anybody(dice),
          description: dice.pick(texts),
          notify_by_email: '0',
          isnotified: days < 0 ? dice.pick([1, '1']) : dice.pick([0, '0']),
        };
      });
    }),
  show: (crm) => (row) => ({ ...row, ...signature(crm, row['staff']) }),
  routes: {
    'GET v1/reminders/:id/:rel_type/search': (call) =>
      pageOn(call, 'reminders', call.params['rel_type']),
  },
};
