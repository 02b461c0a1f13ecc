/*
 * Gives each member of staff a private to-do list, with a route of its own for ticking things off.
 * A new entry belongs to whoever makes the call, and isOwn compares that same staffid later.
 */
import { now } from '../dates.ts';
import { accepted, type Kind, named, switchIn } from '../kind.ts';
import { times } from '../past/seeds.ts';

const TEXTS = [
  'Call the joiner about the delivery',
  'Go through the overdue invoices\nand write to the three largest',
  'Book the stand for the spring fair',
  'Ask Priya for the new price list',
  'Order paper for the printer',
  'Send the birthday cards',
  'Tidy up the sample room',
];

/** Everybody's own list of what to do. */
export const todos: Kind = {
  key: 'todoid',
  label: 'To-do',
  path: 'v1/todo',
  offers: ['create', 'update', 'delete'],
  isPrivate: true,
  isOwn: (row, { staffid }) => row['staffid'] === staffid,
  fields: { description: 'lines' },
  required: ['description'],
  fresh: ({ staff }) => ({ staffid: staff['staffid'], finished: '0', dateadded: now() }),
  // The first four texts stay open and the later ones are finished: somebody with six has four
  // open and two done. Ids are given after the lists are joined, so they run on from one person to
  // the next.
  seed: (crm, dice) =>
    crm
      .rows('staffs')
      .flatMap(({ staffid }) =>
        times(dice.between(4, TEXTS.length), (index) => ({ staffid, index })),
      )
      .map(({ staffid, index }, place) => ({
        todoid: String(place + 1),
        staffid,
        description: TEXTS[index as number],
        finished: index > 3 ? '1' : '0',
        dateadded: now(),
      })),
  routes: {
    'GET v1/todo/change_todo_status/:id/:status': (call) => {
      named('todos', call)['finished'] = switchIn(call);
      return accepted('To-do updated successfully.');
    },
  },
};
