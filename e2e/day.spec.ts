/*
 * Walks through long chains of work in which each step uses the records that the steps before it
 * have made, so the steps cannot be reordered or run alone. Between screens `lies` waits for the
 * title of the uppermost page, which keeps a tap from landing on the page before it. Two of the
 * tests use a second CRM besides the first and check that the records of the two are kept apart.
 */
import type { App } from './support/app.ts';
import { expect, maren, test, tobias } from './support/test.ts';

/** What a company does from day to day, across all kinds of record and by taps alone. */

const lies = (app: App, title: string) =>
  expect(app.onTop(app.page.locator('ion-title'))).toHaveText(title);
/**
 * Ionic keeps earlier pages in the document beneath the current one, so several Back buttons may
 * exist at once.
 */
const back = (app: App) => app.onTop(app.button('Back')).click();

test('a job goes from the first call to the last payment', async ({ app, page, crm }) => {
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
  await expect(app.button('Edit Customer')).toBeVisible();

  await app.showTab('Proposals');
  await app.onTop(app.button('New Proposal')).click();
  await page.getByLabel('Subject').fill('Shelves for both shops');
  await page.getByLabel('Item', { exact: true }).fill('Shelf');
  // The sums of the whole test rest on this item: 4 at 62.50 make 250.
  await page.getByLabel('Qty').fill('4');
  await page.getByLabel('Rate').fill('62.5');
  await app.button('Add').click();
  await app.button('Save').click();
  await lies(app, 'View Proposal');
  await app.chooseFrom('Convert', 'Estimate');
  await lies(app, 'Convert to Estimate');
  await app.button('Save').click();
  await lies(app, 'View estimate');

  await app.chooseFrom('More', 'Convert to Project');
  await page.getByLabel('Project Name').fill('Two shops');
  await app.choose('Billing Type', 'Fixed Rate');
  await app.button('Save').click();
  await lies(app, 'View Project');
  await app.showTab('Tasks');
  // Nobody wrote this task; it bears the name of the item from the estimate that became the
  // project.
  await app.row('Shelf').click();
  await app.button('Start Timer').click();
  await app.button('Stop Timer').click();
  // Stopping the timer asks for a note, and the dialog has a Save button of its own, so the search
  // is limited to the dialog.
  const note = page.getByRole('alertdialog');
  await note.getByRole('textbox').fill('Measured');
  await note.getByRole('button', { name: 'Save' }).click();
  await app.chooseFrom('Status', 'Mark as Complete');
  await back(app);
  await app.showTab('Expenses');
  await app.button('New Expense').click();
  await page.getByLabel('Name').fill('Oak boards');
  await page.getByLabel('Amount').fill('80');
  await app.pick('Expense Category', 'Material');
  await app.button('Save').click();
  await lies(app, 'View Expense');
  // Two steps back, from the expense to the project and from there to the estimate, from which the
  // invoice is made.
  await back(app);
  await back(app);

  await lies(app, 'View estimate');
  await app.chooseFrom('Create', 'Create Invoice');
  // The new invoice opens for editing first, so it takes an Update to reach its view.
  await lies(app, 'Edit Invoice');
  await app.button('Update').click();
  await lies(app, 'View Invoice');
  await app.button('Payment').click();
  // Pays 200 of 250, which leaves 50 open for the credit note further down.
  await page.getByLabel('Amount Received').fill('200');
  await app.choose('Payment Mode', 'Bank');
  await app.button('Save').click();
  await expect(app.status).toHaveText('Partially Paid');

  // One shelf came back.
  const customer = (await crm.rows('customers')).find(({ company }) => company === 'Quill & Ink')!;
  // The customer came from a lead and got its number on the way, so the number is looked up in the
  // CRM by company.
  await app.start(`/admin/customers/view/${customer['userid']}`);
  await app.showTab('Credit Notes');
  await app.button('New Credit Note').click();
  await page.getByLabel('Item', { exact: true }).fill('Shelf, returned');
  // The quantity is left as the form has it. The 50 is just what the invoice still lacks: 200 paid
  // and 50 credited make 250.
  await page.getByLabel('Rate').fill('50');
  await app.button('Add').click();
  await app.button('Save').click();
  await app.button('Apply to invoice').click();
  await page.getByLabel('Amount to Credit').fill('50');
  await app.button('Apply').click();
  // All of the credit is used up by the one invoice, which closes the note.
  await expect(app.status).toHaveText('Closed');
  await app.showTab('Invoices Credited');
  await app.row('INV-').click();
  await lies(app, 'View Invoice');
  await expect(app.status).toHaveText('Paid');
});

test('a ticket is answered from the notification that tells of it', async ({
  app,
  page,
  crm,
  otherCrm,
  phone,
}) => {
  const ticket = (await otherCrm.rows('tickets')).find(({ status }) => status === '1')!;
  // Remembered first and signed in to the other afterwards, so that the app is at `crm` when the
  // notification comes.
  await app.remember(otherCrm, maren);
  await app.startAs(tobias, crm);
  await phone.tapNotification({
    domain: otherCrm.address,
    identifier: otherCrm.name,
    action_url: `tickets/ticket/${ticket['ticketid']}`,
  });
  // The subject can only appear once the app has changed over to the CRM that the notification
  // names.
  await lies(app, ticket['subject']);
  await app.button('Add Reply').click();
  await app.writing.fill('We come tomorrow.');
  await app.pick('Status Open', 'Answered');
  await app.button('Save').click();
  await expect(page.locator('app-ticket-thread')).toContainText('We come tomorrow.');
  const stored = (await otherCrm.rows('tickets')).find(
    ({ ticketid }) => ticketid === ticket['ticketid'],
  );
  expect(stored).toMatchObject({ status: '3' });
  // The CRM that was open at first must not have been asked for any ticket, not even before the
  // change.
  expect(await crm.requests('tickets')).toEqual([]);
});

test('who sells works on through a dead spot, for one company and for the other', async ({
  app,
  page,
  crm,
  otherCrm,
  network,
}) => {
  // Both accounts have to be known from the start, as the test changes over to the second one
  // later.
  await app.remember(otherCrm, tobias);
  await app.startAs(tobias, crm);
  await app.chooseInMenu('Customers');
  await app.row('@').first().click();
  await expect(app.button('Edit Customer')).toBeVisible();
  // The customer is whichever came first in the list, so the number is taken from the end of the
  // address once the view is open.
  const clientid = page.url().split('/').at(-1);
  // Credit is for others to give.
  await app.showTab('Credit Notes');
  await expect(app.button('New Credit Note')).toHaveCount(0);
  await app.showTab('Estimates');
  await app.button('New Estimate').click();
  await page.getByLabel('Item', { exact: true }).fill('Coffee tasting');
  await page.getByLabel('Rate').fill('19.99');
  await app.button('Add').click();
  // Cut off only after the item was added. Save is tapped again later without filling in anything,
  // so the form has to outlast the failure.
  await network.goAway();
  await app.button('Save').click();
  await expect(app.toast('No internet connection available.')).toBeVisible();
  await network.comeBack();
  await app.button('Save').click();
  await lies(app, 'View estimate');
  // Takes the first row for the estimate just written; the customer and the total of 19.99 then
  // confirm it.
  const [written] = await crm.rows('estimates');
  expect(written).toMatchObject({ clientid, total: '19.99' });
  await back(app);
  await back(app);
  await app.switchInstallation();
  await app.chooseInMenu('Estimates');
  // Waits for some estimate to be listed first, since a list that is still empty would pass the
  // next check for nothing.
  await expect(app.row('EST-').first()).toBeVisible();
  await expect(app.row(written!['estimate_number'])).toHaveCount(0);
});
