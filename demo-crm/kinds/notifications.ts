import { moment } from '../dice.ts';
import type { Kind } from '../kind.ts';

const TEXTS: [link: string | null, text: string][] = [
  ['invoices/list_invoices/12', 'Invoice INV-000012 is overdue'],
  ['#taskid=7', 'You have been assigned a task: Prepare the spring catalogue'],
  ['#leadid=4', 'A lead was assigned to you'],
  ['proposals/list_proposals/3', 'A customer commented on your proposal'],
  ['payments/payment/5', 'A new payment was recorded'],
  ['estimates/list_estimates/9', 'An estimate was accepted'],
  [null, 'Your password was changed'],
];

export const notifications: Kind = {
  seed: (crm) =>
    crm.rows('staffs').flatMap(({ staffid }, person) =>
      TEXTS.map(([link, formatted_description], index) => ({
        id: String(person * TEXTS.length + index + 1),
        touserid: staffid,
        link,
        formatted_description,
        isread: person > 0 && index > 1 ? 1 : 0,
        date: moment(-index, 15 - index),
      })),
    ),
};
