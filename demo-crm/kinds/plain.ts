import { day, Dice, moment } from '../dice.ts';
import type { Installation, Row } from '../installation.ts';
import type { Kind } from '../kind.ts';
import { COMPANIES, PEOPLE } from './names.ts';

const many = (
  count: number,
  make: (index: number, dice: Dice, crm: Installation) => Row,
): Kind => ({
  seed: (crm, dice) =>
    Array.from({ length: count }, (_, index) => ({
      id: String(index + 1),
      ...make(index, dice, crm),
    })),
});

const statusOf = (dice: Dice, crm: Installation, statuses: string) =>
  dice.pick(crm.rows(statuses))['id'];

/** Kinds that have no screens yet: only as much of each record as summaries and searches read. */
export const plain: Record<string, Kind> = {
  customers: {
    ...many(COMPANIES.length, (index, dice) => ({
      userid: String(index + 1),
      company: COMPANIES[index],
      active: dice.chance(0.9) ? '1' : '0',
    })),
    key: 'userid',
  },
  contacts: many(PEOPLE.length, (index, dice) => ({
    name: PEOPLE[index]!.join(' '),
    active: dice.chance(0.9) ? '1' : '0',
    last_login: dice.chance(0.7) ? moment(-dice.between(0, 20)) : null,
  })),
  invoices: many(240, (index, dice) => {
    const total = dice.between(2000, 900000) / 100;
    const status = dice.pick(['1', '2', '2', '2', '3', '4', '6']);
    const share = { '2': 0, '3': 0.5 }[status] ?? 1;
    return {
      number: `INV-${String(index + 1).padStart(6, '0')}`,
      date: day(-dice.between(0, 300)),
      status,
      total,
      total_left_to_pay: total * share,
    };
  }),
  estimates: many(90, (index, dice) => ({
    number: `EST-${String(index + 1).padStart(6, '0')}`,
    status: String(dice.between(1, 5)),
    total: dice.between(5000, 1200000) / 100,
  })),
  credit_notes: many(12, (index) => ({ number: `CN-${String(index + 1).padStart(6, '0')}` })),
  subscriptions: many(30, (index, dice, crm) => ({
    name: `${dice.pick(['Maintenance', 'Hosting', 'Support'])} ${dice.pick(COMPANIES)}`,
    status: statusOf(dice, crm, 'subscription_statuses'),
  })),
  projects: many(40, (index, dice, crm) => ({
    name: `${dice.pick(['Website', 'Refit', 'Catalogue', 'Fair stand'])} ${dice.pick(COMPANIES)}`,
    status: statusOf(dice, crm, 'project_statuses'),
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
