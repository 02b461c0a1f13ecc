/*
 * Runs the app against a demo CRM whose answers get lost, fail or come back as null, and checks
 * what the user is told and what the screens still show. The usual path is to read rows from the
 * CRM as expected values, remember an account, start on a page, arm a fault and then make the app
 * send the request in question. A fault has to be armed before the step that triggers its request,
 * or the answer gets through. Afterwards the screen, and for payments and invoices the CRM's own
 * rows too, tell whether something was stored and how often.
 */
import type { Row } from '../demo-crm/installation.ts';
import { type App, goOn } from './support/app.ts';
import { expect, maren, test } from './support/test.ts';

const UNPAID = '1';
const DRAFT = '6';
/**
 * Expected after a lost POST: the record may exist already, so trying again blindly could create a
 * second one.
 */
const IS_UNKNOWN = 'Check whether it was saved before you try again';
/**
 * Expected after a lost GET or PUT, which can be repeated without adding a record.
 */
const TRY_AGAIN = 'Please try again later';

test('whoever hears nothing of a payment is told to look first, and has it once', async ({
  app,
  page,
  crm,
  network,
}) => {
  const invoice = (await crm.rows('invoices')).find(({ status }) => status === UNPAID)!;
  // Counted before Save is pressed twice. With 12 payments here, 13 at the end prove that the
  // offline attempt stored nothing and the unanswered one stored exactly one.
  const payments = await crm.rows('payments');
  await app.remember(crm, maren);
  await app.start(`/admin/invoices/view/${invoice['id']}`);
  await app.button('Payment').click();
  await app.choose('Payment Mode', 'Bank');
  await page.getByLabel('Transaction ID').fill('TR-1');

  // What never left may be sent again.
  await network.goAway();
  await app.button('Save').click();
  await expect(app.toast('No internet connection')).toBeVisible();
  await network.comeBack();

  await network.loseAnswer('POST', 'v1/payments');
  await app.button('Save').click();
  await expect(app.toast(IS_UNKNOWN)).toBeVisible();
  // The form must keep its input and stay usable, because the app can't know whether the payment
  // was stored.
  await expect(page.getByLabel('Transaction ID')).toHaveValue('TR-1');
  await expect(app.button('Save')).toBeEnabled();
  expect(await crm.rows('payments')).toHaveLength(payments.length + 1);
  await app.onTop(app.button('Back')).click();
  await app.showTab('Payments');
  await expect(app.row('TR-1')).toBeVisible();
});

/**
 * Fills in a lead form that is already open and leaves it unsaved, so that each caller can arm its
 * fault between the filling and the click on Save.
 */
async function writeLead({ page }: App): Promise<void> {
  await page.getByLabel('* Name').fill('Ada Quill');
  for (const [field, choice] of Object.entries({ Statuses: 'Qualified', Sources: 'Trade fair' })) {
    await page.getByRole('button', { name: field }).click();
    await page.getByRole('radio', { name: choice }).click();
  }
}

test('whoever goes to look for what they have saved finds it', async ({ app, crm, network }) => {
  await app.remember(crm, maren);
  await app.start('/admin/leads/list');
  await app.button('New Lead').click();
  await writeLead(app);
  await network.loseAnswer('POST', 'v1/leads');
  await app.button('Save').click();
  await expect(app.toast(IS_UNKNOWN)).toBeVisible();
  // The app never learned the new lead's id, and its list was loaded before the lead existed. The
  // row can therefore only appear if the list takes in what the server has now.
  await app.button('Back').click();
  await expect(app.row('Ada Quill')).toBeVisible();
});

test('what was saved shows, though the line drops right after', async ({ app, crm, network }) => {
  await app.remember(crm, maren);
  await app.start('/admin/leads/create');
  await writeLead(app);
  // The POST gets its answer in this test. What is lost is the read of the new lead that follows,
  // so the heading has to appear in spite of the failure message.
  await network.loseAnswer('GET', 'v1/leads/*');
  await app.button('Save').click();
  await expect(app.toast(TRY_AGAIN)).toBeVisible();
  await expect(app.page.getByRole('heading', { name: 'Ada Quill' })).toBeVisible();
});

test('a record shows what was done with it, though the line drops right after', async ({
  app,
  page,
  crm,
  network,
}) => {
  await app.remember(crm, maren);
  const { id, clientid } = (await crm.rows('invoices')).find(({ status }) => status === DRAFT)!;
  // Loses just the read of this invoice, not the request that changes it. It is called anew ahead
  // of each of the three actions below, so that every one of them meets a lost read of its own.
  const dropLine = () => network.loseAnswer('GET', `v2/invoices/${id}`);
  await app.start(`/admin/invoices/view/${id}`);
  await expect(app.status).toHaveText('Draft');
  await app.chooseFrom('More', 'Attach File');
  await dropLine();
  const plan = { name: 'Plan.png', mimeType: 'image/png', buffer: Buffer.from('a picture') };
  await page.locator('input[type=file]').setInputFiles(plan);
  await expect(app.row('Plan.png')).toBeVisible();

  await app.button('Send invoice to client').click();
  await page.getByRole('button', { name: 'Email to' }).click();
  await page.getByRole('checkbox', { name: '@' }).first().click();
  await app.button('Select').click();
  await dropLine();
  await app.button('Send').click();
  // Checks only that the invoice has left Draft, so it holds whichever status the sending leads
  // to.
  await expect(app.status).not.toHaveText('Draft');

  await dropLine();
  await app.chooseFrom('More', 'Mark as Cancelled');
  await expect(app.status).toHaveText('Cancelled');

  // From its own page to the editor and back.
  await goOn(page, `/admin/customers/view/${clientid}`);
  await app.button('Edit Customer').click();
  await page.getByLabel('Company').fill('Under another name');
  // Armed once the editor is filled in, so that the read after Update is at stake and not the one
  // that opened the editor.
  await network.loseAnswer('GET', `v1/customers/${clientid}`);
  await app.button('Update').click();
  await expect(page.locator('app-fact', { hasText: 'Under another name' })).toBeVisible();
});

test('a new record stands in its list, though nobody could read it', async ({ app, crm }) => {
  await app.remember(crm, maren);
  await app.start('/admin/leads/list');
  await app.button('New Lead').click();
  await writeLead(app);
  // Predicts the id of the lead about to be saved: with 30 leads it is 31. This holds as long as
  // ids run from 1 without gaps, and the count must be taken before Save adds a row. The trouble
  // has no limit of times, so a repeated read fails as well.
  const next = (await crm.rows('leads')).length + 1;
  await crm.trouble({ on: `leads/${next}`, method: 'GET', status: 500 });
  await app.button('Save').click();
  await expect(app.toast('Internal Server Error')).toBeVisible();
  await app.button('Back').click();
  await expect(app.row('Ada Quill')).toBeVisible();
});

test('a lost answer is asked for once more, and passes for nothing nowhere', async ({
  app,
  page,
  crm,
  network,
}) => {
  const [lead] = await crm.rows('leads');
  // Arms the loss, then performs the step that sends the request; the step comes as a function
  // because it must not run earlier. The user has to see the message, and no empty state may stand
  // in for the failed answer. Callers then expect the real data without doing anything more, which
  // shows that the app asked again by itself.
  const isLost = async (request: string, ask: () => Promise<void>) => {
    await network.loseAnswer('GET', `v*/${request}`);
    await ask();
    await expect(app.toast(TRY_AGAIN)).toBeVisible();
    await expect(page.locator('app-empty')).toHaveCount(0);
  };
  await app.remember(crm, maren);
  await app.start('/admin/leads/list');
  // The full list has to stand before the search begins. Otherwise the single row expected later
  // could belong to a list that is still loading.
  await expect(app.row('')).toHaveCount(20);
  await app.button('Search').click();
  await isLost('leads/search*', () => page.getByRole('searchbox').fill(lead!['email']));
  await expect(app.row(lead!['name'])).toHaveCount(1);

  // Picks an invoice that belongs to a project: a project_id of '0' becomes 0 and is passed over,
  // while '7' becomes 7 and fits.
  const invoice = (await crm.rows('invoices')).find(({ project_id }) => Number(project_id))!;
  await app.start(`/admin/projects/view/${invoice['project_id']}`);
  await isLost('invoices/search*', () => app.showTab('Invoices'));
  await expect(app.row(invoice['invoice_number'])).toBeVisible();

  await app.start(`/admin/invoices/view/${invoice['id']}`);
  await isLost('invoices/activity/*', () => app.showTab('Activity Log'));
  await expect(page.getByText('created the invoice')).toBeVisible();

  await app.start('/admin/invoices/create');
  await page.getByRole('button', { name: 'Customer' }).click();
  const offered = page.getByRole('radio');
  await expect(offered).toHaveCount(20);
  const names = (await offered.allTextContents()).join();
  // Looks for an active customer who is not among the twenty offered, so that only a search on the
  // server can bring the name up. The names are joined into one string, so a company whose name is
  // part of an offered one is passed over too.
  const { company } = (await crm.rows('customers')).find(
    (customer) => customer['active'] === '1' && !names.includes(customer['company']),
  )!;
  await isLost('customers/search*', () => page.getByRole('searchbox').fill(company));
  await expect(page.getByRole('radio', { name: company })).toBeVisible();

  await isLost(`leads/${lead!['id']}`, () => app.start(`/admin/leads/edit/${lead!['id']}`));
  await expect(page.getByLabel('* Name')).toHaveValue(lead!['name']);
  await expect(app.button('Update')).toBeEnabled();
});

test('an invoice that is saved again has its lines once', async ({ app, crm, network }) => {
  const invoice = (await crm.rows('invoices')).find(({ status }) => status === UNPAID)!;
  await app.remember(crm, maren);
  await app.start(`/admin/invoices/edit/${invoice['id']}`);
  await expect(app.button('Update')).toBeEnabled();
  await network.loseAnswer('PUT', `v1/invoices/${invoice['id']}`);
  await app.button('Update').click();
  // A change may be sent again.
  await expect(app.toast(TRY_AGAIN)).toBeVisible();
  await app.button('Update').click();
  await app.isAt('View Invoice');
  const saved = (await crm.rows('invoices')).find(({ id }) => id === invoice['id'])!;
  // The first PUT may have been carried out although its answer was lost, and the second sends the
  // same lines again. An invoice with two lines must still have two afterwards, not four.
  expect(saved['items']).toHaveLength(invoice['items'].length);
});

/**
 * Finds a proposal to a customer that is not yet tied to an invoice or estimate. Null, undefined
 * and an empty string count as not tied; the string '0' would count as tied, because it is truthy.
 */
const isOffer = ({ rel_type, invoice_id, estimate_id, status }: Row) =>
  rel_type === 'customer' && !invoice_id && !estimate_id && status === '4';

// The first value names both the CRM's rows and the page, the second the request that is answered
// with null. The lead's test adds two strings, so '0' and '0' give '00', whereas numbers would
// give 0 and never match. Its entry has no sixth value, so button is undefined there and no
// confirming click follows.
for (const [kind, on, fits, menu, entry, button] of [
  [
    'leads',
    'mark_as_junk',
    (row: Row) => row['lost'] + row['junk'] === '00',
    'More',
    'Mark as junk',
  ],
  ['tasks', 'tasks/copy', () => true, 'More', 'Copy Task', 'Confirm'],
  ['proposals', 'convert_to_estimate', isOffer, 'Convert', 'Estimate', 'Save'],
] as const) {
  test(`an answer of nothing to ${on} is told as a failure`, async ({ app, crm }) => {
    const { id } = (await crm.rows(kind)).find(fits)!;
    await crm.trouble({ on, json: null });
    await app.remember(crm, maren);
    await app.start(`/admin/${kind}/view/${id}`);
    // Waits until the record is on the screen, so that the failure comes from the chosen action
    // and not from loading the page.
    await expect(app.page.locator('app-fact').first()).toBeVisible();
    await app.chooseFrom(menu, entry);
    if (button) await app.button(button).click();
    await expect(app.toast('An unknown error occurred.')).toBeVisible();
  });
}
