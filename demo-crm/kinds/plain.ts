import { day } from '../dates.ts';
import type { Dice } from '../dice.ts';
import type { Installation, Row } from '../installation.ts';
import type { Kind } from '../kind.ts';
import { COMPANIES, PEOPLE } from './names.ts';
import { client, numbered, times } from './seeds.ts';

const many = (
  count: number,
  make: (index: number, dice: Dice, crm: Installation) => Row,
): Kind => ({
  seed: (crm, dice) => numbered(times(count, (index) => make(index, dice, crm))),
});

const statusOf = (dice: Dice, crm: Installation, statuses: string) =>
  dice.pick(crm.rows(statuses))['id'];

/** Kinds that have no screens yet: only as much of each record as summaries and searches read. */
export const plain: Record<string, Kind> = {
  estimates: many(90, (index, dice) => ({
    number: `EST-${String(index + 1).padStart(6, '0')}`,
    date: day(-dice.between(0, 90)),
    clientid: client(dice),
    status: String(dice.between(1, 5)),
    total: dice.between(5000, 1200000) / 100,
  })),
  proposals: many(35, (index, dice) => ({
    subject: dice.pick(['New shop window', 'Yearly maintenance', 'Move to the new hall']),
    rel_type: 'customer',
    rel_id: client(dice),
    status: String(dice.between(1, 6)),
  })),
  credit_notes: many(12, (index, dice) => ({
    number: `CN-${String(index + 1).padStart(6, '0')}`,
    clientid: client(dice),
  })),
  subscriptions: many(30, (index, dice, crm) => ({
    name: `${dice.pick(['Maintenance', 'Hosting', 'Support'])} ${dice.pick(COMPANIES)}`,
    status: statusOf(dice, crm, 'subscription_statuses'),
  })),
  tasks: many(120, (index, dice, crm) => ({
    name: dice.pick(['Call back', 'Prepare the offer', 'Send samples', 'Check the delivery']),
    status: statusOf(dice, crm, 'task_statuses'),
    assigned: [dice.pick(crm.rows('staffs'))['staffid']],
  })),
  tickets: many(60, (index, dice, crm) => ({
    subject: dice.pick(['Delivery is late', 'Wrong invoice address', 'Question on the warranty']),
    status: statusOf(dice, crm, 'ticket_statuses'),
  })),
  leads: many(50, (index, dice, crm) => ({
    name: dice.pick(PEOPLE).join(' '),
    status: statusOf(dice, crm, 'lead_statuses'),
  })),
  expenses: many(80, (index, dice) => ({
    name: dice.pick(['Train to the fair', 'Printer paper', 'Lunch with a customer']),
    amount: dice.between(500, 80000) / 100,
    billable: dice.chance(0.4) ? 1 : 0,
    invoiceid: null,
  })),
};
