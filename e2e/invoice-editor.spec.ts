/*
 * Drives the invoice editor in a browser and checks what the form shows, what it sends to the CRM
 * and what is stored in the end. The tests mostly find their records in crm.rows by the properties
 * they need, then work the form through its labels and buttons. To fix the order of events,
 * crm.hold keeps an answer back until release, and crm.trouble puts a refusal or another answer in
 * its place; both must be set before the step that sends the request. Where a test reads back what
 * was saved, it first waits for the editor to be left, since such a reading is not retried.
 */
import type { Locator } from '@playwright/test';
import type { Row } from '../demo-crm/installation.ts';
import type { App } from './support/app.ts';
import { expect, maren, test } from './support/test.ts';

/**
 * The rows hold ids and flags as strings, so these are strings too: a number 2 would match no row
 * under the strict comparisons below.
 */
const EURO = '2';
const UNPAID = '1';

/**
 * A locator looks the element up anew at each use, so one call can serve an expectation that
 * retries while the total is still changing.
 */
const total = (app: App) => app.page.locator('app-totals-card .total dd');

test('an invoice is written from the catalogue, in the currency of its customer', async ({
  app,
  page,
  crm,
}) => {
  await crm.writeGermanDates();
  const customers = await crm.rows('customers');
  // The shipping city is asked for so that the address comparison after the save has something to
  // compare, not two empty values.
  const customer = customers.find(
    (row) => row['default_currency'] === EURO && row['active'] === '1' && row['shipping_city'],
  )!;
  const items = await crm.rows('items');
  // A rate of "19.99" qualifies and "20.00" does not, as Number makes a whole 20 of it. A tax of
  // "0" is passed over too, since the saved line is to show both a fraction and a tax.
  const item = items.find(({ rate, tax }) => !Number.isInteger(Number(rate)) && Number(tax))!;
  const tax = (await crm.rows('taxes')).find(({ id }) => id === item['tax'])!;
  // An item brings its tax along, whatever the CRM has told of taxes by then.
  const taxes = await crm.hold('common/tax_data');

  await app.startAs(maren, crm);
  await app.chooseInMenu('Invoices');
  await app.button('New Invoice').click();
  await expect(app.button('Save')).toBeDisabled();
  await app.pick('Customer', customer['company']);
  await expect(total(app)).toContainText('€');

  await app.pick('Add Item', item['description']);
  await page.getByLabel('Description').fill('In oak.\nWith drawers.');
  await page.getByLabel('Qty').fill('2');
  await app.button('Add').click();
  // The list of taxes may arrive only now that the line has been added. Released sooner, it could
  // have supplied the name and rate that the saved line is checked for.
  await taxes.release();
  await page.getByLabel('Discount', { exact: true }).fill('10');
  // Moving on takes the focus from Discount, and that alone has to bring up the complaint about
  // the missing type, before any save.
  await page.getByLabel('Adjustment').focus();
  await expect(app.toast('You need to select discount type')).toBeVisible();
  await app.choose('Discount Type', 'Before Tax');
  await app.choose('Recurring Invoice?', 'Every 3 month');

  // The refusal stays in force until crm.calm. The form is not touched in between, so the second
  // save has to work from what the first one left behind.
  await crm.trouble({ on: 'v1/invoices', refusal: 'The books are closed today.' });
  await app.button('Save').click();
  await expect(app.toast('The books are closed today.')).toBeVisible();
  // It lies over none of the buttons.
  await app.button('Save as Draft').click({ trial: true, timeout: 1500 });
  await crm.calm();
  // Read while the editor is still open, because saving leaves it. The saved invoice must then
  // show the very same text, currency sign and separators included.
  const shown = await total(app).innerText();
  await app.button('Save').click();
  await app.isAt('View Invoice');
  await expect(page.locator('app-view').getByText(shown).first()).toBeVisible();

  // Once saved, the last part of the address is the id of the new invoice: an address that ends in
  // "/view/12" gives "12".
  const saved = page.url().split('/').at(-1);
  const invoice = (await crm.rows('invoices')).find(({ id }) => id === saved)!;
  expect(invoice).toMatchObject({
    clientid: customer['userid'],
    status: UNPAID,
    currency: EURO,
    recurring: '3',
    cycles: '0',
    billing_city: customer['billing_city'],
    billing_zip: customer['billing_zip'],
    shipping_city: customer['shipping_city'],
    shipping_country: customer['shipping_country'],
  });
  const [line] = invoice['items'] as Row[];
  // The line break typed into the description has to come back as a break tag with white space
  // after it, and the tax as a name and rate, not as the id that the item holds.
  expect(line).toMatchObject({
    long_description: expect.stringMatching(/^In oak\.<br \/>\s+With drawers\.$/),
    rate: item['rate'],
    unit: item['unit'],
    qty: '2',
    taxrate: [{ name: tax['name'], taxrate: tax['taxrate'] }],
  });
  // The refused request is on record as well as the accepted one. Equal parts show that the failed
  // attempt neither lost nor doubled anything in the form.
  const [first, second] = await crm.requests('v1/invoices', 'POST');
  expect(second!.parts).toEqual(first!.parts);

  await app.button('Back').click();
  await app.button('New Invoice').click();
  // The number may be padded with zeros. After "000041" the pattern is ^0*42$, which takes "42"
  // and "000042" but not "142".
  const next = Number(invoice['number']) + 1;
  await expect(page.getByLabel('Invoice Number')).toHaveValue(new RegExp(`^0*${next}$`));
});

// The first entry names both the test and the rows that are read back; the other two are what the
// page calls the tab and the button.
for (const [kind, tab, button] of [
  ['invoices', 'Invoices', 'New Invoice'],
  ['estimates', 'Estimates', 'New Estimate'],
  ['credit_notes', 'Credit Notes', 'New Credit Note'],
] as const) {
  test(`${kind} that are begun on a customer have their currency and address`, async ({
    app,
    page,
    crm,
  }) => {
    const { userid, billing_city, billing_zip } = (await crm.rows('customers')).find(
      ({ default_currency, billing_city }) => default_currency === EURO && billing_city,
    )!;
    await app.remember(crm, maren);
    await app.start(`/admin/customers/view/${userid}`);
    await app.showTab(tab);
    await app.button(button).click();
    await page.getByLabel('Item', { exact: true }).fill('Shelf');
    await page.getByLabel('Rate').fill('1000');
    await app.button('Add').click();
    await expect(total(app)).toContainText('€');
    await app.button('Save').click();
    await expect(app.button('Save')).toHaveCount(0);
    // The new document is expected to be the first row. Its quantity was never filled in, so a
    // total of 1000.00 also shows that a line starts out with one piece.
    const [written] = await crm.rows(kind);
    expect(written).toMatchObject({ total: '1000.00', currency: EURO, billing_city, billing_zip });
  });
}

test('an invoice that is made from a proposal keeps its currency, and goes to the address of its customer', async ({
  app,
  page,
  crm,
}) => {
  // A proposal in euros would not do: the customer is switched to euros below, and the two
  // currencies must differ for the last check to tell which one was used.
  const proposal = (await crm.rows('proposals')).find(
    ({ rel_type, invoice_id, estimate_id, currency, status }) =>
      rel_type === 'customer' && !invoice_id && !estimate_id && currency !== EURO && status === '4',
  )!;
  const customer = (await crm.rows('customers')).find(
    ({ userid }) => userid === proposal['rel_id'],
  )!;
  const { company, billing_city } = customer;
  // They are billed in another one by now.
  const sent = await crm.does(maren, 'GET', `proposals/${proposal['id']}`);
  // This changed client goes into the answers for both the proposal and the customer search, so
  // wherever the editor reads the customer's currency from, it finds euros.
  const client = { ...sent['client'], default_currency: EURO };
  await crm.trouble({ on: `v1/proposals/${proposal['id']}`, json: { ...sent, client } });
  await crm.trouble({ on: 'customers/search', json: [client] });
  await app.remember(crm, maren);
  await app.start(`/admin/proposals/view/${proposal['id']}`);
  await app.chooseFrom('Convert', 'Invoice');
  await app.showTab('Billing & Shipping');
  await expect(page.getByLabel('City')).toHaveValue(billing_city);
  await app.showTab('Invoice Details');
  // The customer is the one already set, but the search now names euros for it. Picking it must
  // not replace the currency that came with the proposal.
  await app.pick('* Customer', company);
  await app.button('Save').click();
  await expect(app.button('Save')).toHaveCount(0);
  const [invoice] = await crm.rows('invoices');
  expect(invoice).toMatchObject({ currency: proposal['currency'], billing_city });
});

test('an invoice that could not be read is not written over', async ({ app, page, crm }) => {
  await app.remember(crm, maren);
  const [invoice] = await crm.rows('invoices');
  await crm.trouble({ on: `v2/invoices/${invoice!['id']}`, refusal: 'This invoice is locked.' });
  await app.start(`/admin/invoices/edit/${invoice!['id']}`);
  // Waiting for the message makes sure that the reading has failed. Before that, a disabled button
  // and an empty number could just mean that the answer is still on its way.
  await expect(app.toast('This invoice is locked.')).toBeVisible();
  await expect(app.button('Update')).toBeDisabled();
  await expect(page.getByLabel('Invoice Number')).toHaveValue('');
});

test('settings that arrive late leave alone what is written', async ({ app, page, crm }) => {
  await app.remember(crm, maren);
  // Held before the page opens, so that the terms are certain to be written before the settings
  // come in.
  const settings = await crm.hold('common/settings');
  await app.start('/admin/invoices/create');
  await page.getByLabel('Terms & Conditions').fill('Cash only.');
  await settings.release();
  // The untouched note takes its text from the settings, which proves that they have arrived. Only
  // after that does the check on the terms mean anything.
  await expect(page.getByLabel('Client Note')).toHaveValue('Thank you for your business.');
  await expect(page.getByLabel('Terms & Conditions')).toHaveValue('Cash only.');
});

test('a draft keeps for later what is written so far', async ({ app, page, crm, network }) => {
  await app.remember(crm, maren);
  const currencies = await crm.hold('v1/currencies');
  await app.start('/admin/invoices/create');
  await app.pick('Customer', 'Kestrel');
  await page.getByLabel('Item', { exact: true }).fill('Coffee tasting');
  await page.getByLabel('Rate').fill('19.99');
  // Which ends the line, and saves nothing yet.
  await page.getByLabel('Rate').press('Enter');
  // Nobody knows yet what they are billed in.
  await expect(app.button('Save as Draft')).toBeDisabled();
  // The customer and a line are there already, so the currencies are what the draft button was
  // waiting for.
  await currencies.release();
  await expect(app.button('Save as Draft')).toBeEnabled();
  // Nor does it anywhere else: this would be no draft any more.
  await page.getByLabel('Adjustment').press('Enter');
  // The lost focus is the sign that the key has been dealt with, before the network is taken away.
  await expect(page.getByLabel('Adjustment')).not.toBeFocused();
  await network.goAway();
  await app.button('Save as Draft').click();
  await expect(app.toast('No internet connection available.')).toBeVisible();
  await network.comeBack();
  // Nothing is filled in again after the failure, so the draft is made from what the form kept.
  await app.button('Save as Draft').click();
  await expect(page.locator('.plate strong')).toHaveText('Draft');
  // It gets its number once it is one.
  await app.button('Edit Invoice').click();
  await expect(page.getByLabel('Invoice Number')).toHaveValue('DRAFT');
  await expect(page.getByLabel('Invoice Number')).toBeDisabled();
});

test('what is still being written counts when an iPhone saves, which leaves the field in use', async ({
  app,
  page,
  crm,
}) => {
  await app.remember(crm, maren);
  await app.start('/admin/invoices/create');
  await app.pick('Customer', 'Kestrel');
  await page.getByLabel('Item', { exact: true }).fill('Coffee tasting');
  await page.getByLabel('Rate').fill('20');
  await app.button('Add').click();
  // A click called on the element itself moves no focus, unlike one made with the mouse. The field
  // being written in never gets the blur that would otherwise finish its value.
  const save = () => app.button('Save').evaluate((button: HTMLElement) => button.click());
  // Such a click does not wait for the button to become enabled, as Playwright's own would, so
  // that has to be awaited here.
  await expect(app.button('Save')).toBeEnabled();
  const discount = page.getByLabel('Discount', { exact: true });
  await discount.fill('10');
  await save();
  await expect(app.toast('You need to select discount type')).toBeVisible();
  await app.choose('Discount Type', 'Before Tax');
  // The tag is neither confirmed with a key nor left, so the save has to pick it up from the
  // field.
  await page.getByPlaceholder('+ Add a tag').fill('urgent');
  await save();
  await app.isAt('View Invoice');
  const [saved] = await crm.requests('v1/invoices', 'POST');
  // Ten percent off 20 leaves 18.00. As this is the first request on record, it also shows that
  // the save without a discount type sent nothing: that one would have lacked the tag.
  expect(saved!.values).toMatchObject({ total: '18.00', tags: 'urgent' });
});

test('a line that is removed leaves the others as they are', async ({ app, page, crm }) => {
  await app.remember(crm, maren);
  const invoices = await crm.rows('invoices');
  // With three lines, two remain after the removal, so a mix-up in their order or contents can be
  // seen.
  const { id, items } = invoices.find((invoice) => invoice['items'].length === 3)!;
  await app.start(`/admin/invoices/edit/${id}`);
  const lines = page.locator('app-lines-editor .line');
  // This means whichever line is first at the moment of use: the original first one until it is
  // removed, then the one that was second.
  const first = lines.first();
  // Its fields come as it comes into sight.
  await first.scrollIntoViewIfNeeded();
  // A quantity of its own marks the line that goes, so that a value left behind in its neighbour
  // would be noticed.
  await first.getByLabel('Qty').fill('8');
  await first.getByRole('button', { name: 'Remove' }).click();
  // Without this wait the next steps could still reach the line that is being removed.
  await expect(lines).toHaveCount(2);
  await first.scrollIntoViewIfNeeded();
  await expect(first.getByLabel('Item')).toHaveValue(items[1].description);
  await first.getByLabel('Qty').fill('7');
  // "Go" on the keyboard is done with the line, and saves nothing yet.
  await first.getByLabel('Qty').press('Enter');
  await expect(first.getByLabel('Qty')).not.toBeFocused();
  // The requests are looked up just once, which is why the lost focus is awaited first: by then
  // the key has had its effect.
  expect(await crm.requests('v1/invoices', 'PUT')).toEqual([]);
  await app.button('Update').click();
  await app.isAt('View Invoice');

  const saved = (await crm.rows('invoices')).find((invoice) => invoice['id'] === id)!;
  const contentOf = (line: Row) => [line['description'], line['rate'], line['qty']];
  // The former second line comes first with its new quantity of 7, and the third follows
  // unchanged.
  expect(saved['items'].map(contentOf)).toEqual([
    contentOf({ ...items[1], qty: '7' }),
    contentOf(items[2]),
  ]);
});

test("an invoice's own customer, picked once more, changes nothing", async ({ app, page, crm }) => {
  await app.remember(crm, maren);
  const invoices = await crm.rows('invoices');
  const { id, clientid, project_id } = invoices.find((invoice) => invoice['project_id'])!;
  const { company } = (await crm.rows('customers')).find(({ userid }) => userid === clientid)!;
  await app.start(`/admin/invoices/edit/${id}`);
  await page.getByText('Billing & Shipping').click();
  // The city now differs from the customer's own. Had picking the same customer filled in the
  // address afresh, this would be overwritten, and the project might go with it.
  await page.getByLabel('City').fill('Elsewhere');
  await page.getByText('Invoice Details').click();
  await app.pick('Customer', company);
  await app.button('Update').click();
  await app.isAt('View Invoice');
  const saved = (await crm.rows('invoices')).find((invoice) => invoice['id'] === id)!;
  expect(saved).toMatchObject({ clientid, project_id, billing_city: 'Elsewhere' });
});

test('an invoice keeps a project of which the CRM knows nothing any more', async ({ app, crm }) => {
  await app.remember(crm, maren);
  const invoice = (await crm.rows('invoices')).find((row) => row['project_id'])!;
  const { id, clientid: userid, project_id } = invoice;
  // The invoice still names its project by id, but the details that belong to it are empty, so the
  // id is all the editor has to go by.
  const json = { ...invoice, client: { userid, company: 'Aster' }, project_data: [] };
  await crm.trouble({ on: `v2/invoices/${id}`, json });
  await app.start(`/admin/invoices/edit/${id}`);
  await app.button('Update').click();
  await app.isAt('View Invoice');
  // The request is checked and not the stored row, which had this project to begin with and would
  // prove little.
  const [update] = await crm.requests(`v1/invoices/${id}`, 'PUT');
  expect(update!.values).toMatchObject({ clientid: userid, project_id });
});

test('another customer is billed in the currency of the company, known late', async ({
  app,
  crm,
}) => {
  await app.remember(crm, maren);
  const { id, clientid } = (await crm.rows('invoices')).find(({ currency }) => currency === EURO)!;
  // A default currency of "0" or none at all counts as not set, so the company's has to be used; a
  // customer with "2" is passed over.
  const { userid, company } = (await crm.rows('customers')).find(
    (row) =>
      row['active'] === '1' && row['userid'] !== clientid && !Number(row['default_currency']),
  )!;
  const currencies = await crm.hold('v1/currencies');
  await app.start(`/admin/invoices/edit/${id}`);
  await app.pick('Customer', company);
  // The old euro must not be saved for the new customer, so updating has to wait until the
  // company's currency is known.
  await expect(app.button('Update')).toBeDisabled();
  await currencies.release();
  await app.button('Update').click();
  await app.isAt('View Invoice');
  const saved = (await crm.rows('invoices')).find((invoice) => invoice['id'] === id)!;
  expect(saved).toMatchObject({ clientid: userid, currency: '1' });
});

test('an old invoice without a currency can be saved, in that of the company', async ({
  app,
  page,
  crm,
}) => {
  await app.remember(crm, maren);
  const [invoice] = await crm.rows('invoices');
  const { id, clientid: userid } = invoice!;
  const json = { ...invoice, client: { userid, company: 'Aster' }, currency: null };
  // The record is kept back so that its empty currency arrives after the form has already settled
  // on one.
  const record = await crm.hold(`v2/invoices/${id}`, { json });
  await crm.trouble({ on: `v2/invoices/${id}`, json });
  await app.start(`/admin/invoices/edit/${id}`);
  // Seeing USD first fixes the order: the null that comes next must not wipe it out. USD is the
  // currency with id "1" that the update is checked for.
  await expect(page.locator('ion-select').filter({ hasText: 'Currency' })).toContainText('USD');
  await record.release();
  await app.button('Update').click();
  await app.isAt('View Invoice');
  const [update] = await crm.requests(`v1/invoices/${id}`, 'PUT');
  expect(update!.values).toMatchObject({ currency: '1' });
});

test('a search among the customers shows at once that it has begun', async ({ app, page, crm }) => {
  await app.remember(crm, maren);
  await app.start('/admin/invoices/create');
  await page.getByRole('button', { name: 'Customer' }).click();
  await expect(page.getByRole('radio')).toHaveCount(20);
  // The full list is on show before the search is held, so its disappearance further down can be
  // put down to the search.
  const found = await crm.hold('customers/search');
  await page.getByRole('searchbox').fill('kestrel');
  // The request has reached the CRM and its answer is still pending, which is the moment when the
  // old choices must be gone and the spinner visible.
  await found.arrived;
  await expect(page.getByRole('radio')).toHaveCount(0);
  await expect(page.locator('app-choices-sheet ion-spinner')).toBeVisible();
  await found.release();
  await expect(page.getByRole('radio')).toHaveText(['Kestrel Coffee Roasters']);
});

test('a search that is taken back, or that fails, leaves all there is to choose from', async ({
  app,
  page,
  crm,
}) => {
  await app.remember(crm, maren);
  await app.start('/admin/invoices/create');
  await app.button('Add Item').click();
  const items = page.locator('app-choices-sheet').getByRole('radio');
  const search = page.getByRole('searchbox');
  // Reading the texts does not wait for elements. Without this the list could be taken down as
  // empty.
  await items.first().waitFor();
  const all = await items.allTextContents();
  await search.fill('lamp');
  // The search must have changed the list before it is cleared, or the comparison with the full
  // list would hold without any search having happened.
  await expect(items).not.toHaveCount(all.length);
  await search.fill('');
  await expect(items).toHaveText(all);
  // Set this late, and for one request, so that the searches before it are answered as usual.
  await crm.trouble({ on: 'items/search', status: 500, times: 1 });
  await search.fill('zzzz');
  await expect(app.toast(/Internal Server Error/)).toBeVisible();
  await expect(items).toHaveCount(0);
});

test('a long amount is read whole on a small phone', async ({ app, page, crm }) => {
  await page.setViewportSize({ width: 320, height: 640 });
  await app.remember(crm, maren);
  const invoices = await crm.rows('invoices');
  const { id } = invoices.find(({ currency, status }) => currency === EURO && status === '1')!;
  await app.start(`/admin/invoices/edit/${id}`);
  await page.getByLabel('Adjustment').fill('1234567890');
  await expect(total(app)).toContainText('1.234.56');
  // Gives the right edge of each amount in pixels from the left of the window, which is 320 wide
  // here; a larger value means that digits are cut off.
  const edges = (amounts: Locator) =>
    amounts.evaluateAll((all) => all.map((amount) => amount.getBoundingClientRect().right));
  expect(Math.max(...(await edges(page.locator('app-totals-card bdi'))))).toBeLessThan(320);

  await app.button('Update').click();
  const shown = page.locator('app-document-totals dd bdi');
  // This also makes sure that there are amounts to measure: the maximum of an empty list is minus
  // infinity, which would pass as less than 320.
  await expect(shown.last()).toContainText('1.234.56');
  expect(Math.max(...(await edges(shown)))).toBeLessThan(320);
});
