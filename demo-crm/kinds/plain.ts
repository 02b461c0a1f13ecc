import type { Dice } from '../dice.ts';
import { amount, sum } from '../figures.ts';
import type { Installation, Row } from '../installation.ts';
import type { Kind } from '../kind.ts';
import { client, numbered, times } from '../past/seeds.ts';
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

export const proposal_statuses = table(
  ['id', 'name', 'status_class'],
  [
    ['6', 'Draft', 'muted'],
    ['4', 'Sent', 'info'],
    ['1', 'Open', 'muted'],
    ['5', 'Revised', 'info'],
    ['2', 'Declined', 'danger'],
    ['3', 'Accepted', 'success'],
  ],
);

export const proposals = many(
  35,
  (index, dice) => ({
    subject: dice.pick(['New shop window', 'Yearly maintenance', 'Move to the new hall']),
    rel_type: 'customer',
    rel_id: client(dice),
    status: String(dice.between(1, 6)),
  }),
  {
    news: [
      [
        'not_proposal_assigned_to_you',
        'proposals/list_proposals/',
        'has given you the proposal *',
        true,
      ],
      ['not_customer_viewed_proposal', 'proposals/list_proposals/', 'The customer has opened *'],
    ],
  },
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
