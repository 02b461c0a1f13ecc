/*
 * Checks what the app leaves out when a right is missing or the state of a record forbids a step.
 * The tests about deleting give one person every right but one, look up a record that has
 * something to delete, and compare the buttons that remain. The others run with an account whose
 * rights are left alone and choose or change records in the CRM instead, so that only the record
 * can be the reason for what is shown.
 */
import type { Row } from '../demo-crm/installation.ts';
import type { App } from './support/app.ts';
import type { Crm } from './support/crm.ts';
import { expect, jonas, maren, test } from './support/test.ts';

/** He gets every right but one, so that no other can stand in for it. */
async function mayAllButDelete(app: App, crm: Crm, denied: string): Promise<void> {
  // The features are taken from the rights this person already has in the CRM. One that is not
  // listed there gets no right at all here, not even to view.
  const { permissions: viewing } = (await crm.rows('staffs')).find(
    ({ staffid }) => staffid === jonas.staffid,
  )!;
  // With 'invoices' denied, invoices keep view, create and edit, while each other feature gets all
  // four.
  const permissions = (viewing as Row[])
    .flatMap(({ feature }) =>
      ['view', 'create', 'edit', 'delete'].map((capability) => ({ feature, capability })),
    )
    .filter(({ feature, capability }) => feature !== denied || capability !== 'delete');
  await crm.change('staffs', jonas.staffid, { permissions });
  await app.remember(crm, jonas);
}

/** The id of a record of which there is something to delete. */
type Owner = (crm: Crm) => Promise<string>;

/**
 * having('reminders', 'invoice') gives the rel_id of the first reminder that belongs to an
 * invoice. Without such a row the lookup throws, and the test fails before it opens a page.
 */
const having =
  (kind: string, word: string): Owner =>
  async (crm) =>
    (await crm.rows(kind)).find(({ rel_type }) => rel_type === word)!['rel_id'];
const planned: Owner = async (crm) => (await crm.rows('milestones'))[0]!['project_id'];
const timed: Owner = async (crm) => (await crm.rows('timesheets'))[0]!['task_id'];
/**
 * The project's tab needs a timesheet to show, so the way leads from the timesheets to their
 * tasks, and from the first of those that belongs to a project to its id.
 */
const workedOn: Owner = async (crm) => {
  const tasks = (await crm.rows('timesheets')).map(({ task_id }) => task_id);
  return (await crm.rows('tasks')).find(
    ({ id, rel_type }) => rel_type === 'project' && tasks.includes(id),
  )!['rel_id'];
};

const ROWS: [name: string, right: string, kind: string, owner: Owner, tab: string][] = [
  ['a reminder', 'reminders', 'invoices', having('reminders', 'invoice'), 'Reminders'],
  ['a milestone', 'milestones', 'projects', planned, 'Milestones'],
  ["a task's timesheet", 'tasks', 'tasks', timed, 'Timesheet'],
  ["a project's timesheet", 'tasks', 'projects', workedOn, 'Timesheets'],
  ["a task's comment", 'comments', 'tasks', having('comments', 'task'), 'Comments'],
];

for (const [name, right, kind, owner, tab] of ROWS) {
  test(`who may not delete ${right} can only edit ${name}`, async ({ app, page, crm }) => {
    await mayAllButDelete(app, crm, right);
    await app.start(`/admin/${kind}/view/${await owner(crm)}`);
    await app.showTab(tab);
    // The first tab has rows of its own.
    await expect(page.locator('app-plate')).toBeHidden();
    // The buttons are read once and not polled, so the first tab has to be gone before this line.
    expect(await app.behind(app.row('').first())).toEqual(['Edit']);
  });
}

test('who may not delete invoices can only read their log', async ({ app, page, crm }) => {
  await mayAllButDelete(app, crm, 'invoices');
  await app.start(`/admin/invoices/view/${await having('activities', 'invoice')(crm)}`);
  await app.showTab('Activity Log');
  const entries = page.locator('app-activity-list-card li');
  // A list that has not loaded has no buttons either, so an entry must be seen before they are
  // counted.
  await expect(entries.first()).toBeVisible();
  await expect(entries.getByRole('button')).toHaveCount(0);
});

test.describe("a customer's currency", () => {
  const DOCUMENTS = ['invoices', 'estimates', 'credit_notes'];

  for (const kind of DOCUMENTS) {
    test(`is settled by the first of their ${kind}`, async ({ app, page, crm }) => {
      const documents = await Promise.all(DOCUMENTS.map((kind) => crm.rows(kind)));
      // The customer must have no document of any of the three kinds, or the currency would be
      // settled before the test begins.
      const served = new Set(documents.flat().map(({ clientid }) => clientid));
      const { userid, company } = (await crm.rows('customers')).find(
        ({ userid }) => !served.has(userid),
      )!;
      const currency = page.getByRole('button', { name: 'Currency' });
      // The company's name shows that the form has been filled. Before that, the state of the
      // currency button would prove nothing.
      const edit = async () => {
        await app.start(`/admin/customers/edit/${userid}`);
        await expect(page.getByLabel('Company')).toHaveValue(company);
      };
      await app.remember(crm, maren);
      await edit();
      await expect(currency).toBeEnabled();

      const [document] = await crm.rows(kind);
      await crm.change(kind, document!['id'], { clientid: userid });
      await edit();
      await expect(currency).toBeDisabled();
    });
  }
});

/**
 * Each condition rules out the other, so either use has to be enough by itself.
 */
const USES: [use: string, is: (note: Row) => boolean][] = [
  ['went to an invoice', ({ applied, refunds }) => applied.length && !refunds.length],
  ['was paid back', ({ applied, refunds }) => refunds.length && !applied.length],
];

for (const [use, is] of USES) {
  test(`a credit note of which some ${use} can't be made void`, async ({ app, page, crm }) => {
    const OPEN = '1';
    const note = (await crm.rows('credit_notes')).find((row) => row['status'] === OPEN && is(row))!;
    await app.remember(crm, maren);
    await app.start(`/admin/credit_notes/view/${note['id']}`);
    await expect(app.status).toHaveText('Open');
    await app.button('More').click();
    const offered = page.locator('ion-action-sheet button');
    // The list is compared as a whole and in order, so one more button, such as one for making the
    // note void, fails the test.
    await expect(offered).toHaveText(['Refund', 'Attach File', 'Delete', 'Cancel']);
  });
}
