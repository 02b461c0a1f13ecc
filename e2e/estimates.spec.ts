/*
 * Follows estimates through the app: writing, accepting and billing one, copying it, turning its
 * lines into the tasks of a project, and listing them by status. Most tests pick a fitting row
 * straight from the CRM, act on the screen, and then compare what is shown with what is stored.
 * Others make the CRM refuse, delay or alter an answer, to see what the app does with it. Rows are
 * read again after each step that changes them, since a row in hand does not follow the CRM.
 */
import type { Row } from '../demo-crm/installation.ts';
import type { App } from './support/app.ts';
import type { Crm } from './support/crm.ts';
import { expect, jonas, maren, priya, test, tobias } from './support/test.ts';

const EURO = '2';
const SENT = '2';
const ACCEPTED = '4';

/**
 * Gives the first match. If no estimate fits, the result is undefined in spite of its type, and
 * the test fails where it first uses the row.
 */
const estimateThat = async (crm: Crm, isMeant: (estimate: Row) => unknown): Promise<Row> =>
  (await crm.rows('estimates')).find(isMeant)!;

const isSent = ({ status }: Row) => status === SENT;

async function open(app: App, { id, estimate_number }: Row): Promise<void> {
  await app.start(`/admin/estimates/view/${id}`);
  // The number in the heading tells that this very estimate is shown, so the steps that follow
  // cannot act on a screen that is still loading.
  await expect(app.page.getByRole('heading', { name: estimate_number })).toBeVisible();
}

test('an offer is written, accepted and billed', async ({ app, page, crm }) => {
  await crm.writeGermanDates();
  // Far down in the list: only a search finds them.
  const customer = (await crm.rows('customers')).findLast(
    (row) => row['default_currency'] === EURO && row['active'] === '1' && row['billing_city'],
  )!;
  // Wants a rate with a fraction, a unit and a tax, so that none of them can get lost unseen. A
  // rate of '12.50' passes, while '80.00' is the whole number 80 and does not.
  const item = (await crm.rows('items')).find(
    ({ rate, unit, tax }) => !Number.isInteger(Number(rate)) && unit && Number(tax),
  )!;

  await app.startAs(maren, crm);
  await app.chooseInMenu('Estimates');
  await app.button('New Estimate').click();
  await app.pick('Customer', customer['company']);
  await page.getByLabel('+ Add a tag').fill('fair, urgent');
  await page.getByLabel('Reference #').fill('RFQ-7');
  await app.choose('Status', 'Sent');
  await app.choose('Discount Type', 'Before Tax');
  await app.button('Save').click();
  // The refusal must leave the form as it was, because the test goes on filling in the same one.
  await expect(app.toast('Please add at least one item to create the estimate')).toBeVisible();
  await app.pick('Add Item', item['description']);
  await page.getByLabel('Qty').fill('3');
  await app.button('Add').click();
  // Without exact, the label would also match that of the field 'Discount Type'.
  await page.getByLabel('Discount', { exact: true }).fill('10');
  // Remembered from the editor before the save, to be compared with the total that the stored
  // estimate shows afterwards.
  const total = await page.locator('app-totals-card .total dd').innerText();
  await app.button('Save').click();
  await app.isAt('View estimate');
  await expect(app.status).toHaveText('Sent');
  const { name, taxrate } = (await crm.rows('taxes')).find(({ id }) => id === item['tax'])!;
  await expect(page.locator('app-document-totals')).toContainText(`${name} (${taxrate}%)`);
  await expect(page.locator('app-document-totals')).toContainText(total);

  const written = await estimateThat(crm, ({ reference_no }) => reference_no === 'RFQ-7');
  // Names just the fields that matter here, but the list of items must have exactly one line. The
  // tags were typed as 'fair, urgent' and are stored without the space.
  expect(written).toMatchObject({
    clientid: customer['userid'],
    currency: EURO,
    billing_city: customer['billing_city'],
    status: SENT,
    tags: 'fair,urgent',
    items: [{ rate: item['rate'], unit: item['unit'], qty: '3' }],
  });

  await app.button('Back').click();
  const row = app.row(written['estimate_number']);
  await expect(row).toContainText(customer['company']);
  expect(await app.behind(row)).toEqual(['Edit']);
  await row.click();

  await app.chooseFrom('More', 'Mark as Accepted');
  await expect(app.status).toHaveText('Accepted');
  await app.showTab('Activity Log');
  // The latest entry comes first, and a list given here also fixes the count: an entry too many
  // would fail.
  await expect(page.locator('app-activity-tab li')).toHaveText([
    /marked the estimate as Accepted/,
    /created the estimate/,
  ]);
  await app.showTab('Estimate');
  await app.chooseFrom('Create', 'Create Invoice');
  await app.isAt('Edit Invoice');
  // Read anew, as the row fetched above dates from before the billing and knows no invoice.
  const { invoiceid } = await estimateThat(crm, ({ id }) => id === written['id']);
  const invoice = (await crm.rows('invoices')).find(({ id }) => id === invoiceid)!;
  await expect(page.getByLabel('Invoice Number')).toHaveValue(invoice['number']);

  await page.goBack();
  await app.isAt('View estimate');
  await expect(app.button('Create')).toBeHidden();
  await app.button('More').click();
  // Proves that the menu is open. Only then does it mean something that no entry for marking is
  // found in it.
  await expect(app.button('Copy Estimate')).toBeVisible();
  await expect(page.getByRole('button', { name: 'Mark as' })).toHaveCount(0);
  await app.button('Cancel').click();
  await app.button(invoice['invoice_number']).click();
  await app.isAt('View Invoice');
});

test('what the CRM refuses or nobody answers leaves the estimate as it is', async ({
  app,
  crm,
  network,
}) => {
  await app.remember(crm, maren);
  const estimate = await estimateThat(crm, isSent);
  await open(app, estimate);
  const refusals = [
    ['More', 'Mark as Declined', 'mark_action_status'],
    ['More', 'Copy Estimate', 'estimates/copy'],
    ['PDF', 'View PDF', 'estimates/pdf'],
    ['Create', 'Create Invoice and Save as Draft', 'convert_to_invoice'],
  ] as const;
  for (const [menu, entry, call] of refusals) {
    // Refuses a single call, so the next entry meets a CRM that answers again. The text names the
    // entry, which keeps a toast left over from the previous round from being taken for this one.
    await crm.trouble({ on: call, refusal: `Not today: ${entry}`, times: 1 });
    await app.chooseFrom(menu, entry);
    await expect(app.toast(`Not today: ${entry}`)).toBeVisible();
    await app.isAt('View estimate');
    await expect(app.status).toHaveText('Sent');
  }
  await network.goAway();
  await app.chooseFrom('Create', 'Create Invoice');
  await expect(app.toast('No internet connection available.')).toBeVisible();
  await expect(app.button('Create')).toBeVisible();
  // The whole row is compared, so neither the refused calls nor the one made offline may have
  // touched any field of it.
  expect(await crm.rows('estimates')).toContainEqual(estimate);
});

test('an estimate that was billed but not read anew is not billed again', async ({
  app,
  page,
  crm,
}) => {
  await app.remember(crm, maren);
  const estimate = await estimateThat(crm, isSent);
  await open(app, estimate);
  const billing = await crm.hold('convert_to_invoice');
  await app.chooseFrom('Create', 'Create Invoice and Save as Draft');
  // The order matters from here on. The estimate must have opened and the billing must be under
  // way before reading it starts to fail; set up earlier, the failure would have hit the opening
  // itself.
  await billing.arrived;
  await crm.trouble({ on: `v1/estimates/${estimate['id']}`, status: 500 });
  await billing.release();
  await app.isAt('Edit Invoice');
  await expect(page.getByLabel('Invoice Number')).toHaveValue('DRAFT');
  await page.goBack();
  await app.isAt('View estimate');
  // Reading the estimate fails by now, so the app has to know from the billing itself that there
  // is nothing left to bill.
  await expect(app.button('Create')).toBeHidden();

  // Its invoice has taken a number, which the next one must not get.
  const numbers = (await crm.rows('invoices')).map(({ number }) => Number(number));
  await app.button('Back').click();
  await app.chooseInMenu('Invoices');
  await app.button('New Invoice').click();
  // One above the highest number in the CRM, filled up to six digits: after 41 comes '000042'. The
  // invoice made above is among the numbers, although its editor shows 'DRAFT'.
  await expect(page.getByLabel('Invoice Number')).toHaveValue(
    String(Math.max(...numbers) + 1).padStart(6, '0'),
  );
});

test("a customer's estimate is copied, and the copy stays among theirs", async ({
  app,
  page,
  crm,
}) => {
  await app.remember(crm, maren);
  const { clientid, estimate_number } = await estimateThat(crm, ({ invoiceid }) => invoiceid);
  await app.start(`/admin/customers/view/${clientid}`);
  await page.getByRole('tab', { name: 'Estimates' }).click();
  await expect(app.row(estimate_number).getByText('Invoiced')).toBeVisible();
  await app.row(estimate_number).click();
  await app.chooseFrom('More', 'Copy Estimate');
  // The field is filled once the copy has been made. Reading the rows before that could take
  // another estimate for the copy, which is expected at the front.
  await expect(page.getByLabel('Estimate Number')).not.toHaveValue('');
  const copy = (await crm.rows('estimates'))[0]!;
  await expect(page.getByLabel('Estimate Number')).toHaveValue(copy['number']);
  await app.button('Update').click();
  const over = page.locator('ion-modal');
  await expect(over.getByRole('heading', { name: copy['estimate_number'] })).toBeVisible();
  // The customer's screen lies beneath the modal and may have such a button as well, so the last
  // one is meant.
  await app.button('Back').last().click();
  await expect(app.row(copy['estimate_number'])).toBeVisible();
  // The copy has taken the next number.
  await app.button('New Estimate').click();
  await expect(page.getByLabel('Estimate Number')).toHaveValue(
    String(Number(copy['number']) + 1).padStart(6, '0'),
  );
});

test('the ticked lines of an estimate become the tasks of a project', async ({
  app,
  page,
  crm,
}) => {
  await app.remember(crm, maren);
  // Three lines are the least that will do: one that is kept as it is, one that is left out and
  // one that goes to somebody else.
  const estimate = await estimateThat(
    crm,
    ({ project_id, items }) => !Number(project_id) && items.length > 2,
  );
  await open(app, estimate);
  // The settings, which also tell the version of the CRM, bring this way of writing dates.
  await expect(page.getByText(/^\d\d-\d\d-\d{4}$/).first()).toBeVisible();
  await app.chooseFrom('More', 'Convert to Project');
  await page.getByLabel('Project Name').fill('Refit');
  await app.choose('Billing Type', 'Fixed Rate');
  const lines = page.locator('.card.line');
  // Counting starts at 0, so this takes the tick off the second line, and the third one gets
  // another member below.
  await lines.nth(1).getByRole('checkbox').click();
  await lines.nth(2).getByRole('button', { name: 'Assign Members' }).click();
  await page.getByRole('radio', { name: priya.name }).click();
  await app.button('Save').click();
  await expect(page.getByRole('heading', { name: 'Refit' })).toBeVisible();
  await app.button('Back').last().click();
  await app.isAt('View estimate');
  await app.button('More').click();
  await expect(app.button('Copy Estimate')).toBeVisible();
  await expect(app.button('Convert to Project')).toBeHidden();
  const [project] = await crm.rows('projects');
  const tasks = (await crm.rows('tasks')).filter(
    ({ rel_type, rel_id }) => rel_type === 'project' && rel_id === project!['id'],
  );
  const people = await crm.rows('task_assignees');
  const teamOf = ({ id }: Row) =>
    people.filter(({ taskid }) => taskid === id).map(({ staffid }) => staffid);
  // Leaves out the second description, whose line was unticked, and gathers all from the fourth
  // on.
  const [first, , third, ...others] = (estimate['items'] as Row[]).map(
    (line) => line['description'],
  );
  // The tasks come latest first and are turned round to follow the lines. Of lines A, B, C and D,
  // the result is A for maren, C for priya and D for maren: whoever converts gets the lines for
  // which nobody else was chosen.
  expect(tasks.toReversed().map((task) => [task['name'], ...teamOf(task)])).toEqual([
    [first, maren.staffid],
    [third, priya.staffid],
    ...others.map((name) => [name, maren.staffid]),
  ]);
});

test('who may only look bills, converts, copies and marks nothing', async ({ app, page, crm }) => {
  await app.remember(crm, jonas);
  // Sent and without a project, this estimate would offer all these actions to maren, so their
  // absence is due to who is looking.
  await open(app, await estimateThat(crm, (row) => isSent(row) && !Number(row['project_id'])));
  // The settings, which also tell the version of the CRM, bring this way of writing dates.
  await expect(page.getByText(/^\d\d-\d\d-\d{4}$/).first()).toBeVisible();
  await expect(app.button('Create')).toBeHidden();
  await app.button('More').click();
  await expect(page.locator('ion-action-sheet button')).toHaveText([
    'View estimate',
    'Attach File',
    'Cancel',
  ]);
});

test('an estimate whose row lacks the rest is read before it is shown', async ({
  app,
  page,
  crm,
}) => {
  await app.remember(crm, maren);
  const { id, estimate_number, date, status, total, items } = await estimateThat(crm, isSent);
  // Has no items, which the table of lines needs. They can only come from reading the estimate by
  // itself once its row is tapped.
  const row = { id, estimate_number, date, status, total, company: 'Somebody' };
  await crm.trouble({ on: 'estimates/search', json: [row] });
  await app.start('/admin/estimates/list');
  await app.row(estimate_number).click();
  const [{ description, qty, rate }] = items;
  const line = page.locator('app-lines-table tbody tr').first();
  await expect(line).toContainText(description);
  // Multiplying turns both strings into numbers: '3' times '12.50' is 37.5, shown as '37.50'.
  await expect(line.locator('td').last()).toHaveText((qty * rate).toFixed(2));
});

test('whoever has picked a wrong customer comes back to the right one, and to their currency', async ({
  app,
  page,
  crm,
}) => {
  const [estimate] = await crm.rows('estimates');
  const client = { userid: '9999', company: 'Zuse' };
  // The customer gets an id and a name of their own, so what is expected at the end can be told
  // from the values of whichever customer is picked in between.
  const json = { ...estimate, client, currency: EURO, billing_city: 'Ulm' };
  await crm.trouble({ on: `v1/estimates/${estimate!['id']}`, json });
  await app.remember(crm, maren);
  await app.start(`/admin/estimates/edit/${estimate!['id']}`);
  const currency = page.locator('ion-select').filter({ hasText: 'Currency' });
  const choose = async (customer: RegExp) => {
    await page.getByRole('button', { name: 'Customer' }).click();
    await page.getByRole('radio', { name: customer }).first().click();
  };
  await choose(/^A/);
  await expect(page.getByRole('button', { name: 'Customer A' })).toBeVisible();
  // Back to the customer with whom the estimate was opened. Currency and city must then be those
  // of the estimate again, not those that the detour brought.
  await choose(/^Zuse/);
  await expect(page.getByRole('button', { name: 'Customer Zuse' })).toBeVisible();
  await expect(currency).toHaveJSProperty('value', EURO);
  await page.getByText('Billing & Shipping').click();
  await expect(page.getByLabel('City').first()).toHaveValue('Ulm');
});

test('the list tells what was offered, and narrows to one status', async ({ app, page, crm }) => {
  await app.remember(crm, tobias);
  await app.start('/admin/estimates/list');
  // Highest number first, as the list is expected to show them. Subtracting compares them as
  // numbers, whatever zeros they begin with.
  const accepted = (await crm.rows('estimates'))
    .filter(({ status }) => status === ACCEPTED)
    .toSorted((a, b) => b['number'] - a['number']);
  await page.getByText('Summary').click();
  await expect(page.getByRole('listitem').filter({ hasText: 'Accepted' })).toContainText('$');
  await expect(page.getByRole('img', { name: `Accepted ${accepted.length}` })).toBeVisible();
  await page.getByText('Summary').click();

  await app.button('Filters').click();
  await app.button('Accepted').click();
  await app.button('Show Results').click();
  // Checks order and count at once. With 23 accepted estimates, the 20 with the highest numbers
  // are expected.
  await expect(app.row('EST-')).toHaveText(
    accepted.slice(0, 20).map(({ estimate_number }) => new RegExp(estimate_number)),
  );
});
