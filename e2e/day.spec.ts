import type { App } from './support/app.ts';
import { expect, maren, test } from './support/test.ts';

/** What a company does from day to day, across all kinds of record and by taps alone. */

async function choose(app: App, menu: string, entry: string): Promise<void> {
  await app.button(menu).last().click();
  await app.button(entry).click();
}

const show = (app: App, tab: string) =>
  app.page.getByRole('tab', { name: tab, exact: true }).last().click();
/** Screens may lie over the one that they were opened from. */
const lies = (app: App, title: string) =>
  expect(app.page.locator('ion-title').filter({ visible: true }).last()).toHaveText(title);
const back = (app: App) => app.button('Back').last().click();

test('a job goes from the first call to the last payment', async ({ app, page, crm }) => {
  test.slow();
  await app.startAs(maren, crm);
  await app.chooseInMenu('Leads');
  await app.button('New Lead').click();
  await page.getByLabel('* Name').fill('Ada Quill');
  await page.getByLabel('Company').fill('Quill & Ink');
  await page.getByLabel('Email Address').fill('ada@quill.example');
  await app.pick('Statuses', 'Qualified');
  await app.pick('Sources', 'Trade fair');
  await app.button('Save').click();
  await app.button('Convert to customer').click();
  await page.getByLabel('First Name').fill('Ada');
  await page.getByLabel('Last Name').fill('Quill');
  await app.button('Save').click();
  await app.button('View Customer').click();

  await show(app, 'Proposals');
  await app.button('New Proposal').click();
  await page.getByLabel('Subject').fill('Shelves for both shops');
  await page.getByLabel('Item', { exact: true }).fill('Shelf');
  await page.getByLabel('Qty').fill('4');
  await page.getByLabel('Rate').fill('62.5');
  await app.button('Add').click();
  await app.button('Save').click();
  await lies(app, 'View Proposal');
  await choose(app, 'Convert', 'Estimate');
  await lies(app, 'Convert to Estimate');
  await app.button('Save').click();
  await lies(app, 'View estimate');

  await choose(app, 'More', 'Convert to Project');
  await page.getByLabel('Project Name').fill('Two shops');
  await app.choose('Billing Type', 'Fixed Rate');
  await app.button('Save').click();
  await lies(app, 'View Project');
  await show(app, 'Tasks');
  await app.row('Shelf').click();
  await app.button('Start Timer').click();
  await app.button('Stop Timer').click();
  const note = page.getByRole('alertdialog');
  await note.getByRole('textbox').fill('Measured');
  await note.getByRole('button', { name: 'Save' }).click();
  await choose(app, 'Status', 'Mark as Complete');
  await back(app);
  await show(app, 'Expenses');
  await app.button('New Expense').click();
  await page.getByLabel('Name').fill('Oak boards');
  await page.getByLabel('Amount').fill('80');
  await app.pick('Expense Category', 'Material');
  await app.button('Save').click();
  await lies(app, 'View Expense');
  await back(app);
  await back(app);

  await lies(app, 'View estimate');
  await choose(app, 'Create', 'Create Invoice');
  await lies(app, 'Edit Invoice');
  await app.button('Update').click();
  await lies(app, 'View Invoice');
  await app.button('Payment').click();
  await page.getByLabel('Amount Received').fill('200');
  await app.choose('Payment Mode', 'Bank');
  await app.button('Save').click();
  await expect(page.locator('.plate strong').last()).toHaveText('Partially Paid');
});
