/*
 * Answers of the CRM are held back here while the user moves on, and are then let through to see
 * what they do to the screen that is open by that time. The order is the same throughout: `hold`
 * is set up before the step that sends the request, `arrived` shows that the request is out, the
 * user leaves, and `release` or `app.receive` brings the answer. Set up later, a hold could miss
 * its request. The checks ask two things: that the late answer still shows in lists and records,
 * and that it neither navigates nor touches what is being written.
 */
import type { Locator } from '@playwright/test';
import type { App } from './support/app.ts';
import type { Crm, HeldAnswer } from './support/crm.ts';
import { expect, maren, test } from './support/test.ts';

/** On a slow line, people go on before the CRM has answered. */

/** What is written while an editor saves would be lost with it. */
async function takesNothing(field: Locator): Promise<void> {
  // The check alone would pass for a field that nobody has touched. Trying to focus it first means
  // that only a field that refuses gets through.
  await field.focus();
  await expect(field).not.toBeFocused();
}

/** Saves a new expense, and leaves the answer to the test. */
async function saveParking(app: App, crm: Crm): Promise<HeldAnswer> {
  await app.chooseInMenu('Expenses');
  await app.button('New Expense').click();
  await app.page.getByLabel('Name').fill('Parking');
  await app.page.getByLabel('Amount').fill('12');
  await app.pick('Expense Category', 'Material');
  // Set between the last choice and Save, so that it is in place when the expense is sent.
  const expense = await crm.hold('expenses');
  await app.button('Save').click();
  // Whoever calls this may leave the editor at once: the expense is on its way by then, and still
  // unanswered.
  await expense.arrived;
  return expense;
}

test('who leaves an editor that still saves goes on undisturbed', async ({ app, page, crm }) => {
  await app.startAs(maren, crm);
  const expense = await saveParking(app, crm);
  await takesNothing(page.getByLabel('Amount'));
  await app.button('Back').click();
  // The second editor has the same fields as the first, so an answer that lands in the wrong one
  // would show as a changed Name.
  await app.button('New Expense').click();
  await page.getByLabel('Name').fill('Petrol');
  // The list hears of it, also when it can't be read.
  const next = (await crm.rows('expenses')).length + 1;
  // The new id is taken to be the number of rows plus one: with 30 expenses, reading
  // `v1/expenses/31` fails. That needs ids without gaps, and it has to be set before the release,
  // after which the app may read the record.
  await crm.trouble({ on: `v1/expenses/${next}`, method: 'GET', status: 500 });
  await expense.release();
  await expect(app.toast('Expense added successfully.')).toBeVisible();
  await expect(page.getByLabel('Name')).toHaveValue('Petrol');
  await app.button('Back').click();
  await expect(app.row('Parking')).toBeVisible();
});

test('a record shows what was saved over it, though nobody waited for that', async ({
  app,
  page,
  crm,
}) => {
  // Status '1' is what the screen calls Unpaid further down. The last such invoice is taken, and
  // the test needs at least one.
  const invoice = (await crm.rows('invoices')).findLast(({ status }) => status === '1')!;
  await app.startAs(maren, crm);
  await app.start(`/admin/invoices/view/${invoice['id']}`);
  await app.button('Payment').click();
  await app.choose('Payment Mode', 'Bank');
  const payment = await crm.hold('payments');
  await app.button('Save').click();
  await payment.arrived;
  await takesNothing(page.getByLabel('Amount Received'));
  await app.onTop(app.button('Back')).click();
  // The editor has to be gone and the invoice still unpaid before the release. Otherwise Paid
  // could stem from something other than the late answer.
  await expect(page.getByLabel('Amount Received')).toHaveCount(0);
  await expect(app.status).toHaveText('Unpaid');
  await payment.release();
  await expect(app.status).toHaveText('Paid');

  // The same for an editor, which would otherwise open the record that it has saved.
  await app.start(`/admin/customers/view/${invoice['clientid']}`);
  await app.showTab('Estimates');
  await app.button('New Estimate').click();
  await page.getByLabel('Item', { exact: true }).fill('Coffee tasting');
  await page.getByLabel('Rate').fill('19.99');
  await app.button('Add').click();
  const estimate = await crm.hold('estimates');
  await app.button('Save').click();
  await estimate.arrived;
  // Adding the item can leave more than one Rate field, hence the last.
  await takesNothing(page.getByLabel('Rate').last());
  await app.onTop(app.button('Back')).click();
  await expect(page.getByLabel('Rate')).toHaveCount(0);
  await estimate.release();
  // One item at 19.99 makes the total by which the row is found.
  await expect(app.row('$19.99')).toBeVisible();
});

test('who leaves a record that is being deleted is not called back', async ({ app, page, crm }) => {
  await app.startAs(maren, crm);
  const [contract] = await crm.rows('contracts');
  await app.start(`/admin/contracts/view/${contract!['id']}`);
  await app.chooseFrom('More', 'Delete');
  // Choosing Delete only opens the question. The request goes out with the confirmation, so there
  // is still time to hold it.
  const deletion = await crm.hold('contracts');
  await app.confirmDelete();
  await deletion.arrived;
  await app.button('Back').click();
  await app.chooseInMenu('Leads');
  await app.button('New Lead').click();
  await page.getByLabel('* Name').fill('Ada Quill');
  // The deletion is answered in the middle of writing a lead. If it still led back to the
  // contracts, the form and its name would be gone.
  await app.receive(deletion);
  await expect(page.getByLabel('* Name')).toHaveValue('Ada Quill');
});

test('a copy that comes late leaves alone what somebody writes by then', async ({
  app,
  page,
  crm,
}) => {
  await app.startAs(maren, crm);
  await app.chooseInMenu('Projects');
  await app.row('#').first().click();
  await app.chooseFrom('More', 'Copy Project');
  const copying = await crm.hold('projects/copy');
  await app.button('Copy Project').click();
  await copying.arrived;
  await app.onTop(app.button('Back')).click();
  // Noted once the copy form is closed, so it is the address of the project itself. A late answer
  // that opened the copy would change it.
  const address = page.url();
  await app.button('New Task').click();
  await page.getByLabel('Subject').fill('Sand the door');
  await app.receive(copying);
  await expect(page.getByLabel('Subject')).toHaveValue('Sand the door');
  await expect(page).toHaveURL(address);
});

test('who follows a notification while an editor saves stays with it, and finds the saved record below', async ({
  app,
  page,
  crm,
  phone,
}) => {
  await app.startAs(maren, crm);
  const expense = await saveParking(app, crm);
  // What is written now would not be sent.
  await expect(page.locator('form')).toHaveAttribute('inert');

  const invoice = (await crm.rows('invoices')).at(-1)!;
  // The notification carries a path in the CRM's own form, such as `invoices/invoice/12`, from
  // which the app has to find its View Invoice screen.
  const action_url = `invoices/invoice/${invoice['id']}`;
  await phone.tapNotification({ domain: crm.address, identifier: crm.name, action_url });
  await app.isAt('View Invoice');
  await app.receive(expense);
  await expect(app.toast('Expense added successfully.')).toBeVisible();
  await app.isAt('View Invoice');
  // The saved record has taken the editor's place beneath the invoice: one step back shows the
  // expense, the next one the list, and the form doesn't come up again.
  await phone.goBack();
  await app.isAt('View Expense');
  await expect(page.getByText('Parking').filter({ visible: true })).toBeVisible();
  await phone.goBack();
  await app.isAt('Expenses');
  await expect(app.row('Parking')).toHaveCount(1);
});

test('an editor that was left before its record came tells nothing of its old state', async ({
  app,
  crm,
}) => {
  const lead = (await crm.rows('leads')).at(-1);
  // Read before the change below, to be served later as an answer that is out of date.
  const old = await crm.does(maren, 'GET', `leads/${lead!['id']}`);
  await app.remember(crm, maren);
  await app.start('/admin/leads/list');
  const row = app.row(lead!['name']).first();
  const reading = await crm.hold(`v1/leads/${lead!['id']}`, { json: old });
  await app.chooseBehind(row, 'Edit');
  await reading.arrived;
  await app.button('Back').click();
  await app.isAt('Leads');
  // Changed in the CRM while the old reading is still out, so the list learns the new name first
  // and the old one arrives after it.
  await crm.change('leads', lead!['id'], { name: 'Ada Quill' });
  await app.pullDown();
  await expect(app.row('Ada Quill')).toBeVisible();
  await app.receive(reading);
  await expect(app.row('Ada Quill')).toBeVisible();
});

test('a copy that nobody waited for stands in the list', async ({ app, crm }) => {
  await app.startAs(maren, crm);
  await app.chooseInMenu('Estimates');
  const rows = app.row('EST-');
  await expect(rows).toHaveCount(20);
  await rows.nth(2).click();
  const copy = await crm.hold('estimates/copy');
  await app.chooseFrom('More', 'Copy Estimate');
  await copy.arrived;
  await app.button('Back').click();
  await app.receive(copy);
  // Compared as numbers, since as text '99' would come after '100'. The copy has the highest
  // number, so with 58, 59 and 60 stored the first row must show 60.
  const stored = (await crm.rows('estimates')).map(({ number }) => Number(number));
  await expect(rows.first()).toContainText(String(Math.max(...stored)));
});

test('what was added before the first answer stays when that comes', async ({ app, page, crm }) => {
  await app.remember(crm, maren);
  await app.start('/admin/projects/view/2');
  // The held answer says that there are no files. Taken at its word, it would remove the plan that
  // was added in the meantime.
  const files = await crm.hold('projects/files', { method: 'GET', json: [] });
  await app.showTab('Files');
  await files.arrived;
  const plan = { name: 'Plan.pdf', mimeType: 'application/pdf', buffer: Buffer.from('x') };
  await page.locator('input[type=file]').setInputFiles(plan);
  await expect(app.row('Plan.pdf')).toBeVisible();
  await app.receive(files);
  await expect(app.row('Plan.pdf')).toBeVisible();

  // Chromium's cache holds a question back while the same one is on its way. Other phones don't.
  await page.route('**/leads/activity/**', (request) => request.continue());
  await app.start('/admin/leads/view/2');
  const log = await crm.hold('leads/activity', { json: [] });
  await app.showTab('Activity Logs');
  await log.arrived;
  await app.button('Entry Activity').click();
  await page.getByRole('textbox').fill('Called them back');
  await app.button('Save').click();
  await expect(page.getByText('Called them back')).toHaveCount(1);
  await app.receive(log);
  // Exactly one, before and after: the empty log must not wipe the entry, nor may it end up there
  // twice.
  await expect(page.getByText('Called them back')).toHaveCount(1);
});
