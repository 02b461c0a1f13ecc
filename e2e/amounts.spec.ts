/*
 * Checks how amount fields take keys typed behind the text that stands in them, and how unreadable
 * text in such a field holds back saving. The tests type real keys, because `fill` replaces the
 * whole text and would pass over the behaviour in question. Results are read from the field and
 * the state of the save button, and for a contract and an invoice also from what reaches the CRM.
 */
import { goOn } from './support/app.ts';
import { expect, maren, test } from './support/test.ts';

test('what is typed first takes the place of a 0 that stands in the field', async ({
  app,
  page,
  crm,
}) => {
  const { id } = (await crm.rows('contracts'))[0]!;
  await crm.change('contracts', id, { contract_value: '0.00' });
  await app.startAs(maren, crm);
  await app.chooseInMenu('Contracts');
  await goOn(page, `/admin/contracts/edit/${id}`);
  const value = page.getByLabel('Contract Value');
  await expect(value).toHaveValue('0.00');
  // End puts the caret behind 0.00, where plain insertion would give 0.001250. The expected 1250
  // shows that the first key took the place of the zero.
  await value.press('End');
  await page.keyboard.type('1250');
  await app.button('Update').click();
  await app.isAt('View Contract');
  const saved = (await crm.rows('contracts')).find((contract) => contract['id'] === id);
  expect(saved).toMatchObject({ contract_value: '1250.00' });

  await app.button('Edit Contract').click();
  await expect(value).toHaveValue('1250.00');
  // A row holds the standing text, the keys typed and the result. Only a standing zero gives way,
  // and only to the first key: 0 and then 0.05 gives 0.05, not 00.05, while 10 and then 5 gives
  // 105.
  for (const [standing, written, meant] of [
    ['0', '1,250', '1250'],
    ['0', '-5', '-5'],
    ['0.00', '.5', '.5'],
    // What somebody has written themselves isn't in their way.
    ['0', '0.05', '0.05'],
    ['', '0.05', '0.05'],
    ['10', '5', '105'],
    ['0.5', '5', '0.55'],
  ] as const) {
    await value.fill(standing);
    // Leaving the field ends the entry made by `fill`, so the next key begins a new one. `press`
    // brings the focus back.
    await value.blur();
    await value.press('End');
    await page.keyboard.type(written);
    await expect.soft(value, `${written} behind ${standing}`).toHaveValue(meant);
  }
  await value.fill('0.00');
  await value.blur();
  await value.press('End');
  // Backspace leaves 0.0, and the 5 goes behind it. Were the rest still replaced like an untouched
  // zero, the field would show 5.
  await page.keyboard.press('Backspace');
  await page.keyboard.type('5');
  await expect.soft(value, 'after a key that deletes').toHaveValue('0.05');
});

test('no document is saved while a line or its discount shows no number', async ({
  app,
  page,
  crm,
}) => {
  await app.startAs(maren, crm);
  await app.chooseInMenu('Invoices');
  await app.button('New Invoice').click();
  await app.pick('Customer', 'Kestrel');
  await app.choose('Discount Type', 'Before Tax');
  const save = app.button('Save');
  const lines = page.locator('app-lines-editor .line');
  const rate = page.getByLabel('Rate').first();
  await page.getByLabel('Item', { exact: true }).fill('Coffee tasting');
  await rate.press('End');
  await page.keyboard.type('1,250-');
  await app.button('Add').click();
  await expect(rate).toHaveAttribute('aria-invalid', 'true');
  await expect(lines).toHaveCount(0);
  await rate.press('End');
  await page.keyboard.press('Backspace');
  await app.button('Add').click();
  await expect(save).toBeEnabled();

  const quantity = lines.first().getByLabel('Qty');
  await quantity.fill('');
  // The text grows from - to -2 to -2-, so it turns from no number into a number and back, and
  // Save has to follow at each step.
  await page.keyboard.type('-');
  await expect(save).toBeDisabled();
  await page.keyboard.type('2');
  await expect(save).toBeEnabled();
  await page.keyboard.type('-');
  await expect(save).toBeDisabled();

  // Another line stays as it is when that one goes.
  await page.getByLabel('Item', { exact: true }).first().fill('Coffee tasting');
  await rate.press('End');
  await page.keyboard.type('1,250');
  await app.button('Add').click();
  await lines.first().getByRole('button', { name: 'Remove' }).click();
  // The line that went still held -2-. Save must not go on waiting for a field that is no longer
  // there.
  await expect(lines).toHaveCount(1);
  await expect(save).toBeEnabled();
  const discount = page.getByLabel('Discount', { exact: true });
  await discount.press('End');
  await page.keyboard.type('10-');
  // The other tab takes the bad discount out of sight, so the tab that holds it has to carry the
  // mark.
  await app.showTab('Billing & Shipping');
  await expect(save).toBeDisabled();
  const details = page.getByRole('tab', { name: 'Invoice Details' });
  await expect(details).toHaveAttribute('aria-invalid', 'true');
  await details.click();
  await expect(discount).toHaveAttribute('aria-invalid', 'true');
  await discount.press('End');
  await page.keyboard.press('Backspace');
  await save.click();
  await app.isAt('View Invoice');
  const [saved] = await crm.requests('v1/invoices', 'POST');
  // Ten percent of 1250.00 is 125.00, which leaves 1125.00.
  expect(saved!.values).toMatchObject({ subtotal: '1250.00', total: '1125.00' });
});

test('a field that shows no number holds back its record until it is emptied, or has gone', async ({
  app,
  page,
  crm,
}) => {
  await app.remember(crm, maren);
  const update = app.button('Update');
  const [customer] = await crm.rows('customers');
  await app.start(`/admin/customers/edit/${customer!['userid']}`);
  const limit = page.getByLabel('Credit limit');
  await limit.fill('');
  await page.keyboard.type('-');
  await expect(update).toBeDisabled();
  await page.keyboard.press('Backspace');
  await expect(update).toBeEnabled();

  const [project] = await crm.rows('projects');
  await app.start(`/admin/projects/edit/${project!['id']}`);
  await app.choose('Billing Type', 'Fixed Rate');
  await page.getByLabel('Total Rate').press('End');
  await page.keyboard.type('5-');
  await expect(update).toBeDisabled();
  // This choice takes the field away together with its unreadable text. If that text still
  // counted, nobody could reach it to correct it.
  await app.choose('Billing Type', 'Task Hours');
  await expect(page.getByLabel('Total Rate')).toHaveCount(0);
  await expect(update).toBeEnabled();
});
