/*
 * Makes simple sample records for kinds that need little more than a number of rows. A maker
 * function builds each row from its index and the dice, and numbered is applied to the result.
 * Tickets use this and add a summary by status.
 */
import type { Dice } from '../dice.ts';
import { perStatus } from '../figures.ts';
import type { Installation, Row } from '../installation.ts';
import type { Kind } from '../kind.ts';
import { numbered, times } from '../past/seeds.ts';
import { table } from '../table.ts';

/** Kinds that have no screens yet: only as much of each record as summaries and searches read. */
const many = (
  count: number,
  make: (index: number, dice: Dice, crm: Installation) => Row,
  rest: Kind = {},
): Kind => ({
  offers: [],
  // What is passed as rest is spread last, so it can replace the defaults.
  seed: (crm, dice) => numbered(times(count, (index) => make(index, dice, crm))),
  ...rest,
});

/**
 * Picks from rows already stored, so the statuses have to be seeded before the records that use
 * them.
 */
const statusOf = (dice: Dice, crm: Installation, statuses: string) =>
  dice.pick(crm.rows(statuses))['id'];

export const ticket_statuses = table(
  ['id', 'name', 'color'],
  [
    ['1', 'Open', '#ff2d42'],
    ['2', 'In progress', '#22c55e'],
    ['3', 'Answered', '#2563eb'],
    ['4', 'On Hold', '#64748b'],
    ['5', 'Closed', '#03a9f4'],
  ],
);

export const tickets = many(
  60,
  (index, dice, crm) => ({
    subject: dice.pick(['Delivery is late', 'Wrong invoice address', 'Question on the warranty']),
    status: statusOf(dice, crm, 'ticket_statuses'),
  }),
  { summary: perStatus('tickets', 'ticket_statuses') },
);
