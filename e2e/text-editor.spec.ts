/*
 * Drives the rich text editor in a real browser: its language and direction, its drafts, what the
 * way back closes and what is left of a paste. Each test has the app remember a user and then
 * starts it at an address, so the editor opens for a known person on a known screen. The drafts
 * test builds on exactly this pair: it changes first the text being edited, then the user, and
 * looks whether the draft is still offered.
 */
import { expect, maren, priya, test } from './support/test.ts';

test('the text editor speaks the language of the app, in its direction', async ({
  app,
  page,
  crm,
}) => {
  // An init script runs before the page's own scripts at every load, so the language is already
  // stored when the app first looks for it.
  await page.addInitScript(() => {
    localStorage.setItem('CapacitorStorage.orvanecrm-select-language', 'fa');
  });
  await app.remember(crm, maren);
  await app.start('/admin/projects/create');
  const editor = page.getByRole('application');
  await expect(editor).toHaveAttribute('dir', 'rtl');
  const text = app.writing;
  await expect(text).toHaveAttribute('dir', 'rtl');
  await text.fill('Hello!');
  // Measures where "H" (0) and "!" (5) stand. In a paragraph that runs from right to left, the
  // closing mark would move to the left of "Hello", and its x would be the smaller one.
  const [hello, mark] = await text.evaluate((body) => {
    const letters = body.ownerDocument.createTreeWalker(body, NodeFilter.SHOW_TEXT).nextNode()!;
    return [0, 5].map((at) => {
      const letter = body.ownerDocument.createRange();
      letter.setStart(letters, at);
      letter.setEnd(letters, at + 1);
      return letter.getBoundingClientRect().x;
    });
  });
  expect(mark, 'English has its own direction').toBeGreaterThan(hello!);

  const words = await (await page.request.get('/assets/i18n/editor/fa.json')).json();
  await app.button(words['Insert/edit image']).click();
  const dialog = page.getByRole('dialog', { name: words['Insert/edit image'] });
  await expect(dialog).toBeVisible();
  const names = [editor, dialog].map((part) =>
    part
      .locator('button, label, [role=menuitem]')
      .evaluateAll((controls) => controls.map((one) => one.ariaLabel ?? one.textContent)),
  );
  // Three Latin letters in a row count as an untranslated name. Shorter ones, such as "px", pass.
  const english = (await Promise.all(names)).flat().filter((name) => /[a-z]{3}/i.test(name));
  expect(english).toEqual([]);
});

test('a draft is offered to who wrote it, for the text that it was written for', async ({
  app,
  crm,
}) => {
  const templates = ['Plan', 'Terms'].map((name, index) => ({
    id: String(index + 1),
    name,
    content: `<p>${name}</p>`,
  }));
  await crm.trouble({ on: 'templates/search', json: templates });
  const [proposal] = await crm.rows('proposals');
  const draft = app.button('Restore last draft');
  const text = app.writing;
  // Nothing is saved between two calls, so the editor opens with the template's own content again.
  // Waiting for the name makes sure that this content has arrived before anybody types.
  const edit = async (name: string) => {
    await app.start(`/admin/proposals/view/${proposal!['id']}`);
    await app.showTab('Templates');
    await app.chooseBehind(app.row(name), 'Edit');
    await expect(text).toContainText(name);
  };

  await app.remember(crm, maren);
  await edit('Plan');
  // Typed key by key, because `fill` would replace "Plan" instead of adding to it.
  await text.pressSequentially('New ');
  await edit('Terms');
  await expect(draft).toBeDisabled();
  await edit('Plan');
  await draft.click();
  await expect(text).toHaveText('New Plan');

  await app.start('/admin/tickets/create');
  await text.pressSequentially('Between you and me');
  // The address stays the same and only the user changes, so a draft stored by address alone would
  // be offered here.
  await app.remember(crm, priya);
  await app.start('/admin/tickets/create');
  await expect(draft).toBeDisabled();
});

test('the way back closes what the text editor shows, and keeps the text', async ({
  app,
  page,
  crm,
}) => {
  await app.remember(crm, maren);
  await app.start('/admin/projects/list');
  await app.button('New Project').click();
  await app.isAt('New Project');
  const text = app.writing;
  await text.fill('Two weeks of work');
  // One step back may close only the dialog or the menu. If it left the screen as well, the text
  // checked at the end would be gone.
  const goBack = () => page.evaluate(() => history.back());

  await app.button('Insert/edit link').click();
  const dialog = page.getByRole('dialog', { name: 'Insert/edit link' });
  await expect(dialog).toBeVisible();
  await goBack();
  await expect(dialog).toBeHidden();

  const print = page.getByRole('menuitem', { name: 'Print...' });
  await page.getByRole('menuitem', { name: 'File' }).click();
  await expect(print).toBeVisible();
  await goBack();
  await expect(print).toBeHidden();
  await expect(text).toHaveText('Two weeks of work');
});

test('what would run in a pasted page stays behind', async ({ app, crm }) => {
  await app.remember(crm, maren);
  await app.start('/admin/tickets/create');
  const text = app.writing;
  await text.click();
  await text.evaluate((body) => {
    const clipboardData = new DataTransfer();
    clipboardData.setData('text/html', '<b onclick="steal()">Oak</b><script>steal()</script>');
    // A paste event made by a script inserts nothing by itself. What shows up afterwards was put
    // there by the editor's own handling.
    const paste = { clipboardData, bubbles: true, cancelable: true };
    body.dispatchEvent(new ClipboardEvent('paste', paste));
  });
  await expect(text).toHaveText('Oak');
  // The text alone would not tell whether the `onclick` is gone. The bare tag shows that, and that
  // bold survives.
  expect(await text.innerHTML()).toContain('<b>Oak</b>');
});
