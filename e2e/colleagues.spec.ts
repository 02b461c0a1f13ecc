/*
 * Checks how the app copes when the CRM's records change while it still shows an earlier state of
 * them. The tests follow one pattern: the app loads a record, `crm.does` or `crm.change` alters it
 * behind the app's back, and the user then carries on with what is on the screen. A deleted record
 * has to be reported and leave its list, an outdated one has to be read again, and an editor that
 * would overwrite foreign changes has to warn first and write on the second press. Several tests
 * move the page's clock on by a minute, so that what was loaded before counts as old. Results are
 * checked on the screen and often in the CRM's rows as well.
 */
import { day } from '../demo-crm/dates.ts';
import type { Row } from '../demo-crm/installation.ts';
import { goOn } from './support/app.ts';
import { expect, maren, test, tobias } from './support/test.ts';

/** What happens at a colleague's desk to the very records that are open on this phone. */

test.beforeEach(async ({ app, crm }) => {
  await app.remember(crm, maren);
  // The tests send days such as 05.01.2031, which the CRM has to read as the fifth of January.
  await crm.writeGermanDates();
});

const GONE = /not found/i;

test('what a colleague has deleted leaves the list, whatever somebody does with it', async ({
  app,
  page,
  crm,
}) => {
  await app.start('/admin/leads/list');
  await expect(app.row('').first()).toBeVisible();
  const titles = await page.locator('app-swipe-row .row-title').allTextContents();
  const all = await crm.rows('leads');
  const isOnly = (name: string) => all.filter((other) => other['name'] === name).length === 1;
  // Rows are looked up by name, so a lead qualifies only if its name occurs in the titles on
  // screen and no other lead bears it. A namesake would keep the row count above zero after the
  // deletion.
  const leads = all.filter(({ name }) => titles.join().includes(name as string) && isOnly(name));
  // Hands out a fresh lead for each of the four cases below, as the one before is gone by then.
  // `vanish` is a function so that a case can choose its moment: before deleting, before the
  // editor opens, while it is open, or while the view is open. With fewer than four suitable leads
  // the destructuring would throw.
  const take = () => {
    const { id, name } = leads.shift()!;
    return { row: app.row(name), vanish: () => crm.does(maren, 'DELETE', `leads/${id}`) };
  };
  const hasLeft = async ({ row }: ReturnType<typeof take>) => {
    await expect(app.toast(GONE)).toBeVisible();
    await app.isAt('Leads');
    await expect(row).toHaveCount(0);
  };
  const back = () => app.onTop(app.button('Back')).click();

  const deleted = take();
  await deleted.vanish();
  await app.deleteRow(deleted.row);
  await hasLeft(deleted);

  const edited = take();
  await edited.vanish();
  await app.chooseBehind(edited.row, 'Edit');
  await expect(app.toast(GONE)).toBeVisible();
  // There is no lead to fill the form with, so it must not offer to save one.
  await expect(app.button('Update')).toBeDisabled();
  await back();
  await hasLeft(edited);

  const saved = take();
  await app.chooseBehind(saved.row, 'Edit');
  // An enabled button means that the editor has read the lead. Deleting it only now makes sure
  // that the saving is what fails, not the loading.
  await expect(app.button('Update')).toBeEnabled();
  await saved.vanish();
  await app.button('Update').click();
  await expect(app.toast(GONE)).toBeVisible();
  await back();
  await hasLeft(saved);

  const opened = take();
  await opened.row.click();
  await expect(app.button('Edit Lead')).toBeVisible();
  await opened.vanish();
  await app.chooseFrom('More', 'Delete Lead');
  await expect(app.toast(GONE)).toBeVisible();
  await expect(app.button('Edit Lead')).toBeHidden();
  await back();
  await hasLeft(opened);
});

test('a record from an old list shows what a colleague has done with it since', async ({
  app,
  page,
  crm,
}) => {
  const pass = async () => {
    // The page's own clock is asked because earlier calls may have moved it already.
    // `setSystemTime` changes what `Date` reports without setting off timers.
    const now = await page.evaluate(() => Date.now());
    await page.clock.setSystemTime(now + 60_000);
  };
  const [ticket, other] = (await crm.rows('tickets')).toReversed();
  const { ticketid } = ticket!;
  // The space behind the number keeps #1 from also matching #12.
  const row = app.row(`#${ticketid} `);
  const back = async () => {
    await app.button('Back').click();
    await app.isAt('Tickets');
  };
  await app.start('/admin/tickets/list');
  await row.click();
  await expect(app.button('Add Reply')).toBeVisible();
  await back();
  // Checked before the clock moves: right after the list was loaded, opening a ticket needs no
  // request. The same click a minute later has to cause one.
  expect(await crm.requests(`tickets/${ticketid}`), 'a fresh row says it all').toEqual([]);

  await pass();
  await crm.does(maren, 'POST', `tickets/add_reply/${ticketid}`, { message: 'It has left.' });
  // The answer is held back to open up the moment between request and answer. In it the old ticket
  // has to be readable with no veil over it, and the new reply may appear only once the answer is
  // let through. The hold has to stand before the click that sends the request.
  const reading = await crm.hold(`tickets/${ticketid}`);
  await row.click();
  await expect(app.button('Add Reply')).toBeVisible();
  await reading.arrived;
  await expect(page.locator('.veil')).toHaveCount(0);
  await app.receive(reading);
  await expect(page.getByText('It has left.')).toBeVisible();
  await back();

  await crm.does(maren, 'DELETE', `tickets/${other!['ticketid']}`);
  await app.row(`#${other!['ticketid']} `).click();
  await expect(app.toast(GONE)).toBeVisible();
  await expect(app.button('Add Reply')).toBeHidden();
  await back();
  await expect(app.row(`#${other!['ticketid']} `)).toHaveCount(0);
});

test('a document begins with what a colleague has corrected about its customer', async ({
  app,
  page,
  crm,
}) => {
  await app.start('/admin/customers/view/1');
  await app.showTab('Estimates');
  const begin = app.button('New Estimate');
  await expect(begin).toBeVisible();
  await crm.change('customers', '1', { billing_city: 'Ulm' });
  const now = await page.evaluate(() => Date.now());
  await page.clock.setSystemTime(now + 60_000);
  const reading = await crm.hold('customers/1');
  await begin.click();
  await reading.arrived;
  // Unlike the ticket above, a new document has to wait behind a veil. Its fields are filled from
  // the customer, so showing it early would put the old city into it.
  await expect(page.locator('.veil').filter({ visible: true })).toBeVisible();
  await app.receive(reading);
  await expect(page.getByLabel('City').first()).toHaveValue('Ulm');
});

test('a row that a colleague has deleted under its open editor leaves the tab', async ({
  app,
  crm,
}) => {
  const reminder = (await crm.rows('reminders')).find(({ rel_type }) => rel_type === 'invoice')!;
  // Gives the reminder a text of its own, by which its row can be found in the tab later on.
  await crm.does(maren, 'PUT', `reminders/${reminder['id']}`, {
    ...{ date: '05.01.2031 10:00', staff: '1', description: 'Ring them' },
  });
  await app.start(`/admin/invoices/view/${reminder['rel_id']}`);
  await app.showTab('Reminders');
  const row = app.row('Ring them');
  await app.chooseBehind(row, 'Edit');
  // The editor is open already, so it is the update that meets the missing reminder. The row has
  // to go without the tab being opened anew.
  await crm.does(maren, 'DELETE', `reminders/${reminder['id']}`);
  await app.button('Update').click();
  await expect(app.toast(GONE)).toBeVisible();
  await expect(row).toHaveCount(0);
});

test('a step that a colleague has taken off a task can be got rid of', async ({ app, crm }) => {
  const { id, taskid } = (await crm.rows('checklist_items'))[0]!;
  await app.start(`/admin/tasks/view/${taskid}`);
  await app.showTab('Checklist Items');
  const steps = app.page.locator('app-checklist-item');
  await steps.first().waitFor();
  // `count` doesn't wait for anything, hence the wait for the first step before it.
  const count = await steps.count();
  await crm.does(maren, 'DELETE', `tasks/checklist/${id}/${taskid}`);
  // The CRM has no such step any more, yet the row has to leave the screen just as after an
  // ordinary deletion.
  await app.deleteRow(steps.first());
  await expect(steps).toHaveCount(count - 1);
});

test('who comes back to a lead finds what a colleague has added there', async ({
  app,
  page,
  crm,
}) => {
  const { id } = (await crm.rows('leads')).find(({ clientid }) => clientid)!;
  const addTask = (name: string) => {
    const task = { name, startdate: '05.01.2031', priority: '2', rel_type: 'lead', rel_id: id };
    return crm.does(maren, 'POST', 'tasks', task);
  };
  await addTask('Write to them');
  await app.start(`/admin/leads/view/${id}`);
  await app.showTab('Tasks');
  // The tab has to be loaded once before the second task is added. Otherwise the last check would
  // also pass on a first loading, and would say nothing about coming back.
  await expect(app.row('Write to them')).toBeVisible();
  await app.showTab('Profile');
  await app.button('View Customer').click();
  await expect(app.button('Edit Customer')).toBeVisible();
  await addTask('Ring them');
  // The clock stays where it is in this test, so it is the return to the lead, and not the age of
  // its data, that has to bring in the new task.
  await page.goBack();
  await app.isAt('View Lead');
  await app.showTab('Tasks');
  await expect(app.row('Ring them')).toBeVisible();
});

test('what a colleague has paid, billed or used up is not paid, billed or used again', async ({
  app,
  page,
  crm,
}) => {
  const find = async (kind: string, fits: (row: Row) => unknown) =>
    (await crm.rows(kind)).find(fits)!;
  const date = '05.01.2027';

  // Four times the same turn follows, for a payment, a refund and two conversions: wait until the
  // app offers the action, have the CRM carry it out, then choose it in the app. The app has to
  // show the new state instead of doing it a second time.
  const invoice = await find('invoices', ({ status }) => status === '1');
  await app.start(`/admin/invoices/view/${invoice['id']}`);
  const payment = app.button('Payment');
  await expect(payment).toBeEnabled();
  await crm.does(maren, 'POST', 'payments', {
    invoiceid: invoice['id'],
    amount: invoice['total_left_to_pay'],
    date,
    paymentmode: invoice['allowed_payment_modes'][0],
  });
  await payment.click();
  await expect(app.status).toHaveText('Paid');
  await expect(payment).toBeDisabled();

  const note = await find('credit_notes', ({ status }) => status === '1');
  await goOn(page, `/admin/credit_notes/view/${note['id']}`);
  await expect(app.button('Apply to invoice')).toBeVisible();
  // The refund takes all the credit that remains. A smaller amount would leave something to
  // refund, and the note would not be closed.
  const { remaining_credits: amount } = await crm.does(maren, 'GET', `credit_notes/${note['id']}`);
  const refund = { amount, refunded_on: date, payment_mode: '1' };
  await crm.does(maren, 'POST', `credit_notes/create_refund/${note['id']}`, refund);
  await app.chooseFrom('More', 'Refund');
  await expect(app.status).toHaveText('Closed');

  const estimate = await find('estimates', ({ invoiceid }) => !invoiceid);
  await goOn(page, `/admin/estimates/view/${estimate['id']}`);
  await expect(app.button('Create')).toBeEnabled();
  await crm.does(maren, 'GET', `estimates/convert_to_invoice/${estimate['id']}/0`);
  await app.chooseFrom('Create', 'Create Invoice');
  await expect(app.button('Create')).toBeHidden();

  const expense = await find('expenses', (row) => row['billable'] === '1' && !row['invoiceid']);
  await goOn(page, `/admin/expenses/view/${expense['expenseid']}`);
  const convert = app.button('Convert To Invoice');
  await expect(convert).toBeVisible();
  await crm.does(maren, 'GET', `expenses/convert_to_invoice/${expense['expenseid']}`);
  await convert.click();
  await expect(convert).toBeHidden();

  // Nobody was asked for anything.
  await expect(page.locator('ion-modal')).toHaveCount(0);
  // These two are the conversions made through `crm.does` above, one for the estimate and one for
  // the expense. A third would mean that the app had billed something again.
  expect(await crm.requests('convert_to_invoice')).toHaveLength(2);
});

test('the mail about an invoice asks for what is due by now', async ({ app, page, crm }) => {
  const { id, allowed_payment_modes, total_left_to_pay } = (await crm.rows('invoices')).find(
    ({ status }) => status === '1',
  )!;
  await app.start(`/admin/invoices/view/${id}`);
  await expect(app.status).toHaveText('Unpaid');
  // Pays all but 12.34 while the page still says Unpaid: of 100.00 due, 87.66 would be paid. The
  // mail therefore has to be written from a fresh reading, as the page knows only the old amount.
  await crm.does(maren, 'POST', 'payments', {
    ...{ invoiceid: id, date: '05.01.2027', paymentmode: allowed_payment_modes[0] },
    amount: total_left_to_pay - 12.34,
  });
  await app.button('Send invoice to client').click();
  await expect(page.frameLocator('iframe').getByText('12.34')).toBeVisible();
});

test('whoever is refused over a record comes back to it as it is by now', async ({ app, crm }) => {
  const expense = (await crm.rows('expenses')).find(
    (row) => row['billable'] === '1' && !row['invoiceid'],
  )!;
  await app.start(`/admin/expenses/view/${expense['expenseid']}`);
  const convert = app.button('Convert To Invoice');
  await convert.click();
  // The form is ready before the colleague converts the expense, so the refusal comes as late as
  // Confirm, when the app can no longer turn back by itself.
  await expect(app.button('Confirm')).toBeEnabled();
  await crm.does(maren, 'GET', `expenses/convert_to_invoice/${expense['expenseid']}`);
  await app.button('Confirm').click();
  await expect(app.toast('has an invoice already')).toBeVisible();
  await app.onTop(app.button('Back')).click();
  await expect(app.button('Edit Expense')).toBeVisible();
  // The view beneath was loaded before the conversion. Going back must not bring out that old
  // state with its button.
  await expect(convert).toBeHidden();
});

const OVERTAKEN = 'Somebody else has changed this meanwhile';

test('what a colleague has written into a document is replaced whole, and not unasked', async ({
  app,
  page,
  crm,
}) => {
  // With more than one line the estimate can be told from the colleague's version, which has
  // exactly one. Discount and adjustment are left out so that they have no part in the total that
  // is compared at the end.
  const estimate = (await crm.rows('estimates')).find(
    ({ invoiceid, items, discount_type, adjustment }) =>
      !invoiceid && items.length > 1 && !discount_type && !Number(adjustment),
  )!;
  await app.start(`/admin/estimates/edit/${estimate['id']}`);
  await expect(app.button('Update')).toBeEnabled();
  const lineIds = ({ items }: Row) => (items as Row[]).map(({ id }) => id as string);
  // The colleague takes out all the lines and puts in a single one for 10. Saving over this has to
  // remove that line and bring back the old ones, or the document would end up as a mixture whose
  // total doesn't fit.
  await crm.does(tobias, 'PUT', `estimates/${estimate['id']}`, {
    ...{ subtotal: '10', total: '10', removed_items: lineIds(estimate) },
    newitems: [{ description: 'Theirs', qty: '1', rate: '10', order: '0' }],
  });
  await page.getByLabel('Reference').fill('Ours');
  await app.button('Update').click();
  await expect(app.toast(OVERTAKEN)).toBeVisible();
  // The first press only warned. Pressing again is the consent to replace the colleague's version.
  await app.button('Update').click();
  await app.isAt('View estimate');
  const stored = (await crm.rows('estimates')).find(({ id }) => id === estimate['id'])!;
  expect(stored).toMatchObject({ reference_no: 'Ours', total: estimate['total'] });
  expect(stored['items']).toHaveLength(estimate['items'].length);
});

test('a draft that a colleague sends meanwhile keeps the number that it went out under', async ({
  app,
  page,
  crm,
}) => {
  const { id, allowed_payment_modes } = (await crm.rows('invoices')).find(
    ({ status }) => status === '6',
  )!;
  await app.start(`/admin/invoices/edit/${id}`);
  await expect(page.getByLabel('Invoice Number')).toHaveValue('DRAFT');
  // The number arrives while the editor still shows DRAFT. Unlike the estimate above, the invoice
  // is saved at the first press, and what the editor held as its number must not replace 000999.
  await crm.does(tobias, 'PUT', `invoices/${id}`, { number: '000999', allowed_payment_modes });
  await page.getByLabel('Admin Note').fill('Ours');
  await app.button('Update').click();
  await app.isAt('View Invoice');
  const stored = (await crm.rows('invoices')).find((invoice) => invoice['id'] === id);
  expect(stored).toMatchObject({ adminnote: 'Ours', number: '000999' });
});

test('whoever comes back to an editor hears what a colleague has changed since', async ({
  app,
  page,
  crm,
}) => {
  const [lead] = await crm.rows('leads');
  // Reads the rows anew at each call, so that it can be asked before and after the second press.
  const stored = async () => (await crm.rows('leads')).find(({ id }) => id === lead!['id'])!;
  await app.start(`/admin/leads/edit/${lead!['id']}`);
  await page.getByLabel('Position').fill('Owner');
  const { name, source, status } = lead!;
  await crm.does(tobias, 'PUT', `leads/${lead!['id']}`, { name, source, status, city: 'Ulm' });
  await page.clock.setSystemTime(Date.now() + 60_000);
  await app.button('Update').click();
  await expect(app.toast(OVERTAKEN)).toBeVisible();
  // A warning has to come before anything is written, so the colleague's city is still there.
  expect(await stored()).toMatchObject({ city: 'Ulm' });
  await app.button('Update').click();
  await expect(app.button('Edit Lead')).toBeVisible();
  // The second press writes the form as it stands. The city goes back to the value that the editor
  // had loaded, though nobody touched that field here.
  expect(await stored()).toMatchObject({ title: 'Owner', city: lead!['city'] });
});

test("a task's editor tells of what it would replace, and of nothing else", async ({
  app,
  page,
  crm,
}) => {
  const item = (await crm.rows('checklist_items')).find(({ finished }) => !Number(finished))!;
  const id = item['taskid'] as string;
  await app.start(`/admin/tasks/edit/${id}`);
  await page.getByLabel('Subject').fill('Ours');
  // A ticked step belongs to the task but to no field of its editor, so the first update has to go
  // through without a warning.
  await crm.does(maren, 'GET', `tasks/checkbox_action/${item['id']}/1`);
  await page.clock.setSystemTime(Date.now() + 60_000);
  await app.button('Update').click();
  await app.button('Edit Task').click();
  await expect(app.button('Update')).toBeEnabled();
  const [saved] = await crm.requests(`tasks/${id}`, 'PUT');
  const custom_fields = { tasks: { 31: 'Cellar' } };
  // Sends the app's own last update once more with just a custom field added. Whatever warning
  // follows can then be due to that field alone.
  await crm.does(maren, 'PUT', `tasks/${id}`, { ...saved!.values, custom_fields });
  // Both jumps are counted from the test's own clock, so 120 seconds lie about one minute behind
  // the first jump of 60.
  await page.clock.setSystemTime(Date.now() + 120_000);
  await app.button('Update').click();
  await expect(app.toast(OVERTAKEN)).toBeVisible();
});

test("what a colleague does beside an editor's fields stands in nobody's way", async ({
  app,
  page,
  crm,
}) => {
  const [item] = await crm.rows('checklist_items');
  const [contract] = await crm.rows('contracts');
  const client = `customers/${contract!['client']}`;
  // An entry names the editor to open, then the method and path of what the colleague does. One
  // ticks a step of the task, the other renames the customer of the contract, and neither changes
  // a field that the editor would save.
  const changes = [
    [`tasks/edit/${item!['taskid']}`, 'GET', `tasks/checkbox_action/${item!['id']}/1`],
    [`contracts/edit/${contract!['id']}`, 'PUT', client],
  ] as const;
  for (const [editor, method, path] of changes) {
    await app.start(`/admin/${editor}`);
    await expect(app.button('Update')).toBeEnabled();
    await crm.does(maren, method, path, { company: 'Renamed' });
    const now = await page.evaluate(() => Date.now());
    await page.clock.setSystemTime(now + 60_000);
    await app.button('Update').click();
    // One press has to lead to the view. A warning would have kept the editor open, and with it
    // the address of the editor.
    await expect(page).toHaveURL(/\/view\//);
  }
});

test('whoever only looks into a checklist leaves it as a colleague has written it', async ({
  app,
  page,
  crm,
}) => {
  const [item] = await crm.rows('checklist_items');
  const { id: listid, taskid } = item!;
  await app.start(`/admin/tasks/view/${taskid}`);
  await app.showTab('Checklist Items');
  const text = page.locator('app-checklist-item').getByRole('textbox').first();
  await expect(text).toHaveValue(item!['description']);
  const change = { listid, taskid, description: 'Theirs' };
  await crm.does(maren, 'PUT', 'tasks/checklist', change);
  await text.focus();
  await text.blur();
  // The colleague's own request is in this list too, so a length of two means that leaving the
  // field has sent another. Without this wait the row could be checked before that request had any
  // effect.
  await expect.poll(() => crm.requests('tasks/checklist', 'PUT')).toHaveLength(2);
  await expect(text).toHaveValue('Theirs');
  expect((await crm.rows('checklist_items'))[0]).toMatchObject({ description: 'Theirs' });
});

/** What small editors over a record change of its rows: the tab, the field and its label. */
const PARTS = [
  ['reminders', 'Reminders', 'description', 'Description', 'credit_notes', '1'],
  ['notes', 'Notes', 'description', 'Write a Note', 'contracts'],
  ['comments', 'Comments', 'content', 'Write a Comment', 'contracts'],
  ['templates', 'Templates', 'name', 'Title', 'contracts'],
  ['milestones', 'Milestones', 'name', 'Name', 'projects', '1'],
  ['discussions', 'Discussions', 'subject', 'Subject', 'projects', '1'],
  ['timesheets', 'Timesheets', 'note', 'Note', 'projects', '1'],
  ['timesheets', 'Timesheet', 'note', 'Note', 'tasks', '2'],
  ['contacts', 'Contacts', 'phonenumber', 'Phone', 'customers', '1'],
] as const;

// Makes one test of each entry, so that a failure names the kind of row and its owner. Where an
// entry ends without an id, the owner is found through the first row whose `rel_type` names it.
for (const [kind, tab, field, label, owner, id] of PARTS) {
  test(`${kind} over ${owner} are edited as a colleague has left them`, async ({
    app,
    page,
    crm,
  }) => {
    const rows = await crm.rows(kind);
    const owned = rows.find(({ rel_type }) => rel_type === owner);
    await app.start(`/admin/${owner}/view/${id ?? owned!['rel_id']}`);
    await app.showTab(tab);
    await expect(app.row('').first()).toBeVisible();
    // All rows of the kind are changed, as it isn't known which of them the tab shows first. The
    // list on screen still has the old text, so the editor has to read its row again to show the
    // new one.
    await Promise.all(rows.map((row) => crm.change(kind, row['id'], { [field]: 'Theirs' })));
    const now = await page.evaluate(() => Date.now());
    await page.clock.setSystemTime(now + 60_000);
    await app.chooseBehind(app.row('').first(), 'Edit');
    await expect(page.getByRole('textbox', { name: label }).first()).toHaveValue('Theirs');
  });
}

test('a reply leaves its ticket where a colleague has moved it', async ({ app, crm }) => {
  const { ticketid } = (await crm.rows('tickets')).at(-1)!;
  await app.start('/admin/tickets/list');
  await expect(app.row(`#${ticketid} `)).not.toContainText('On Hold');
  // The list was loaded before this move and still has the old status. The button further down has
  // to show On Hold all the same.
  await crm.does(maren, 'GET', `tickets/mark_action_status/4/${ticketid}`);
  await app.row(`#${ticketid} `).click();
  await app.button('Add Reply').click();
  await expect(app.button('Status On Hold')).toBeVisible();
  await app.writing.fill('It is on its way.');
  // Also while it is being written.
  await crm.does(maren, 'GET', `tickets/mark_action_status/2/${ticketid}`);
  await app.button('Save').click();
  await expect(app.button('Status On Hold')).toBeHidden();
  const moved = (await crm.rows('tickets')).find((row) => row['ticketid'] === ticketid)!;
  // The reply was begun under status 4 and saved after the move to 2. Had it carried along the
  // status it began with, it would have undone the colleague's move.
  expect(moved['status']).toBe('2');
});

test('notes on a project replace what a colleague has written only when somebody insists', async ({
  app,
  page,
  crm,
  network,
}) => {
  await app.start('/admin/projects/view/1');
  await app.showTab('Notes');
  await app.writing.fill('Ours');
  await crm.change('projects', '1', { staff_notes: '<p>Theirs</p>' });
  const now = await page.evaluate(() => Date.now());
  await page.clock.setSystemTime(now + 60_000);
  await app.button('Save Notes').click();
  await expect(app.toast(OVERTAKEN)).toBeVisible();
  const stored = async () => (await crm.rows('projects')).find(({ id }) => id === '1')!;
  expect(await stored()).toMatchObject({ staff_notes: '<p>Theirs</p>' });
  // The warning must leave the text in the editor alone, for it is what the second press is meant
  // to save.
  await expect(app.writing).toHaveText('Ours');
  // Only the answer to the reading is lost, while the writing gets through. The app therefore
  // reports a failure although the CRM has the new notes, and its idea of what is stored there can
  // be out of date at the next saving.
  await network.loseAnswer('GET', 'v1/projects/1');
  await app.button('Save Notes').click();
  await expect(app.toast('Please try again later')).toBeVisible();
  expect(await stored()).toMatchObject({ staff_notes: '<p>Ours</p>' });

  // Nobody is taken for a colleague of their own, though what they have saved could not be read.
  await app.writing.fill('Ours, too');
  await app.button('Save Notes').click();
  await expect.poll(async () => (await stored())['staff_notes']).toBe('<p>Ours, too</p>');
});

test('a file that a colleague has hidden from the customer shows as the CRM has it', async ({
  app,
  crm,
}) => {
  const files = (await crm.rows('attachments')).filter(({ rel_type }) => rel_type === 'invoice');
  // Takes an invoice with a single file, so that no second row can be mistaken for the one under
  // test.
  const isAlone = ({ rel_id }: Row) =>
    files.filter((other) => other['rel_id'] === rel_id).length < 2;
  const file = files.find((each) => each['visible_to_customer'] === '1' && isAlone(each))!;
  await app.start(`/admin/invoices/view/${file['rel_id']}`);
  const isShown = app.row(file['file_name'] as string).getByRole('switch');
  await expect(isShown).toBeChecked();
  // This request turns over what is stored instead of setting a value: here 1 becomes 0, and the
  // click in the app makes it 1 again. The switch has to follow the CRM and stay on, though the
  // user meant to turn it off.
  await crm.does(tobias, 'GET', `misc/toggle_file_visibility/${file['id']}`);
  // The CRM turns it over, and shows it again.
  await isShown.click();
  await expect(app.toast('')).toBeVisible();
  await expect(isShown).toBeChecked();
});

test('an invoice gets a number that no colleague has taken', async ({ app, page, crm }) => {
  await app.startAs(maren, crm);
  // Has the colleague bill an estimate, which uses up an invoice number, and works out the one
  // that follows: the highest number plus one, filled up to six digits, so 41 leads to 000042.
  const bill = async () => {
    const estimate = (await crm.rows('estimates')).find(({ invoiceid }) => !invoiceid)!;
    await crm.does(tobias, 'GET', `estimates/convert_to_invoice/${estimate['id']}/0`);
    const numbers = (await crm.rows('invoices')).map(({ number }) => Number(number));
    return String(Math.max(...numbers) + 1).padStart(6, '0');
  };
  const next = await bill();
  await app.chooseInMenu('Invoices');
  await app.button('New Invoice').click();
  const number = page.getByLabel('Invoice Number');
  await expect(number).toHaveValue(next);

  const [customer] = await crm.rows('customers');
  await app.pick('Customer', customer!['company']);
  await page.getByLabel('Item', { exact: true }).fill('Shelf');
  await page.getByLabel('Rate').fill('40');
  await app.button('Add').click();
  const due = page.getByRole('button', { name: 'Due Date' });
  await due.click();
  await app.button('Cancel').click();
  // Now the colleague takes the very number that the open form shows, so the first Save has to be
  // refused.
  const after = await bill();
  // It is written over midnight.
  await page.clock.setSystemTime(Date.now() + 86_400_000);
  await app.button('Save').click();
  await expect(app.toast(/already in use/)).toBeVisible();
  // After the refusal the form has to stay open with the next free number in it, so that saving
  // again is all that is left to do.
  await expect(number).toHaveValue(after);
  await due.click();
  await app.button('OK').click();
  await app.button('Save').click();
  await app.isAt('View Invoice');
  expect((await crm.rows('invoices'))[0]).toMatchObject({ date: day(0), duedate: day(1) });
});

test('a stored day stays the same, though the CRM writes it otherwise by now', async ({
  app,
  page,
  crm,
}) => {
  const find = async (kind: string, id: unknown) =>
    (await crm.rows(kind)).find((row) => row['id'] === id)!;
  const reminder = (await crm.rows('reminders')).find(({ rel_type }) => rel_type === 'task')!;
  // Both days stay valid when day and month change places, so a mix-up raises no error and shows
  // only in the stored value.
  const task = { startdate: '2026-11-05', duedate: '2026-12-06' };
  await crm.change('tasks', reminder['rel_id'], task);
  await crm.change('reminders', reminder['id'], { date: '2031-11-05 10:00:00' });
  await app.start('/admin/tasks/list');
  await app.row('').first().waitFor();
  const writeDates = (dateformat: string) =>
    crm.changeSettings({ localization: { dateformat, time_format: '24' } });

  // The order changes after the app has started. The fifth of November now comes as 11.05.2026,
  // which the German order would take for the eleventh of May, and saving would store that.
  await writeDates('m.d.Y');
  await goOn(page, `/admin/tasks/edit/${reminder['rel_id']}`);
  await app.button('Update').click();
  await expect(app.button('Edit Task')).toBeVisible();
  expect(await find('tasks', reminder['rel_id'])).toMatchObject(task);

  await app.showTab('Reminders');
  // The same the other way round: the tab was loaded with the month in front, and the editor is
  // opened and saved with the day in front. The stored time has to come through unchanged as well.
  await writeDates('d.m.Y');
  await app.chooseBehind(app.row('').first(), 'Edit');
  await app.button('Update').click();
  await expect(app.button('Update')).toBeHidden();
  expect(await find('reminders', reminder['id'])).toMatchObject({ date: '2031-11-05 10:00:00' });
});
