import { day } from '../dates.ts';
import { perStatus } from '../figures.ts';
import type { Kind } from '../kind.ts';
import { COMPANIES } from '../past/names.ts';
import { client, numbered, times } from '../past/seeds.ts';
import { table } from '../table.ts';

const TASKS = ['Website', 'Refit', 'Catalogue', 'Fair stand', 'New signs', 'Web shop'];

/** What is no longer worked on. */
const OVER = ['4', '5'];

export const project_statuses = table(
  ['id', 'name', 'color'],
  [
    ['1', 'Not Started', '#989898'],
    ['2', 'In Progress', '#03a9f4'],
    ['3', 'On Hold', '#ff6f00'],
    ['5', 'Finished', '#16a34a'],
    ['4', 'Cancelled', '#84c529'],
  ],
);

/** Has no screens yet: other records' editors pick from them. */
export const projects: Kind = {
  offers: ['search'],
  summary: perStatus('projects', 'project_statuses'),
  search: ['name'],
  filters: {
    active: (wanted) => (row) => OVER.includes(row['status']) !== (String(wanted) === '1'),
  },
  seed: (crm, dice) => {
    const customers = crm.byId('customers');
    return numbered(
      times(COMPANIES.length + 10, (index) => {
        const start = dice.between(-400, -5);
        const clientid = index < COMPANIES.length ? String(index + 1) : client(dice);
        return {
          name: `${dice.pick(TASKS)} ${customers.get(clientid)!['company']}`,
          clientid,
          status: dice.pick(crm.rows('project_statuses'))['id'],
          start_date: day(start),
          deadline: day(start + dice.between(20, 200)),
        };
      }),
    );
  },
};
