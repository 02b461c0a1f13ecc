import { expect, maren, test } from './support/test.ts';

test('what is typed first takes the place of a 0 that stands in the field', async ({
  app,
  page,
  crm,
}) => {
  const { id } = (await crm.rows('contracts'))[0]!;
  await crm.change('contracts', id, { contract_value: '0.00' });
  await app.remember(crm, maren);
  await app.start(`/admin/contracts/edit/${id}`);
  const value = page.getByLabel('Contract Value');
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
    await value.blur();
    await value.press('End');
    await page.keyboard.type(written);
    await expect.soft(value, `${written} behind ${standing}`).toHaveValue(meant);
  }
  await value.fill('0.00');
  await value.blur();
  await value.press('End');
  await page.keyboard.press('Backspace');
  await page.keyboard.type('5');
  await expect.soft(value, 'after a key that deletes').toHaveValue('0.05');

  await page.reload();
  await expect(value).toHaveValue('0.00');
  await value.press('End');
  await page.keyboard.type('1250');
  await app.button('Update').click();
  await app.isAt('View Contract');
  const saved = (await crm.rows('contracts')).find((contract) => contract['id'] === id);
  expect(saved).toMatchObject({ contract_value: '1250.00' });
});
