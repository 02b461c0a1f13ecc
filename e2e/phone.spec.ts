/*
 * Runs the app against a simulated phone and demo installations, and checks what reaches the
 * device: badge, stored sign-in, push registration, saved and opened files. A test usually lets
 * the app remember a person on an installation, starts it, acts on the page and then polls the
 * state of `phone`, because the app changes that state in its own time. What the installations
 * hold and which requests they received serves as the other side of the comparison. Settings of
 * `phone` and held answers have to be in place before the step they are meant to influence.
 */
import { Crm, type Person } from './support/crm.ts';
import { expect, maren, test, tobias } from './support/test.ts';

test('the first screen takes the place of the splash picture', async ({ app, phone }) => {
  await app.start();
  await expect(app.button('Get Started')).toBeVisible();
  await expect.poll(() => phone.isSplashShown).toBe(false);
});

test('the chat store is ready from the start', async ({ app, phone }) => {
  await app.start();
  // Looks the database up anew on each poll and gives an empty list while it does not exist, so
  // the poll goes on instead of failing on undefined.
  const tables = () =>
    phone.databases.get('mychatdb')?.prepare('SELECT name FROM sqlite_schema').all() ?? [];
  await expect.poll(tables).toContainEqual({ name: 'chats' });
});

test('icon and bell tell how much is unread', async ({ app, crm, phone }) => {
  // The expected number is counted from the installation's own rows, and only from those addressed
  // to the person who signs in.
  const unread = (await crm.rows('notifications')).filter(
    (row) => row['touserid'] === maren.staffid && !row['isread'],
  );
  await app.startAs(maren, crm);
  await expect.poll(() => phone.badge).toBe(unread.length);
  const menu = await app.openMenu();
  await expect(menu.locator('ion-header')).toHaveText(`${unread.length}`);

  await menu.getByRole('button', { name: 'Log out' }).click();
  await app.button('Yes').click();
  await app.isAtSignIn();
  await expect.poll(() => phone.badge).toBe(0);
});

test.describe('a sign-in', () => {
  test('lies in the protected store, and only there', async ({ app, page, crm, phone }) => {
    await app.remember(crm);
    await app.start();
    await app.signIn(maren);
    await app.isAtDashboardOf(maren);
    // Reaching the dashboard comes first, because `JSON.parse` would throw if the entry had not
    // been written yet.
    const stored = JSON.parse(phone.secrets.get(crm.signInKey)!);
    expect(stored.data.email).toBe(maren.email);
    // The browser's whole storage is searched as one text, so the token would be found under
    // whatever key it lay.
    expect(JSON.stringify(await page.context().storageState())).not.toContain(stored.token);
  });

  test('moves there from the preferences', async ({ app, page, crm, phone }) => {
    // Earlier versions kept it on a phone as in a browser.
    app.phone = undefined;
    await app.startAs(maren, crm);
    const stored = JSON.parse(phone.secrets.get(crm.signInKey)!);
    expect(JSON.stringify(await page.context().storageState())).not.toContain(stored.token);
    // The browser storage no longer holds the token here, so this start has to get the sign-in
    // from the protected store.
    await app.start();
    await app.isAtDashboardOf(maren);
  });
});

test.describe('push notifications', () => {
  const sentBy = (crm: Crm) => ({
    domain: crm.address,
    identifier: crm.name,
    action_url: 'dashboard',
  });

  test.beforeEach(async ({ app, crm, otherCrm }) => {
    // The order matters: the installation remembered last is the active one at the start, and the
    // tests below count on that being `crm` with Maren.
    await app.remember(otherCrm, tobias);
    await app.remember(crm, maren);
  });

  test('go to whoever is signed in on the active installation', async ({
    app,
    page,
    crm,
    otherCrm,
    phone,
  }) => {
    // `toEqual` compares the parts in this order and tolerates no further ones. Only the
    // additional data is matched by a piece of its text.
    const registration = (person: Person) => [
      { name: 'token', value: phone.pushToken },
      { name: 'device_id', value: phone.deviceId },
      { name: 'additional_data', value: expect.stringContaining('"platform":"android"') },
      { name: 'user_id', value: person.staffid },
    ];
    const registrations = async (at: Crm) =>
      (await at.requests('v1/notifications')).map(({ parts }) => parts);

    // The wait begins before the start, as the answer could otherwise come before anybody listens.
    // The same promise is read again at the end for its status.
    const answer = page.waitForResponse(`${crm.address}/vandrix/v1/notifications`);
    await app.start();
    await answer;
    expect(await registrations(crm)).toEqual([registration(maren)]);
    expect(await registrations(otherCrm)).toEqual([]);

    await phone.tapNotification(sentBy(otherCrm));
    await expect.poll(() => registrations(otherCrm)).toEqual([registration(tobias)]);
    // The switch registers Tobias on the other installation and must not register Maren a second
    // time.
    expect(await registrations(crm)).toHaveLength(1);
    expect((await answer).ok()).toBe(true);
  });

  test('ask for permission first', async ({ app, crm, phone }) => {
    phone.mayPush = 'prompt';
    await app.start();
    // The next start has to find the permission granted, so the test waits for the answer to the
    // prompt first.
    await expect.poll(() => phone.mayPush).toBe('granted');
    await app.start();
    await expect.poll(() => crm.requests('v1/notifications')).toHaveLength(1);
  });

  test('open what they speak of, on the installation that sent them', async ({
    app,
    otherCrm,
    phone,
  }) => {
    // Starting away from the dashboard makes sure that only the tap can lead there.
    await app.start('/settings/list');
    await phone.tapNotification(sentBy(otherCrm));
    await app.isAtDashboardOf(tobias);
  });

  test('of an unknown installation change nothing', async ({ app, page, phone }) => {
    await app.start('/settings/list');
    // This installation was never remembered, so the app has no sign-in to switch to.
    await phone.tapNotification(sentBy(new Crm('https://example.com')));
    const menu = await app.openMenu();
    await expect(menu.getByText('Maren Lindqvist')).toBeVisible();
    await expect(page).toHaveURL('/settings/list');
    // Another start shows that the remembered choice of installation was left alone too, not just
    // the page in view.
    await app.start();
    await app.isAtDashboardOf(maren);
  });
});

test('a file makes way for one of another app, and leaves nothing behind on a full phone', async ({
  app,
  page,
  crm,
  phone,
}) => {
  await app.remember(crm, maren);
  const files = await crm.rows('attachments');
  const { rel_id, file_name } = files.find(({ rel_type }) => rel_type === 'project')!;
  await app.start(`/admin/projects/view/${rel_id}`);
  await app.showTab('Files');
  const file = page.getByRole('button', { name: file_name }).first();

  // The download succeeds but writing fails, and not even a partial file may remain among the
  // documents.
  phone.isFull = true;
  await file.click();
  await expect(app.toast('An unknown error occurred.')).toBeVisible();
  expect([...phone.documents]).toEqual([]);

  phone.isFull = false;
  // The name is now taken by a file the app does not own, so "plan.pdf" has to be saved as
  // "_plan.pdf".
  phone.foreignDocuments.add(file_name);
  // Holding the answer keeps the first click's download under way while the second click arrives.
  // Both may cause only one request, which makes two with the one from the full phone.
  const download = await crm.hold('download/file');
  await file.dblclick();
  await download.release();
  await expect.poll(() => phone.shownFile).toBe(`/_${file_name}`);
  expect([...phone.documents]).toEqual([`_${file_name}`]);
  expect(await crm.requests('download/file')).toHaveLength(2);
});

test('a file and a PDF of one name are on their way together on an iPhone, and open again after that', async ({
  app,
  page,
  crm,
  phone,
}) => {
  phone.isIPhone = true;
  const files = await crm.rows('attachments');
  const { id, rel_id } = files.find(({ rel_type }) => rel_type === 'invoice')!;
  // The attachment gets the very name of the generated PDF: for an invoice with id 7 both are
  // "invoice_7.pdf".
  const file_name = `invoice_${rel_id}.pdf`;
  await crm.change('attachments', id, { file_name });
  await app.remember(crm, maren);
  await app.start(`/admin/invoices/view/${rel_id}`);
  const file = page.getByRole('button', { name: file_name });
  // Both answers are held before either is asked for, so that neither download can finish before
  // the other has begun.
  const answers = [await crm.hold('download/file'), await crm.hold('invoices/pdf')];
  await file.click();
  await app.chooseFrom('PDF', 'View PDF');
  await Promise.all(answers.map((answer) => answer.release()));
  await expect.poll(() => phone.closings.length).toBe(2);
  // Only the newer of the two callbacks is called. The older one stays uncalled, and both files
  // must open again all the same.
  phone.closings.at(-1)!();

  await file.click();
  await expect.poll(() => phone.closings.length).toBe(3);
  await app.chooseFrom('PDF', 'View PDF');
  await expect.poll(() => phone.closings.length).toBe(4);
});

// The second value names the menu entry that must not open with the default app. For an invoice,
// "View PDF" expects false and "Download PDF" true; for a credit note it is the other way round.
for (const [kind, offering] of [
  ['invoice', 'View PDF'],
  ['credit_note', 'Download PDF'],
] as const) {
  test(`the files of ${kind}s open by their type, and "${offering}" offers a choice of apps`, async ({
    app,
    page,
    crm,
    phone,
  }) => {
    const files = await crm.rows('attachments');
    const { rel_id, file_name, filetype } = files.find(({ rel_type }) => rel_type === kind)!;
    await app.remember(crm, maren);
    await app.start(`/admin/${kind}s/view/${rel_id}`);
    await page.getByRole('button', { name: file_name }).first().click();
    await expect
      .poll(() => phone.shownAs)
      .toEqual({ contentType: filetype, openWithDefault: kind !== 'credit_note' });
    for (const entry of ['View PDF', 'Download PDF']) {
      // Clearing the last result makes sure that the poll is met by this entry and not by what was
      // opened before.
      phone.shownAs = undefined;
      await app.chooseFrom('PDF', entry);
      await expect
        .poll(() => phone.shownAs)
        .toEqual({ contentType: 'application/pdf', openWithDefault: entry !== offering });
      await expect(page.getByRole('dialog')).toHaveCount(0);
    }
  });
}
