/*
 * Checks the notices that cover the app for a new app version, for maintenance and for a new
 * server module, above all which of them can be put off. News of the app is faked by intercepting
 * a JSON file in the browser, news of the module by changing the CRM's settings. Both have to be
 * in place before the app starts or signs in. The tests then read the title and buttons of the
 * notice, and try to get past it. Two tests in between check which markup in server texts is kept.
 */
import type { Page } from '@playwright/test';
import { expect, maren, test, tobias } from './support/test.ts';

/**
 * A complete answer that the tests alter in part. It has the texts for maintenance but no
 * app_maintenance_enabled, so maintenance is on only where a test adds that key.
 */
const NEWS = {
  app_update_enabled: true,
  current_app_version: '3.9.2',
  major_update_title: 'A new app is here',
  major_update_msg: 'Please update.',
  major_update_btn: 'Update Now',
  minor_update_title: 'An update is ready',
  minor_update_msg: 'It brings fixes.',
  minor_update_btn: 'Update Now',
  app_maintenance_title: 'Back in an hour',
  app_maintenance_msg: 'We are moving.',
};

/**
 * Values in news win, because they are spread last. Their type is unknown, so a test can send 1 as
 * well as true for a flag. The route catches only requests made after it is set, hence the call
 * before app.start.
 */
const publish = (
  page: Page,
  news: Partial<Record<keyof typeof NEWS | 'app_maintenance_enabled', unknown>>,
) =>
  page.route('**/maker/app-update.json', (route) => route.fulfill({ json: { ...NEWS, ...news } }));

test.describe('of a new app', () => {
  test('a small update can wait', async ({ app, page, phone }) => {
    await publish(page, { current_app_version: '3.9.3' });
    await app.start();
    const notice = page.getByRole('alertdialog', { name: 'An update is ready' });
    await notice.getByRole('button', { name: 'Update Now' }).click();
    await expect.poll(() => phone.storeVisits).toEqual([{ androidPackageName: 'com.orvane.crm' }]);
    // Found in the same notice after the visit to the store, so Update Now must not close it.
    await notice.getByRole('button', { name: 'Maybe Later' }).click();
    await expect(notice).toBeHidden();
  });

  // '3.10.0' shows that the parts are compared as numbers: as text it would sort before '3.9.2'.
  // '4.0' shows that a version of two parts is understood too.
  for (const current_app_version of ['3.10.0', '4.0']) {
    test(`${current_app_version} can not wait`, async ({ app, page, phone }) => {
      await publish(page, { current_app_version });
      await app.start();
      const notice = page.getByRole('alertdialog', { name: 'A new app is here' });
      await expect(notice.getByRole('button')).toHaveText(['Update Now']);
      // Clicks beside the notice, near the corner of the page, which must not dismiss it.
      await page.mouse.click(10, 10);
      await notice.getByRole('button', { name: 'Update Now' }).click();
      await expect.poll(() => phone.storeVisits).toHaveLength(1);
      await expect(notice).toBeVisible();
    });
  }
});

test('maintenance closes the app, whatever else is new', async ({ app, page }) => {
  // The version alone would call for the notice of a major update, so this shows that maintenance
  // takes precedence. The flag comes as the number 1 here and as true in the next test; both have
  // to work.
  await publish(page, { app_maintenance_enabled: 1, current_app_version: '4.0.0' });
  await app.start();
  const notice = page.getByRole('alert', { name: 'Back in an hour' });
  await expect(notice).toBeVisible();
  await expect(notice.getByRole('button')).toHaveCount(0);
});

test('a notice keeps its plain formatting and nothing else', async ({ app, page }) => {
  // One sample for each rule: b and br stay, the onclick attribute goes, the link shrinks to its
  // text, and img and style vanish along with their content.
  const app_maintenance_msg =
    'Back <b onclick="x()">soon</b>.<br><a href="https://example.com">More</a><img src="x"><style>*{}</style>';
  await publish(page, { app_maintenance_enabled: true, app_maintenance_msg });
  await app.start();
  const message = page.locator('.alert-message');
  await expect(message).toHaveText('Back soon.More');
  // innerHTML is read once without waiting, so it has to follow the text check, which waits for
  // the message.
  expect(await message.innerHTML()).toBe('Back <b>soon</b>.<br>More');
});

test('no other text becomes markup', async ({ app, page, crm }) => {
  // Looked up below as literal text, which matches only if the tags are shown as characters
  // instead of becoming an image and bold type.
  const name = 'USD <img src="x" alt="Euro"> <b>bold</b>';
  const currency = { id: '1', name, symbol: '$', isdefault: '1' };
  await crm.trouble({ on: 'v1/currencies', json: [currency] });
  await app.remember(crm, maren);
  await app.start('/admin/invoices/create');
  await expect(page.locator('.select-text').getByText(name)).toBeVisible();
});

test.describe('of a new server module', () => {
  // Only the milder notice, for 2.0, can be put off; 1.9.9 leaves no choice but to update.
  const modules = [
    { version: '1.9.9', title: 'New Major Module Update', buttons: ['Update Now'] },
    { version: '2.0', title: 'New Module update', buttons: ['Update Now', 'Maybe Later'] },
  ];
  for (const { version, title, buttons } of modules) {
    test(`when ${version} is installed`, async ({ app, page, crm }) => {
      await crm.changeSettings({ get_activated: { vandrix: { headers: { version } } } });
      await app.remember(crm, maren);
      await app.start();
      const notice = page.getByRole('alertdialog', { name: title });
      await expect(notice).toContainText(`TAV Mobile APP Connector ${version}`);
      await expect(notice.getByRole('button')).toHaveText(buttons);

      const opened = page.waitForEvent('popup');
      await notice.getByRole('button', { name: 'Update Now' }).click();
      expect((await opened).url()).toBe(crm.address);
    });
  }

  test('keeps nobody from working for another company', async ({ app, page, crm, otherCrm }) => {
    await crm.changeSettings({ get_activated: { vandrix: { headers: { version: '1.9.9' } } } });
    await app.remember(otherCrm, tobias);
    // Remembered last, so the app starts with this account, whose server has the outdated module.
    await app.remember(crm, maren);
    await app.start();
    const notice = page.getByRole('alertdialog', { name: 'New Major Module Update' });
    const accounts = notice.getByRole('button', { name: 'Manage Accounts' });
    await accounts.click();
    await app.row(otherCrm.address).click();
    await app.isAtDashboardOf(tobias);
    await expect(notice).toHaveCount(0);

    await app.switchInstallation(1);
    // This click also proves that the notice is back after the switch, since it needs the button
    // inside it. The locator is looked up afresh each time.
    await accounts.click();
    await expect(notice).toHaveCount(0);
    await app.isAt('Accounts');
  });

  test('disturbs nobody who begins an invoice', async ({ app, page, crm }) => {
    await crm.changeSettings({ get_activated: { vandrix: { headers: { version: '2.0' } } } });
    await app.startAs(maren, crm);
    await app.button('Maybe Later').click();
    await app.chooseInMenu('Invoices');
    // Holds the settings back until the new invoice is open, so that whatever their arrival might
    // bring up would come while the user is at work on it.
    const numbers = await crm.hold('common/settings');
    await app.button('New Invoice').click();
    await numbers.arrived;
    await app.receive(numbers);
    await app.pick('Customer', 'a');
    // Checked after a customer has been picked, because a check right after the answer could pass
    // before a notice had time to open.
    await expect(page.getByRole('alertdialog')).toHaveCount(0);
  });

  test('stays when a notification is tapped', async ({ app, page, crm, phone }) => {
    await crm.changeSettings({ get_activated: { vandrix: { headers: { version: '1.9.9' } } } });
    await app.remember(crm, maren);
    await app.start();
    const notice = page.getByRole('alertdialog', { name: 'New Major Module Update' });
    await expect(notice).toBeVisible();
    // Names the server and the account along with the target, and the app turns the path into a
    // page. The notice must outlast that navigation, or a tap would be a way around it.
    const push = { domain: crm.address, identifier: crm.name, action_url: 'tasks/view/3' };
    await phone.tapNotification(push);
    await expect(page).toHaveURL(/tasks\/view\/3/);
    await expect(notice).toBeVisible();
  });
});
