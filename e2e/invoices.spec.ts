/*
 * Takes single invoices through sending, payment, cancelling, copying, attaching files and
 * deletion, and checks both what the screen shows and what reached the CRM. A test picks its
 * invoice from the CRM's rows, mostly by status, opens it, acts through buttons and menus, and
 * then looks at the status on screen, the requests the CRM got or its rows read afresh. Refusals
 * are arranged just before the tap they are meant for and last one time, so the same tap repeated
 * shows the recovery. Steps within a test build on one another: the draft is sent before it is
 * paid.
 */
import { text } from 'node:stream/consumers';
import type { Row } from '../demo-crm/installation.ts';
import type { App } from './support/app.ts';
import type { Crm } from './support/crm.ts';
import { expect, maren, test, tobias } from './support/test.ts';

const UNPAID = '1';
const PARTIALLY_PAID = '3';
const DRAFT = '6';

/**
 * Takes the last match in the order the CRM gives its rows. With no invoice of that status the
 * result is undefined in spite of its type, and the test breaks at the first field it reads.
 */
const invoiceThatIs = async (crm: Crm, status: string): Promise<Row> =>
  (await crm.rows('invoices')).findLast((invoice) => invoice['status'] === status)!;

/**
 * Waits for the heading, so that whoever calls this can tap at once without meeting a screen that
 * is still loading.
 */
async function open(app: App, { id, invoice_number }: Row): Promise<void> {
  await app.start(`/admin/invoices/view/${id}`);
  await expect(app.page.getByRole('heading', { name: invoice_number })).toBeVisible();
}

test('an invoice is sent, and paid in two parts', async ({ app, page, crm }) => {
  await crm.writeGermanDates();
  await app.remember(crm, maren);
  const draft = await invoiceThatIs(crm, DRAFT);
  await open(app, draft);
  await expect(app.status).toHaveText('Draft');

  await app.button('Send invoice to client').click();
  await expect(page.frameLocator('iframe').getByText('Dear customer')).toBeVisible();
  await app.button('Send').click();
  await expect(app.toast('Choose at least one contact of the customer.')).toBeVisible();
  await page.getByRole('button', { name: 'Email to' }).click();
  // The other contact of this customer has left.
  const contacts = (await crm.rows('contacts')).filter(
    ({ userid, active }) => userid === draft['clientid'] && active === '1',
  );
  // The contacts are told from the other checkboxes on the screen by the @ in their address.
  const offered = page.getByRole('checkbox', { name: '@' });
  await expect(offered).toHaveText(contacts.map(({ email }) => new RegExp(email)));
  await offered.first().click();
  await app.button('Select').click();
  await app.button('Send').click();
  await expect(app.status).toHaveText('Unpaid');
  // The first request to this address is passed over: the values of the mail are in the second.
  const [, mail] = await crm.requests('send_to_email');
  // Word for word as it came: the editor would have put a line break between the paragraphs.
  expect(mail!.values['email_template_custom']).toContain('customer,</p><p>please');
  expect(mail!.values).toMatchObject({ attach_pdf: 'true', attach_statement: 'false' });

  // German medium dates read like 15.03.2025, the form the CRM was switched to at the start, so
  // the text can be compared with what the app sends.
  const today = new Date().toLocaleDateString('de', { dateStyle: 'medium' });
  // Some day of this month other than today: the 15th, or the 16th if today is the 15th. Both
  // exist in any month, and slice(2) further down puts the month and year of today behind it.
  const otherDay = today.startsWith('15') ? '16' : '15';
  // With an amount, the date, note, mail setting and amount are all changed first. Without one the
  // form is saved just as it opens, which tests what it suggests: the rest that is owed, today, no
  // note, and a mail to the customer.
  const pay = async (amount?: string) => {
    await app.button('Payment').click();
    await page.locator('ion-select').click();
    // The CRM knows other ways to pay, which this invoice doesn't allow.
    await expect(page.getByRole('radio')).toHaveText(['Bank']);
    await page.getByRole('radio').click();
    await app.button('OK').click();
    if (amount) {
      await page.getByRole('button', { name: 'Payment Date' }).click();
      // The blank and the $ tie the day to the last word of the button's name, so the same digits
      // elsewhere in it don't count.
      await page.getByRole('button', { name: new RegExp(` ${otherDay}$`) }).click();
      await app.button('OK').click();
      await page.getByLabel('Leave a note').fill('Brought along.');
      await page.getByRole('checkbox', { name: 'Do not send' }).click();
      // One cent more than the total, 100.01 for an invoice of 100.00, has to keep Save disabled.
      // Nothing has been paid yet at this point, so the total is still what is owed.
      await page.getByLabel('Amount Received').fill(String(Number(draft['total']) + 0.01));
      await expect(app.button('Save')).toBeDisabled();
      await page.getByLabel('Amount Received').fill(amount);
    }
    // Impatient fingers pay once.
    await app.button('Save').dblclick();
  };
  await pay('10.50');
  await expect(app.status).toHaveText('Partially Paid');
  await pay();
  await expect(app.status).toHaveText('Paid');
  await expect(app.button('Payment')).toBeDisabled();

  const sent = await crm.requests('v1/payments', 'POST');
  // Subtracting turns the total from text into a number; toFixed then rounds off what binary
  // fractions may leave behind. A total of 100.00 gives 89.5.
  const rest = Number((draft['total'] - 10.5).toFixed(2));
  // Two entries exactly, although Save was clicked twice for each payment. Amounts are compared as
  // numbers, so that 10.50 and 10.5 count as the same.
  expect(
    sent.map(({ values: { amount, date, note, do_not_send_email_template } }) => [
      Number(amount),
      ...[date, note, do_not_send_email_template],
    ]),
  ).toEqual([
    [10.5, otherDay + today.slice(2), 'Brought along.', 'true'],
    [rest, today, '', 'false'],
  ]);
  await page.getByRole('tab', { name: 'Payments' }).click();
  const payments = app.row(draft['invoice_number']);
  await expect(payments).toHaveCount(2);
  // Whichever of the two payments goes, the other still covers a part, so the status falls back
  // from Paid to Partially Paid.
  await app.deleteRow(payments.first());
  await expect(payments).toHaveCount(1);
  await app.showTab('Invoice');
  await expect(app.status).toHaveText('Partially Paid');
});

test("a customer's invoice is cancelled, valid again, and copied", async ({ app, page, crm }) => {
  const { clientid, invoice_number } = await invoiceThatIs(crm, UNPAID);
  await app.remember(crm, maren);
  await app.start(`/admin/customers/view/${clientid}`);
  await page.getByRole('tab', { name: 'Invoices' }).click();
  await app.row(invoice_number).click();
  const choose = async (entry: string) => {
    await app.button('More').click();
    await app.button(entry).click();
  };

  await choose('Mark as Cancelled');
  await expect(app.status).toHaveText('Cancelled');
  await choose('Unmark as Cancelled');
  await expect(app.status).toHaveText('Unpaid');

  await crm.trouble({ on: 'invoices/copy', refusal: 'The books are closed.', times: 1 });
  await choose('Copy Invoice');
  await expect(app.toast('The books are closed.')).toBeVisible();
  await choose('Copy Invoice');
  await expect(page.locator('ion-title', { hasText: 'Edit Invoice' })).toBeVisible();
  const numbers = (await crm.rows('invoices')).map(({ number }) => number);
  // The numbers were read after the copy was made, so the highest among them belongs to the copy.
  await expect(page.getByLabel('Invoice Number')).toHaveValue(numbers.toSorted().at(-1));
  // The invoice has made room: behind the editor lies the customer again.
  await app.button('Back').click();
  await expect(app.row(invoice_number)).toBeVisible();
});

test('the PDF of an invoice opens', async ({ app, page, crm }) => {
  await app.remember(crm, maren);
  const invoice = await invoiceThatIs(crm, UNPAID);
  await open(app, invoice);
  await app.button('PDF').click();
  // Waiting begins before the tap: a download that started sooner than the wait would be missed.
  const downloading = page.waitForEvent('download');
  await app.button('View PDF').click();
  const file = await downloading;
  expect(file.suggestedFilename()).toBe(`invoice_${invoice['id']}.pdf`);
  expect(await text(await file.createReadStream())).toMatch(/^%PDF-/);
});

test('an invoice that went out by post is marked as sent', async ({ app, page, crm }) => {
  await app.remember(crm, maren);
  // The hash is kept apart for the customer's address below; the id is needed both there and by
  // open, so it is put back.
  const { id, hash, ...draft } = await invoiceThatIs(crm, DRAFT);
  await open(app, { id, ...draft });
  const opened = page.waitForEvent('popup');
  await app.chooseFrom('More', 'View invoice as customer');
  expect((await opened).url()).toBe(`${crm.address}/invoice/${id}/${hash}`);
  await app.chooseFrom('More', 'Mark as Sent');
  await expect(app.status).toHaveText('Unpaid');
  await app.button('More').click();
  await expect(app.button('Mark as Cancelled')).toBeVisible();
  // The entry above was seen first, which proves the menu is open. In a closed menu this check
  // would pass without meaning anything.
  await expect(app.button('Mark as Sent')).toBeHidden();
});

test('one of the invoices that came of another is deleted, and no other', async ({ app, crm }) => {
  await app.remember(crm, maren);
  const invoices = await crm.rows('invoices');
  // A child names its parent in is_recurring_from; the parent is then opened, since the child is
  // to be deleted from the parent's tab.
  const child = invoices.find((row) => row['is_recurring_from'] && row['status'] === DRAFT)!;
  await open(
    app,
    invoices.find(({ id }) => id === child['is_recurring_from'])!,
  );
  await app.showTab('Child Invoices');
  const row = app.row(child['invoice_number']);
  await app.deleteRow(row);
  await expect(row).toBeHidden();
  const left = (await crm.rows('invoices')).map(({ id }) => id);
  // Comparing all ids in their order shows that the parent and the other children are still there,
  // which a mere count would not.
  expect(left).toEqual(invoices.map(({ id }) => id).filter((id) => id !== child['id']));
});

test('files are attached to an invoice, shown to the customer and deleted', async ({
  app,
  page,
  crm,
  network,
}) => {
  await app.remember(crm, maren);
  await open(app, await invoiceThatIs(crm, UNPAID));
  await app.button('More').click();
  await app.button('Attach File').click();
  const plan = { name: 'Plan.png', mimeType: 'image/png', buffer: Buffer.from('a picture') };
  // An upload says "success" where everything else says "status".
  const refusal = { success: false, message: 'The disk is full.' };
  await crm.trouble({ on: 'upload_sales_file', json: refusal, times: 1 });
  await page.locator('input[type=file]').setInputFiles(plan);
  await expect(page.locator('.tav-toast-danger').getByText(refusal.message)).toBeVisible();

  // Holding the upload keeps it under way while the dialog is closed: arrived is awaited before
  // the tap on Close, and release comes after it.
  const upload = await crm.hold('upload_sales_file');
  await page.locator('input[type=file]').setInputFiles(plan);
  await upload.arrived;
  // Whoever doesn't wait for it finds the file on the invoice all the same.
  await page.locator('app-attach-file').getByRole('button', { name: 'Close' }).click();
  await upload.release();
  const file = app.row('Plan.png');
  // Looked up anew at each use, and matches a switch that is off. The second tap through it
  // therefore works only if the refused one left the switch off.
  const toShow = file.getByRole('switch', { checked: false });

  await crm.trouble({ on: 'toggle_file_visibility', refusal: 'Not this one.', times: 1 });
  await toShow.click();
  await expect(app.toast('Not this one.')).toBeVisible();
  // The next tap would hide it again: whoever hears nothing is told to look first.
  await network.loseAnswer('GET', 'v1/misc/toggle_file_visibility/*');
  await toShow.click();
  await expect(app.toast('Check whether it was saved before you try again')).toBeVisible();
  // The answer got lost but the change had been made, and the row shows it: the switch is on
  // without a second tap.
  await expect(file.getByText('Hide from customer')).toBeVisible();
  await file.getByRole('switch', { checked: true }).click();
  await expect(file.getByText('Show to customer')).toBeVisible();

  await app.deleteRow(file);
  await expect(file).toBeHidden();
});

test('who may not take money sees what was paid, and no more', async ({ app, page, crm }) => {
  await app.remember(crm, tobias);
  const invoice = await invoiceThatIs(crm, PARTIALLY_PAID);
  await open(app, invoice);
  await expect(app.button('Payment')).toBeHidden();
  await app.button('More').click();
  // Seen first to be sure that the menu is open before the next line finds an entry missing from
  // it.
  await expect(app.button('Copy Invoice')).toBeVisible();
  await expect(app.button('Mark as Cancelled')).toBeHidden();
  // Closes the menu, which would otherwise lie over the tabs.
  await app.button('Cancel').click();
  await page.getByRole('tab', { name: 'Payments' }).click();
  expect(await app.behind(app.row(invoice['invoice_number']).first())).toEqual([]);
});
