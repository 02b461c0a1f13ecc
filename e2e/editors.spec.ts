import type { Row } from '../demo-crm/installation.ts';
import { goOn } from './support/app.ts';
import { expect, maren, test } from './support/test.ts';

/**
 * What a record says, however the CRM writes down that there is nothing. The lines of a document are always sent
 * as new ones.
 */
const contentOf = (record: Row | undefined): Row =>
  JSON.parse(
    JSON.stringify(record, (field, value: unknown) => {
      if (field === 'items') return (value as Row[]).map((line) => ({ ...line, id: undefined }));
      const isNothing = ['', '0', 0, null].includes(value as string) || String(value) === '';
      // When it comes again is counted from the day on which it was saved.
      if (isNothing || field === 'next_date') return undefined;
      return typeof value === 'object' ? value : String(value).replaceAll('\r\n', '\n');
    }),
  );

/** A field with more different values than this holds something of its own in each record. */
const CHOICES = 6;

/**
 * The few records between which each field is filled in once and empty once, if it ever is, and each choice is
 * made once.
 */
function varied(records: Row[]): Row[] {
  const isChoice = (field: string) =>
    new Set(records.map((record) => JSON.stringify(record[field]))).size <= CHOICES;
  const choices = new Set(Object.keys(records[0]!).filter(isChoice));
  const seen = new Set<string>();
  const tells = (record: Row) => {
    const content = contentOf(record);
    return Object.keys(record).map((field) =>
      JSON.stringify([field, choices.has(field) ? content[field] : field in content]),
    );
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

/** Each with the field of its id, and where it is edited, if not under its own name. */
const KINDS: [kind: string, key: string, address?: string][] = [
  ['tasks', 'id'],
  ['projects', 'id'],
  ['leads', 'id'],
  ['expenses', 'expenseid'],
  ['contracts', 'id'],
  ['tickets', 'ticketid'],
  ['customers', 'userid'],
  ['staffs', 'staffid'],
  ['invoices', 'id'],
  ['estimates', 'id'],
  ['credit_notes', 'id'],
  ['proposals', 'id'],
  ['subscriptions', 'id'],
  ['payments', 'id'],
  ['items', 'id', 'invoice_items'],
];

/** As PHP sends a record that has no rows in it, and of its customer no more than their name. */
function bare(record: Row): Row {
  const isRow = (value: unknown) => typeof value === 'object';
  const hasRows = (value: unknown) => Array.isArray(value) && value.every(isRow);
  const fields = Object.entries(record).map(([field, value]) => [field, !hasRows(value) && value]);
  const { client } = record;
  const named = client && { clientid: client.userid, company: client.company, client: false };
  return { ...Object.fromEntries(fields), ...named };
}

test('records open and can be changed, though PHP says `false` where it has found nothing', async ({
  app,
  page,
  crm,
}) => {
  await app.remember(crm, maren);
  await app.start('/admin/tasks/list');
  // Items have no screen to be read on.
  for (const [kind, key] of KINDS.filter(([, , address]) => !address)) {
    const [{ [key]: id } = {}] = await crm.rows(kind);
    const path = `${kind === 'invoices' ? 'v2' : 'v1'}/${kind}/${id}`;
    const json = bare(await crm.does(maren, 'GET', `../${path}`));
    await crm.trouble({ on: path, method: 'GET', json });
    const read = page.waitForResponse((answer) => answer.url().endsWith(path));
    await goOn(page, `/admin/${kind}/view/${id}`);
    await read;
    await expect(page.locator('.veil')).toHaveCount(0);
    await goOn(page, `/admin/${kind}/edit/${id}`);
    await expect(app.button('Update')).toBeEnabled();
  }
});

for (const [kind, key, address = kind] of KINDS) {
  test(`${kind} stay as they are when somebody saves them untouched`, async ({
    app,
    page,
    crm,
  }) => {
    await crm.writeGermanDates();
    await app.remember(crm, maren);
    await app.start(`/admin/${address}/list`);
    await app.row('').first().waitFor();
    for (const record of varied(await crm.rows(kind))) {
      await goOn(page, `/admin/${address}/edit/${record[key]}`);
      await app.button('Update').click();
      await expect(app.button('Update')).toHaveCount(0);
      const saved = (await crm.rows(kind)).find((row) => row[key] === record[key]);
      expect(contentOf(saved)).toEqual(contentOf(record));
    }
  });
}

test('a project can be taken off whatever was written for one', async ({ app, page, crm }) => {
  await app.remember(crm, maren);
  await app.start();
  for (const [kind, key] of KINDS) {
    // A ticket gets its project at the desk, as does a subscription that runs.
    const isFree = (row: Row) =>
      Number(row['project_id']) && kind !== 'tickets' && !row['subscribed'];
    const record = (await crm.rows(kind)).find(isFree);
    if (!record) continue;
    await goOn(page, `/admin/${kind}/edit/${record[key]}`);
    await page.getByRole('button', { name: /^Projects? #/ }).click();
    await app.button('Clear').click();
    await app.button('Update').click();
    await expect(app.button('Update')).toHaveCount(0);
    const saved = (await crm.rows(kind)).find((row) => row[key] === record[key])!;
    expect(Number(saved['project_id']), kind).toBe(0);
  }
});
