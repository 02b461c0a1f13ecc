/*
 * Checks that choices made in the settings take effect at once and, for language, look and theme,
 * that they outlast a new start of the app. The notification tests at the end work against the
 * maker's back end and share a record of the requests the page sends there. A hook stores known
 * preferences for the phone and empties that record before each of them, so both the switches and
 * the number of requests can be foretold.
 */
import type { Route } from '@playwright/test';
import { expect, maren, test } from './support/test.ts';

test('the language turns the whole app, and stays', async ({ app, page, network }) => {
  // The expected words come from the app's own Persian file, so the test need not repeat them.
  const texts = await (await page.request.get('/assets/i18n/fa.json')).json();
  const choose = async (language: string, ok: string) => {
    await page.getByRole('radio', { name: language }).click();
    await app.button(ok).click();
  };

  await app.start('/settings/list');
  await app.button('Language English').click();
  // The list has to open where the language in use can be seen, without scrolling.
  await expect(page.getByRole('radio', { name: 'English' })).toBeInViewport();
  await choose('Persian', 'OK');
  await expect(page.getByText(texts.settings, { exact: true })).toBeVisible();
  await expect(page.locator('html')).toHaveAttribute('dir', 'rtl');

  await app.start('/settings/list');
  await expect(page.getByText(texts.settings, { exact: true })).toBeVisible();
  await expect(page.locator('html')).toHaveAttribute('dir', 'rtl');
  await network.goAway();
  // A message that comes up later, away from the settings' own labels, must be in Persian as well.
  await expect(app.toast(texts.currently_offline)).toBeVisible();

  await app.button(`${texts.language} Persian`).click();
  await choose('English', texts.ok);
  await expect(page.getByText('Settings', { exact: true })).toBeVisible();
  await expect(page.locator('html')).toHaveAttribute('dir', 'ltr');
});

test('the look follows the choice, or else the phone', async ({ app, page }) => {
  const choice = (name: string) => page.getByRole('radio', { name });
  // The first argument is what the app must look like, the second what the phone prefers. After
  // ON, ('dark', 'light') asks for a dark body on a light phone, while the System Default choice
  // still carries the class look-light.
  const expectLook = async (look: 'dark' | 'light', phone: 'dark' | 'light') => {
    await page.emulateMedia({ colorScheme: phone });
    await expect(choice('System Default')).toHaveClass(`look-${phone}`);
    await expect(page.locator('body.dark')).toHaveCount(look === 'dark' ? 1 : 0);
  };
  await app.start('/settings/dark-mode');
  await expectLook('dark', 'dark');
  await expectLook('light', 'light');

  await choice('ON').click();
  await expectLook('dark', 'dark');
  await expectLook('dark', 'light');

  await choice('OFF').click();
  // The phone is set against the choice here, since a light phone would give a light app without
  // it.
  await expectLook('light', 'dark');
  await app.start('/settings/dark-mode');
  await expect(choice('OFF')).toBeChecked();
  await expectLook('light', 'dark');

  await choice('System Default').click();
  await expectLook('dark', 'dark');
});

test('a theme colours the app at once, and stays', async ({ app, page }) => {
  // Which colour the button has does not matter. It is compared only with its own colour before
  // the choice.
  const colours = () =>
    app.button('Add account').evaluate((button) => getComputedStyle(button).background);
  await app.start('/settings/account');
  const before = await colours();

  await app.button('back').click();
  await app.link('Themes').click();
  await page.getByRole('radio', { name: 'Purple' }).click();
  await app.button('back').click();
  await app.link('Account Settings').click();
  // The way back here led through the app's own links, so the theme had to work without a new
  // start.
  await expect.poll(colours).not.toBe(before);

  await app.start('/settings/account');
  await expect.poll(colours).not.toBe(before);
});

test('the menu tells the version of an installed app', async ({ app, page, phone }) => {
  phone.appVersion = '3.10.1';
  await app.start('/settings/list');
  await expect(page.getByText('v 3.10.1')).toBeVisible();
});

test('a new phone wants every kind of notification, until somebody says otherwise', async ({
  app,
  page,
}) => {
  // The wait begins before the page opens and takes the first POST of all. If merely opening the
  // screen wrote the defaults, that request would be caught, and its lead_notification would not
  // be false.
  const written = page.waitForRequest((request) => request.method() === 'POST');
  await app.start('/settings/notification');
  await expect(page.getByRole('switch', { checked: true })).toHaveCount(6);
  await page.getByRole('switch', { name: 'Lead Notifications' }).click();
  const wishes = { lead_notification: false, task_notification: true };
  expect((await written).postDataJSON()).toMatchObject(wishes);
  await expect(page.locator('ion-toast')).toHaveCount(0);
});

test.describe('notification settings', () => {
  const KINDS = ['ticket', 'invoice', 'task', 'lead', 'proposal', 'project'];
  // preferences('lead') has all six keys, with lead_notification false and the others true. Their
  // order follows KINDS, and it matters, because request bodies are compared as text below.
  const preferences = (...off: string[]) =>
    Object.fromEntries(KINDS.map((kind) => [`${kind}_notification`, !off.includes(kind)]));

  /** What the maker's back end has been asked and told about this phone. */
  let exchange: { method: string; body: string | null }[];

  test.beforeEach(async ({ page, phone, baseURL }) => {
    const address = `${baseURL}/maker/settings/notification/${phone.deviceId}`;
    // This goes through Playwright's own client and raises no request event on the page, so the
    // record holds only what the app itself sends.
    await page.request.post(address, { data: preferences('lead') });
    exchange = [];
    page.on('request', (request) => {
      if (request.url() !== address) return;
      exchange.push({ method: request.method(), body: request.postData() });
    });
  });

  test('are read, and written together', async ({ app, page }) => {
    await app.start('/settings/notification');
    await expect(page.getByRole('switch', { name: 'Lead Notifications' })).not.toBeChecked();
    await page.getByRole('switch', { name: 'Task Notifications' }).click();
    // One tap on the task switch must send all six values. That leads are off in them too shows
    // that the app started from what it had read.
    const written = { method: 'POST', body: JSON.stringify(preferences('lead', 'task')) };
    await expect.poll(() => exchange.at(-1)).toEqual(written);

    await app.start('/settings/notification');
    await expect(page.getByRole('switch', { name: 'Lead Notifications' })).not.toBeChecked();
    await expect(page.getByRole('switch', { name: 'Task Notifications' })).not.toBeChecked();
    await expect(page.getByRole('switch', { name: 'Ticket Notifications' })).toBeChecked();
  });

  test('that could not be read are read before they are written', async ({ app, page, crm }) => {
    await app.remember(crm, maren);
    const reject = (route: Route) => route.fulfill({ status: 401 });
    // Only the first request is refused, and the next one reaches the back end.
    await page.route('**/maker/settings/**', reject, { times: 1 });
    await app.start('/settings/notification');
    await expect.poll(() => exchange).toHaveLength(1);
    await page.getByRole('switch', { name: 'Task Notifications' }).click();
    // The tap has to cause a second reading before the writing. Otherwise the app would send leads
    // as on, which it had no way to know was wrong.
    await expect.poll(() => exchange.map(({ method }) => method)).toEqual(['GET', 'GET', 'POST']);
    expect(exchange.at(-1)?.body).toBe(JSON.stringify(preferences('lead', 'task')));

    // The maker's back end has no say in who is signed in to a CRM.
    await app.start();
    await app.isAtDashboardOf(maren);
  });

  test('end as the last tap has left them', async ({ app, page, phone, baseURL }) => {
    const line = Promise.withResolvers<void>();
    // Holds a request back until the line is resolved, so that the second tap falls while the
    // first is still being written.
    const wait = (route: Route) => line.promise.then(() => route.continue());
    await app.start('/settings/notification');
    const tasks = page.getByRole('switch', { name: 'Task Notifications' });
    await expect(page.getByRole('switch', { name: 'Lead Notifications' })).not.toBeChecked();
    // Set up only after the lead switch shows that the reading is over, so that the one request it
    // catches is the first POST.
    await page.route('**/maker/settings/**', wait, { times: 1 });
    await tasks.click();
    await tasks.click();
    line.resolve();
    // One GET and two POSTs. The task switch went from on to off and back to on, which makes the
    // end equal to preferences('lead').
    await expect.poll(() => exchange).toHaveLength(3);
    // The record grows when a request is sent, not when it is answered, so the last answer is
    // awaited before the back end is asked.
    await page.waitForLoadState('networkidle');
    const address = `${baseURL}/maker/settings/notification/${phone.deviceId}`;
    const { data } = await (await page.request.get(address)).json();
    expect(data).toEqual(preferences('lead'));
  });

  for (const isConnected of [true, false]) {
    const when = isConnected ? 'with' : 'before';
    test(`tell why they fail, ${when} an installation`, async ({ app, page, crm }) => {
      // Without this line the app knows no installation, and the reason must be shown all the
      // same.
      if (isConnected) await app.remember(crm);
      await page.route('**/maker/settings/**', (route) => route.fulfill({ status: 500 }));
      await app.start('/settings/notification');
      await expect(app.toast('Internal Server Error')).toBeVisible();
    });
  }
});
