/*
 * Deletes one record for each entry of THINGS through the screens of the app, and compares the CRM
 * before and after to see that nothing else went, save what belongs to the record. The table
 * supplies what differs: which rows qualify, which screen and tab list them, and what may vanish
 * alongside. Both snapshots are keyed by kind and id. Two further tests cover an estimate, for
 * which no deletion is offered, and an invoice whose deletion frees the estimate that it came
 * from.
 */
import { kinds, type Row } from '../demo-crm/installation.ts';
import type { Crm } from './support/crm.ts';
import { expect, maren, test } from './support/test.ts';

const MISTAKE = 'Entered by mistake';

/**
 * A kind that names no key of its own is keyed by 'id'. An unknown kind throws here, as its lookup
 * yields undefined.
 */
const keyOf = (kind: string): string => kinds[kind]!.key ?? 'id';

/** Every record that the CRM holds, by its kind and id. */
async function everythingIn(crm: Crm): Promise<Map<string, Row>> {
  const all = new Map<string, Row>();
  for (const kind of Object.keys(kinds)) {
    // Two kinds may use the same id, so the kind is part of the key: 'tickets 7' and 'contacts 7'
    // stay apart.
    for (const row of await crm.rows(kind)) all.set(`${kind} ${row[keyOf(kind)]}`, row);
  }
  return all;
}

interface Thing {
  kind: string;
  /** The field that its row shows. */
  text: string;
  /** Which of its kind are meant. */
  is?: (row: Row) => boolean;
  /** The screen that lists it. */
  at: (row: Row) => string;
  tab?: string;
  /** What is only there for its sake, and goes with it. */
  takes?: (other: Row, id: string) => boolean;
}

/** What is kept with a record of any kind, and names that by a word and an id. */
const on = (owners: string, word: string) => ({
  is: ({ rel_type }: Row) => rel_type === word,
  at: ({ rel_id }: Row) => `${owners}/view/${rel_id}`,
});
const atProject = ({ project_id }: Row) => `projects/view/${project_id}`;
const file = { kind: 'attachments', text: 'file_name' };
const template = { kind: 'templates', text: 'name', tab: 'Templates' };
const entry = { kind: 'activities', text: 'description', tab: 'Activity Log' };

const THINGS: Record<string, Thing> = {
  'a contact': {
    kind: 'contacts',
    text: 'lastname',
    // As a string, '0' would be truthy. Number makes it 0, so that contacts that are not primary
    // pass.
    is: ({ is_primary }) => !Number(is_primary),
    at: ({ userid }) => `customers/view/${userid}`,
    tab: 'Contacts',
  },
  'an expense': {
    kind: 'expenses',
    text: 'expense_name',
    is: ({ invoiceid }) => !invoiceid,
    at: () => 'expenses/list',
    takes: ({ rel_type, rel_id }, id) => rel_type === 'expense' && rel_id === id,
  },
  'a ticket': {
    kind: 'tickets',
    text: 'subject',
    at: () => 'tickets/list',
    takes: ({ ticketid, rel_type, rel_id }, id) =>
      ticketid === id || (rel_type === 'ticket' && rel_id === id),
  },
  'a milestone': { kind: 'milestones', text: 'name', at: atProject, tab: 'Milestones' },
  'a discussion': { kind: 'discussions', text: 'subject', at: atProject, tab: 'Discussions' },
  "a proposal's template": { ...template, ...on('proposals', 'proposals') },
  "a contract's template": { ...template, ...on('contracts', 'contracts') },
  "an entry of an invoice's log": { ...entry, ...on('invoices', 'invoice') },
  "an entry of an estimate's log": { ...entry, ...on('estimates', 'estimate') },
  "a task's comment": {
    kind: 'comments',
    text: 'content',
    ...on('tasks', 'task'),
    tab: 'Comments',
  },
  "a task's file": { ...file, ...on('tasks', 'task'), tab: 'Files' },
  "a contract's file": { ...file, ...on('contracts', 'contracts'), tab: 'Attachments' },
  "a proposal's file": { ...file, ...on('proposals', 'proposal') },
};

for (const [name, { kind, text, is = () => true, at, tab, takes }] of Object.entries(THINGS)) {
  test(`${name} is deleted, and nothing else`, async ({ app, page, crm }) => {
    // One that has a neighbour, with which it could be mixed up.
    const lists = Map.groupBy((await crm.rows(kind)).filter(is), at);
    // A list of two or more is needed for at(-2) to find a row that has another after it. Of five
    // rows, the fourth is taken.
    const list = [...lists.values()].findLast(({ length }) => length > 1)!;
    const thing = list.at(-2)!;
    const id = thing[keyOf(kind)];
    // The row is found on the screen by this text, so it has to be stored before the screen opens.
    await crm.change(kind, id, { [text]: MISTAKE });
    const before = await everythingIn(crm);
    await app.remember(crm, maren);
    await app.start(`/admin/${at(thing)}`);
    if (tab) await app.showTab(tab);

    const isLog = kind === 'activities';
    const rows = isLog ? page.locator('app-activity-list-card li') : app.row('');
    const row = rows.filter({ hasText: MISTAKE });
    if (isLog) await row.getByRole('button', { name: 'Delete' }).click();
    else await app.chooseBehind(row, 'Delete');
    await app.confirmDelete();
    await expect(row).toHaveCount(0);
    await expect(rows.first()).toBeVisible();

    const after = await everythingIn(crm);
    const own = `${kind} ${id}`;
    const gone = [...before.keys()].filter((record) => !after.has(record));
    // The record itself is kept in the list, and so is whatever vanished without belonging to it;
    // one key must remain. If expense 4 goes with its attachment 9, takes drops 'attachments 9'
    // and leaves 'expenses 4'. A lost 'tasks 3' would stay and fail the test. Without takes,
    // nothing else may go.
    expect(gone.filter((record) => record === own || !takes?.(before.get(record)!, id))).toEqual([
      own,
    ]);
  });
}

test('an estimate is deleted by nobody', async ({ app, page, crm }) => {
  await app.remember(crm, maren);
  await app.start('/admin/estimates/list');
  const row = app.row('EST-').filter({ hasNotText: 'Invoiced' }).first();
  expect(await app.behind(row)).toEqual(['Edit']);
  await row.click();
  await app.button('More').click();
  // Waits for the dialog to be filled, as a count of zero on the next line would also hold before
  // it opens.
  await expect(page.getByRole('dialog').getByRole('button', { name: 'Attach File' })).toBeVisible();
  await expect(page.getByRole('dialog').getByRole('button', { name: 'Delete' })).toHaveCount(0);
});

test('what an invoice was made of can be billed again once that is deleted beside it', async ({
  app,
  crm,
}) => {
  const { id, clientid, estimate_number } = (await crm.rows('estimates')).find(
    ({ invoiceid }) => !invoiceid,
  )!;
  await crm.does(maren, 'GET', `estimates/convert_to_invoice/${id}/0`);
  const { invoice_number } = (await crm.rows('invoices'))[0]!;
  await app.remember(crm, maren);
  await app.start(`/admin/customers/view/${clientid}`);
  await app.showTab('Estimates');
  // The tab is shown once while the estimate is still billed, so the later visit has to bring a
  // changed state.
  await expect(app.row(estimate_number)).toBeVisible();
  await app.showTab('Invoices');
  await app.deleteRow(app.row(invoice_number));
  await expect(app.row(invoice_number)).toHaveCount(0);
  await app.showTab('Estimates');
  await app.row(estimate_number).filter({ hasNotText: 'Invoiced' }).click();
  await expect(app.button('Create')).toBeVisible();
});
