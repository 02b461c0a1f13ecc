import type { Row } from '../demo-crm/installation.ts';
import { expect, maren, test } from './support/test.ts';

/** An invoice's draft shows no number. */
const DRAFT_INVOICE = '6';

/** What a save may not change. Lines are always sent as new ones, and empty fields along with the others. */
const contentOf = ({ items, custom_fields, ...rest }: Row) => ({
  ...rest,
  project_id: rest['project_id'] || null,
  custom_fields: Object.entries(custom_fields).filter(([, value]) => value),
  items: (items as Row[]).map((line) => ({ ...line, id: undefined })),
});

for (const [kind, word] of [
  ['invoices', 'Invoice'],
  ['estimates', 'Estimate'],
] as const) {
  test(`what is only opened and saved stays as it is among ${kind}`, async ({ app, page, crm }) => {
    await app.remember(crm, maren);
    const before = (await crm.rows(kind)).find(
      ({ items, discount_type, status }) =>
        discount_type && status !== DRAFT_INVOICE && JSON.stringify(items).includes('<br'),
    )!;
    await app.start(`/admin/${kind}/edit/${before['id']}`);
    await expect(page.getByLabel(`${word} Number`)).toHaveValue(before['number']);
    const currency = page.locator('ion-select').filter({ hasText: 'Currency' });
    await expect(currency.getByRole('button')).toHaveAccessibleName(/USD|EUR|GBP/);
    await app.button('Update').click();
    await expect(
      page.getByRole('heading', { name: before[`${word.toLowerCase()}_number`] }),
    ).toBeVisible();
    const after = (await crm.rows(kind)).find(({ id }) => id === before['id'])!;
    expect(contentOf(after)).toEqual(contentOf(before));
  });
}
