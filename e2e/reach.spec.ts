/*
 * Measures whether the app's screens can be used with a screen reader, a keyboard alone, large
 * type, a small or sideways phone, or in another language. Tables of addresses become tests when
 * the file is loaded, and one start of the app serves several screens. Opening a screen ends with
 * waiting until nothing unfinished is visible, because a half-loaded one would give meaningless
 * findings. Language, screen size and notch are set before the start wherever the first screen
 * depends on them. Soft expectations let a test go on to its next screen, so one run gathers the
 * findings of all.
 */
import axe from 'axe-core';
import type { Page } from '@playwright/test';
import { type App, goOn } from './support/app.ts';
import { expect, maren, test } from './support/test.ts';

/**
 * Addresses are kept without /admin/, which start and goTo put before them. The last of these
 * helpers needs a record with id 1 of each kind.
 */
const list = (kind: string) => `${kind}/list`;
const editor = (kind: string) => `${kind}/create`;
const record = (kind: string) => `${kind}/view/1`;

/**
 * Three groups with three sorts of screen each, and one row of screens outside that pattern, make
 * ten tests. A kind added to a group is covered in all three sorts.
 */
const SALES = ['invoices', 'estimates', 'credit_notes', 'payments', 'subscriptions'];
const WORK = ['customers', 'leads', 'projects', 'tasks', 'staffs'];
const OTHERS = ['proposals', 'expenses', 'tickets', 'contracts'];

/** Each row is one start of the app. */
const SCREENS = [
  SALES.map(list),
  SALES.map(record),
  SALES.map(editor),
  WORK.map(list),
  WORK.map(record),
  WORK.map(editor),
  OTHERS.map(list),
  OTHERS.map(record),
  OTHERS.map(editor),
  ['dashboard', 'notifications', list('invoice_items'), editor('invoice_items')],
];

/** Where other languages have words that are wider than the screen, or nearly so, in large type. */
const LONG_WORDS = {
  de: [editor('invoices'), record('projects')],
  el: [record('invoices'), editor('proposals'), editor('subscriptions')],
};

/** What opens over a screen, by the button that opens it. */
const OVER: [address: string, button: string][] = [
  [list('invoices'), 'Sort'],
  [list('invoices'), 'Filters'],
  [record('invoices'), 'More'],
  [editor('invoices'), 'Customer'],
  [editor('invoices'), 'Discount Type'],
];

async function goTo(page: Page, address: string): Promise<void> {
  await goOn(page, `/admin/${address}`);
  await stands(page);
}

/** What is still on its way. A chart gets its name with its figures. */
const UNFINISHED = 'app-skeleton, .veil, app-chart [aria-label=""]';

async function stands(page: Page): Promise<void> {
  // Something visible has to be there first. On a page that is still blank, the next expectation
  // would hold at once, as nothing unfinished is on it either.
  await expect(page.locator('ion-content').filter({ visible: true })).not.toHaveCount(0);
  await expect(page.locator(UNFINISHED).filter({ visible: true })).toHaveCount(0);
}

/** What somebody who can't see well, or at all, would stumble over. */
async function obstacles(page: Page, rules?: string[]): Promise<string[]> {
  // Puts axe into the page as a global. It is done at each call, as a page that was loaded anew
  // would have lost it.
  await page.evaluate(axe.source);
  // This function runs in the browser and can't see variables of the test, so the rules are handed
  // over as an argument. Without rules, axe runs its default set.
  return page.evaluate(async (rules) => {
    const { run } = (globalThis as unknown as { axe: typeof axe }).axe;
    const { violations } = await run({ runOnly: rules, resultTypes: ['violations'] });
    return violations.flatMap(({ id, nodes }) =>
      nodes.map(({ target, any, all, none }) => {
        // One reason for each element is enough to find the fault. The lists are joined because a
        // failed check may stand in any of the three.
        const [reason] = [...any, ...all, ...none];
        return `${id}: ${target.join(' ')}: ${reason?.message}`;
      }),
    );
  }, rules);
}

/** How far a screen can be pushed sideways, which would hide a part of it. */
const overhang = (page: Page) =>
  page.evaluate(() => {
    const contents = [...document.querySelectorAll('ion-content')];
    const areas = contents.map((content) => content.shadowRoot!.querySelector('[part=scroll]')!);
    // A content 412 wide in an area of 390 gives 22, and 0 means that nothing sticks out. Screens
    // beneath the current one are measured too. Without any content the result is -Infinity, which
    // also fails a comparison with 0.
    return Math.max(...areas.map(({ scrollWidth, clientWidth }) => scrollWidth - clientWidth));
  });

/**
 * The script is run before the page's own at each load, so this has to be called before the app
 * starts. The prefix of the key is the one under which Capacitor's preferences are kept in a
 * browser.
 */
const speak = (page: Page, language: string) =>
  page.addInitScript((language) => {
    localStorage.setItem('CapacitorStorage.orvanecrm-select-language', language);
  }, language);

/**
 * Opens the first screen of a test only. The following ones are reached through goTo, which spares
 * the wait for a quiet network.
 */
async function start(app: App, address: string): Promise<void> {
  // The greys of the two looks are a little faint; whoever asks for more contrast gets it.
  await app.page.emulateMedia({ contrast: 'more' });
  await app.start(`/admin/${address}`);
  // Parts of the first screen follow by themselves.
  await app.page.waitForLoadState('networkidle');
  await stands(app.page);
}

// Runs before the body of each test, so the tests below can start the app without naming a person.
test.beforeEach(({ app, crm }) => app.remember(crm, maren));

for (const screens of SCREENS) {
  test(`within everybody's reach: ${screens.join(', ')}`, async ({ app, page }) => {
    await start(app, screens[0]!);
    for (const address of screens) {
      // The first screen is open already after the start.
      if (address !== screens[0]) await goTo(page, address);
      await page.emulateMedia({ colorScheme: 'light' });
      expect.soft(await obstacles(page), address).toEqual([]);
      await page.emulateMedia({ colorScheme: 'dark' });
      // The dark look is checked for contrast alone, since the light one has just been through the
      // other rules.
      expect.soft(await obstacles(page, ['color-contrast']), `${address}, dark`).toEqual([]);

      // Sizes that depend on the root's type double with it. This is measured after the colours,
      // so those are checked at the usual size.
      await page.evaluate(() => (document.documentElement.style.fontSize = '200%'));
      expect.soft(await overhang(page), `${address} in large type`).toBe(0);
      // An empty value takes the inline size away again. Left in place, it would distort the
      // checks of the next screen.
      await page.evaluate(() => (document.documentElement.style.fontSize = ''));
    }
  });
}

for (const [language, screens] of Object.entries(LONG_WORDS)) {
  test(`within everybody's reach: long words in large type, ${language}`, async ({ app, page }) => {
    await speak(page, language);
    await start(app, screens[0]!);
    // Set once for all screens of the loop, as the root element keeps it for as long as the page
    // isn't loaded anew.
    await page.evaluate(() => (document.documentElement.style.fontSize = '200%'));
    for (const address of screens) {
      await goTo(page, address);
      expect.soft(await overhang(page), address).toBe(0);
    }
  });
}

test("within everybody's reach: what opens over a screen", async ({ app, page }) => {
  await start(app, OVER[0]![0]);
  for (const [address, name] of OVER) {
    await goTo(page, address);
    const button = page.getByRole('button', { name }).filter({ visible: true }).first();
    // Pressing a key through the locator puts the focus on the button first. That makes it the
    // place to which the focus has to return at the end.
    await button.press('Enter');
    const dialog = page.locator('ion-modal, ion-action-sheet, ion-alert');
    await expect(dialog).toBeVisible();
    expect.soft(await obstacles(page), `${name} over ${address}`).toEqual([]);
    await page.keyboard.press('Escape');
    // The focus is looked at only when the dialog has left the page, and the next round must not
    // find an old one.
    await expect(dialog).toHaveCount(0);
    await expect(button, 'has the focus again').toBeFocused();
  }
});

test('the focus goes along from screen to screen, and back', async ({ app, page }) => {
  const heading = (name: string) => page.getByRole('heading', { name, exact: true, level: 1 });
  await start(app, list('invoices'));
  // The third row is taken instead of the first, so that a focus which merely falls back to the
  // start of the list is noticed.
  const row = page.getByRole('button', { name: 'INV-' }).nth(2);
  await row.press('Enter');
  await expect(heading('View Invoice')).toBeFocused();
  await app.onTop(app.button('Back')).press('Enter');
  await expect(row).toBeFocused();

  const menu = app.button('menu');
  await menu.press('Enter');
  await page.getByRole('navigation').getByRole('button', { name: 'Tasks' }).press('Enter');
  await expect(heading('Tasks')).toBeFocused();
  await menu.press('Enter');
  // When the menu opens, the focus goes to the menu as a whole and not to one of its entries.
  await expect(page.locator('ion-menu')).toBeFocused();
  await page.keyboard.press('Escape');
  await expect(menu).toBeFocused();
});

test('what opens from a menu leads back to what opened the menu', async ({ app, page }) => {
  // The next one opens while the menu is still sinking.
  await app.showTransitions();
  await start(app, record('invoices'));
  const more = app.button('More');
  await more.press('Enter');
  const menu = page.locator('ion-action-sheet');
  await menu.getByRole('button', { name: 'Attach File' }).press('Enter');
  await expect(page.getByRole('dialog', { name: 'Attach File' })).toBeVisible();
  await expect(menu).toHaveCount(0);
  // The entry that opened the dialog is gone together with its menu. The focus therefore has to go
  // one step further back, to the button of the screen.
  await page.keyboard.press('Escape');
  await expect(more).toBeFocused();
});

test('the keyboard goes round in an editor with formatted text, and never beneath it', async ({
  app,
  page,
}) => {
  await start(app, record('tickets'));
  await app.button('Add Reply').last().press('Enter');
  await expect(page.locator('ion-modal iframe')).toBeVisible();
  await expect(page.locator('ion-modal'), 'is what a screen reader reads').toBeFocused();
  // Collects each place that the focus comes to, once, whatever the order.
  const passed = new Set<string>();
  for (let step = 0; step < 12; step++) {
    await page.keyboard.press('Tab');
    passed.add(
      await page.evaluate(() => {
        const control = document.activeElement!;
        // After the last control the focus leaves the page for the browser's own buttons, and the
        // document then names its body as the active element.
        if (control === document.body) return 'the browser';
        // While somebody writes in the formatted text, the active element is the iframe, which
        // lies within the modal and so doesn't count as beneath.
        return control.closest('ion-modal') ? control.textContent!.trim() : 'beneath';
      }),
    );
  }
  // Seeing both shows that the twelve steps went beyond the text field, through the buttons and
  // out of the page. Without this, a focus stuck in the text would pass the next line.
  expect([...passed]).toEqual(expect.arrayContaining(['Save', 'the browser']));
  expect([...passed]).not.toContain('beneath');
});

test('the keyboard comes to all of a sheet, and sees it', async ({ app, page }) => {
  await start(app, list('invoices'));
  await app.button('Sort').press('Enter');
  await expect(page.locator('ion-modal'), 'has risen').toBeFocused();
  const ways = page.locator('ion-modal .card button');
  await ways.first().focus();
  // With five buttons, four Tabs lead from the first to the last. A control in between that isn't
  // one of them, or one that is skipped, would end it elsewhere.
  for (let way = await ways.count(); way > 1; way--) await page.keyboard.press('Tab');
  await expect(ways.last()).toBeFocused();
  // A ratio of 1 asks for the whole button. By default, any visible part of it would do.
  await expect(ways.last()).toBeInViewport({ ratio: 1 });
});

test('a low sheet can be read to its end on a phone that lies on its side', async ({
  app,
  page,
}) => {
  await page.setViewportSize({ width: 740, height: 360 });
  // Whoever is quick comes to its end while it still rises.
  await app.showTransitions();
  await start(app, record('projects'));
  await app.showTab('Discussions');
  await app.onTop(page.locator('ion-fab-button')).click();
  const save = page.locator('ion-modal').getByRole('button', { name: 'Save' });
  await page.getByLabel('Subject').fill('Colours');
  // Nobody comes to a button that is still locked.
  await expect(save).toBeEnabled();
  // Focusing makes the browser scroll the button into view, so it shows whether the sheet can be
  // scrolled far enough while it is still moving.
  await save.focus();
  await expect(save).toBeInViewport({ ratio: 1 });
});

test("a low sheet makes room for the phone's keyboard", async ({ app, page }) => {
  await page.setViewportSize({ width: 360, height: 740 });
  await start(app, 'dashboard');
  await app.button('ADD').click();
  await page.getByLabel('Description').fill('Buy coffee');
  // The keyboard is played by a screen that becomes 300 lower while the sheet is open.
  await page.setViewportSize({ width: 360, height: 440 });
  await expect(app.button('Save')).toBeInViewport({ ratio: 1 });
});

test('a moment can be picked in large type', async ({ app, page }) => {
  await start(app, record('invoices'));
  // The type grows before the picker opens, so the picker has to find room for its buttons at that
  // size.
  await page.evaluate(() => (document.documentElement.style.fontSize = '200%'));
  await app.showTab('Reminders');
  await app.onTop(page.locator('ion-fab-button')).click();
  await page.getByRole('button', { name: 'Date to be notified' }).click();
  await expect(app.button('OK')).toBeInViewport({ ratio: 1 });
});

test('a refusal lies over no button that somebody goes on with', async ({ app, page, crm }) => {
  // Asks which element lies uppermost at the middle of the button: for one at left 20 with a width
  // of 320, that is x = 180. A point outside the screen yields no element and so false.
  const isUnderMessage = (button: string) =>
    app.button(button).evaluate((button) => {
      const { left, top, width, height } = button.getBoundingClientRect();
      const uppermost = document.elementFromPoint(left + width / 2, top + height / 2);
      return !!uppermost?.closest('ion-toast');
    });
  await page.setViewportSize({ width: 360, height: 740 });
  await start(app, 'dashboard');
  await app.button('ADD').click();
  await page.getByLabel('Description').fill('Buy coffee');
  await crm.trouble({ on: 'v1/todo', refusal: 'Too late', times: 1 });
  await app.button('Save').click();
  // Hovering waits until the message is visible and no longer moves, so the button is compared
  // with its final place.
  await app.toast('Too late').hover();
  expect.soft(await isUnderMessage('Save'), 'in a sheet').toBe(false);

  await page.locator('ion-modal').getByRole('button', { name: 'Close' }).click();
  await page.setViewportSize({ width: 320, height: 568 });
  const menu = await app.openMenu();
  const customers = menu.getByRole('button', { name: 'Customers' });
  await expect(customers).toBeVisible();
  // The menu's own requests have to be answered before the session ends. Otherwise one of them
  // could meet the expiry before the tap on Customers does.
  await crm.hasAnsweredMenu();
  await crm.expire(maren);
  await customers.click();
  await app.isAtSignIn();
  await app.toast('Your session has expired').hover();
  expect(await isUnderMessage('Scan QR Code To Login')).toBe(false);
});

test('nothing to tap lies under the notch of a phone on its side', async ({ app, page }) => {
  const notch = 47;
  await page.setViewportSize({ width: 740, height: 360 });
  // The insets can be set only through the developer tools protocol, which Playwright offers for
  // Chromium alone. They are in place before the app starts.
  const browser = await page.context().newCDPSession(page);
  await browser.send('Emulation.setSafeAreaInsetsOverride', {
    insets: { left: notch, right: notch },
  });
  await start(app, list('invoices'));
  const isClear = async (place: string) => {
    const controls = page.locator('button, ion-button, ion-fab-button').filter({ visible: true });
    const edges = await controls.evaluateAll((controls) =>
      controls.flatMap((control) => {
        const { left, right } = control.getBoundingClientRect();
        // Gives the distance from each side of the screen. At a width of 740, a control from 60 to
        // 700 yields 60 and 40, and the 40 would fall short of the notch.
        return [left, innerWidth - right];
      }),
    );
    expect.soft(Math.min(...edges), place).toBeGreaterThanOrEqual(notch);
  };
  await isClear('a list');
  await app.button('Sort').click();
  // Measured before the sheet is up, the next step would see nothing but the list again.
  await expect(app.button('Close')).toBeVisible();
  await isClear('a sheet');
  await page.keyboard.press('Escape');
  await expect(app.button('Close')).toHaveCount(0);
  await goTo(page, record('tickets'));
  await isClear('a bar at the foot');
  await goTo(page, editor('tasks'));
  await isClear('an editor');
});

test('arrow keys lead from tab to tab, from choice to choice, and through menus', async ({
  app,
  page,
}) => {
  const tab = (name: string) => page.getByRole('tab', { name, exact: true });
  await start(app, record('invoices'));
  await tab('Invoice').focus();
  await page.keyboard.press('ArrowRight');
  // The arrow only moves the focus; Enter then selects the tab. That is why the way back takes
  // both keys as well.
  await page.keyboard.press('Enter');
  await expect(tab('Payments')).toHaveAttribute('aria-selected', 'true');
  await page.keyboard.press('ArrowLeft');
  await expect(tab('Invoice')).toBeFocused();
  await page.keyboard.press('Enter');

  await app.button('More').press('Enter');
  const entries = page.locator('ion-action-sheet').getByRole('button');
  await entries.first().focus();
  // From the first entry, going up leads round to the last one.
  await page.keyboard.press('ArrowUp');
  await expect(entries.last()).toBeFocused();
  await page.keyboard.press('Escape');
  await expect(entries).toHaveCount(0);

  await goTo(page, editor('invoices'));
  await page.getByRole('button', { name: 'Customer' }).press('Enter');
  const customers = page.locator('ion-modal').getByRole('radio');
  await customers.first().focus();
  await page.keyboard.press('ArrowDown');
  await expect(customers.nth(1)).toBeFocused();
});

test('nothing is called by an English name in another language', async ({ app, page }) => {
  await speak(page, 'de');
  await start(app, list('invoices'));
  await expect(app.button('Menü')).toBeVisible();
  await app.button('Suchen').press('Enter');
  await page.getByRole('searchbox', { name: 'Suchen' }).fill('INV');
  await expect(app.button('Zurücksetzen')).toBeVisible();
  // Of a title that the templates give, browsers make a hint under the mouse.
  await expect(page.locator('[title]')).toHaveCount(0);

  await goTo(page, record('credit_notes'));
  await app.showTab('Erinnerungen');
  await app.onTop(page.locator('ion-fab-button')).click();
  await expect(page.locator('ion-modal ion-title')).toHaveText('Erinnerung: Gutschrift');
  await expect(app.button('Höhe ändern')).toBeVisible();
});

// Each row pairs a language with a screen and a selector for the names to be measured there.
for (const { language, address, words } of [
  { language: 'el', address: 'invoices/edit/1', words: 'form :is([slot=label], .label)' },
  { language: 'it', address: 'invoice_items/edit/1', words: 'form .value' },
  { language: 'tr', address: list('leads'), words: 'ion-title' },
]) {
  test(`long names are read whole on a narrow phone: ${address}`, async ({ app, page }) => {
    await page.setViewportSize({ width: 360, height: 800 });
    await speak(page, language);
    await start(app, address);
    const names = page.locator(words).filter({ visible: true });
    // Without this, a selector that finds nothing would give an empty list of cut names and pass.
    await expect(names).not.toHaveCount(0);
    const cut = await names.evaluateAll((names) =>
      names
        .filter((name) => {
          // A range measures the text as it is laid out, even where its element cuts it off. A
          // text 210 wide in a box of 180 is therefore reported, and by its words, so that a
          // failure names it.
          const text = document.createRange();
          text.selectNodeContents(name);
          return text.getBoundingClientRect().width > name.getBoundingClientRect().width;
        })
        .map(({ textContent }) => textContent),
    );
    expect(cut).toEqual([]);
  });
}

test('English words in brackets keep them around themselves right to left', async ({
  app,
  page,
  crm,
}) => {
  await speak(page, 'ar');
  const tasks = await crm.rows('tasks');
  // Both flags go through Number, because '0' is a truthy string. Only a task that is billable but
  // not billed shows the words looked for below.
  const task = tasks.find(({ billable, billed }) => Number(billable) && !Number(billed))!;
  await start(app, `tasks/view/${task['id']}`);
  const [opening, word, closing] = await page
    .getByText('(Not Billed)')
    .evaluate(({ firstChild }) => {
      const text = firstChild as Text;
      // Measures the left edge of each sign by itself. For '(Not Billed)' the opening bracket has
      // to stand left of the word and the closing one right of it, though the page around them
      // runs from right to left.
      return ['(', 'Not', ')'].map((sign) => {
        const range = document.createRange();
        const at = text.data.indexOf(sign);
        range.setStart(text, at);
        range.setEnd(text, at + sign.length);
        return range.getBoundingClientRect().left;
      });
    });
  expect(opening).toBeLessThan(word!);
  expect(closing).toBeGreaterThan(word!);
});

test('what somebody has written on a ticket stands under their name right to left', async ({
  app,
  page,
}) => {
  await speak(page, 'ar');
  await start(app, record('tickets'));
  // The first one fills its lines from edge to edge.
  const entry = page.locator('app-ticket-thread article').nth(1);
  const [name, message] = await entry.evaluate((entry) =>
    ['h2', '.message'].map((part) => {
      const text = document.createRange();
      const words = document.createTreeWalker(entry.querySelector(part)!, NodeFilter.SHOW_TEXT);
      text.selectNodeContents(words.nextNode()!);
      return text.getBoundingClientRect().right;
    }),
  );
  // With no decimals asked for, the two right edges may differ by less than half a pixel, which
  // leaves room for rounding in the layout.
  expect(message).toBeCloseTo(name!, 0);
});

test('a word that is wider than a menu goes on in the next line', async ({ app, page }) => {
  await speak(page, 'de');
  await start(app, record('subscriptions'));
  await page.evaluate(() => (document.documentElement.style.fontSize = '200%'));
  await app.onTop(page.locator('ion-button:has([name=down])')).click();
  const entry = page.getByRole('button', { name: 'Abrechnungszeitraums' });
  await expect(entry).toBeVisible();
  // A word that doesn't break would make the content wider than the button, and the difference
  // would be greater than 0.
  expect(await entry.evaluate((button) => button.scrollWidth - button.clientWidth)).toBe(0);
});
