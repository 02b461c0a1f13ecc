import type { Row } from '../demo-crm/installation.ts';
import { goOn } from './support/app.ts';
import { expect, maren, test } from './support/test.ts';

/** What happens at a colleague's desk to the very records that are open on this phone. */

test.beforeEach(async ({ app, crm }) => {
  await app.remember(crm, maren);
  await crm.writeGermanDates();
});

test('what a colleague has paid, billed or used up is not paid, billed or used again', async ({
  app,
  page,
  crm,
}) => {
  const find = async (kind: string, fits: (row: Row) => unknown) =>
    (await crm.rows(kind)).find(fits)!;
  const date = '05.01.2027';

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
  expect(await crm.requests('convert_to_invoice')).toHaveLength(2);
});
