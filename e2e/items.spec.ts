/*
 * Works through the catalogue of items: writing, searching, changing, copying and deleting one,
 * and reading rates however they are written. Copying makes the new item at once and opens it in
 * the editor, so two tests look at a copy from both sides, renamed and left as it is. What counts
 * in the end is the row in the list or, for a rate, the text the CRM has stored. The last test
 * opens the same list as a user who may do less.
 */
import { expect, maren, test, tobias } from './support/test.ts';

test('an item is written, found, changed, copied and deleted', async ({ app, page, crm }) => {
  await app.startAs(maren, crm);
  await app.chooseInMenu('Items');
  await app.button('New Item').click();
  await app.isAt('New Item');
  await expect(app.button('Save')).toBeDisabled();
  await page.getByLabel('Description').first().fill('Roasting course');
  await page.getByLabel('Rate - USD').fill('480');
  await page.getByLabel('Rate - EUR').fill('450.5');
  await app.button('Tax 2').click();
  await page.getByRole('radio', { name: '7% Reduced VAT' }).click();

  // Given without a number of times, the refusal stays in force until calm() is called, so that
  // has to come before the second attempt.
  await crm.trouble({ on: 'v1/items', refusal: 'The catalogue is being counted.' });
  await app.button('Save').click();
  await expect(app.toast('The catalogue is being counted.')).toBeVisible();
  await crm.calm();
  await app.button('Save').click();
  await app.isAt('Items');

  await app.button('Search').click();
  // Begins both Roasting course and Roasting clinic, so the search can stay open while the copy is
  // renamed and both rows remain in view. It also shows that case doesn't matter.
  await page.getByRole('searchbox').fill('roasting c');
  const course = app.row('Roasting course');
  await expect(course).toContainText('$480.00');
  await app.chooseBehind(course, 'Edit');
  // The rate comes back with two decimals, 450.5 as 450.50, while a currency that was left out
  // stays blank instead of turning into 0.
  await expect(page.getByLabel('Rate - EUR')).toHaveValue('450.50');
  await expect(page.getByLabel('Rate - GBP')).toHaveValue('');
  await expect(app.button('Tax')).toBeVisible();
  await expect(app.button('Tax 2 7% Reduced VAT')).toBeVisible();
  await page.getByLabel('Rate - USD').fill('495');
  await app.button('Update').click();
  await expect(course).toContainText('$495.00');

  await app.chooseBehind(course, 'Copy');
  await app.isAt('Edit Item');
  await page.getByLabel('Description').first().fill('Roasting clinic');
  await app.button('Update').click();
  const clinic = app.row('Roasting clinic');
  await expect(clinic).toContainText('$495.00');

  await app.deleteRow(course);
  await expect(course).toBeHidden();
  await expect(clinic).toBeVisible();
});

test('a rate is what was written, whoever wrote it', async ({ app, page, crm }) => {
  // What doesn't begin the decimals parts thousands, though the CRM itself has another sign for that.
  await crm.changeSettings({ sales: { decimal_separator: '.', thousand_separator: "'" } });
  await app.startAs(maren, crm);
  await app.chooseInMenu('Items');
  await app.button('New Item').click();
  const [name, rate] = [page.getByLabel('Description').first(), page.getByLabel('Rate - USD')];
  // With both signs present, the later one begins the decimals: 1.234,50 and 1,234.50 are both
  // 1234.50. A lone comma before three digits parts thousands, so 1,234 is 1234, but after a
  // single 0 it can't, so 0,125 is 0.125.
  for (const [written, meant] of [
    ['1234,50', '1234.50'],
    ['1.234,50', '1234.50'],
    ['1,234.50', '1234.50'],
    ['1,234', '1234'],
    ['0,125', '0.125'],
    ['12,,5', '12.5'],
    ['-3,5', '-3.5'],
    ['١٢٫٥', '12.5'],
  ] as const) {
    await rate.clear();
    await rate.pressSequentially(written);
    // A soft expectation lets the loop go on after a mismatch, and the message tells which way of
    // writing failed.
    await expect.soft(rate, `${written}, typed`).toHaveValue(meant);
  }
  // The name field serves as a scratch pad: the text is written there, cut to the clipboard and
  // pasted into the rate. What is no single number, like 10/12, leaves the rate empty.
  for (const [written, meant] of [
    ['€ 1.234,50', '1234.50'],
    ['10/12', ''],
  ] as const) {
    await name.fill(written);
    await name.press('Control+a');
    await name.press('Control+x');
    await rate.clear();
    await rate.press('Control+v');
    await expect.soft(rate, `${written}, pasted`).toHaveValue(meant);
  }
  // insertText brings the whole text in one input event without key presses, so handling keys
  // alone would miss it. It goes to whatever has the focus, which clear() has just given to the
  // rate.
  for (const [written, meant] of [
    ['72.50 USD', '72.50'],
    ['1,250', '1250'],
    ['12 to 15', ''],
  ] as const) {
    await rate.clear();
    await page.keyboard.insertText(written);
    await expect.soft(rate, `${written}, put in at once`).toHaveValue(meant);
  }

  // Cutting left the name empty, so it is filled again before saving.
  await name.fill('Roasting course');
  await rate.clear();
  await rate.pressSequentially('10,13');
  // Whoever scrolls on with the mouse still has it over the field.
  await rate.hover();
  await page.mouse.wheel(0, 120);
  // Turning the wheel takes the focus away, so that scrolling can't count the rate up or down.
  // That 10.13 is stored below confirms it.
  await expect(rate).not.toBeFocused();
  await app.button('Save').click();
  await app.isAt('Items');
  expect(await crm.rows('items')).toContainEqual(expect.objectContaining({ rate: '10.13' }));
});

test('a copy that nobody saves reads like its original', async ({ app, crm }) => {
  await app.startAs(maren, crm);
  await app.chooseInMenu('Items');
  const taxed = app.row('Tax 1: 19%').first();
  // A screen that is still coming in shows no words.
  await expect(taxed).toContainText('Tax', { useInnerText: true });
  const original = await taxed.locator('.card').innerText();
  // Found by its heading, the locator matches the original now and the copy as well once there is
  // one, hence the count of 2 later on.
  const rows = app.row(await taxed.getByRole('heading').innerText());
  await app.pull(rows, 'end');
  await rows.getByRole('button', { name: 'Copy' }).click();
  await app.isAt('Edit Item');
  await app.button('Back').click();
  await expect(rows).toHaveCount(2);
  // Both cards are compared as they read on screen, so a tax or rate lost in copying would show.
  expect(await rows.locator('.card').allInnerTexts()).toEqual([original, original]);
});

test('who may only look at the catalogue is offered nothing else', async ({ app, crm }) => {
  await app.startAs(tobias, crm);
  await app.chooseInMenu('Items');
  expect(await app.behind(app.row('Tax 1').first())).toEqual([]);
  await expect(app.button('New Item')).toHaveCount(0);
  // An item has no screen to read it on, so its row is nothing to tap either.
  await expect(app.row('Tax 1').getByRole('button')).toHaveCount(0);
});
