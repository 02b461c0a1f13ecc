/*
 * Checks that the menu follows what the server sends: its order, its gaps, a failed request,
 * changed rights and a change of user. The tests set up the CRM's answer to app_menu_items, sign
 * in or start with a remembered account, and open the menu to see which rows are there. Answers
 * limited to one time let a second request bring something else, which shows whether the app asks
 * again. Two further tests cover the messages about the network and the list of an add-on.
 */
import { expect, maren, test, tobias } from './support/test.ts';

test('the menu has the rows that the server sends', async ({ app, page, crm }) => {
  const row = (title: string, routerLink: string) => ({ title, routerLink, icon: title });
  // The order is that of JavaScript object keys: whole numbers come first and ascending, then the
  // others as written. So 1, 2 and home give Tasks, Leads, Dashboard, although home is written
  // first. The null entry must yield no row and must not break the menu.
  await crm.trouble({
    on: 'app_menu_items',
    json: {
      home: row('dashboard', 'dashboard'),
      nothing: null,
      2: row('leads', 'unheard-of/leads'),
      1: row('tasks', 'unheard-of/tasks'),
    },
  });
  await app.startAs(maren, crm);
  const rows = (await app.openMenu()).getByRole('navigation').last().getByRole('button');
  await expect(rows).toHaveText(['Tasks', 'Leads', 'Dashboard']);
  await expect(rows.last()).toHaveAttribute('aria-current', 'page');

  // A screen that this app doesn't have
  await rows.first().click();
  await expect(rows.first()).toBeHidden();
  await app.isAtDashboardOf(maren);
  await expect(page).toHaveURL('/admin/dashboard');
});

test('somebody without a first name has all that is theirs, and an emptied menu is empty', async ({
  app,
  page,
  crm,
}) => {
  // Set before the start, so that the app meets the empty name on its first load. An app that took
  // an empty name for an absent person would show neither the notifications nor the menu rows.
  await crm.change('staffs', maren.staffid, { firstname: '' });
  await app.remember(crm, maren);
  await app.start();
  await expect(page.locator('app-dashboard').getByRole('button', { name: /^Notif/ })).toBeVisible();
  const menu = await app.openMenu();
  await expect(menu.getByRole('button', { name: 'Customers' })).toBeVisible();
  await crm.trouble({ on: 'app_menu_items', json: [] });
  // Other rights bring another menu.
  await crm.change('staffs', maren.staffid, { administrator: '0' });
  await menu.getByRole('button', { name: 'close' }).click();
  await app.openMenu();
  await expect(menu.getByRole('button', { name: 'Customers' })).toBeHidden();
  // Log out must be there even with no rows from the server, or the user could not leave the
  // account.
  await menu.getByRole('button', { name: 'Log out' }).click();
  await app.button('Yes').click();
  await app.isAtSignIn();
});

test('whoever opens a menu whose rows had failed to come gets them', async ({ app, crm }) => {
  await crm.trouble({ on: 'app_menu_items', status: 500, times: 1 });
  await app.startAs(maren, crm);
  // Waits until the failed request has been made, so that opening the menu causes a second one
  // rather than meeting the first.
  await expect.poll(() => crm.requests('app_menu_items')).toHaveLength(1);
  await app.chooseInMenu('Customers');
  await expect(app.row('@').first()).toBeVisible();
  await app.openMenu();
  // One request failed and one was made up for it. Opening the menu again with its rows at hand
  // must not send a third.
  expect(await crm.requests('app_menu_items')).toHaveLength(2);
});

test('who is given more rights finds what they lead to in the menu, without a new start', async ({
  app,
  crm,
}) => {
  const home = { title: 'dashboard', routerLink: 'dashboard', icon: 'dashboard' };
  const newcomer = { staffid: maren.staffid, firstname: maren.name };
  // Both answers are reduced once only: the first start sees a person with just an id and a name,
  // and a menu with the dashboard alone. Later requests get the full answers, from which Expenses
  // has to appear while the app keeps running.
  await crm.trouble({ on: 'v2/staffs', json: newcomer, times: 1 });
  await crm.trouble({ on: 'app_menu_items', json: { home }, times: 1 });
  await app.startAs(maren, crm);
  await app.chooseInMenu('Expenses');
  await expect(app.button('New Expense')).toBeVisible();
});

test('after an expired sign-in nobody finds the rows of the one before', async ({ app, crm }) => {
  await app.startAs(maren, crm);
  const menu = await app.openMenu();
  await expect(menu.getByRole('button', { name: 'Expenses' })).toBeVisible();
  await crm.hasAnsweredMenu();
  await crm.expire(maren);
  await menu.getByRole('button', { name: 'Expenses' }).click();
  // Must be armed before tobias signs in. As he gets no rows of his own, an Expenses button in his
  // menu could only be left over from maren.
  await crm.trouble({ on: 'app_menu_items', status: 500 });
  await app.signIn(tobias);
  await app.isAtDashboardOf(tobias);
  await app.openMenu();
  await expect(menu.getByText('Tobias Achterberg')).toBeVisible();
  await expect(menu.getByRole('button', { name: 'Expenses' })).toBeHidden();
});

test('everybody hears when the network goes and comes back', async ({ app, page, network }) => {
  // No account is remembered here, so the messages can't depend on somebody being signed in.
  await app.start();
  await network.goAway();
  await expect(app.toast('You are currently offline')).toBeVisible();
  // The icon has to be drawn while the network is away, so it can't be fetched at that moment.
  await expect(page.locator('ion-toast svg')).toBeVisible();
  await network.comeBack();
  await expect(app.toast('Your internet connection was restored')).toBeVisible();
});

test("an add-on's list is searched by the filters of estimates, and leads to these", async ({
  app,
  page,
  crm,
}) => {
  await app.remember(crm, maren);
  await app.start('/admin/dynamic-list/field_service/estimate_requests');
  await app.isAt('Estimate Requests');
  await app.button('Filters').click();
  await page.getByRole('button', { name: 'Accepted' }).click();
  await app.button('Show Results').click();
  const asked = () => crm.requests('estimate_requests');
  // Compared as encoded text, so the order of the keys counts, and so does the type: the app sends
  // the number 4, although the rows hold the string '4'.
  const filters = { status: [4], sale_agent: '' };
  const sent = `filters=${encodeURIComponent(JSON.stringify(filters))}`;
  await expect.poll(async () => (await asked()).at(-1)?.path).toContain(sent);

  // Takes the second match, so the CRM needs at least two such rows; with one, the destructuring
  // would throw.
  const { id, estimate_number } = (await crm.rows('estimate_requests')).filter(
    ({ status }) => status === '4',
  )[1]!;
  await app.row(estimate_number).click();
  await app.isAt('View estimate');
  await expect(page).toHaveURL(`/admin/estimates/view/${id}`);
  await expect(page.getByRole('heading', { name: estimate_number })).toBeVisible();
  await page.goBack();
  await app.isAt('Estimate Requests');
  await app.chooseBehind(app.row(estimate_number), 'Edit');
  await expect(page).toHaveURL(`/admin/estimates/edit/${id}`);
});
