/*
 * Checks the ways to sign in and, at greatest length, what becomes of unsaved work when a sign-in
 * expires. A hook makes the app remember one installation before each test, without naming a
 * person. Tests that need somebody signed in add that themselves. An expired sign-in is staged in
 * two ways: crm.expire ends it before the next request, while crm.hold keeps a single answer back,
 * so that a test can act between the request and its refusal.
 */
import type { App } from './support/app.ts';
import type { Crm } from './support/crm.ts';
import { expect, maren, test, tobias } from './support/test.ts';

const FAILED = 'Something went Wrong Please Try Again Later.';

test.beforeEach(({ app, crm }) => app.remember(crm));

test('a wrong password is answered with the reason', async ({ app, page, crm }) => {
  const message = '<p>Invalid email &amp; password</p>';
  // The reason comes as HTML and must be shown as plain text, without the tags and with &amp; read
  // as &. It is given once only, so the second attempt gets through.
  await crm.trouble({ on: 'login/auth', status: 401, message, times: 1 });
  await app.start();
  await app.signIn({ ...maren, password: 'guessed' });
  await expect(page.getByRole('alert')).toHaveText('Invalid email & password');
  await page.getByLabel('Password', { exact: true }).fill(maren.password);
  // Two quick clicks must send a single request. With the refused one before, that makes the two
  // counted at the end.
  await app.button('Log in').dblclick();
  await app.isAtDashboardOf(maren);
  expect(await crm.requests('login/auth')).toHaveLength(2);
});

test('a sign-in leads on from an address that says more', async ({ app }) => {
  await app.start('/login?from=mail');
  await app.signIn(maren);
  await app.isAtDashboardOf(maren);
});

test('an answer without a sign-in is none', async ({ app, page, crm }) => {
  // The answer claims success but brings nothing to sign in with, so it has to count as a failure.
  await crm.trouble({ on: 'login/auth', json: { status: true } });
  await app.start();
  await app.signIn(maren);
  await expect(page.getByRole('alert')).toHaveText(FAILED);
});

test('nobody signs in offline, or to a server that is gone', async ({ app, page, network }) => {
  await app.start();
  await network.goAway();
  await app.signIn(maren);
  await expect(page.getByRole('alert')).toHaveText(FAILED);

  await network.comeBack();
  await page.route('**/login/auth', (route) => route.abort());
  // The alert of the offline attempt may still be on the screen with the same words. Waiting for
  // the request makes sure that a second attempt is really made, and the wait has to start before
  // the click.
  const attempt = page.waitForRequest('**/login/auth');
  await app.button('Log in').click();
  await attempt;
  await expect(page.locator('ion-loading')).toHaveCount(0);
  await expect(page.getByRole('alert')).toHaveText(FAILED);
});

/**
 * '12345' is one character short of the six that are asked for, and 'maren@' lacks what follows
 * the sign.
 */
const entries = [
  { field: 'Email', typed: '', message: 'Email is required' },
  { field: 'Email', typed: 'maren@', message: 'Email is invalid' },
  { field: 'Password', typed: '', message: 'Password is required' },
  { field: 'Password', typed: '12345', message: 'Password needs to be 6 characters' },
];
test('the fields tell what is missing', async ({ app, page }) => {
  await app.start();
  for (const { field, typed, message } of entries) {
    // Both fields are made good again in each round, and the button is seen enabled. So the one
    // entry typed next is the only cause of the message and of the disabled button.
    await page.getByLabel('Email').fill(maren.email);
    await page.getByLabel('Password', { exact: true }).fill(maren.password);
    await expect(app.button('Log in')).toBeEnabled();
    await page.getByLabel(field, { exact: true }).fill(typed);
    await expect(page.getByRole('alert'), 'is heard, too').toHaveText(message);
    await expect(app.button('Log in')).toBeDisabled();
  }
});

test('what was typed for one company is not there for the next', async ({
  app,
  page,
  crm,
  otherCrm,
}) => {
  await app.remember(otherCrm);
  // The hook has remembered this company already. It is remembered once more so that it comes
  // after the other one.
  await app.remember(crm);
  await app.start();
  await page.getByLabel('Email').fill(maren.email);
  await page.getByLabel('Password', { exact: true }).fill(maren.password);
  await app.link('Manage Accounts').click();
  await app.row(otherCrm.address).click();
  await app.isAtSignIn();
  await expect(page.getByLabel('Email')).toHaveValue('');
  await expect(page.getByLabel('Password', { exact: true })).toHaveValue('');
});

test('a company that is added from here signs in as it would elsewhere', async ({ app }) => {
  await app.start();
  await app.link('Manage Accounts').click();
  await app.button('Add account').click();
  await app.button('Take me in').click();
  await app.isAtDashboardOf(maren);
});

test('nothing lies over the screen when a sign-in has expired', async ({ app, page, crm }) => {
  await app.startAs(maren, crm);
  // The refusal is kept back until the sort dialog is open, since the dialog must be there when
  // the sign-in turns out to have expired.
  const answer = await crm.hold('customers/search', { status: 401 });
  await app.chooseInMenu('Customers');
  await answer.arrived;
  await app.button('Sort').click();
  await expect(page.getByRole('dialog')).toBeVisible();
  await answer.release();
  // Signing in is itself the proof, as a dialog left behind would lie over the fields and the
  // button.
  await app.signIn(maren);
  await app.isAtDashboardOf(maren);
});

test('nor does the side menu, which somebody has opened meanwhile', async ({ app, crm }) => {
  await app.startAs(maren, crm);
  const answer = await crm.hold('customers/search', { status: 401 });
  await app.chooseInMenu('Customers');
  await answer.arrived;
  // The move to Customers has to be over before the menu is opened again, or the menu might still
  // be the one that was just used.
  await app.isAt('Customers');
  await app.openMenu();
  await answer.release();
  await app.signIn(maren);
  await app.isAtDashboardOf(maren);
});

/** Maren's, and not saved yet. */
async function writeItem(app: App, crm: Crm): Promise<void> {
  await app.startAs(maren, crm);
  await app.chooseInMenu('Items');
  await app.button('New Item').click();
  await app.page.getByLabel('Description').first().fill('Aftercare');
  await app.page.getByLabel('Rate - USD').fill('480');
}

test.describe('what somebody was writing as their sign-in expired', () => {
  test('waits for them', async ({ app, page, crm }) => {
    await writeItem(app, crm);
    await crm.expire(maren);
    await app.button('Save').click();
    await app.signIn(maren);
    await app.isAt('New Item');
    // The editor has to come back uncovered, with nothing left lying over it.
    await expect(page.getByRole('dialog')).toHaveCount(0);
    await app.button('Save').click();
    await expect(app.row('Aftercare')).toContainText('$480.00');
  });

  test('lies beneath what a notification speaks of that they have tapped meanwhile', async ({
    app,
    page,
    crm,
    phone,
  }) => {
    const { expenseid } = (await crm.rows('expenses'))[0]!;
    const action_url = `expenses/view/${expenseid}`;
    const push = { domain: crm.address, identifier: crm.name, action_url };
    await writeItem(app, crm);
    const save = app.button('Save');
    // Signs in, expects the expense on top, and goes back to find the editor beneath it. It ends
    // at the editor, so each of the three rounds below can start from there.
    const showsRecordOverIt = async () => {
      await app.signIn(maren);
      await app.isAt('View Expense');
      await app.button('Back').click();
      await app.isAt('New Item');
    };

    await crm.expire(maren);
    await save.click();
    // In the first round the sign-in screen is already there when the notification is tapped.
    await app.isAtSignIn();
    await phone.tapNotification(push);
    await showsRecordOverIt();

    // On a slow phone, the sign-in screen takes a moment to come.
    const refusal = await crm.hold('v1/items', { method: 'POST', status: 401 });
    await save.click();
    await refusal.arrived;
    // Puts a function in the place of requestAnimationFrame that only collects what it is given,
    // so that work waiting for a frame stands still. The length that push returns serves as the
    // number the caller expects. The function handed back restores the real one and passes on the
    // collected frames in their order. It has to stay in the page, hence the handle.
    const draw = await page.evaluateHandle(() => {
      const { requestAnimationFrame } = window;
      const frames: FrameRequestCallback[] = [];
      window.requestAnimationFrame = (frame) => frames.push(frame);
      return () => {
        window.requestAnimationFrame = requestAnimationFrame;
        frames.forEach((frame) => requestAnimationFrame(frame));
      };
    });
    // While frames stand still, there is no screen to wait for. A request of the page's own, there
    // and back, gives it time to take in what came just before.
    const isHeard = () => page.evaluate(() => fetch('/assets/app-icon.svg').then(() => undefined));
    await refusal.release();
    await isHeard();
    await phone.tapNotification(push);
    await isHeard();
    // Frames go on only now, so the tap has fallen between the refusal and the drawing of the
    // sign-in screen.
    await draw.evaluate((goOn) => goOn());
    await showsRecordOverIt();

    // It may be the record that finds the sign-in expired.
    const reading = await crm.hold(`expenses/${expenseid}`, { status: 401 });
    await phone.tapNotification(push);
    // In the third round the record opens first, and its own reading is refused. After the sign-in
    // it must lie over the editor again.
    await app.isAt('View Expense');
    await reading.release();
    await showsRecordOverIt();
    // After three sign-ins, the item must still be saved with what was typed before the first.
    await save.click();
    await expect(app.row('Aftercare')).toContainText('$480.00');
  });

  test('can be saved, though nothing that it takes had come yet', async ({ app, page, crm }) => {
    await app.startAs(maren, crm);
    await app.chooseInMenu('Invoices');
    const asked = ['tax_data', 'payment_mode', 'currencies', 'custom_fields'];
    // Everything is held before the editor opens, so that none of the four lists can reach it with
    // the first sign-in.
    const [first, ...others] = await Promise.all(asked.map((on) => crm.hold(on, { status: 401 })));
    await app.button('New Invoice').click();
    // Gives the editor something worth keeping while its lists are still missing.
    await page.getByLabel('Admin Note').fill('By the end of the week');
    await first!.release();
    await expect(app.button('Log in')).toBeVisible();
    // The other three refusals arrive when the sign-in screen is already up, and they must not
    // undo what is kept.
    for (const answer of others) await app.receive(answer);
    await app.signIn(maren);
    await app.isAt('New Invoice');
    const modes = page.getByRole('button', { name: 'Allowed Payment Modes' });
    // The payment mode and the currency can only be there if the lists were asked for again after
    // the sign-in.
    await expect(modes).toContainText('Bank');
    await expect(page.getByRole('button', { name: 'Currency, USD' })).toBeAttached();
  });

  test('also when it is nothing but a line of a document', async ({ app, page, crm }) => {
    await app.remember(crm, maren);
    await app.start('/admin/customers/view/1');
    await app.showTab('Estimates');
    await app.button('New Estimate').click();
    await app.pick('Add Item', (await crm.rows('items'))[0]!['description']);
    // Choosing an item fills the line's fields, and the line may be added only after that.
    await expect(page.getByLabel('Item', { exact: true })).not.toHaveValue('');
    await app.button('Add').click();
    await expect(app.button('Save')).toBeEnabled();
    await crm.expire(maren);
    await app.button('Save').click();
    await app.signIn(maren);
    // No field of the estimate itself was filled by hand, so the line alone has to be reason
    // enough to keep it.
    await expect(page.locator('section.line')).toHaveCount(1);
  });

  test('also when it is nothing but that an expense repeats itself for ever', async ({
    app,
    page,
    crm,
  }) => {
    const { expenseid } = (await crm.rows('expenses'))[0]!;
    // The expense starts with an end, five cycles of two weeks each. Ticking Infinity is then the
    // only change that has to outlast the sign-in.
    await crm.change('expenses', expenseid, {
      repeat_every: '2',
      recurring_type: 'week',
      cycles: '5',
    });
    await app.remember(crm, maren);
    await app.start(`/admin/expenses/edit/${expenseid}`);
    await app.showTab('Advanced Options');
    await page.getByRole('checkbox', { name: 'Infinity' }).click();
    await crm.expire(maren);
    await app.button('Update').click();
    await app.signIn(maren);
    await app.button('Update').click();
    await app.isAt('View Expense');
    await expect(page.getByText('Infinity')).toBeVisible();
  });

  test("also when it is a project's notes, and another tab is open", async ({ app, page, crm }) => {
    await app.remember(crm, maren);
    await app.start('/admin/projects/view/2');
    await app.showTab('Notes');
    await app.writing.fill('The key is under the pot.');
    await app.showTab('Files');
    await crm.expire(maren);
    // Opening this tab brings about the request that finds the sign-in expired. The notes are
    // neither on screen nor being saved at that moment.
    await app.showTab('Activity');
    await app.signIn(maren);
    await expect(page.getByRole('dialog')).toHaveCount(0);
    // The sign-in need not lead back to the notes' tab, but the text must be there when it is
    // opened.
    await app.showTab('Notes');
    await expect(app.writing).toHaveText('The key is under the pot.');
  });

  test('also in a sheet, but not for anybody else', async ({ app, page, crm, phone }) => {
    await app.startAs(maren, crm);
    await app.button('ADD').click();
    await page.getByLabel('Description').fill('Call the tax office');
    await crm.expire(maren);
    await app.button('Save').click();
    await app.isAtSignIn();
    const action_url = 'expenses/view/3';
    await phone.tapNotification({ domain: crm.address, identifier: crm.name, action_url });
    // Somebody else signs in than the one who was writing, so both the sheet and the tapped record
    // have to be dropped.
    await app.signIn(tobias);
    await app.isAtDashboardOf(tobias);
    await expect(page.getByRole('dialog')).toHaveCount(0);
    // Nor does anybody else see what was tapped.
    await app.chooseInMenu('Items');
    await app.isAt('Items');
    // An empty list shows that the expense was not even asked for in the background. Going to
    // Items first gives a belated jump the time to happen.
    expect(await crm.requests('expenses/3')).toEqual([]);
  });

  test('is given up for what a notification of another company speaks of', async ({
    app,
    crm,
    otherCrm,
    phone,
  }) => {
    // The other company is remembered together with a person, so its expense can open without
    // another sign-in.
    await app.remember(otherCrm, maren);
    await writeItem(app, crm);
    await crm.expire(maren);
    await app.button('Save').click();
    await app.isAtSignIn();
    const { address: domain, name: identifier } = otherCrm;
    await phone.tapNotification({ domain, identifier, action_url: 'expenses/view/3' });
    await app.isAt('View Expense');
    await app.button('Back').click();
    // Going back leads to the list of expenses and not to the unsaved item, which belongs to the
    // company that was left.
    await app.isAt('Expenses');
  });

  test('is given up by whoever goes elsewhere', async ({ app, page, crm }) => {
    await app.startAs(maren, crm);
    await app.button('ADD').click();
    await page.getByLabel('Description').fill('Call the tax office');
    await crm.expire(maren);
    await app.button('Save').click();
    // Leaving the sign-in screen for another one ends the waiting, and the sheet must not follow
    // there.
    await app.link('Forgot Password?').click();
    await expect(app.button('Confirm')).toBeVisible();
    await expect(page.getByRole('dialog')).toHaveCount(0);
  });
});

test.describe('by QR code', () => {
  test("the installation's own code signs in, once", async ({ app, page, crm, phone }) => {
    phone.inSight = await crm.codeFor(maren);
    await app.start();
    await app.button('Scan QR Code To Login').click();
    await app.isAtDashboardOf(maren);

    const menu = await app.openMenu();
    await menu.getByRole('button', { name: 'Log out' }).click();
    await app.button('Yes').click();
    // The phone still sees the same code, which has been used up by the first sign-in and must now
    // be refused.
    await app.button('Scan QR Code To Login').click();
    await expect(page.getByRole('alert')).toHaveText(FAILED);
  });

  test("another installation's code is sent to nobody", async ({
    app,
    page,
    crm,
    otherCrm,
    phone,
  }) => {
    phone.inSight = await otherCrm.codeFor(maren);
    await app.start();
    await app.button('Scan QR Code To Login').click();
    await expect(page.getByRole('alert')).toHaveText(FAILED);
    // The app has to notice by itself that the code belongs elsewhere. Neither its own
    // installation nor the other may receive it.
    expect(await crm.requests('qr_code_otp')).toEqual([]);
    expect(await otherCrm.requests('qr_code_otp')).toEqual([]);
  });
});

test.describe('a forgotten password', () => {
  test.beforeEach(async ({ app }) => {
    await app.start();
    await app.link('Forgot Password?').click();
  });

  test('can be reset by its owner', async ({ app, page }) => {
    // The field is looked for inside this screen, because the sign-in screen has an Email field
    // too.
    await page.locator('app-forgot-password').getByLabel('Email').fill(maren.email);
    await app.button('Confirm').click();
    await expect(app.toast('Check your email for further instructions')).toBeVisible();
    await app.isAtSignIn();
  });

  test('is reset only where the CRM says true', async ({ app, page, crm }) => {
    const email = page.locator('app-forgot-password').getByLabel('Email');
    // A status of 1 would pass a loose check for truth. Here it must count as a refusal, with the
    // message shown as an error and the address left in its field.
    await crm.trouble({ on: 'forgot_password', json: { status: 1, message: 'Perhaps' } });
    await email.fill(maren.email);
    await app.button('Confirm').click();
    await expect(page.locator('.tav-toast-danger').getByText('Perhaps')).toBeVisible();
    await expect(email).toHaveValue(maren.email);
  });

  test('stays what it is for a stranger', async ({ app, page }) => {
    const email = page.locator('app-forgot-password').getByLabel('Email');
    await email.fill('stranger@example.com');
    await app.button('Confirm').click();
    await expect(app.toast('Email not found')).toBeVisible();
    // The address stays, so that a mistyped one can be corrected instead of typed anew.
    await expect(email).toHaveValue('stranger@example.com');
  });
});
