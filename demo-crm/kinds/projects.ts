import { day } from '../dates.ts';
import type { Kind } from '../kind.ts';
import { COMPANIES } from './names.ts';
import { client, numbered, times } from './seeds.ts';

const TASKS = ['Website', 'Refit', 'Catalogue', 'Fair stand', 'New signs', 'Web shop'];

/** What is no longer worked on. */
const OVER = ['4', '5'];

/** Has no screens yet: other records' editors pick from them. */
export const projects: Kind = {
  offers: ['search'],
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
