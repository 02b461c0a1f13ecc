/*
 * Drives the invoice list in a browser and compares the rows on screen with those the CRM holds.
 * The expected rows are worked out from the CRM's data by the sort or filter just chosen on
 * screen, then cut to the twenty of a first page, so the tests name no fixed invoice. The CRM's
 * rows are read before the app changes anything, and have to be read again to see a deletion.
 */
import type { Row } from '../demo-crm/installation.ts';
import type { Crm } from './support/crm.ts';
import { expect, maren, test } from './support/test.ts';

/**
 * The rows hold their status as text and are compared with ===, so a number here would match none.
 */
const PAID = '2';
const OVERDUE = '4';

/** As the list shows them at first. */
const invoicesOf = async (crm: Crm): Promise<Row[]> =>
  (await crm.rows('invoices')).toSorted((a, b) => b['number'] - a['number']);

/** Of several with the same amount the oldest comes first. */
const byAmount = (invoices: Row[]): Row[] =>
  invoices.toReversed().toSorted((a, b) => a['total'] - b['total']);

/** What the first page shows of these. */
const firstOf = (invoices: Row[]) =>
  invoices.slice(0, 20).map(({ invoice_number }) => new RegExp(invoice_number));

test.describe('in the list of invoices', () => {
  test.beforeEach(async ({ app, crm }) => {
    await app.remember(crm, maren);
    await app.start('/admin/invoices/list');
  });

  test('the summary tells what is owed and how many are paid', async ({ page, crm }) => {
    const paid = (await invoicesOf(crm)).filter(({ status }) => status === PAID);
    await page.getByText('Summary').click();
    await expect(page.getByRole('listitem').filter({ hasText: 'Outstanding' })).toContainText('$');
    // The comma closes the number: without it, a count of 12 would also be found in 120.
    await expect(page.getByRole('img', { name: `Paid ${paid.length},` })).toBeVisible();
  });

  test('some are found by search, filters and sort', async ({ app, page, crm }) => {
    const invoices = await invoicesOf(crm);
    const rows = app.row('INV-');
    // Given a list, toHaveText wants as many rows as entries and in the same order, so a
    // twenty-first row would fail here too.
    await expect(rows).toHaveText(firstOf(invoices));

    await app.button('Search').click();
    // Index 40 lies on the third page of twenty, so a search through the rows already loaded would
    // not find it.
    await page.getByRole('searchbox').fill(invoices[40]!['invoice_number']);
    await expect(rows).toHaveText(firstOf([invoices[40]!]));
    await app.button('Search').click();
    await expect(rows).toHaveText(firstOf(invoices));

    await app.button('Filters').click();
    await app.button('Overdue').click();
    await page.getByRole('button', { name: 'Sale Agent' }).click();
    await page.getByRole('checkbox', { name: maren.email }).click();
    await app.button('Apply').click();
    await app.button('Show Results').click();
    const ownOverdue = invoices.filter(
      ({ status, sale_agent }) => status === OVERDUE && sale_agent === maren.staffid,
    );
    await expect(rows).toHaveText(firstOf(ownOverdue));

    await app.button('Sort').click();
    await app.button('Ascending By Amount').click();
    // Numbers 9, 7 and 4 with totals 50, 20 and 50 are turned round to 4, 7, 9 and, as the sort is
    // stable, come out as 7, 4, 9.
    await expect(rows).toHaveText(firstOf(byAmount(ownOverdue)));

    await app.button('Filters').click();
    await expect(page.getByRole('button', { name: 'Overdue', pressed: true })).toBeVisible();
    await app.button('Reset').click();
    await app.button('Show Results').click();
    // Reset drops the filters but keeps the sort, hence byAmount over all invoices.
    await expect(rows).toHaveText(firstOf(byAmount(invoices)));
  });

  test('one is deleted once the user and the CRM agree', async ({ app, crm }) => {
    const invoices = await invoicesOf(crm);
    // The comparison with 0 binds first, so isPaid picks the newest invoice with money received,
    // or the newest without.
    const [paid, unpaid] = [true, false].map((isPaid) => {
      const invoice = invoices.find(({ total_paid }) => Number(total_paid) > 0 === isPaid);
      return app.row(invoice!['invoice_number']);
    });
    expect(await app.behind(unpaid!)).toEqual(['Delete', 'Edit']);
    expect(await app.behind(paid!)).toEqual(['Edit']);

    await app.deleteRow(unpaid!, 'Cancel');
    // Refused a single time: the row has to survive that, and the next attempt goes through.
    await crm.trouble({ on: 'v1/invoices/', refusal: 'The books are closed.', times: 1 });
    await app.deleteRow(unpaid!);
    await expect(app.toast('The books are closed.')).toBeVisible();
    await expect(unpaid!).toBeVisible();
    await app.deleteRow(unpaid!);
    await expect(unpaid!).toBeHidden();
    expect(await invoicesOf(crm)).toHaveLength(invoices.length - 1);
  });
});

test("a customer's tab takes in no other customer's invoice", async ({ app, page, crm, phone }) => {
  const invoices = await invoicesOf(crm);
  const { clientid } = invoices[0]!;
  const own = invoices.filter((invoice) => invoice['clientid'] === clientid);
  const foreign = invoices.find((invoice) => invoice['clientid'] !== clientid)!;
  await app.remember(crm, maren);
  await app.start(`/admin/customers/view/${clientid}`);
  await page.getByRole('tab', { name: 'Invoices' }).click();
  const rows = app.row('INV-');
  await expect(rows).toHaveText(firstOf(own));

  await phone.tapNotification({
    action_url: `invoices/list_invoices/${foreign['id']}`,
    domain: crm.address,
    identifier: crm.name,
  });
  // Going back before the other invoice is on screen could leave the customer instead.
  await expect(page.getByText(foreign['invoice_number']).first()).toBeVisible();
  await page.goBack();
  await expect(rows).toHaveText(firstOf(own));
});
