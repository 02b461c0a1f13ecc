/*
 * Checks where the app leads when it opens: a newcomer to the welcome screen, somebody merely
 * connected to the sign-in, somebody signed in to the dashboard, and what becomes of that when
 * storage, network or server fail. `app.remember` collects a connection, and a sign-in if it is
 * given a person; the next `app.start` writes both into the browser before the app runs. Whatever
 * a start should meet, such as `crm.trouble`, `crm.hold` or a script for the page, therefore has
 * to be in place before it. The tests in the group below share a stored sign-in.
 */
import { expect, maren, test } from './support/test.ts';

test('the first start leads through welcome, connect and sign-in screen', async ({ app, crm }) => {
  await app.start();
  await app.button('Get Started').click();
  await app.connect(crm.address);
  await app.signIn(maren);
  await app.isAtDashboardOf(maren);

  // Nothing was remembered for this start, so it brings nothing along: the dashboard can come only
  // from what the app itself kept of the sign-in.
  await app.start();
  await app.isAtDashboardOf(maren);
});

test('"Take me in" signs in to the demonstration', async ({ app }) => {
  await app.start();
  await app.button('Get Started').click();
  await app.button('Take me in').click();
  await app.isAtDashboardOf(maren);
});

test('a newcomer sees the welcome screen first, wherever they enter', async ({ app }) => {
  // Nobody taps `Get Started` in between, so they are still a newcomer in each round. The address
  // given to `expect` names the round that failed.
  for (const address of ['/', '/login', '/base-url', '/admin/dashboard']) {
    await app.start(address);
    await expect(app.button('Get Started'), address).toBeVisible();
  }
});

test('no white ground flashes up on a dark phone while the app starts', async ({ page }) => {
  await page.emulateMedia({ colorScheme: 'dark' });
  // Without its main script the app doesn't get to draw anything, and what is measured is the bare
  // page that precedes it.
  await page.route('**/main*.js', (request) => request.abort());
  await page.goto('/');
  // This is how a browser reports a body that is transparent: it lays no white over what is behind
  // it.
  await expect(page.locator('body')).toHaveCSS('background-color', 'rgba(0, 0, 0, 0)');
});

test('a browser that is full lets everybody in, and out', async ({ app, page, crm }) => {
  // Reading still works, writing throws, for `localStorage` and `sessionStorage` alike, as both
  // take `setItem` from this prototype. The test walks through the screens because `remember`
  // would have `start` write with `setItem` too.
  await page.addInitScript(() => {
    Storage.prototype.setItem = () => {
      throw new DOMException('Full', 'QuotaExceededError');
    };
  });
  await app.start();
  await app.button('Get Started').click();
  await app.connect(crm.address);
  await app.signIn(maren);
  await app.isAtDashboardOf(maren);
  await app.chooseInMenu('Log out');
  await app.button('Yes').click();
  await app.isAtSignIn();
});

test('nor is the page blank in one that may keep nothing', async ({ page }) => {
  await page.addInitScript(() => {
    // Stricter than a full browser: the mere mention of `localStorage` throws, before anything is
    // read or written.
    Object.defineProperty(window, 'localStorage', {
      get: () => {
        throw new DOMException('Forbidden', 'SecurityError');
      },
    });
  });
  await page.goto('/');
  await page.getByRole('button', { name: 'Get Started' }).click();
  await expect(page.getByRole('button', { name: 'Setup' })).toBeVisible();
});

test('the welcome screen is shown once', async ({ app }) => {
  await app.start();
  await app.button('Get Started').click();
  await expect(app.button('Setup')).toBeVisible();
  await app.start();
  // Nobody has tapped `Get Started` after this start, so the welcome screen was passed over.
  await expect(app.button('Setup')).toBeVisible();
});

test('nobody enters the signed-in area without a sign-in', async ({ app, page, crm }) => {
  // Without a person, this stores the connection and that the welcome screen was seen, but no
  // sign-in.
  await app.remember(crm);
  for (const address of ['/', '/admin', '/admin/dashboard']) {
    await app.start(address);
    await app.isAtSignIn();
    await expect(page, address).toHaveURL('/login');
  }
  // This one lies outside it.
  await app.start('/register');
  await app.isAt('register');
});

test('somebody signed in has no use for the sign-in screen, or for one that is none', async ({
  app,
  crm,
}) => {
  await app.remember(crm, maren);
  // Just the first round writes the sign-in into the browser, as `start` empties what was
  // remembered. The later ones rely on what is still stored there.
  for (const address of ['/login', '/admin/nothing', '/nothing']) {
    await app.start(address);
    await app.isAtDashboardOf(maren);
  }
});

test.describe('with a stored sign-in', () => {
  // The promise is returned, so a test begins once the sign-in has been collected. It is written
  // at the test's first `start`, which leaves room to prepare network and server before.
  test.beforeEach(({ app, crm }) => app.remember(crm, maren));

  test('the app starts offline', async ({ app, crm, network }) => {
    await network.goAway();
    await app.start();
    await app.isAtDashboardOf(maren);
    await expect(app.toast(/offline|No internet connection/)).toBeVisible();
    const menu = await app.openMenu();
    await expect(menu.getByText('Maren Lindqvist')).toBeVisible();
    // The name is known from the stored sign-in, while the entries have to come from the CRM. Once
    // the network is back they appear in the open menu, without a new start.
    await expect(menu.getByRole('button', { name: 'Customers' })).toBeHidden();
    await network.comeBack();
    await expect(menu.getByRole('button', { name: 'Customers' })).toBeVisible();
    await expect.poll(() => crm.requests('common/settings')).toHaveLength(1);
  });

  test('an editor that opens offline is whole when the network returns', async ({
    app,
    page,
    network,
  }) => {
    await network.goAway();
    await app.start('/admin/expenses/create');
    await page.getByLabel('Name').fill('Tickets for the train');
    await page.getByLabel('Amount').fill('12.5');
    await network.comeBack();
    // The editor has stayed open since it was offline, so its categories have to arrive by
    // themselves, and what was typed meanwhile has to survive that.
    await app.pick('Expense Category', 'Material');
    await app.button('Save').click();
    await app.isAt('View Expense');
  });

  test('screens open in a browser that can no longer fetch them', async ({ app, page }) => {
    // Selectors of screens that this test doesn't open. Each is struck off once a script that
    // contains it has arrived, so an empty set means that they were fetched ahead of use. The
    // listener is attached before the start, or early scripts would be missed.
    const missing = new Set(['app-create-reminder', 'app-ticket-reply', 'app-ticket-thread']);
    page.on('response', async (answer) => {
      if (!answer.url().endsWith('.js')) return;
      // The body of an answer may no longer be there to read. An empty text matches nothing, and
      // the set stays as it is.
      const code = await answer.text().catch(() => '');
      // How a component is told its selector, whatever the quotes.
      for (const [, screen] of code.matchAll(/selectors:\[\[.([\w-]+)/g)) missing.delete(screen!);
    });
    await app.start();
    await app.isAtDashboardOf(maren);
    await expect.poll(() => [...missing], { timeout: 60_000 }).toEqual([]);
    // From here on no script can be fetched, and the screens below have to open from what was
    // loaded before.
    await page.route('**/*.js', (route) => route.abort());
    await app.chooseInMenu('Customers');
    await app.button('Filters').click();
    await expect(app.button('Show Results')).toBeVisible();
  });

  test('a slow start asks once for what everybody needs', async ({ app, page, crm }) => {
    const answer = await crm.hold('v2/staffs');
    await app.start();
    await expect.poll(() => crm.requests('app_menu_items')).toHaveLength(1);
    // Begun before the answer is released, because a response that arrives earlier would not be
    // noticed.
    const arrival = page.waitForResponse('**/v2/staffs/1');
    await answer.release();
    await arrival;
    await app.chooseInMenu('Customers');
    // A customer in the list shows that the app has moved on since the late answer. The counts
    // below are read once, so a second request should have had its time to go out.
    await expect(app.row('@').first()).toBeVisible();
    expect(await crm.requests('app_menu_items')).toHaveLength(1);
    expect(await crm.requests('common/settings')).toHaveLength(1);
  });

  test('a silent server does not hold up the start', async ({ app, crm }) => {
    // No answer comes at all, so the dashboard has to appear from the stored sign-in alone.
    await crm.trouble({ on: '', silence: true });
    await app.start();
    await app.isAtDashboardOf(maren);
  });

  test('a server in trouble leaves everybody signed in', async ({ app, crm }) => {
    const trouble = await crm.hold('v2/staffs', { status: 500 });
    await app.start();
    await app.isAtDashboardOf(maren);
    await trouble.release();
    await expect(app.toast('Internal Server Error')).toBeVisible();
    // Looked at a second time, after the error was shown: a 500 says nothing about the sign-in and
    // must not end it.
    await app.isAtDashboardOf(maren);
  });

  const rejections = [
    { title: 'a rejected sign-in', status: 401, message: 'Please sign in again' },
    { title: 'a token that is not valid', status: 404, message: 'Token Not Valid' },
  ];
  // What is left of a case after its title goes to `crm.trouble` as it stands.
  for (const { title, ...trouble } of rejections) {
    test(`${title} leads to the sign-in screen`, async ({ app, crm }) => {
      await crm.trouble({ on: 'v2/staffs', ...trouble });
      await app.start();
      await app.isAtSignIn();

      // The server is well again, and still the sign-in screen comes: the stored sign-in has been
      // dropped, not just hidden for one start.
      await crm.calm();
      await app.start();
      await app.isAtSignIn();
    });
  }

  const late = [
    { title: 'rejection', answer: { status: 401, message: 'Too late' } },
    { title: 'refusal', answer: { refusal: 'This account is closed' } },
  ];
  for (const { title, answer } of late) {
    test(`a late ${title} leads to the sign-in screen`, async ({ app, crm }) => {
      // Held back, unlike the rejections above, so that the dashboard is already in view when the
      // answer arrives. Both kinds, with an error status and with a mere refusal, have to lead
      // away from it.
      const rejection = await crm.hold('v2/staffs', answer);
      await app.start();
      await app.isAtDashboardOf(maren);
      await rejection.release();
      await app.isAtSignIn();
    });
  }

  test('a sign-in that expires in use has to be renewed', async ({ app, crm }) => {
    await app.start('/settings/list');
    // The menu is filled, and asks who is signed in as it opens, only once somebody is known.
    await expect.poll(() => crm.requests('app_menu_items')).toHaveLength(1);
    const menu = await app.openMenu();
    await expect(menu.getByRole('button', { name: 'Customers' })).toBeVisible();
    // Opening the menu sends a request of its own. If the sign-in expired before that is answered,
    // it might be the one rejected, and not what the tap below sets off.
    await crm.hasAnsweredMenu();
    await crm.expire(maren);
    await menu.getByRole('button', { name: 'haldenmarsh.com', exact: true }).click();
    await expect(app.toast('Your session has expired')).toBeVisible();
    // There is no `connect` before this: the installation stays, and just the sign-in has to be
    // renewed.
    await app.signIn(maren);
    await app.isAtDashboardOf(maren);
  });

  test('a refusal of the staff member ends the sign-in', async ({ app, crm }) => {
    await crm.trouble({ on: 'v2/staffs', refusal: 'This account is closed' });
    await app.start();
    await app.isAtSignIn();
  });
});
