/*
 * Follows subscriptions from the editor to the list, the record, its invoices and the
 * cancellation, and compares the CRM's rows with what was entered. The records to work on are
 * mostly chosen by their properties through `subscriptionWith`, which also reads them again after
 * a change. In between, `crm.trouble` replaces or spoils an answer and `crm.hold` delays one, to
 * show what the editor does when plans, customers or currencies are missing or late. Both have to
 * be set before the app asks for the data in question.
 */
import type { Row } from '../demo-crm/installation.ts';
import type { Crm } from './support/crm.ts';
import { expect, maren, test } from './support/test.ts';

/**
 * An id in the form that the CRM's rows have it, as text. The comparisons below are strict, so the
 * number 2 would find nothing.
 */
const EURO = '2';

/**
 * Gives the first row that fits, read anew at each call, so it serves before and after a change. A
 * condition may return a value such as `project_id` instead of a boolean; an empty one counts as
 * no. The `!` merely satisfies the compiler: when nothing fits, the result is `undefined` and the
 * test fails where it uses it.
 */
const subscriptionWith = async (crm: Crm, fits: (row: Row) => unknown): Promise<Row> =>
  (await crm.rows('subscriptions')).find(fits)!;

test('a subscription is written, found, and deleted while nobody has taken it', async ({
  app,
  page,
  crm,
}) => {
  await crm.writeGermanDates();
  const name = 'Spare parts, by post';
  // An existing subscription in euros with a project leads to a customer for whom the editor can
  // offer both.
  const { clientid, project_id } = await subscriptionWith(
    crm,
    (row) => row['currency'] === EURO && row['project_id'],
  );
  const customers = await crm.rows('customers');
  const { company } = customers.find(({ userid }) => userid === clientid)!;

  await app.startAs(maren, crm);
  await app.chooseInMenu('Subscriptions');
  await app.button('New Subscription').click();
  await app.pick('Billing Plan', 'Support, monthly 180,00€');
  await page.getByLabel('Quantity').fill('3');
  await page.getByRole('button', { name: 'First Billing Date' }).click();
  // Matches the end of the day's name, the space included. The check at the bottom builds the same
  // day: today's date written with the year first, its last two digits replaced by 15.
  await page.getByRole('button', { name: / 15$/ }).click();
  await app.button('OK').click();
  await page.getByLabel('Subscription Name').fill(name);
  await page.getByLabel('Description').fill('Every month.\nWithout the box.');
  // Plan, quantity, date and name are there, but a subscription without a customer can't be saved.
  await expect(app.button('Save')).toBeDisabled();
  await app.pick('Customer', company);
  // Nobody has picked a currency: it has to come along with the customer.
  await expect(page.locator('ion-select').filter({ hasText: 'Currency' })).toContainText('EUR');
  // The space ends the number: `#1 ` doesn't fit `#12 - `, which `#1` would.
  await app.pick('Projects', `#${project_id} `);
  // Just the second tax is picked and the first stays empty, so the check of the row would notice
  // if the two changed places.
  await app.pick('Tax 2', 'City tax');

  await crm.trouble({
    on: 'v1/subscriptions',
    method: 'POST',
    refusal: 'Not on Sundays.',
    times: 1,
  });
  await app.button('Save').click();
  await expect(app.toast('Not on Sundays.')).toBeVisible();
  await app.button('Save').click();
  await app.isAt('View Subscription');
  await expect(app.status).toHaveText('Not Subscribed');
  // The refused request and the repeated one have to carry the same parts: the refusal must not
  // have cost the form anything.
  const [first, second] = await crm.requests('v1/subscriptions', 'POST');
  expect(second!.parts).toEqual(first!.parts);
  // Found by its name, as the test doesn't know the id that the CRM has given it.
  expect(await subscriptionWith(crm, (row) => row['name'] === name)).toMatchObject({
    clientid,
    project_id,
    currency: EURO,
    quantity: '3',
    stripe_plan_id: 'plan_support_eur',
    stripe_tax_id: '',
    stripe_tax_id_2: 'txr_city',
    date: new Date().toLocaleDateString('sv').replace(/\d\d$/, '15'),
    // A form sends line breaks in its own way.
    description: 'Every month.\r\nWithout the box.',
  });

  await app.button('Back').click();
  await app.button('Filters').click();
  await app.button('Not Subscribed').click();
  await app.button('Show Results').click();
  await expect(app.row('Active')).toHaveCount(0);
  await app.deleteRow(app.row(name));
  await expect(app.row(name)).toBeHidden();
  // The filter hides active subscriptions, and it has to be reset before one of them can be looked
  // at for comparison.
  await app.button('Filters').click();
  await app.button('Reset').click();
  await app.button('Show Results').click();
  // What runs at the payment provider is cancelled there, and deleted by nobody.
  await expect(app.row('Active').first().locator('> button')).toHaveText(['Edit']);
});

test('a customer brings a currency and projects of their own', async ({ app, page, crm }) => {
  const [projects, customers] = [await crm.rows('projects'), await crm.rows('customers')];
  // The customer needs at least one project, or the list of projects at the end would have nothing
  // to tell the two customers apart by.
  const customerIn = (currency: string) =>
    customers.find(
      ({ userid, default_currency, active }) =>
        default_currency === currency &&
        active === '1' &&
        projects.some(({ clientid }) => clientid === userid),
    )!;
  const [first, second] = [customerIn('0'), customerIn(EURO)];
  // Without the list of currencies the app can't find out which one is the company's own. The
  // customer with `'0'` depends on that, the one with euros does not.
  await crm.trouble({ on: 'v1/currencies', status: 500 });
  await app.remember(crm, maren);
  await app.start('/admin/subscriptions/create');
  await app.pick('Billing Plan', 'Hosting');
  await page.getByLabel('Subscription Name').fill('Hosting');

  // Set before the first customer is picked, so that the request for their projects is the one
  // held back.
  const late = await crm.hold('projects/search');
  await app.pick('Customer', first['company']);
  // The request has to be under way before the customer changes; otherwise there would be no
  // outdated answer to arrive later.
  await late.arrived;
  // They are billed in the company's own currency, and nobody knows which that is.
  await expect(app.button('Save')).toBeDisabled();
  await app.pick('Customer', second['company']);
  await expect(app.button('Save')).toBeEnabled();
  // The projects of the first customer arrive now, after the second was picked, and must not
  // replace the second one's.
  await app.receive(late);
  await page.getByRole('button', { name: 'Projects' }).click();
  // A list of texts asks for the same number in the same order, so a project of the first customer
  // would fail it, and so would one that is missing.
  await expect(page.getByRole('radio')).toHaveText(
    projects
      .filter(({ clientid }) => clientid === second['userid'])
      .map(({ id, name }) => `#${id} - ${name}`),
  );
});

test('only what was edited changes, whatever else the CRM keeps back', async ({
  app,
  page,
  crm,
}) => {
  // Pounds, a project and a tax; its description has two lines.
  const before = await subscriptionWith(
    crm,
    (row) => row['currency'] === '3' && row['project_id'] && row['next_billing_cycle'],
  );
  // The editor gets none of its lists and has just the subscription itself to go by.
  for (const list of ['customers', 'projects', 'subscriptions/get_plans']) {
    await crm.trouble({ on: list, status: 500 });
  }
  await app.remember(crm, maren);
  await app.start(`/admin/subscriptions/edit/${before['id']}`);
  await expect(page.getByRole('button', { name: 'Customer' })).toBeDisabled();
  await page.getByLabel('Subscription Name').fill('Renamed');
  await app.button('Update').click();
  await app.isAt('View Subscription');
  // Compared with the entire former row: a value that was dropped or emptied because its list was
  // missing would show here. The id finds the row, since the name has changed.
  expect(await subscriptionWith(crm, ({ id }) => id === before['id'])).toEqual({
    ...before,
    name: 'Renamed',
  });
});

test('without the payment provider nothing is saved', async ({ app, page, crm }) => {
  const subscription_error =
    'The key for <b>Stripe</b> has expired. <a href="/admin/settings">Settings</a>';
  // The request itself succeeds, and it is `status: false` that tells of the trouble. The message
  // comes with markup, of which the screen should show the words alone.
  await crm.trouble({ on: 'get_plans', json: { status: false, subscription_error } });
  await app.remember(crm, maren);
  await app.start('/admin/subscriptions/edit/1');
  await expect(page.getByText('The key for Stripe has expired.')).toBeVisible();
  // Waits for the record to fill the field; a name typed earlier could be overwritten by it. After
  // the change there is something to save, so the disabled button can't be put down to an
  // untouched form.
  await expect(page.getByLabel('Subscription Name')).not.toHaveValue('');
  await page.getByLabel('Subscription Name').fill('Renamed');
  await expect(app.button('Update')).toBeDisabled();
  // A page of the CRM's: it would take whoever taps it out of the editor.
  await expect(app.link('Settings')).toBeHidden();
});

// The customer's currency now, the one that the subscription has so far, and the one that it
// should have after saving. In the second case `null` stands for no currency of their own, and the
// euros give way to `'1'`.
for (const [own, before, after] of [
  [EURO, '1', EURO],
  // Billed in the company's own by now, and thus without a symbol of their own.
  [null, EURO, '1'],
]) {
  test(`a customer who has the currency ${own} by now takes the subscription along`, async ({
    app,
    page,
    crm,
  }) => {
    const { id, clientid } = await subscriptionWith(
      crm,
      (row) => row['currency'] === before && row['next_billing_cycle'],
    );
    const customer = (await crm.rows('customers')).find(({ userid }) => userid === clientid)!;
    // Just the answer to the search is altered, while the row in the CRM stays as it was. For
    // `null` the expression `own && '€'` gives `null` as well, so the symbol is missing together
    // with the currency.
    const json = [{ ...customer, default_currency: own, symbol: own && '€' }];
    await crm.trouble({ on: 'customers/search', json });
    await app.remember(crm, maren);
    await app.start(`/admin/subscriptions/edit/${id}`);
    await expect(page.getByText(/currency does not match/)).toBeVisible();
    // Nothing was edited: the new currency is saved merely by updating, after the notice has
    // announced it.
    await app.button('Update').click();
    await app.isAt('View Subscription');
    expect(await subscriptionWith(crm, (row) => row['id'] === id)).toMatchObject({
      currency: after,
    });
  });
}

test('a subscription brings invoices, and is cancelled in the end', async ({ app, page, crm }) => {
  const { id, name, hash, next_billing_cycle } = await subscriptionWith(
    crm,
    ({ status }) => status === 'active',
  );
  // The number of rows to expect is worked out from the CRM's own invoices, not written down here.
  const invoices = (await crm.rows('invoices')).filter((row) => row['subscription_id'] === id);
  await app.startAs(maren, crm);
  await app.chooseInMenu('Subscriptions');
  await app.button('Search').click();
  await page.getByRole('searchbox').fill(name);
  // The hash and the dash enclose the id: `#1 - ` fits neither `#11 - ` nor `#21 - `.
  await app.row(`#${id} - `).click();
  await expect(page.getByText('The customer is subscribed')).toBeVisible();

  await page.getByRole('tab', { name: 'Upcoming Invoice' }).click();
  await expect(page.getByRole('cell', { name })).toBeVisible();
  await page.getByRole('tab', { name: 'Child Invoices' }).click();
  await expect(app.row('INV-')).toHaveCount(invoices.length);
  const { invoice_number } = invoices[0]!;
  expect(await app.behind(app.row(invoice_number))).toEqual([]);
  await app.row(invoice_number).click();
  // The invoice opens above the subscription. Looking inside the modal keeps Back from meeting a
  // button of the screen below.
  const invoice = page.locator('ion-modal');
  await expect(invoice.getByRole('heading', { name: invoice_number })).toBeVisible();
  await invoice.getByRole('button', { name: 'Back' }).click();
  await expect(invoice).toBeHidden();
  await page.getByRole('tab', { name: 'Subscription', exact: true }).click();

  // Waiting starts before the tap, as the new window may open before the next line runs. It isn't
  // awaited here, or the tap would never come.
  const opened = page.waitForEvent('popup');
  await app.button('View Subscription').click();
  expect((await opened).url()).toBe(`${crm.address}/subscription/${hash}`);

  // Sought on the plate of the record, because a dialog may have a Cancel of its own.
  const canCancel = page.locator('.plate').getByRole('button', { name: 'Cancel' });
  // Ends with the tap on the choice and doesn't wait for the CRM. Whoever calls it has to wait for
  // a visible result before reading rows.
  const cancel = async (when: string) => {
    await canCancel.click();
    await app.button(when).click();
  };
  // One refusal: the status has to stay `Active`, and the button has to work again for the next
  // attempt.
  await crm.trouble({ on: 'subscriptions/cancel', refusal: 'Stripe is asleep.', times: 1 });
  await cancel('Cancel Immediately');
  await expect(app.toast('Stripe is asleep.')).toBeVisible();
  await expect(app.status).toHaveText('Active');
  // Cancelling at the end of the period keeps the status and merely sets `ends_at` to the next
  // billing date, which was read before the cancellation. On the screen, the vanished button is
  // what tells of it.
  await cancel('Cancel At The End Of Billing Period');
  await expect(canCancel).toBeHidden();
  await expect(app.status).toHaveText('Active');
  expect(await subscriptionWith(crm, (row) => row['id'] === id)).toMatchObject({
    status: 'active',
    ends_at: next_billing_cycle,
  });
  await app.showTab('Upcoming Invoice');
  await expect(page.getByRole('img', { name: 'No data yet' })).toBeVisible();

  // Another one doesn't wait for the end of its period.
  const other = await subscriptionWith(crm, (row) => row['status'] === 'active' && !row['ends_at']);
  // The search above leaves out rows with `ends_at`, since the first subscription is still active
  // and would otherwise be found again.
  await app.start(`/admin/subscriptions/view/${other['id']}`);
  await cancel('Cancel Immediately');
  await expect(app.status).toHaveText('Canceled');
  expect(await subscriptionWith(crm, (row) => row['id'] === other['id'])).toMatchObject({
    status: 'canceled',
  });
});

test('shows a subscription though the provider has no plans', async ({ page, app, crm }) => {
  // The provider answers properly and just has nothing to offer, unlike the failure with `status:
  // false`.
  await crm.trouble({ on: 'get_plans', json: { status: true, plans: [], stripe_tax_rates: [] } });
  const [{ id, name }] = (await crm.rows('subscriptions')) as [{ id: string; name: string }];
  await app.remember(crm, maren);
  const failures: Error[] = [];
  // Errors in the console are collected from before the start, so that those of the first drawing
  // are caught too. `push` runs for lines of the type `error` and no others.
  page.on('console', (line) => line.type() === 'error' && failures.push(new Error(line.text())));
  // Begun before the start, which may already bring the answer. Awaiting it below makes sure that
  // the empty lists have reached the page before it is judged.
  const plans = page.waitForResponse(/get_plans/);
  await app.start(`/admin/subscriptions/view/${id}`);
  await plans;
  await expect(page.getByText(name).last()).toBeVisible();
  // Leaves the tab and returns, so that the subscription has to show again with the empty lists
  // already there.
  await page.getByRole('tab', { name: 'Child Invoices' }).click();
  await page.getByRole('tab', { name: 'Subscription', exact: true }).click();
  await expect(page.getByText(name).last()).toBeVisible();
  expect(failures).toEqual([]);
});

test('the plan of a subscription that was opened without a network comes with it', async ({
  app,
  page,
  crm,
  network,
}) => {
  await app.startAs(maren, crm);
  await app.chooseInMenu('Subscriptions');
  // The list has to be there before the network goes, because the tap below needs one of its rows.
  await app.row('Hosting').first().waitFor();
  await network.goAway();
  await app.row('Hosting').first().click();
  await app.isAt('View Subscription');
  await expect(app.toast('No internet connection available.')).toBeVisible();
  // The toast comes first: by then the screen has tried to fetch, so the missing plan isn't just
  // one that is still on its way.
  await expect(page.getByText('Hosting, monthly')).toBeHidden();
  await network.comeBack();
  // Nothing is tapped after the network returns: the open screen has to fetch the plan by itself.
  await expect(page.getByText('Hosting, monthly')).toBeVisible();
});
