import { text } from 'node:stream/consumers';
import type { Row } from '../demo-crm/installation.ts';
import { expect, jonas, maren, test } from './support/test.ts';

const PARTIALLY_PAID = '3';

test('a payment is read, downloaded and corrected', async ({ app, page, crm }) => {
  await crm.writeGermanDates();
  const payment = (await crm.rows('payments')).at(-1)!;
  await app.startAs(maren, crm);
  await app.chooseInMenu('Payments');
  const row = app.row(`#${payment['id']} -`);
  await row.click();
  await expect(page.getByRole('heading', { name: 'Payment Receipt' })).toBeVisible();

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
  const [year, month, day] = payment['date'].split('-');
  await page.getByRole('button', { name: 'Payment Date' }).click();
  await expect(page.locator('ion-datetime .calendar-day-active')).toHaveText(String(Number(day)));
  await app.button('Cancel').click();
  await app.button('Update').click();
  await expect(page.getByText('TR-88213').filter({ visible: true })).toBeVisible();
  const [sent] = await crm.requests('v1/payments', 'PUT');
  expect(sent!.values).toMatchObject({
    paymentmode: payment['paymentmode'],
    date: `${day}.${month}.${year}`,
  });
  await app.button('Back').click();
  await expect(row).toContainText('TR-88213');
});

test("an invoice's payments open over it", async ({ app, page, crm }) => {
  const invoices = await crm.rows('invoices');
  const invoice = invoices.find(
    ({ status, total_paid }: Row) => status === PARTIALLY_PAID && Number(total_paid),
  )!;
  await app.remember(crm, jonas);
  await app.start(`/admin/invoices/view/${invoice['id']}`);
  await page.getByRole('tab', { name: 'Payments' }).click();
  await app.row(invoice['invoice_number']).first().click();
  await expect(page.getByRole('columnheader', { name: 'Amount Due' })).toBeVisible();
  await expect(app.button('Edit Payment')).toBeHidden();
  await app.button('Back').last().click();
  await expect(app.row(invoice['invoice_number']).first()).toBeVisible();
});
