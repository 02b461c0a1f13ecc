/*
 * Follows payments through the app: reading, downloading, correcting and deleting them, and adding
 * new ones. Expected values come from the CRM's rows or from requests made to it directly, while
 * the changes under test go through the screens. Many tests open a payment over an invoice or
 * customer, change it, go back and check that the page beneath has followed. For that the page has
 * to be loaded before the change, or it would simply show fresh data.
 */
import { text } from 'node:stream/consumers';
import type { Row } from '../demo-crm/installation.ts';
import type { Crm } from './support/crm.ts';
import { expect, jonas, maren, test } from './support/test.ts';

const PARTIALLY_PAID = '3';

/**
 * Gives 5 March 2026 as 05.03.2026. Days have two digits, so the first two characters are the day
 * that the list shows in its date block.
 */
const inGerman = (date: Date) => date.toLocaleDateString('de', { dateStyle: 'medium' });

test('a payment is read, downloaded and corrected', async ({ app, page, crm }) => {
  // Has to come before the correction below, which sends its date in the German form.
  await crm.writeGermanDates();
  const payment = (await crm.rows('payments')).at(-1)!;
  // The money had come weeks before somebody recorded it.
  const recorded = new Date(payment['daterecorded']);
  // A day below 1 rolls back into earlier months: 10 March 2026 less 40 days is day -30 of March,
  // which is 29 January. Forty days always reach another month and another day number, so the two
  // dates can't be mistaken for each other.
  const paid = new Date(recorded.getFullYear(), recorded.getMonth(), recorded.getDate() - 40);
  await crm.does(maren, 'PUT', `payments/${payment['id']}`, { date: inGerman(paid) });
  await app.startAs(maren, crm);
  await app.chooseInMenu('Payments');
  const row = app.row(`#${payment['id']} -`);
  await expect(row.locator('app-date-block strong')).toHaveText(inGerman(recorded).slice(0, 2));
  await row.click();
  await expect(page.getByRole('heading', { name: 'Payment Receipt' })).toBeVisible();
  await expect(page.locator('.receipt dl div', { hasText: 'Payment Date' })).toContainText(
    inGerman(recorded),
  );

  // Refuses only the first download. The server's own words must reach the user, and the second
  // click must work.
  await crm.trouble({ on: 'payments/pdf', refusal: 'The printer is busy.', times: 1 });
  await app.button('Download').click();
  await expect(app.toast('The printer is busy.')).toBeVisible();
  const downloading = page.waitForEvent('download');
  await app.button('Download').click();
  const file = await downloading;
  expect(file.suggestedFilename()).toBe(`payment_${payment['id']}.pdf`);
  expect(await text(await file.createReadStream())).toMatch(/^%PDF-/);

  // Without the list of modes, the payment keeps the one that it has.
  await crm.trouble({ on: 'common/payment_mode', status: 500 });
  await app.button('Edit Payment').click();
  await page.getByLabel('Transaction ID').fill('TR-88213');
  // "Go" on the phone's keyboard: there is more to correct.
  await page.getByLabel('Transaction ID').press('Enter');
  await page.getByRole('button', { name: 'Payment Date' }).click();
  // The editor has to open on the day of payment, although the list and the receipt show the day
  // of recording. Cancel then leaves that date as it was, which the request sent below confirms.
  await expect(page.locator('ion-datetime .calendar-day-active')).toHaveText(
    String(paid.getDate()),
  );
  await app.button('Cancel').click();
  await app.button('Update').click();
  await expect(page.getByText('TR-88213').filter({ visible: true })).toBeVisible();
  const sent = (await crm.requests('v1/payments', 'PUT')).at(-1);
  expect(sent!.values).toMatchObject({
    paymentmode: payment['paymentmode'],
    date: inGerman(paid),
  });
  await app.button('Back').click();
  await expect(row).toContainText('TR-88213');
});

/**
 * Number turns a total_paid of '0.00' into 0, which is passed over, so the invoice has money
 * received and still something due.
 */
const invoiceWithPayment = async (crm: Crm): Promise<Row> =>
  (await crm.rows('invoices')).find(
    ({ status, total_paid }) => status === PARTIALLY_PAID && Number(total_paid),
  )!;

test("an invoice's payments open over it", async ({ app, page, crm }) => {
  const invoice = await invoiceWithPayment(crm);
  await app.remember(crm, jonas);
  await app.start(`/admin/invoices/view/${invoice['id']}`);
  await page.getByRole('tab', { name: 'Payments' }).click();
  await app.row(invoice['invoice_number']).first().click();
  await expect(page.getByRole('columnheader', { name: 'Amount Due' })).toBeVisible();
  // Checked only after the receipt's table is visible, since a button also counts as hidden while
  // the page is still loading.
  await expect(app.button('Edit Payment')).toBeHidden();
  await app.button('Back').last().click();
  await expect(app.row(invoice['invoice_number']).first()).toBeVisible();
});

test('a receipt tells what is due since another payment has gone', async ({ app, page, crm }) => {
  const { id: invoiceid } = await invoiceWithPayment(crm);
  const first = (await crm.rows('payments')).find((row) => row['invoiceid'] === invoiceid)!;
  const { paymentmode } = first;
  // Adds a second payment directly in the CRM, so that deleting it in the app leaves the first one
  // to look at.
  const { insert_id } = await crm.does(maren, 'POST', 'payments', {
    invoiceid,
    paymentmode,
    date: '01-15-2026',
    amount: 1,
  });
  await app.remember(crm, maren);
  await app.start(`/admin/invoices/view/${invoiceid}`);
  await app.showTab('Payments');
  const second = app.row(`#${insert_id} -`);
  await app.deleteRow(second);
  await expect(second).toBeHidden();
  // Asked after the deletion, because the amount due changes with it: 50 with both payments
  // becomes 51 once the payment of 1 is gone.
  const { invoice_amount_due } = await crm.does(maren, 'GET', `payments/${first['id']}`);
  await app.row(`#${first['id']} -`).click();
  await expect(app.onTop(page.getByRole('cell'))).toHaveText(invoice_amount_due);
});

test('an invoice follows a payment that is corrected over it', async ({ app, page, crm }) => {
  const invoice = await invoiceWithPayment(crm);
  await app.remember(crm, maren);
  await app.start(`/admin/invoices/view/${invoice['id']}`);
  const due = page.locator('app-document-totals .sum').filter({ hasText: 'Amount Due' });
  const before = await due.innerText();
  await app.showTab('Payments');
  await app.row(invoice['invoice_number']).first().click();
  await app.button('Edit Payment').click();
  await page.getByLabel('Amount Received').fill('0.01');
  await app.button('Update').click();
  await expect(page.locator('.receipt .total')).toContainText('0.01');
  // The payment lies on top again.
  await expect(app.button('Edit Payment')).toBeVisible();
  await app.onTop(app.button('Back')).click();
  await app.showTab('Invoice');
  await expect(due).toBeVisible();
  // The earlier text was taken with innerText, so this one must be too. By default textContent is
  // compared, which has no breaks between blocks, and the texts could then differ although the
  // amount had stayed the same. The sum is awaited first, as innerText works differently on hidden
  // elements.
  await expect(due).not.toHaveText(before, { useInnerText: true });
});

test('payments that can not be sorted are there for a second try', async ({ app, page, crm }) => {
  const invoice = await invoiceWithPayment(crm);
  await app.remember(crm, maren);
  await app.start(`/admin/invoices/view/${invoice['id']}`);
  await app.showTab('Payments');
  const row = app.row(invoice['invoice_number']).first();
  await expect(row).toBeVisible();
  // Armed after the first load, so that only the sorted request fails. Leaving the tab and
  // returning must then bring the rows back.
  await crm.trouble({ on: 'payments/search', status: 500, times: 1 });
  await app.button('Sort').click();
  await page.getByRole('button', { name: 'Ascending' }).first().click();
  await expect(app.toast('Internal Server Error')).toBeVisible();
  await app.showTab('Invoice');
  await app.showTab('Payments');
  await expect(row).toBeVisible();
});

test("a customer's tabs follow money that goes, and money that comes", async ({
  app,
  page,
  crm,
}) => {
  const [payments, invoices] = await Promise.all([crm.rows('payments'), crm.rows('invoices')]);
  // Finds a payment that covers its invoice alone, so that deleting it leaves the invoice unpaid.
  // The amounts are compared as strings: '120.00' equals '120.00' but not '120'.
  const payment = payments.findLast(({ invoiceid, amount }) =>
    invoices.some(({ id, total }) => id === invoiceid && total === amount),
  )!;
  const { clientid, invoice_number } = invoices.find(({ id }) => id === payment['invoiceid'])!;
  const invoice = app.row(invoice_number);
  await app.remember(crm, maren);
  await app.start(`/admin/customers/view/${clientid}`);
  await app.showTab('Invoices');
  // The check minds capitals, so 'Unpaid' doesn't pass for 'Paid'.
  await expect(invoice).toContainText('Paid');
  await app.showTab('Payments');
  await app.deleteRow(app.row(`#${payment['id']} -`));
  await app.showTab('Invoices');
  // Which of the two appears depends on the invoice's due date, so both are accepted.
  await expect(invoice).toContainText(/Unpaid|Overdue/);

  await invoice.click();
  await app.button('Payment').click();
  await page.locator('ion-select').click();
  await page.getByRole('radio').first().click();
  await app.button('OK').click();
  // No amount has been typed in, so the status Paid below also shows that the form proposes the
  // whole sum due.
  await app.button('Save').click();
  await expect(app.status).toHaveText('Paid');
  await app.onTop(app.button('Back')).click();
  await app.showTab('Payments');
  await expect(app.row(invoice_number)).toBeVisible();
});
