import { expect, maren, test } from './support/test.ts';

test('the text editor speaks the language of the app, in its direction', async ({
  app,
  page,
  crm,
}) => {
  await page.addInitScript(() => {
    localStorage.setItem('CapacitorStorage.orvanecrm-select-language', 'fa');
  });
  await app.remember(crm, maren);
  await app.start('/admin/projects/create');
  const editor = page.getByRole('application');
  await expect(editor).toHaveAttribute('dir', 'rtl');
  await expect(page.frameLocator('iframe').locator('body')).toHaveAttribute('dir', 'rtl');

  const words = await (await page.request.get('/assets/i18n/editor/fa.json')).json();
  await app.button(words['Insert/edit image']).click();
  const dialog = page.getByRole('dialog', { name: words['Insert/edit image'] });
  await expect(dialog).toBeVisible();
  const names = [editor, dialog].map((part) =>
    part
      .locator('button, label, [role=menuitem]')
      .evaluateAll((controls) => controls.map((one) => one.ariaLabel ?? one.textContent)),
  );
  const english = (await Promise.all(names)).flat().filter((name) => /[a-z]{3}/i.test(name));
  expect(english).toEqual([]);
});
