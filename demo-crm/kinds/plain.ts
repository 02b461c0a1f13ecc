import type { Dice } from '../dice.ts';
import { amount, perStatus, sum } from '../figures.ts';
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
  seed: (crm, dice) => numbered(times(count, (index) => make(index, dice, crm))),
  ...rest,
});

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

export const expense_categories = table(
  ['id', 'name'],
  [
    ['1', 'Travel'],
    ['2', 'Office supplies'],
    ['3', 'Software'],
    ['4', 'Meals'],
  ],
  'v1/common/expense_category',
);

export const expenses = many(
  80,
  (index, dice) => ({
    name: dice.pick(['Train to the fair', 'Printer paper', 'Lunch with a customer']),
    amount: dice.between(500, 80000) / 100,
    billable: dice.chance(0.4) ? 1 : 0,
    invoiceid: null,
  }),
  {
    summary: ({ crm }) => {
      const total = (test: (row: Row) => unknown) => ({
        total: amount(crm, sum(crm.rows('expenses').filter(test), 'amount')),
      });
      return {
        all: total(() => true),
        billable: total((row) => row['billable']),
        non_billable: total((row) => !row['billable']),
        unbilled: total((row) => row['billable'] && !row['invoiceid']),
        billed: total((row) => row['invoiceid']),
      };
    },
  },
);
