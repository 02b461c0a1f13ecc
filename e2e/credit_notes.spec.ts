/*
 * Follows credit notes through the app: applying them to invoices, refunding what is left,
 * changing their status, writing, filtering and deleting them. What is left of a note is worked
 * out here from its stored rows, and the tests hold the amounts on the screen and the limits of
 * the forms against that sum. They find a note in the right state, act on it, and fetch it again
 * through stored, since a row in hand does not follow later changes. Several tests open a note and
 * an invoice on top of each other, because a change in one has to reach the pages that lie
 * beneath.
 */
import type { Row } from '../demo-crm/installation.ts';
import type { App } from './support/app.ts';
import type { Crm } from './support/crm.ts';
import { expect, jonas, maren, test } from './support/test.ts';

/**
 * The status is stored as text, so these are strings. A number would never be strictly equal to
 * it.
 */
const OPEN = '1';
const CLOSED = '2';
const VOID = '3';

/**
 * Finds the line of the totals by a part of its label and gives the cell with its amount.
 */
const sumOn = (app: App, name: string) =>
  app.page.locator('app-document-totals div').filter({ hasText: name }).locator('dd');

/**
 * Amounts are text, so each is turned into a number before it is added. An empty list gives 0.
 */
const sum = (entries: Row[]): number =>
  entries.reduce((all, { amount }) => all + Number(amount), 0);
/**
 * Total less what went to invoices and what was refunded: 100.00 with 30.00 applied and 20.50
 * refunded leaves 49.5. Rounding to two places removes the remainder of binary fractions, as 0.3 -
 * 0.1 would otherwise give 0.19999999999999998.
 */
const leftOf = ({ total, applied, refunds }: Row): number =>
  Number((total - sum(applied) - sum(refunds)).toFixed(2));

/**
 * Searches from the end of the list, while new notes are put at its start. It throws when nothing
 * fits, so that a test stops here with a clear reason and not later on undefined.
 */
async function noteThat(crm: Crm, is: (note: Row) => unknown): Promise<Row> {
  const note = (await crm.rows('credit_notes')).findLast(is);
  if (!note) throw new Error('There is no such credit note');
  return note;
}

/**
 * Reads the note again by its id. This is the way to see the effect of an action, as the row
 * passed in stays as it was.
 */
const stored = (crm: Crm, { id }: Row): Promise<Row> => noteThat(crm, (note) => note['id'] === id);

async function open(app: App, { id, credit_note_number }: Row): Promise<void> {
  await app.start(`/admin/credit_notes/view/${id}`);
  await expect(app.page.getByRole('heading', { name: credit_note_number })).toBeVisible();
}

test('credit goes to an invoice, which shows it, and comes back', async ({ app, page, crm }) => {
  const invoices = await crm.rows('invoices');
  // Invoices that can take the whole credit: same customer, same currency, one of three statuses,
  // and more left to pay than the note has left. The last condition lets the test use the note up
  // on a single invoice.
  const taking = (note: Row) =>
    invoices.filter(
      ({ clientid, currency, status, total_left_to_pay }) =>
        clientid === note['clientid'] &&
        currency === note['currency'] &&
        ['1', '3', '4'].includes(status) &&
        total_left_to_pay > leftOf(note),
    );
  const note = await noteThat(
    crm,
    (row) => row['status'] === OPEN && !row['applied'].length && taking(row).length,
  );
  const [invoice] = taking(note);
  const left = leftOf(note);
  await app.startAs(maren, crm);
  await app.chooseInMenu('Credit Notes');
  await app.button('Search').click();
  await page.getByRole('searchbox').fill(note['credit_note_number']);
  await app.row(note['credit_note_number']).click();

  // The first request for invoices is refused, which the page shows as having none. Opening it
  // again has to ask anew and not keep the empty result.
  await crm.trouble({ on: 'available_creditable_invoices', refusal: 'None', times: 1 });
  await app.button('Apply to invoice').click();
  await expect(page.getByText('There are no available invoices')).toBeVisible();
  await expect(app.button('Apply')).toBeHidden();
  await app.button('Back').last().click();

  await app.button('Apply to invoice').click();
  const amount = page.getByLabel(`Amount to Credit ${invoice!['invoice_number']}`);
  // "Go" on the phone's keyboard: other invoices may get some, too.
  await amount.fill('1');
  await amount.press('Enter');
  await expect(page.getByText(/Amount to Credit:.*1\.00/)).toBeVisible();
  // The minus goes behind the digit, so the field reads '1-', which is no number and blocks Apply.
  // The '-1' further down is a number and is therefore sent.
  await amount.press('End');
  await page.keyboard.type('-');
  await expect(app.button('Apply')).toBeDisabled();
  // What can be credited is for the CRM to say.
  await amount.fill('-1');
  await app.button('Apply').click();
  await expect(app.toast('An amount can not be less than 0.')).toBeVisible();
  // One more than is left: with 49.50 it is 50.50. After the refusal the sum on the page must
  // still show this amount, so that it can be corrected.
  await amount.fill(String(left + 1));
  await app.button('Apply').click();
  await expect(app.toast(/of this credit is left/)).toBeVisible();
  await expect(page.locator('app-apply-to-invoice dl')).toContainText((left + 1).toFixed(2));
  // Exactly what is left brings the remainder to zero, which closes the note and takes the Apply
  // button away.
  await amount.fill(String(left));
  await app.button('Apply').click();
  await expect(app.status).toHaveText('Closed');
  await expect(sumOn(app, 'Remaining Amount')).toHaveText(/0[.,]00/);
  await expect(app.button('Apply to invoice')).toBeHidden();

  await page.getByRole('tab', { name: 'Invoices Credited' }).click();
  // The invoice opens over the note and must list the same credit from its side.
  await app.row(invoice!['invoice_number']).click();
  await page.getByRole('tab', { name: 'Applied Credits' }).click();
  await expect(app.row(note['credit_note_number'])).toBeVisible();
  await app.button('Back').last().click();
  const credited = app.row(invoice!['invoice_number']);
  await app.deleteRow(credited);
  await expect(credited).toBeHidden();
  // The row must not come back with the next look at the tab.
  await page.getByRole('tab', { name: 'Refunds' }).click();
  await page.getByRole('tab', { name: 'Invoices Credited' }).click();
  await expect(page.locator('app-empty')).toBeVisible();
  // Taking the credit back must undo both effects in the CRM: the entry goes, and the status
  // returns from closed to open.
  expect(await stored(crm, note)).toMatchObject({ status: OPEN, applied: [] });
  await app.showTab('Credit Note');
  await expect(app.status).toHaveText('Open');
  await expect(app.button('Apply to invoice')).toBeVisible();
  await app.button('Back').click();
  // The list was loaded while the note was open and the note has been closed since, so its row
  // must show the state after both changes.
  await expect(app.row(note['credit_note_number'])).toContainText('Open');
});

test('what is left is paid back, corrected and taken back', async ({ app, page, crm }) => {
  await crm.writeGermanDates();
  // The note may have credit applied already. Only refunds are ruled out, so that the one made
  // here stands alone in the tab.
  const note = await noteThat(crm, (row) => row['status'] === OPEN && !row['refunds'].length);
  const left = leftOf(note);
  await app.remember(crm, maren);
  await open(app, note);

  await app.chooseFrom('More', 'Refund');
  const amount = page.getByLabel('Refunded Amount');
  await expect(amount).toHaveValue(left.toFixed(2));
  await page.getByRole('button', { name: 'Payment Modes' }).click();
  await page.getByRole('radio', { name: 'Cash' }).click();
  await app.button('Select').click();
  // A single cent above the remainder is too much: with 49.50 left, 49.51 disables Save.
  await amount.fill(String(left + 0.01));
  await expect(app.button('Save')).toBeDisabled();
  await amount.fill('1.10');
  await app.button('Save').click();
  await expect(sumOn(app, 'Refund')).toHaveText(/-.*1[.,]10/);

  await page.getByRole('tab', { name: 'Refunds' }).click();
  const row = app.row('Payment Method Cash');
  await app.chooseBehind(row, 'Edit');
  // The refund being edited counts as available again. With 49.50 left at first and 1.10 refunded,
  // 48.40 remains, yet the form must allow 48.40 + 1.10 = 49.50.
  await amount.fill(String(left));
  await app.button('Update').click();
  await expect(row).toContainText(left.toFixed(2));
  const [refund] = (await stored(crm, note))['refunds'];
  expect(refund).toMatchObject({ amount: left.toFixed(2), payment_mode: '3' });
  // The CRM was switched to German dates, so the form has to send today's date in that notation:
  // day, month and year with dots between them.
  const today = new Date().toLocaleDateString('de', { dateStyle: 'medium' });
  const [first] = await crm.requests('create_refund');
  expect(first!.values['refunded_on']).toBe(today);

  await app.deleteRow(row);
  await expect(row).toBeHidden();
  expect((await stored(crm, note))['refunds']).toEqual([]);
  await app.showTab('Credit Note');
  await expect(app.status).toHaveText('Open');
  // Only the two decimals are compared, so neither the decimal mark nor a separator for thousands
  // matters: 1234.50 is checked as '50'.
  await expect(sumOn(app, 'Remaining Amount')).toContainText(left.toFixed(2).slice(-2));
});

test('a refund of earlier stays as it is when it is only opened and saved', async ({
  app,
  page,
  crm,
}) => {
  await crm.writeGermanDates();
  // A refund with a note has one more field that a careless save could lose.
  const note = await noteThat(crm, ({ refunds }) => refunds.some((refund: Row) => refund['note']));
  await app.remember(crm, maren);
  await open(app, note);
  await app.showTab('Refunds');
  await app.chooseBehind(app.row('Payment Method'), 'Edit');
  await expect(page.getByLabel('Refunded Amount')).toHaveValue(note['refunds'][0].amount);
  await app.button('Update').click();
  await expect(app.toast('Refund updated successfully.')).toBeVisible();
  // All fields of the refunds are compared. The date in particular has to survive being shown and
  // sent back in the German notation.
  expect((await stored(crm, note))['refunds']).toEqual(note['refunds']);
});

test('a refund can be raised by the credit that an invoice has given back', async ({
  app,
  page,
  crm,
}) => {
  // Both lengths must be above zero, as 0 does not count as a fit: one credit to take back and one
  // refund to raise.
  const note = await noteThat(crm, ({ applied, refunds }) => applied.length && refunds.length);
  await app.remember(crm, maren);
  await open(app, note);
  await app.showTab('Invoices Credited');
  await app.deleteRow(app.row('INV-').first());
  // The toast shows that the CRM has finished. Only then does the note, read again below, contain
  // the freed credit.
  await expect(app.toast('Applied credit deleted successfully.')).toBeVisible();
  await app.showTab('Refunds');
  await app.chooseBehind(app.row('Payment Method').first(), 'Edit');
  // The limit is what is left now plus the refund's own amount. With 10.00 left, 30.00 given back
  // and a refund of 5.00, it is 40.00 + 5.00 = 45.00. A form still using the older remainder would
  // stop at 15.00.
  const most = leftOf(await stored(crm, note)) + Number(note['refunds'][0].amount);
  await page.getByLabel('Refunded Amount').fill(most.toFixed(2));
  await expect(app.button('Update')).toBeEnabled();
});

test('what changes where it lies open a second time shows beneath', async ({ app, page, crm }) => {
  const note = await noteThat(crm, (row) => row['status'] === OPEN && row['applied'].length);
  await app.remember(crm, maren);
  await open(app, note);
  await page.getByRole('tab', { name: 'Invoices Credited' }).click();
  await app.row('INV-').first().click();
  await page.getByRole('tab', { name: 'Applied Credits' }).click();
  // The same note is now open twice, with the invoice in between: the page itself, and two modals
  // on it.
  await app.row(note['credit_note_number']).click();

  await app.chooseFrom('More', 'Refund');
  await page.getByRole('button', { name: 'Payment Modes' }).click();
  await page.getByRole('radio', { name: 'Cheque' }).click();
  await app.button('Select').click();
  // The amount is left as the form proposes it, which is the whole remainder.
  await app.button('Save').click();
  await expect(app.toast('Refund added successfully.')).toBeVisible();
  await app.button('Back').last().click();
  // One Back removes one modal. After the second, the note opened first is in view again, and it
  // must show the refund that was added in the copy above it.
  await expect(page.locator('ion-modal')).toHaveCount(1);
  await app.button('Back').last().click();
  await expect(page.locator('ion-modal')).toHaveCount(0);
  await page.getByRole('tab', { name: 'Refunds' }).click();
  await expect(app.row('Payment Method Cheque')).toBeVisible();
});

test('an invoice follows credit that is taken back over it', async ({ app, page, crm }) => {
  const note = await noteThat(crm, ({ applied }) => applied.length);
  const [{ invoice_id }] = note['applied'];
  await app.remember(crm, maren);
  await app.start(`/admin/invoices/view/${invoice_id}`);
  // Kept as the state before. The comparison at the end reads the inner text too, since the two
  // ways of reading an element can differ in white space.
  const due = await sumOn(app, 'Amount Due').innerText();
  await app.showTab('Applied Credits');
  await app.row(note['credit_note_number']).click();
  await app.showTab('Invoices Credited');
  await app.deleteRow(app.row('INV-').first());
  await expect(app.toast('Applied credit deleted successfully.')).toBeVisible();
  await app.onTop(app.button('Back')).click();
  await expect(page.locator('ion-modal')).toHaveCount(0);
  // The invoice was loaded before the credit was taken back in the note above it, so both its list
  // and its amount due have to be brought up to date.
  await expect(app.row(note['credit_note_number'])).toBeHidden();
  await app.showTab('Invoice');
  await expect(sumOn(app, 'Amount Due')).not.toHaveText(due, { useInnerText: true });
});

test('the end of the credited invoices asks once for what came since', async ({
  app,
  page,
  crm,
}) => {
  const note = await noteThat(crm, (row) => row['applied'].length);
  const on = `v1/credit_notes/${note['id']}`;
  // Makes numbered entries from zero: credits(3) gives INV-0, INV-1 and INV-2.
  const credits = (count: number) =>
    Array.from({ length: count }, (_, id) => ({ id, invoice_id: id, invoice_number: `INV-${id}` }));
  const record = { ...note, refunds: [], remaining_credits: '0.00' };
  // The order counts: the answer with 15 entries serves the first request, and the one with 30
  // serves any later ones.
  await crm.trouble({ on, json: { ...record, applied_credits: credits(15) }, times: 1 });
  await crm.trouble({ on, json: { ...record, applied_credits: credits(30) } });
  await app.remember(crm, maren);
  await open(app, note);
  await app.showTab('Invoices Credited');
  await app.row('INV-14').scrollIntoViewIfNeeded();
  // INV-29 is in the second answer only, so its presence proves that reaching INV-14, the last of
  // the first 15, asked again. It need not be in view yet, hence attached and not visible.
  await expect(app.row('INV-29')).toBeAttached();
  await app.row('INV-29').scrollIntoViewIfNeeded();
  await expect(app.row('INV-29')).toBeInViewport();
  await expect(page.locator('ion-infinite-scroll').filter({ visible: true })).toHaveCount(0);
  // One request to open the note and one at the end of the list. Reaching the end of the 30 must
  // not cause a third.
  expect(await crm.requests(on)).toHaveLength(2);
});

test('where nothing was refunded or credited, an empty row is none', async ({ app, page, crm }) => {
  const note = await noteThat(crm, (row) => row['status'] === OPEN);
  // An entry whose fields are null takes the place of an empty list. Counted as a real one, it
  // would show a blank row where the empty state belongs.
  const none = { id: null, amount: null };
  const record = { ...note, refunds: [none], applied_credits: [none], remaining_credits: '9.00' };
  await crm.trouble({ on: `v1/credit_notes/${note['id']}`, json: record });
  await app.remember(crm, maren);
  await open(app, note);
  for (const name of ['Invoices Credited', 'Refunds']) {
    await page.getByRole('tab', { name }).click();
    // A tab visited earlier may stay in the page, so only what is visible is counted.
    await expect(page.locator('app-empty').filter({ visible: true })).toHaveCount(1);
  }
});

test('a credit note is written from the catalogue', async ({ app, page, crm }) => {
  const items = await crm.rows('items');
  // A rate with decimals, such as 12.50, would reveal rounding on the way from the catalogue to
  // the note.
  const item = items.find(({ rate }) => !Number.isInteger(Number(rate)))!;
  // The terms are set before the app starts. The break tag and the line end after it must come out
  // as a single new line in the form.
  await crm.changeSettings({ predefined_terms_credit_note: 'One year.<br />\r\nNo cash.' });
  await app.remember(crm, maren);
  await app.start('/admin/credit_notes/create');
  await app.pick('Customer', 'Kestrel');
  await expect(page.getByLabel('Unit')).toHaveCount(0);

  // Settings come again after every new document. They bring the next number, and no other words.
  await crm.changeSettings({ predefined_clientnote_credit_note: 'Words of today' });
  // The hold is set before the event that makes the app ask. Waiting for arrived proves that the
  // request was really sent, so that the empty note below is not merely checked too early.
  const settings = await crm.hold('common/settings');
  await page.evaluate(() => window.dispatchEvent(new Event('admin:credit_note_created')));
  await settings.arrived;
  await app.receive(settings);
  // The new settings contain words for this field, yet a form already open must not take them
  // over. The terms below must keep their first text as well.
  await expect(page.getByLabel('Client Note')).toHaveValue('');
  await expect(page.getByLabel('Terms & Conditions')).toHaveValue('One year.\nNo cash.');

  await app.pick('Add Item', item['description']);
  await app.button('Add').click();

  await crm.trouble({ on: 'v1/credit_notes', method: 'POST', refusal: 'Not today.', times: 1 });
  await app.button('Save').click();
  await expect(app.toast('Not today.')).toBeVisible();
  await app.button('Save').click();
  await app.isAt('View Credit Note');
  await expect(app.status).toHaveText('Open');

  const sent = await crm.requests('v1/credit_notes', 'POST');
  // The refused request and its repetition must be alike, so a failed save may not change what is
  // in the form.
  expect(sent[1]!.parts).toEqual(sent[0]!.parts);
  expect(sent[0]!.values).toMatchObject({ project_id: '', include_shipping: '0' });
  const [note] = await crm.rows('credit_notes');
  const [line] = note!['items'];
  // The rate is compared as text, exactly as the catalogue holds it.
  expect(line).toMatchObject({ rate: item['rate'], description: item['description'], taxrate: [] });
});

test('a credit note is void, open again, and deleted', async ({ app, page, crm }) => {
  // Neither credited nor refunded, so nothing else bears on the changes of status below.
  const note = await noteThat(
    crm,
    (row) => row['status'] === OPEN && !row['applied'].length && !row['refunds'].length,
  );
  await app.startAs(maren, crm);
  await app.chooseInMenu('Credit Notes');
  const row = app.row(note['credit_note_number']);
  await row.click();

  // Some refusals give their reason under another name.
  const refusal = { status: false, error: 'The year is closed.' };
  await crm.trouble({ on: 'mark_credit_note_status', json: refusal, times: 1 });
  await app.chooseFrom('More', 'Void');
  await expect(app.toast('The year is closed.')).toBeVisible();
  await app.chooseFrom('More', 'Void');
  await expect(app.status).toHaveText('Void');
  // The pill alone shows only what the app believes. This asks the CRM.
  expect((await stored(crm, note))['status']).toBe(VOID);
  await app.chooseFrom('More', 'Open');
  await expect(app.status).toHaveText('Open');

  await app.chooseFrom('More', 'Delete');
  await app.isAt('Credit Notes');
  // Waits for the list to have rows, as a missing row proves nothing while it is still loading.
  await expect(page.locator('app-swipe-row').first()).toBeVisible();
  await expect(row).toBeHidden();
});

test('a customer gets a credit note, and loses it again', async ({ app, page, crm }) => {
  const { clientid } = await noteThat(crm, ({ applied }) => applied.length);
  await app.remember(crm, maren);
  await app.start(`/admin/customers/view/${clientid}`);
  await page.getByRole('tab', { name: 'Payments' }).click();
  await expect(app.row('INV-').first()).toBeVisible();
  await page.getByRole('tab', { name: 'Credit Notes' }).click();
  await app.button('New Credit Note').click();
  await page.getByLabel('Item', { exact: true }).fill('Returned lamp');
  await page.getByLabel('Rate').fill('19.99');
  await app.button('Add').click();
  await app.button('Save').click();
  await expect(app.status).toHaveText('Open');
  const [note] = await crm.rows('credit_notes');
  expect(note).toMatchObject({ clientid, total: '19.99' });

  await app.button('Back').last().click();
  const row = app.row(note!['credit_note_number']);
  const customers = await crm.rows('customers');
  const { company } = customers.find(({ userid }) => userid === clientid)!;
  // The row has to name the customer's company, although the note was written only moments ago and
  // the tab had been opened before that.
  await expect(row).toContainText(company);
  await row.click();
  await app.chooseFrom('More', 'Delete');
  // Deleting leads back to the customer from whose page the note was opened, and the tab there
  // must no longer list it.
  await expect(page.getByRole('tab', { name: 'Contacts' })).toBeVisible();
  await expect(row).toBeHidden();
});

test('credit notes are found by their status and by who wrote them', async ({ app, page, crm }) => {
  // The expected result comes from the stored rows: a note must be closed and also written by this
  // colleague. Either filter alone could let others through.
  const found = (await crm.rows('credit_notes'))
    .filter(({ status, addedfrom }) => status === CLOSED && addedfrom === jonas.staffid)
    .map(({ credit_note_number }) => credit_note_number);
  await app.remember(crm, maren);
  await app.start('/admin/credit_notes/list');
  await app.button('Filters').click();
  await app.button('Closed').click();
  await page.getByRole('button', { name: 'Sale Agent' }).click();
  await page.getByRole('checkbox', { name: jonas.email }).click();
  await app.button('Apply').click();
  await app.button('Show Results').click();
  await expect(app.row('CN-').first()).toBeVisible();
  // The old rows may still be there for a moment after the filters are applied, so the titles are
  // read until they agree. The comparison heeds the order, and the numbers are sorted as text.
  await expect.poll(() => app.rowTitles()).toEqual(found.sort());
});

test('who may only look is offered no more', async ({ app, page, crm }) => {
  // The note needs both a credit and a refund, so that each of the two tabs has a row behind which
  // to look.
  const note = await noteThat(
    crm,
    ({ applied, refunds, status }) => status === OPEN && applied.length && refunds.length,
  );
  await app.remember(crm, jonas);
  await open(app, note);
  await expect(app.button('Edit Credit Note')).toBeHidden();
  await app.button('More').click();
  // The whole menu is compared, so Refund, Void or Delete would each fail the test if offered
  // here.
  await expect(page.locator('ion-action-sheet button')).toHaveText(['Attach File', 'Cancel']);
  await app.button('Cancel').click();
  await app.showTab('Invoices Credited');
  expect(await app.behind(app.row('INV-').first())).toEqual([]);
  await app.showTab('Refunds');
  expect(await app.behind(app.row('Payment Method').first())).toEqual([]);
});
