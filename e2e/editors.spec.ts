import type { Row } from '../demo-crm/installation.ts';
import { expect, maren, test } from './support/test.ts';

/** What a record says, however the CRM writes down that there is nothing. */
const contentOf = (record: Row | undefined): Row =>
  JSON.parse(
    JSON.stringify(record, (field, value: unknown) => {
      const isNothing = ['', '0', 0, null].includes(value as string) || String(value) === '';
      // When it comes again is counted from the day on which it was saved.
      if (isNothing || field === 'next_date') return undefined;
      return typeof value === 'object' ? value : String(value).replaceAll('\r\n', '\n');
    }),
  );

/** The few records between which each field is filled in once, and empty once, if it ever is. */
function varied(records: Row[]): Row[] {
  const seen = new Set<string>();
  const tells = (record: Row) => {
    const content = contentOf(record);
    return Object.keys(record).map((field) => `${field} ${field in content}`);
  };
  const news = (record: Row) => tells(record).filter((each) => !seen.has(each)).length;
  const chosen: Row[] = [];
  for (;;) {
    const next = records.reduce((best, record) => (news(record) > news(best) ? record : best));
    if (!news(next)) return chosen;
    chosen.push(next);
    for (const each of tells(next)) seen.add(each);
  }
}

const KINDS = {
  tasks: 'id',
  projects: 'id',
  leads: 'id',
  expenses: 'expenseid',
  contracts: 'id',
  tickets: 'ticketid',
  customers: 'userid',
  staffs: 'staffid',
};

for (const [kind, key] of Object.entries(KINDS)) {
  test(`${kind} stay as they are when somebody saves them untouched`, async ({ app, crm }) => {
    await app.remember(crm, maren);
    for (const record of varied(await crm.rows(kind))) {
      await app.start(`/admin/${kind}/edit/${record[key]}`);
      await app.button('Update').click();
      await expect(app.button('Update')).toHaveCount(0);
      const saved = (await crm.rows(kind)).find((row) => row[key] === record[key]);
      expect(contentOf(saved)).toEqual(contentOf(record));
    }
  });
}
