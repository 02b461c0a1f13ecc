/*
 * Runs the connect screen in a browser and checks which base URLs are accepted, which end in a
 * toast, and what must stay untouched when a second installation is added. A test arranges how the
 * CRM answers before it hands an address to app.connect, because validate_url is asked as part of
 * connecting. Whether something was kept is then seen from outside: by starting again, by trying
 * the same address twice, or by the requests that the CRM has noted.
 */
import { Crm } from './support/crm.ts';
import { expect, maren, test, tobias } from './support/test.ts';

const UNREACHABLE = 'Something went wrong while connecting with Base URL';

const answers = [
  { title: 'refuses', trouble: { json: { status: false } }, message: 'Base URL is not vaild' },
  { title: 'answers with a web page', trouble: { html: true }, message: UNREACHABLE },
  { title: 'fails', trouble: { status: 500 }, message: UNREACHABLE },
];
// Each row becomes a test of its own. Its trouble is spread into the options for validate_url, so
// another bad answer needs only another row.
for (const { title, trouble, message } of answers) {
  test(`an address that ${title} is not connected`, async ({ app, crm }) => {
    await crm.trouble({ on: 'validate_url', ...trouble });
    await app.start();
    await app.button('Get Started').click();
    await app.connect(crm.address);
    await expect(app.toast(message)).toBeVisible();

    // A fresh start that offers Setup again proves that the refused address was not stored.
    await app.start();
    await expect(app.button('Setup')).toBeVisible();
  });
}

// One address without a scheme, one with a scheme other than HTTP, and one with a port where
// nothing is expected to listen. Setup must stay enabled so that the address can be corrected.
for (const address of ['crm.example.com', 'ftp://crm.example.com', 'http://localhost:1']) {
  test(`${address} leads nowhere`, async ({ app }) => {
    await app.start();
    await app.button('Get Started').click();
    await app.connect(address);
    await expect(app.toast(UNREACHABLE)).toBeVisible();
    await expect(app.button('Setup')).toBeEnabled();
  });
}

test('there is nothing to set up without an address', async ({ app, page }) => {
  await app.start();
  await app.button('Get Started').click();
  await expect(app.button('Setup')).toBeDisabled();
  await page.getByLabel('Base Url').fill('h');
  await page.getByLabel('Base Url').clear();
  await expect(page.getByText('Base URL is required')).toBeVisible();
});

test('a trailing slash makes no other installation', async ({ app, crm }) => {
  await app.start();
  await app.button('Get Started').click();
  await app.connect(`${crm.address}/`);
  await app.isAtSignIn();

  // The first round stopped at the sign-in, so the address counts as connected even before anybody
  // has signed in.
  await app.start('/base-url');
  await app.connect(crm.address);
  await expect(app.toast(`You are already connected with ${crm.address}`)).toBeVisible();
});

test('an address that leads on connects what it leads to, once', async ({ app, crm }) => {
  const address = crm.address.replace('://', '://www.');
  await app.start();
  await app.button('Get Started').click();
  await app.connect(address);
  await app.signIn(maren);
  await app.isAtDashboardOf(maren);
  await expect(app.row('Call the joiner')).toBeVisible();

  await app.start('/base-url');
  await app.connect(address);
  await expect(app.toast(`You are already connected with ${address}`)).toBeVisible();
});

test('somebody who goes elsewhere connects nothing', async ({ app, page, crm, otherCrm }) => {
  // The hold has to exist before the app asks, or the answer would be back before the user leaves.
  const answer = await otherCrm.hold('validate_url');
  await app.startAs(maren, crm);
  const menu = await app.openMenu();
  await menu.getByRole('button', { name: 'Add account' }).click();
  await app.connect(otherCrm.address);
  await answer.arrived;
  await page.goBack();
  await expect(page.locator('app-base-url')).toHaveCount(0);
  // Listening starts before the release, since a response that came earlier would be missed and
  // the wait would run out.
  const arrival = page.waitForResponse('**/validate_url');
  await answer.release();
  await arrival;
  await app.openMenu();
  await expect(menu.getByRole('button', { name: 'haldenmarsh.com', exact: true })).toHaveCount(1);
  await app.start();
  await app.isAtDashboardOf(maren);
});

test('a look-alike from another host is not given the sign-in', async ({ app, baseURL, crm }) => {
  const lookAlike = new Crm(baseURL!.replace('localhost', '127.0.0.1'), crm.name);
  await app.startAs(maren, crm);
  const [known] = await crm.requests('v2/staffs');

  const menu = await app.openMenu();
  await menu.getByRole('button', { name: 'Add account' }).click();
  await app.connect(lookAlike.address);
  await app.signIn(tobias);
  await app.isAtDashboardOf(tobias);

  const shown = (await lookAlike.requests()).map(({ headers }) => headers['authorization']);
  // Without a real value here, the check below would pass although nothing was compared.
  expect(known?.headers['authorization']).toBeTruthy();
  expect(shown).not.toContain(known?.headers['authorization']);
});

test('a scanned code connects and signs in', async ({ app, crm, phone }) => {
  await app.start();
  await app.button('Get Started').click();
  phone.inSight = await crm.codeFor(tobias);
  await app.button('QR Code Scan').click();
  await app.isAtDashboardOf(tobias);
});

test('scanning takes the camera', async ({ app, page, phone }) => {
  phone.mayUseCamera = 'denied';
  await app.start();
  await app.button('Get Started').click();
  // Two quick taps must still give one dialog: a second one would break the single match that
  // toContainText needs.
  await app.button('QR Code Scan').dblclick();
  await expect(page.getByRole('alertdialog')).toContainText('Please grant camera permission');
  await phone.goBack();
  await expect(page.getByRole('alertdialog')).toHaveCount(0);
});
