/*
 * Follows people who have several installations in one app through switching, removing, signing in
 * and signing out. The tests prepare sign-ins through the app's helpers, act in the browser as a
 * person would, and use the CRM helpers to hold answers, change settings or read the requests that
 * came in. The order in which installations are connected matters, because their buttons in the
 * menu share one name and are told apart by position.
 */
import type { Locator } from '@playwright/test';
import { App } from './support/app.ts';
import { Crm } from './support/crm.ts';
import { expect, maren, priya, test, tobias } from './support/test.ts';

/** The installations in the menu stand in the order in which they were connected. */
const installations = (menu: Locator) =>
  menu.getByRole('button', { name: 'haldenmarsh.com', exact: true });

async function openAccounts(app: App): Promise<void> {
  await app.chooseInMenu('Settings');
  await app.link('Account Settings').click();
}

async function remove(app: App, crm: Crm): Promise<void> {
  const row = app.row(crm.address);
  // Waits until the row has gone, so that the next step does not act on a list that is still
  // changing.
  await app.chooseBehind(row, 'Delete');
  await expect(row).toHaveCount(0);
}

test.describe('signed in to two installations', () => {
  test.beforeEach(async ({ app, crm, otherCrm }) => {
    // Remembered before the other sign-in, which makes this one `first()` in the menu, while
    // Maren's is active and `last()`.
    await app.remember(otherCrm, tobias);
    await app.startAs(maren, crm);
  });

  test('a tap on the other one in the menu switches', async ({ app }) => {
    const menu = await app.openMenu();
    await installations(menu).first().click();
    await app.isAtDashboardOf(tobias);

    await app.openMenu();
    await expect(menu.getByText('Tobias Achterberg')).toBeVisible();
    await expect(menu.getByRole('button', { name: 'Customers' })).toBeVisible();
    // Maren does see Expenses, so its absence shows that the menu now follows Tobias and not just
    // that the name has changed.
    await expect(menu.getByRole('button', { name: 'Expenses' })).toBeHidden();
  });

  test('a tap on the other one among the accounts switches', async ({ app, otherCrm }) => {
    await openAccounts(app);
    await expect(app.row(otherCrm.address)).toContainText('Tobias Achterberg');
    await app.row(otherCrm.address).click();
    await app.isAtDashboardOf(tobias);
  });

  test('removing the other one changes nothing else', async ({ app, otherCrm }) => {
    await openAccounts(app);
    await remove(app, otherCrm);
    await app.button('back').click();
    const menu = await app.openMenu();
    await expect(menu.getByText('Maren Lindqvist')).toBeVisible();
    await expect(menu.getByRole('button', { name: 'Expenses' })).toBeVisible();
    await expect(installations(menu)).toHaveCount(1);
  });

  test('removing the active one leads on to the other', async ({ app, crm }) => {
    await openAccounts(app);
    await remove(app, crm);
    // Started afresh, so the choice of the remaining account has to come from what the app has
    // stored.
    await app.start();
    await app.isAtDashboardOf(tobias);
  });

  test('removing both leaves nobody signed in', async ({ app, crm, otherCrm }) => {
    await openAccounts(app);
    await remove(app, crm);
    await remove(app, otherCrm);
    // Two steps back, as `openAccounts` went two pages deep: Settings, then Account Settings.
    await app.page.goBack();
    await app.page.goBack();
    await expect(app.button('Setup')).toBeVisible();
  });

  test('each tab stays with its own, and a new one begins with the last choice', async ({
    app,
    page,
  }) => {
    // A page of the same browser context shares local storage with the first tab but has a session
    // storage of its own.
    const open = async () => {
      const tab = new App(await page.context().newPage());
      await tab.start();
      return tab;
    };
    const other = await open();
    await other.isAtDashboardOf(maren);
    await other.switchInstallation();
    await other.isAtDashboardOf(tobias);
    // The other tab has chosen Tobias in the meantime; a fresh start of this one must still lead
    // to Maren.
    await app.start();
    await app.isAtDashboardOf(maren);
    const avatars = installations(await app.openMenu()).locator('app-installation-avatar');
    await expect(avatars.last()).toHaveClass('active');
    await expect(avatars.first()).not.toHaveClass('active');
    // A third tab has no choice of its own yet and takes the latest one, made in the second tab.
    await (await open()).isAtDashboardOf(tobias);
  });

  test('signing out of one keeps the other', async ({ app, page, crm, otherCrm }) => {
    await app.chooseInMenu('Settings');
    await app.isAt('Settings');
    await app.chooseInMenu('Log out');
    await app.button('Yes').click();
    await app.isAtSignIn();
    // The history still holds pages from before the sign-out, and going back must not open them
    // again.
    await page.goBack();
    await app.isAtSignIn();

    await app.link('Manage Accounts').click();
    // Signing out ends the sign-in but keeps the installation in the list, unlike removing it.
    await expect(app.row(crm.address)).toContainText('Sign In');
    await app.row(otherCrm.address).click();
    await app.isAtDashboardOf(tobias);
  });
});

test('a company with two addresses has a sign-in, and rows, for each', async ({
  app,
  page,
  baseURL,
  crm,
  phone,
}) => {
  // The same name on the same server, reached through another host. The server keeps installations
  // apart by host, so this one has its own sessions, requests and records.
  const office = new Crm(baseURL!.replace('localhost', '127.0.0.1'), crm.name);
  await app.startAs(maren, crm);
  await app.chooseInMenu('Customers');
  // Rows of the first address have to be on screen before the switch, or their disappearance later
  // would prove nothing.
  await expect(app.row('@').first()).toBeVisible();
  const menu = await app.openMenu();
  await menu.getByRole('button', { name: 'Add account' }).click();
  await app.connect(office.address);
  await app.signIn(tobias);
  await app.isAtDashboardOf(tobias);

  await app.switchInstallation();
  await app.isAtDashboardOf(maren);
  await app.chooseInMenu('Customers');
  await expect(app.row('@').first()).toBeVisible();
  // Set up before the switch; otherwise the search could be answered before anybody looks.
  const answer = await office.hold('customers/search');
  await app.switchInstallation(1);
  await answer.arrived;
  // The request has arrived but is still unanswered, so any row seen now would be left over from
  // the other address.
  await expect(app.row('@')).toHaveCount(0);
  await answer.release();
  await expect(app.row('@').first()).toBeVisible();

  const { id, invoice_number } = (await crm.rows('invoices'))[0]!;
  const action_url = `invoices/invoice/${id}`;
  // Both installations have the same identifier, so the domain alone tells whose invoice this is.
  // The tap comes while Tobias is active at the other address.
  await phone.tapNotification({ domain: `${crm.address}/`, identifier: crm.name, action_url });
  await expect(page.getByRole('heading', { name: invoice_number })).toBeVisible();
  // The tap has also made Maren's installation the current one, and that outlasts a fresh start.
  await app.start();
  await app.isAtDashboardOf(maren);

  await app.chooseInMenu('Log out');
  await app.button('Yes').click();
  await app.isAtSignIn();
  await app.link('Manage Accounts').click();
  await app.row(office.address).click();
  await app.isAtDashboardOf(tobias);
});

// Removing an installation does not sign out of it: connecting again leads straight to the
// dashboard, with no form in between.
test('an installation that comes back is still signed in', async ({ app, crm }) => {
  await app.remember(crm, maren);
  await app.start('/settings/account');
  await remove(app, crm);
  await app.button('Add account').click();
  await app.connect(crm.address);
  await app.isAtDashboardOf(maren);
});

test('a scanned code signs in its owner, not who was there before', async ({ app, crm, phone }) => {
  await app.remember(crm, maren);
  await app.start('/settings/account');
  await remove(app, crm);
  await app.button('Add account').click();
  // Put before the camera ahead of the tap that starts the scan. Maren's earlier sign-in could
  // still be taken up here, as in the test above, but the code has to win.
  phone.inSight = await crm.codeFor(tobias);
  await app.button('QR Code Scan').click();
  await app.isAtDashboardOf(tobias);
});

test('switching to an installation without a sign-in asks for one', async ({
  app,
  crm,
  otherCrm,
}) => {
  // Without a person, the app knows the installation but has no sign-in for it.
  await app.remember(otherCrm);
  await app.startAs(maren, crm);
  const menu = await app.openMenu();
  await installations(menu).first().click();
  await app.signIn(tobias);
  await app.isAtDashboardOf(tobias);
  // One request shows that the form was sent to the installation switched to, and just once.
  expect(await otherCrm.requests('login/auth')).toHaveLength(1);
});

test.describe('signing out', () => {
  test.beforeEach(({ app, crm }) => app.startAs(maren, crm));

  test('can be thought better of', async ({ app, crm }) => {
    await app.chooseInMenu('Log out');
    await app.button('No').click();
    await app.start();
    await app.isAtDashboardOf(maren);
    // The dashboard alone would not show whether the server had been told to end the session.
    expect(await crm.requests('login/logout')).toEqual([]);
  });

  test('changes nothing when the server fails, and says so', async ({ app, page, crm }) => {
    // Held first, so that the loading sign can be seen for certain; the 500 goes out when the
    // answer is released.
    const answer = await crm.hold('login/logout', { status: 500 });
    await app.chooseInMenu('Log out');
    await app.button('Yes').click();
    await answer.arrived;
    await expect(page.locator('ion-loading')).toBeVisible();
    await answer.release();
    await expect(app.toast('You are still logged in.')).toBeVisible();
    // The sign-in must also still be in storage, not just on the page that was open.
    await app.start();
    await app.isAtDashboardOf(maren);
  });

  test('and in again brings what has changed in the CRM', async ({ app, page, crm }) => {
    await app.chooseInMenu('Log out');
    await app.button('Yes').click();
    await app.isAtSignIn();
    // Changed between the two sign-ins, so a prefix kept from the first one would show up as the
    // old text.
    await crm.changeSettings({ invoice_prefix: 'BILL-' });
    await app.signIn(maren);
    await app.isAtDashboardOf(maren);
    await app.chooseInMenu('Invoices');
    await app.button('New Invoice').click();
    await expect(page.getByText('BILL-', { exact: true })).toBeVisible();
  });

  test('leaves every tab to whoever signs in next', async ({ app, page }) => {
    const other = new App(await page.context().newPage());
    await other.start();
    await other.chooseInMenu('Log out');
    await other.button('Yes').click();
    await other.signIn(priya);
    await other.isAtDashboardOf(priya);
    // Nothing was done in this tab since it started as Maren; it has to follow the sign-in of the
    // other tab by itself.
    await app.isAtDashboardOf(priya);
  });
});
