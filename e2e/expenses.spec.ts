/*
 * Covers expenses from entry to invoice: recording, editing, copying, filtering and billing them,
 * and above all what becomes of a receipt when a step fails. The tests take a fitting expense from
 * the CRM, work on it in the editor and read the stored rows again, as the screen alone would not
 * show what was lost or sent twice. Refused, delayed and lost answers are arranged just before the
 * step that they concern. A receipt is a row of its own among the attachments and is tied to its
 * expense by id, so replacing one takes a deletion and an upload.
 */
import type { Row } from '../demo-crm/installation.ts';
import type { App } from './support/app.ts';
import type { Crm } from './support/crm.ts';
import { expect, jonas, maren, test } from './support/test.ts';

const EURO = '2';

/**
 * Makes a PDF in name and type only, filled with one letter. The size matters just where the limit
 * is tested.
 */
const file = (name: string, bytes = 9) => ({
  name,
  mimeType: 'application/pdf',
  buffer: Buffer.alloc(bytes, 'r'),
});

/**
 * Takes the first row that fits and reads the CRM at each call, so it also serves to fetch the
 * present state of a known expense. Without a match it yields undefined in spite of its type.
 */
const expenseWith = async (crm: Crm, fits: (row: Row) => unknown): Promise<Row> =>
  (await crm.rows('expenses')).find(fits)!;

/**
 * An empty list means that the expense has no receipt, and two names mean that an old one was left
 * beside the new. Ids are compared strictly, so both sides have to be strings or both numbers.
 */
const receiptsOf = async (crm: Crm, { expenseid }: Row): Promise<string[]> =>
  (await crm.rows('attachments'))
    .filter(({ rel_type, rel_id }) => rel_type === 'expense' && rel_id === expenseid)
    .map(({ file_name }) => file_name as string);

/** An expense that has a receipt, as it is stored. */
async function withReceipt(crm: Crm): Promise<Row> {
  // Starts from an attachment and goes to its expense, which finds one that has a receipt without
  // looking through the attachments for each expense.
  const about = (await crm.rows('attachments')).find(({ rel_type }) => rel_type === 'expense')!;
  return expenseWith(crm, ({ expenseid }) => expenseid === about['rel_id']);
}

const sent = async (crm: Crm, method: string, path = 'v1/expenses'): Promise<Row[]> =>
  (await crm.requests(path)).filter((request) => request.method === method);

const openEditor = async (app: App, crm: Crm, { expenseid }: Row): Promise<void> => {
  await app.remember(crm, maren);
  await app.start(`/admin/expenses/edit/${expenseid}`);
  // Waits until the expense can be saved, so that a test does not type into a form that is still
  // being filled.
  await expect(app.button('Update')).toBeEnabled();
};

/** Somebody who may also be nobody, which is why the choice waits for a button. */
async function pickCustomer(app: App, name: string): Promise<void> {
  await app.button('Customer').click();
  await app.page.getByRole('searchbox').fill(name);
  await app.page.getByRole('radio', { name }).first().click();
  await app.button('Select').click();
  // The list has to be gone before the caller goes on, or the next click could land on it.
  await expect(app.page.getByRole('searchbox')).toBeHidden();
}

test('an expense keeps a project of which the CRM tells nothing', async ({ app, crm }) => {
  const expense = await expenseWith(crm, ({ project_id }) => Number(project_id));
  const { expenseid, project_id } = expense;
  // Answers the first reading with the bare row from the list, which carries the id of the project
  // and nothing more about it. The save must send that id back all the same.
  await crm.trouble({ on: `v1/expenses/${expenseid}`, method: 'GET', json: expense, times: 1 });
  await openEditor(app, crm, expense);
  await app.button('Update').click();
  await expect(app.toast('Expense updated successfully.')).toBeVisible();
  expect(await expenseWith(crm, (row) => row['expenseid'] === expenseid)).toMatchObject({
    project_id,
  });
});

test("a colleague's choice of another project is not replaced unasked", async ({
  app,
  page,
  crm,
}) => {
  const expense = await expenseWith(crm, ({ project_id }) => Number(project_id));
  const { expenseid, category, amount, currency, clientid } = expense;
  // A function and not a value, because the row is needed twice: after the refused save and after
  // the one that goes through.
  const stored = () => expenseWith(crm, (row) => row['expenseid'] === expenseid);
  await openEditor(app, crm, expense);
  const { id } = (await crm.rows('projects')).find(({ id }) => id !== expense['project_id'])!;
  const field = page.getByRole('button', { name: 'Expense Date' });
  // Taken as the editor shows it, so that the colleague's request below sends the same day in the
  // form that the CRM reads.
  const date = await field.locator('.value').textContent();
  // Plays the colleague. The other fields are sent with the values they have, which leaves the
  // project as the change that matters.
  await crm.does(maren, 'PUT', `expenses/${expenseid}`, {
    ...{ category, amount, currency, clientid, date },
    project_id: id,
  });
  await page.getByLabel('Name').fill('Renamed');
  await page.clock.setSystemTime(Date.now() + 60_000);
  await app.button('Update').click();
  await expect(app.toast('Somebody else has changed this meanwhile')).toBeVisible();
  expect(await stored()).toMatchObject({ project_id: id });
  // The first attempt warned and stored nothing. Pressing again, now that the warning has been
  // seen, puts the project of this editor in place of the colleague's choice.
  await app.button('Update').click();
  await app.isAt('View Expense');
  expect(await stored()).toMatchObject({ project_id: expense['project_id'] });
});

test('an expense is recorded with its receipt, and billed to the customer once', async ({
  app,
  page,
  crm,
}) => {
  await crm.writeGermanDates();
  const [project, ...others] = (await crm.rows('projects')) as [Row, ...Row[]];
  // It was spent on a project that runs for somebody else.
  const customer = (await crm.rows('customers')).find(
    ({ userid, active }) =>
      userid !== project['clientid'] &&
      active === '1' &&
      others.some(({ clientid }) => clientid === userid),
  )!;
  const name = 'Boards for the counter';

  await app.startAs(maren, crm);
  await app.chooseInMenu('Expenses');
  await page.getByText('Summary').click();
  await expect(page.getByRole('listitem').filter({ hasText: 'Not Invoiced' })).toContainText('$');
  await app.button('New Expense').click();
  await page.getByLabel('Name').fill(name);
  await page.getByLabel('Note').fill('Four metres.\nNot planed.');
  await app.pick('Expense Category', 'Material');
  await page.getByLabel('Amount').fill('12.5');
  // There is nobody to bill yet. The box is looked for again below, once a customer has been
  // picked.
  await expect(page.getByRole('checkbox', { name: 'Billable' })).toBeHidden();
  await pickCustomer(app, customer['company']);
  await app.pick('Project', project['name']);
  await page.getByRole('checkbox', { name: 'Billable' }).click();
  const pick = page.locator('input[type=file]');
  await expect(pick).toHaveJSProperty('multiple', false);
  // One byte above the limit: 2 × 1,024 × 1,024 is 2,097,152. The file is turned down when it is
  // picked, before anything is sent.
  await pick.setInputFiles(file('Large.pdf', 2_097_153));
  await expect(app.toast('File size must be less than or equal to 2MB.')).toBeVisible();
  await pick.setInputFiles(file('Receipt 7.pdf'));

  await page.getByRole('tab', { name: 'Advanced Options' }).click();
  await page.getByRole('button', { name: 'Tax 2' }).click();
  await page.getByRole('radio', { name: 'City tax' }).click();
  await app.pick('Payment Mode', 'Cash');
  await app.choose('Repeat every', 'Custom');
  const count = page.getByRole('spinbutton', { name: 'Repeat every' });
  // An empty count and a zero are different strings, and neither may be saved as an interval.
  for (const none of ['', '0']) {
    await count.fill(none);
    await expect(app.button('Save')).toBeDisabled();
  }
  // From the other tab, nobody sees why.
  await app.showTab('Expense details');
  const advanced = page.getByRole('tab', { name: 'Advanced Options' });
  await expect(advanced).toHaveAttribute('aria-invalid', 'true');
  await advanced.click();
  await expect(advanced).not.toHaveAttribute('aria-invalid');
  await count.fill('10');
  await expect(app.button('Save')).toBeEnabled();
  await count.fill('');
  // With a ready-made interval the empty count no longer matters. This one is stored as a
  // repeat_every of '2' and a recurring_type of 'week'.
  await app.choose('Repeat every', '2 Weeks');
  await page.getByRole('checkbox', { name: 'Auto Create Invoice' }).click();
  // What was asked for when the editor opened is there, whatever the CRM says by now.
  await crm.trouble({ on: 'custom_fields', status: 500 });
  await page.getByRole('tab', { name: 'Expense details' }).click();
  await expect(page.getByRole('button', { name: 'Project' })).toContainText(project['name']);
  await expect(page.getByLabel('Usage rights')).toBeVisible();

  // What was saved isn't recorded once more for the sake of its receipt.
  await crm.trouble({ on: 'expenses/attachment', refusal: 'The disk is full.', times: 1 });
  await app.button('Save').click();
  await expect(app.toast('The disk is full.')).toBeVisible();
  // The button now reads Update, since the expense exists and only its receipt is lacking.
  await app.button('Update').click();
  await app.isAt('View Expense');
  const stored = await expenseWith(crm, (row) => row['expense_name'] === name);
  expect(stored).toMatchObject({
    category: '5',
    amount: '12.50',
    billable: '1',
    paymentmode: '3',
    tax: '0',
    tax2: '3',
    clientid: customer['userid'],
    project_id: project['id'],
    repeat_every: '2',
    recurring_type: 'week',
    cycles: '0',
    create_invoice_billable: '1',
  });
  expect(await receiptsOf(crm, stored)).toEqual(['Receipt 7.pdf']);
  // One request for the expense and two for its receipt, the refused one and the one that went
  // through. A fourth would mean that the expense was recorded twice.
  expect(await sent(crm, 'POST')).toHaveLength(3);
  await expect(page.getByText('Infinity')).toBeVisible();
  await expect(page.getByText('Four metres.')).toBeVisible();

  const convert = app.button('Convert To Invoice');
  await convert.click();
  await page.getByRole('radio', { name: 'Convert and save as draft' }).click();
  await page.getByRole('checkbox', { name: 'Expense of Name' }).click();
  await crm.trouble({ on: 'convert_to_invoice', refusal: 'Not today.', times: 1 });
  await app.button('Confirm').click();
  await expect(app.toast('Not today.')).toBeVisible();
  await app.button('Confirm').click();
  await app.isAt('Edit Invoice');
  // Keeps what follows the question mark. Confirm was pressed twice, and as a set drops
  // duplicates, a single entry proves that the second attempt asked for the same as the refused
  // one.
  const queries = (await crm.requests('convert_to_invoice')).map(({ path }) => path.split('?')[1]);
  expect(new Set(queries)).toEqual(
    new Set(['save_as_draft=true&include_name=true&include_note=false']),
  );
  await page.goBack();
  await app.isAt('View Expense');
  await expect(app.button('Copy')).toBeVisible();
  await expect(convert).toBeHidden();
  await app.button('Back').click();
  await expect(app.row(name)).toContainText('Invoiced');
  // Needed besides the line above, because 'Not Invoiced' contains 'Invoiced' and would satisfy
  // that check too.
  await expect(app.row(name)).not.toContainText('Not Invoiced');
});

test('only what was edited changes, whatever else the CRM keeps back', async ({
  app,
  page,
  crm,
}) => {
  const before = await expenseWith(
    crm,
    (row) => row['currency'] === EURO && row['tax'] !== '0' && row['paymentmode'] !== '0',
  );
  // None of the lists can be loaded, so the editor cannot look up the names of what is chosen. The
  // ids must survive the save even so.
  for (const list of ['customers', 'projects', 'expense_category', 'tax_data', 'payment_mode']) {
    await crm.trouble({ on: list, status: 500 });
  }
  await openEditor(app, crm, before);
  await page.getByLabel('Name').fill('Renamed');
  await app.button('Update').click();
  await app.isAt('View Expense');
  // Compares the whole row, in which the name alone may differ. The stored custom fields come last
  // in their object and win over the blanks: a record with a value in 50 keeps it and gains just
  // the empty list in 51.
  expect(await expenseWith(crm, ({ expenseid }) => expenseid === before['expenseid'])).toEqual({
    ...before,
    expense_name: 'Renamed',
    // What nobody has filled in is kept as empty by then.
    custom_fields: { 50: '', 51: [], ...before['custom_fields'] },
  });
});

test('the currency follows the customer, and is known before anything is saved', async ({
  app,
  page,
  crm,
}) => {
  const customers = await crm.rows('customers');
  const { company } = customers.find(
    ({ default_currency, active }) => default_currency === EURO && active === '1',
  )!;
  const late = await crm.hold('v1/currencies');
  const categories = await crm.hold('common/expense_category');
  await app.remember(crm, maren);
  await app.start('/admin/expenses/create');
  await page.getByRole('button', { name: 'Expense Category' }).click();
  await page.getByRole('searchbox').waitFor();
  // The picker was opened before there was anything to choose from, and has to fill while it is
  // open.
  await app.receive(categories);
  await page.getByRole('radio', { name: 'Travel' }).click();
  await page.getByLabel('Amount').fill('20');
  await late.arrived;
  // Category and amount are filled in, so it is the currency that is still missing. Once its
  // answer is let through, the same form can be saved.
  await expect(app.button('Save')).toBeDisabled();
  await app.receive(late);
  await expect(app.button('Save')).toBeEnabled();

  const currency = page.locator('ion-select').filter({ hasText: 'Currency' });
  await page.getByRole('tab', { name: 'Advanced Options' }).click();
  await expect(currency).toContainText('USD');
  await page.getByRole('tab', { name: 'Expense details' }).click();
  await pickCustomer(app, company);
  await page.getByRole('tab', { name: 'Advanced Options' }).click();
  // Was USD before the customer was picked, so the change comes from the customer and not from the
  // save.
  await expect(currency).toContainText('EUR');
  await app.button('Save').click();
  await app.isAt('View Expense');
  expect((await crm.rows('expenses'))[0]).toMatchObject({ currency: EURO, amount: '20.00' });
});

test('nobody is billed for what was spent on a customer who is taken back', async ({
  app,
  page,
  crm,
}) => {
  await app.remember(crm, maren);
  await app.start('/admin/expenses/create');
  await app.pick('Expense Category', 'Travel');
  await page.getByLabel('Amount').fill('20');
  await pickCustomer(app, 'Kestrel Coffee');
  await page.getByRole('checkbox', { name: 'Billable' }).click();
  await page.getByRole('button', { name: 'Customer' }).click();
  await app.button('Clear').click();
  await app.button('Select').click();
  await app.button('Save').click();
  await app.isAt('View Expense');
  // The box was ticked while there was a customer. Taking the customer back has to undo that as
  // well, though nobody unticked it.
  expect((await crm.rows('expenses'))[0]).toMatchObject({ clientid: '0', billable: '0' });
});

test("a customer without a currency of their own is billed in the company's", async ({
  app,
  page,
  crm,
}) => {
  const before = await expenseWith(
    crm,
    (row) => row['currency'] === EURO && row['clientid'] !== '0',
  );
  const customer = (await crm.rows('customers')).find(
    ({ userid }) => userid === before['clientid'],
  )!;
  // The customer is found as before but has no currency to offer. The expense is stored in euros,
  // so the USD expected below cannot come from the expense.
  await crm.trouble({ on: 'customers/search', json: [{ ...customer, default_currency: null }] });
  await openEditor(app, crm, before);
  await page.getByRole('tab', { name: 'Advanced Options' }).click();
  await expect(page.locator('ion-select').filter({ hasText: 'Currency' })).toContainText('USD');
});

test('a stored expense keeps its currency, whatever its customer is billed in, and takes a typed date', async ({
  app,
  page,
  crm,
}) => {
  const { userid, company } = (await crm.rows('customers')).find(
    ({ default_currency, active }) => default_currency !== EURO && active === '1',
  )!;
  const { category } = await expenseWith(crm, () => true);
  // Sent month first, because the switch to German dates follows only after this. The customer's
  // own currency is another one, which sets up the conflict that the test is about.
  const { insert_id } = await crm.does(maren, 'POST', 'expenses', {
    ...{ category, date: '01-15-2026', amount: '400.26' },
    ...{ clientid: userid, currency: EURO },
  });
  await crm.writeGermanDates();
  await openEditor(app, crm, { expenseid: insert_id });
  // Their currency is known once they are on offer.
  await page.getByRole('button', { name: `Customer ${company}` }).click();
  // A second entry on the list shows that the customers have arrived, and with them the currency
  // that must not replace the stored one.
  await page.getByRole('radio').nth(1).waitFor();
  await app.button('Select').click();

  const typed = page.getByRole('textbox', { name: 'Expense Date' });
  await typed.click();
  // February has no 31st. The date must be refused, and not carried over into March.
  await typed.fill('31.02.2026');
  await expect(app.button('Update')).toBeDisabled();
  // Read as day and month, this is the third of February, as the stored date below confirms. Read
  // the other way round, it would be the second of March.
  await typed.fill('03.02.2026');
  await app.button('Update').click();
  await app.isAt('View Expense');
  expect((await crm.rows('expenses'))[0]).toMatchObject({
    amount: '400.26',
    currency: EURO,
    date: '2026-02-03',
  });
});

test('a receipt that nobody could bring back stays; one whose successor is refused comes back, or is said to be gone', async ({
  app,
  page,
  crm,
}) => {
  const expense = await withReceipt(crm);
  const [old] = await receiptsOf(crm, expense);
  const full = { on: 'expenses/attachment', method: 'POST', refusal: 'The disk is full.' };
  await openEditor(app, crm, expense);
  await page.locator('input[type=file]').setInputFiles(file('New.pdf'));
  // The old receipt cannot be fetched, so there would be nothing to put back if the upload failed.
  // The save has to stop before it deletes anything.
  await crm.trouble({ on: 'download/file', html: true, times: 1 });
  await app.button('Update').click();
  await expect(app.toast('An unknown error occurred.')).toBeVisible();
  expect(await receiptsOf(crm, expense)).toContain(old);

  // Refuses one upload, which is that of the new file. The old one is sent after it and accepted,
  // so the expense ends with what it had.
  await crm.trouble({ ...full, times: 1 });
  await app.button('Update').click();
  await expect(app.toast('The disk is full.')).toBeVisible();
  expect(await receiptsOf(crm, expense)).toEqual([old]);

  // Now the new file is refused and the old one as well, which leaves the expense without a
  // receipt, and the message has to say so.
  await crm.trouble({ ...full, times: 2 });
  await app.button('Update').click();
  await expect(app.toast('This expense has no receipt now.')).toBeVisible();
  expect(await receiptsOf(crm, expense)).toEqual([]);
  // The chosen file is still held by the editor after three failed attempts, so nobody has to pick
  // it again.
  await app.button('Update').click();
  await app.isAt('View Expense');
  expect(await receiptsOf(crm, expense)).toEqual(['New.pdf']);
});

for (const [step, method] of [
  ['deletion', 'DELETE'],
  ['upload', 'POST'],
] as const) {
  test(`a receipt is replaced though the ${step} gets no answer`, async ({
    app,
    page,
    crm,
    network,
  }) => {
    const expense = await withReceipt(crm);
    await openEditor(app, crm, expense);
    await page.locator('input[type=file]').setInputFiles(file('New.pdf'));
    await network.loseAnswer(method, 'expenses/attachment/*');
    await app.button('Update').click();
    await app.isAt('View Expense');
    // One name and no more: the old receipt is gone, and the new one was not stored twice for want
    // of an answer.
    expect(await receiptsOf(crm, expense)).toEqual(['New.pdf']);
  });
}

test('that a receipt is gone stays the last word, though the expense can no longer be read', async ({
  app,
  page,
  crm,
}) => {
  const expense = await withReceipt(crm);
  await openEditor(app, crm, expense);
  await page.locator('input[type=file]').setInputFiles(file('New.pdf'));
  // No number of times is given, so putting the old receipt back is refused like the upload of the
  // new one.
  await crm.trouble({ on: 'expenses/attachment', method: 'POST', refusal: 'The disk is full.' });
  // Keeps the next reading of the expense waiting and lets it fail later, when the message about
  // the receipt is already on the screen.
  const reading = await crm.hold(`v1/expenses/${expense['expenseid']}`, {
    method: 'GET',
    status: 500,
  });
  await app.button('Update').click();
  const gone = app.toast('This expense has no receipt now.');
  await expect(gone).toBeVisible();
  const others = page.locator('ion-toast').filter({ hasNotText: 'no receipt now' });
  await expect(others).toHaveCount(0);
  await app.receive(reading);
  // One that took its place would stand there as it goes.
  await expect(gone).toBeHidden();
  // Counts once, without waiting. An expectation that retries would also pass if another message
  // had appeared and gone again in the meantime.
  expect(await others.count()).toBe(0);
});

test('a receipt goes only for another, or when somebody says so', async ({ app, page, crm }) => {
  const expense = await withReceipt(crm);
  const [old] = await receiptsOf(crm, expense);
  const shown = (name: string) => page.getByText(`${name} (application/pdf)`);
  await openEditor(app, crm, expense);
  await page.getByLabel('Note').fill('Half of it comes back.');
  await page.locator('input[type=file]').setInputFiles(file('New.pdf'));
  await expect(shown('New.pdf')).toBeVisible();
  // Picking a file changes nothing in the CRM. The old receipt stays until a save goes through.
  expect(await receiptsOf(crm, expense)).toContain(old);
  // Refuses the change of the expense itself. As the old receipt is still there afterwards, it is
  // not touched before the expense has been stored.
  await crm.trouble({
    on: 'v1/expenses',
    method: 'PUT',
    refusal: 'The books are closed.',
    times: 1,
  });
  await app.button('Update').click();
  await expect(app.toast('The books are closed.')).toBeVisible();
  expect(await receiptsOf(crm, expense)).toContain(old);
  await app.button('Update').click();
  await app.isAt('View Expense');
  expect(await receiptsOf(crm, expense)).toEqual(['New.pdf']);
  // Listening starts before the click, as a download that began sooner would be missed.
  const downloading = page.waitForEvent('download');
  await app.button('New.pdf').click();
  expect((await downloading).suggestedFilename()).toBe('New.pdf');

  await app.button('Edit Expense').click();
  await expect(page.getByLabel('Note')).toHaveValue('Half of it comes back.');
  await page.getByLabel('Note').fill('All of it comes back.');
  await app.button('Remove file').click();
  await app.confirmDelete();
  await expect(shown('New.pdf')).toBeHidden();
  // The removal takes effect once it is confirmed, without a save. The note that was typed before
  // has to outlast it, though it is not stored yet.
  expect(await receiptsOf(crm, expense)).toEqual([]);
  await expect(page.getByLabel('Note')).toHaveValue('All of it comes back.');
});

test('a receipt that was removed is gone, though nothing else was saved', async ({
  app,
  page,
  crm,
}) => {
  const { amount } = await withReceipt(crm);
  await app.startAs(maren, crm);
  await app.chooseInMenu('Expenses');
  await app.button('Search').click();
  await page.getByRole('searchbox').fill(amount);
  // The amount is searched for as text, and the test relies on one expense alone matching it. The
  // steps below take whatever row is there.
  await expect(app.row('')).toHaveCount(1);
  await app.chooseBehind(app.row(''), 'Edit');
  await app.button('Remove file').click();
  await app.confirmDelete();
  await expect(app.button('Remove file')).toBeHidden();
  await app.button('Back').click();
  await app.isAt('Expenses');
  await app.row('').click();
  await app.isAt('View Expense');
  // Waits for the content of the screen, without which the missing receipt would prove nothing.
  await expect(page.getByText('Ref #:')).toBeVisible();
  await expect(page.getByText('Expense Receipt')).toBeHidden();
});

test('what was saved without its receipt stands in the list', async ({ app, page, crm }) => {
  await app.startAs(maren, crm);
  await app.chooseInMenu('Expenses');
  await app.button('New Expense').click();
  await page.getByLabel('Name').fill('Boards for the counter');
  await app.pick('Expense Category', 'Material');
  await page.getByLabel('Amount').fill('12.5');
  await page.locator('input[type=file]').setInputFiles(file('Receipt 7.pdf'));
  // Refuses each upload from here on, so the expense is left through Back without ever getting its
  // receipt.
  await crm.trouble({ on: 'expenses/attachment', refusal: 'The disk is full.' });
  await app.button('Save').click();
  await expect(app.toast('The disk is full.')).toBeVisible();
  await app.button('Back').click();
  await expect(app.row('Boards for the counter')).toBeVisible();
});

test('a copy opens in its editor, and however many taps make one', async ({ app, page, crm }) => {
  // Serves twice below: for the number of expenses after copying, and for the id of the copy,
  // which is expected to be the next one.
  const count = (await crm.rows('expenses')).length;
  await app.remember(crm, maren);
  await app.showTransitions();
  await app.start('/admin/expenses/view/10');
  await expect(page.getByText('Next Expense Date:')).toBeVisible();
  await crm.trouble({ on: 'expenses/copy', refusal: 'No more of these.', times: 1 });
  await app.button('Copy').click();
  await expect(app.toast('No more of these.')).toBeVisible();
  // Impatient fingers go on until the editor covers the button.
  await page.evaluate(
    ({ x, y }) => {
      // Nine pixels inside the corner of where the button was. What lies there is looked up at
      // each tap, since a screen sliding in may cover it.
      const underFinger = () => document.elementFromPoint(x + 9, y + 9) as HTMLElement;
      const tap = () => underFinger().textContent.trim() === 'Copy' && underFinger().click();
      // Tries again every millisecond and is not stopped. It does no harm later on, as it clicks
      // only while the element under the finger reads 'Copy'.
      setInterval(tap, 1);
    },
    (await app.button('Copy').boundingBox())!,
  );
  await app.isAt('Edit Expense');
  expect(await crm.rows('expenses')).toHaveLength(count + 1);
  expect(page.url()).toContain(`/edit/${count + 1}`);
});

test('the list is narrowed, and changed only by whoever may', async ({ app, page, crm }) => {
  await app.startAs(jonas, crm);
  await app.chooseInMenu('Expenses');
  await app.isAt('Expenses');
  // An empty list means that the row offers this user no actions at all.
  expect(await app.behind(app.row('').first())).toEqual([]);
  await expect(app.button('New Expense')).toBeHidden();
  await app.button('Filters').click();
  await app.button('Recurring').click();
  await app.button('Show Results').click();
  // This field is compared with a number, unlike the ids and flags elsewhere, which are strings.
  const recurring = (await crm.rows('expenses')).filter((row) => row['recurring'] === 1);
  await expect(app.row('')).toHaveCount(recurring.length);
  await app.button('Filters').click();
  await page.getByRole('button', { name: 'Months' }).click();
  await page.getByRole('checkbox', { name: 'February' }).click();
  await app.button('Apply').click();
  await app.button('Show Results').click();
  // The second filter adds to the first, so what is left are recurring expenses from February.
  // Characters 5 and 6 of a date hold the month: '2026-02-03' gives '02'.
  await expect(app.row('')).toHaveCount(
    recurring.filter(({ date }) => (date as string).slice(5, 7) === '02').length,
  );
});

test('a project tells what was spent on it, and takes more', async ({ app, page, crm }) => {
  const projects = await crm.rows('projects');
  const before = await expenseWith(crm, (row) => row['project_id'] !== '0');
  const project = projects.find(({ id }) => id === before['project_id'])!;
  const { company } = (await crm.rows('customers')).find(
    ({ userid }) => userid === project['clientid'],
  )!;
  const ofProject = (await crm.rows('expenses')).filter(
    ({ project_id }) => project_id === project['id'],
  );
  await app.remember(crm, maren);
  await app.start(`/admin/projects/view/${project['id']}`);
  await page.getByRole('tab', { name: 'Expenses' }).click();
  await expect(app.row('')).toHaveCount(ofProject.length);

  // Records an expense from within the project and returns to its tab. The project is picked by
  // hand only if asked for, and the second call leaves it out.
  const record = async (name: string, isOfProject: boolean) => {
    await app.button('New Expense').click();
    const editor = page.locator('ion-modal');
    await editor.getByLabel('Name').fill(name);
    await app.pick('Expense Category', 'Meals');
    await editor.getByLabel('Amount').fill('31');
    if (isOfProject) {
      await pickCustomer(app, company);
      // The space after the number keeps '#1 ' from also matching project 12.
      await app.pick('Project', `#${project['id']} `);
    }
    await app.button('Save').click();
    await expect(page.getByText('View Expense')).toBeVisible();
    await app.button('Back').last().click();
    // The next call looks for its editor in a modal, so this one must have closed first.
    await expect(page.locator('ion-modal')).toHaveCount(0);
  };
  await record('Sandwiches', true);
  await record('Cake for everybody', false);
  await expect(app.row('Sandwiches')).toBeVisible();
  // Two were recorded but only one was given the project, so the tab grows by one.
  await expect(app.row('')).toHaveCount(ofProject.length + 1);
});
