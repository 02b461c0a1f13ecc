/*
 * Follows leads from being written to being won, lost, marked as junk or deleted, together with
 * their activities, notes, files and recorded calls. Tests mostly take an untouched lead from the
 * CRM, open its screen and compare the outcome with the CRM's rows or the requests it received.
 * Where the CRM is made to answer with an altered lead, the order matters: arranged before the
 * screen opens, the first reading sees it; arranged afterwards, only a later one does. The tests
 * of recordings also replace the browser's play function, so that they can count what sounds.
 */
import type { Row } from '../demo-crm/installation.ts';
import type { App } from './support/app.ts';
import type { Crm } from './support/crm.ts';
import { expect, maren, test, tobias } from './support/test.ts';

/**
 * Reads the CRM afresh at each call. The result is undefined if nothing matches, whatever the type
 * says, and the test of deletion relies on that.
 */
const lead = async (crm: Crm, test: (row: Row) => unknown): Promise<Row> =>
  (await crm.rows('leads')).find(test)!;
/**
 * Neither won nor lost nor junk. The two marks are text, so adding them joins them: '0' and '0'
 * give '00', while a lost lead gives '10'.
 */
const open = (crm: Crm) =>
  lead(crm, (row) => !row['clientid'] && row['lost'] + row['junk'] === '00');

/**
 * The button opens the list of choices and the radio button takes one.
 */
async function choose(app: App, field: string, choice: string): Promise<void> {
  await app.page.getByRole('button', { name: field }).click();
  await app.page.getByRole('radio', { name: choice }).click();
}

test('a lead is written, changed and won', async ({ app, page, crm }) => {
  await app.startAs(maren, crm);
  await app.chooseInMenu('Leads');
  await app.button('New Lead').click();
  await page.getByLabel('* Name').fill('Ada Quill');
  await page.getByLabel('Company').fill('Quill & Ink');
  await page.getByLabel('Email Address').fill('ada');
  await choose(app, 'Statuses', 'Qualified');
  await choose(app, 'Sources', 'Trade fair');
  // Everything else is filled in; it is the address without an @ that holds Save back, until the
  // next line completes it.
  await expect(app.button('Save')).toBeDisabled();
  await page.getByLabel('Email Address').fill('ada@quill.example');
  await page.getByLabel('Description').fill('Two shops.\nCall on Monday.');
  await page.getByRole('tab', { name: 'Address' }).click();
  await page.getByLabel('City').fill('Norwich');
  // Only writing is refused, and one time. The form has to keep its content over that, on both
  // tabs, as the second tap on Save sends it without anything being typed again.
  await crm.trouble({ on: 'v1/leads', method: 'POST', refusal: 'Ask Maren.', times: 1 });
  await app.button('Save').click();
  await expect(app.toast('Ask Maren.')).toBeVisible();
  await app.button('Save').click();
  await expect(page.getByRole('heading', { name: 'Ada Quill' })).toBeVisible();
  const written = await lead(crm, ({ name }) => name === 'Ada Quill');
  // Any text will do for lastcontact, as its time isn't known beforehand; null would fail.
  expect(written).toMatchObject({ city: 'Norwich', source: '2', lastcontact: expect.any(String) });

  // What is chosen from lists that don't come stays as it was.
  for (const list of ['lead_statuses', 'lead_sources', 'countries', 'staffs/search']) {
    await crm.trouble({ on: list, status: 500 });
  }
  await app.button('Edit Lead').click();
  await expect(page.getByLabel('Description')).toHaveValue('Two shops.\nCall on Monday.');
  await expect(page.getByRole('button', { name: 'Statuses' })).toContainText('Qualified');
  await page.getByLabel('Position').fill('Owner');
  await app.button('Update').click();
  await expect(page.getByText('Owner')).toBeVisible();
  const description = 'Two shops.\nCall on Monday.';
  // The whole row is compared, not just the new position, so a status, source or country lost
  // because its list didn't come would show up. The description is given again with its plain line
  // break, as the editor showed it.
  const changed = { ...written, description, title: 'Owner' };
  expect(await lead(crm, ({ id }) => id === written['id'])).toEqual(changed);
  // The lists were to fail until further notice, and the steps from here on need the CRM to answer
  // normally.
  await crm.calm();

  await app.button('Convert to customer').click();
  await page.getByLabel('First Name').fill('Ada');
  await expect(app.button('Save')).toBeDisabled();
  await page.getByLabel('Last Name').fill('Quill');
  await page.getByLabel('Email').fill('office@quill.example');
  await page.getByRole('checkbox', { name: 'Send SET password email' }).click();
  await app.button('Save').click();
  await app.button('View Customer').click();
  await expect(app.button('Edit Customer')).toBeVisible();
  const [request] = await crm.requests('convert_to_customer');
  // The address of the lead goes along although the customer got another one. A box that isn't
  // ticked is sent as empty text, not as 'false'.
  expect(request!.values).toMatchObject({
    original_lead_email: 'ada@quill.example',
    send_set_password_email: 'true',
    donotsendwelcomeemail: '',
  });
});

test('a lead that was won is not won twice, though it can not be read', async ({
  app,
  page,
  crm,
}) => {
  const { id } = await open(crm);
  await app.remember(crm, maren);
  await app.start(`/admin/leads/view/${id}`);
  await app.button('Convert to customer').click();
  await page.getByLabel('First Name').fill('Ada');
  await page.getByLabel('Last Name').fill('Quill');
  await page.getByRole('checkbox', { name: 'Do not send welcome email' }).click();
  // Arranged after the form has been opened and filled, so that what fails is reading the lead
  // again after it was won, not the way to the form.
  await crm.trouble({ on: `v1/leads/${id}`, status: 500 });
  await app.button('Save').click();
  await expect(app.toast(/Internal Server Error/)).toBeVisible();
  await app.isAt('View Lead');
  await expect(app.button('Edit Lead')).toBeVisible();
  // The app must know from its own success that the lead is won, as it couldn't read it. The list
  // below then has room for one request, so a second conversion would fail the test.
  await expect(app.button('Convert to customer')).toBeHidden();
  expect(await crm.requests('convert_to_customer')).toMatchObject([
    { values: { send_set_password_email: '', donotsendwelcomeemail: 'true' } },
  ]);
});

test('a lead that a colleague has won is not won again', async ({ app, page, crm }) => {
  // The lead as the CRM would give it after a colleague's conversion: the same row with a
  // customer's id in it.
  const won: Row = { ...(await open(crm)), clientid: '3' };
  await app.remember(crm, maren);
  await app.start(`/admin/leads/view/${won['id']}`);
  await expect(app.button('Convert to customer')).toBeVisible();
  // The screen has already loaded the lead as open, so it still offers the conversion. The tap
  // that follows has to read the lead again, find the customer in it and show that instead of the
  // form.
  await crm.trouble({ on: `v1/leads/${won['id']}`, json: won });
  await app.button('Convert to customer').click();
  await expect(app.button('View Customer')).toBeVisible();
  await expect(page.getByLabel('First Name')).toHaveCount(0);
});

test('a lead with a long name shows whole that it is junk', async ({ app, page, crm }) => {
  const name = 'Somebody with a name that takes up all the room there is';
  const junk: Row = { ...(await open(crm)), name, junk: '1' };
  await crm.trouble({ on: `v1/leads/${junk['id']}`, json: junk });
  // A narrow screen leaves the long name and the mark to fight over the room.
  await page.setViewportSize({ width: 320, height: 640 });
  await app.remember(crm, maren);
  await app.start(`/admin/leads/view/${junk['id']}`);
  const mark = page.locator('.plate').getByText('Junk');
  // The longest word for it, of all languages.
  const isWhole = await mark.evaluate((element) => {
    element.textContent = 'Некачественный';
    // Text that is cut off makes the content wider than the box, so scrollWidth would exceed
    // clientWidth.
    return element.scrollWidth <= element.clientWidth;
  });
  expect(isWhole).toBe(true);
});

test('an old lead shows what keeps it from being saved, but for blanks around its address', async ({
  app,
  page,
  crm,
}) => {
  const lead: Row = await open(crm);
  const address = page.getByLabel('Email Address');
  const source = page.getByRole('button', { name: 'Sources' });
  // The altered lead is given out once, to the editor that opens; saving and later readings meet
  // the CRM's own row. Left out, source stays as it was, while null is taken as given, since a
  // default replaces only undefined.
  const edit = async (email: string, source = lead['source']) => {
    await crm.trouble({ on: `v1/leads/${lead['id']}`, json: { ...lead, email, source }, times: 1 });
    await app.start(`/admin/leads/edit/${lead['id']}`);
  };
  await app.remember(crm, maren);
  await edit('ada@quill.example, bo@quill.example', null);
  // Both fields are marked as soon as the editor opens, before anybody has touched them: two
  // addresses in one field are not an address, and the source is missing.
  await expect(address).toHaveAttribute('aria-invalid', 'true');
  await expect(source).toHaveAttribute('aria-invalid', 'true');
  // The blank at the end must not keep the lead from being saved, and neither must the umlaut. The
  // row is then expected without the blank.
  await edit('ada@müller.example ');
  await app.button('Update').click();
  await app.isAt('View Lead');
  const saved = (await crm.rows('leads')).find(({ id }) => id === lead['id']);
  expect(saved).toMatchObject({ email: 'ada@müller.example' });
});

test('an address among the tags is as wide as the screen, and can be taken away', async ({
  app,
  crm,
}) => {
  const lead = await open(crm);
  // Without its hyphens the address is a single run of 80 characters: 8 for the beginning and 8
  // times 9 for the path. That leaves no hyphen to break the line at.
  const tags = `https://${'a-long-way/'.repeat(8)}`.replaceAll('-', '');
  await crm.trouble({ on: `v1/leads/${lead['id']}`, json: { ...lead, tags } });
  await app.remember(crm, maren);
  await app.start(`/admin/leads/edit/${lead['id']}`);
  const cross = app.button(tags).locator('ion-icon');
  // A ratio of 1 wants the whole cross within the screen. The width checked next shows that the
  // long text hasn't squeezed it.
  await expect(cross).toBeInViewport({ ratio: 1 });
  expect((await cross.boundingBox())!.width).toBe(16);
});

test('a lead is lost, found again, and deleted', async ({ app, page, crm }) => {
  const { id, name } = await open(crm);
  await app.startAs(maren, crm);
  await app.chooseInMenu('Leads');
  await app.button('Search').click();
  await page.getByRole('searchbox').fill(name);
  await app.row(name).click();

  await app.chooseFrom('More', 'Mark as lost');
  await expect(page.locator('.plate').getByText('Lost')).toBeVisible();
  await app.button('More').click();
  // With the menu open, both entries are judged at once: a lost lead can be unmarked, but not be
  // called junk as well. The tap that follows uses the same open menu.
  await expect(app.button('Unmark Lead as lost')).toBeVisible();
  await expect(app.button('Mark as junk')).toBeHidden();
  await app.button('Unmark Lead as lost').click();
  await expect(page.locator('.plate').getByText('Lost')).toBeHidden();
  // This refusal is spelled out because its text stands under error, and the app has to find it
  // there too.
  await crm.trouble({
    on: 'mark_as_junk',
    json: { status: false, error: 'Not this one.' },
    times: 1,
  });
  await app.chooseFrom('More', 'Mark as junk');
  await expect(app.toast('Not this one.')).toBeVisible();
  await app.chooseFrom('More', 'Mark as junk');
  await expect(page.locator('.plate').getByText('Junk')).toBeVisible();
  await app.chooseFrom('More', 'Unmark Lead as junk');
  await expect(page.locator('.plate').getByText('Junk')).toBeHidden();

  // Limited to DELETE, since the same address also serves to read the lead.
  await crm.trouble({ on: `v1/leads/${id}`, method: 'DELETE', refusal: 'Keep them.', times: 1 });
  await app.chooseFrom('More', 'Delete Lead');
  await expect(app.toast('Keep them.')).toBeVisible();
  await app.chooseFrom('More', 'Delete Lead');
  await app.isAt('Leads');
  await expect(app.row(name)).toHaveCount(0);
  expect(await lead(crm, (row) => row['id'] === id)).toBeUndefined();
});

test('what happened with a lead is written down for good', async ({ app, page, crm }) => {
  const { id } = await open(crm);
  await app.remember(crm, maren);
  await app.start(`/admin/leads/view/${id}`);
  await page.getByRole('tab', { name: 'Activity Logs' }).click();
  await app.button('Entry Activity').click();
  // The angle brackets have to come out as written; taken for markup, <the> would vanish from the
  // entry and the search for it below would fail.
  await page.getByRole('textbox').fill('Met at <the> fair.\nBought lunch.');
  await crm.trouble({ on: 'add_activity', refusal: 'Too late.', times: 1 });
  await app.button('Save').click();
  await expect(app.toast('Too late.')).toBeVisible();
  await app.button('Save').click();
  const entry = page.getByRole('listitem').filter({ hasText: 'Met at <the> fair.' });
  await expect(entry).toContainText('Bought lunch.');
  // The call that deletes entries would take one of an invoice.
  await expect(entry.getByRole('button')).toHaveCount(0);
});

test('a tab begins at its top, however far somebody has read in the one before', async ({
  app,
  page,
  crm,
}) => {
  const { id } = await open(crm);
  // Written straight to the CRM rather than through the screen, and enough of them to make the tab
  // longer than the window.
  for (let count = 1; count <= 20; count++) {
    await crm.does(maren, 'POST', 'leads/add_activity', { leadid: id, activity: `Call ${count}` });
  }
  await app.remember(crm, maren);
  await app.start(`/admin/leads/view/${id}`);
  await page.getByRole('heading', { name: 'Custom Fields' }).scrollIntoViewIfNeeded();
  await app.showTab('Activity Logs');
  // The newest entry stands at the top. Had the tab kept the scroll position of the one before,
  // Call 20 would lie above what can be seen.
  await expect(page.getByRole('listitem').filter({ hasText: 'Call 20' })).toBeInViewport();
});

test('a note on a lead tells when somebody got in touch', async ({ app, page, crm }) => {
  const { id } = await open(crm);
  await app.remember(crm, maren);
  await app.start(`/admin/leads/view/${id}`);
  await app.showTab('Notes');
  await app.button('Write a Note').click();
  await page.getByRole('textbox').fill('Wants to see samples');
  await page.getByRole('radio', { name: 'I got in touch with this lead' }).click();
  await page.getByRole('button', { name: 'Date Contacted' }).click();
  // Takes the date as the picker offers it, so the row is only asked for some text in
  // date_contacted.
  await app.button('OK').click();
  await app.button('Save').click();
  await expect(app.row('Wants to see samples')).toBeVisible();
  const note = (await crm.rows('notes')).find(
    ({ description }) => description === 'Wants to see samples',
  );
  expect(note).toMatchObject({ rel_id: id, date_contacted: expect.any(String) });

  const row = app.row('Wants to see samples');
  const contacted = row.getByRole('status');
  // What the first tap brings up goes away with the next one, be that on the text of the note or
  // on a button with Date in its name.
  for (const next of [row.getByText('samples'), row.getByRole('button', { name: 'Date' })]) {
    await row.getByRole('button', { name: 'Date Contacted' }).click();
    await expect(contacted).toBeVisible();
    await next.click();
    await expect(contacted).toBeHidden();
  }
});

test('files go to a lead together, or not at all', async ({ app, page, crm }) => {
  await app.startAs(maren, crm);
  await app.chooseInMenu('Leads');
  await app.isAt('Leads');
  await app.row('').first().click();
  await app.showTab('Attachments');
  const file = (name: string, size = 9) => ({
    name,
    mimeType: 'image/png',
    buffer: Buffer.alloc(size),
  });
  const pick = page.locator('input[type=file]');
  // 2,097,153 bytes are one more than 2 MB, which is 2 times 1024 times 1024. The small file
  // beside it must not go alone, as the count of requests at the end confirms.
  await pick.setInputFiles([file('Hall.png'), file('Roof.png', 2_097_153)]);
  await expect(app.toast('Roof.png file size must be less than or equal to 2MB.')).toBeVisible();

  await crm.trouble({ on: 'leads/attachments', status: 500, times: 1 });
  await pick.setInputFiles([file('Hall.png'), file('Roof.png')]);
  await expect(app.toast(/Internal Server Error/)).toBeVisible();
  // They are still there to be seen, and don't go along with others.
  await pick.setInputFiles([file('Door.png')]);
  await expect(app.row('Door.png')).toBeVisible();
  await expect(page.locator('app-drop-zone p')).toHaveText([/^Hall.png/, /^Roof.png/]);
  // The list shrinks with each tap, so the first button is a different file's each time.
  for (let left = 2; left > 0; left--) await app.button('Remove file').first().click();
  await pick.setInputFiles([file('Hall.png'), file('Roof.png')]);
  for (const name of ['Hall.png', 'Roof.png']) await expect(app.row(name)).toHaveCount(1);
  const sent = await crm.requests('leads/attachments');
  // The number of files in each request: 2 in the one that failed, 1 for Door.png alone, 2 when
  // the pair was picked again. The choice with the oversized file left no request at all.
  expect(sent.map(({ parts }) => parts.length)).toEqual([2, 1, 2]);

  await app.deleteRow(app.row('Roof.png'));
  await expect(app.row('Roof.png')).toBeHidden();
  // Leaving and coming back shows that the deletion holds beyond the row taken off the screen.
  await app.button('Back').click();
  await app.isAt('Leads');
  await app.row('').first().click();
  await app.showTab('Attachments');
  await expect(app.row('Hall.png')).toBeVisible();
  await expect(app.row('Roof.png')).toBeHidden();
});

test.describe('recorded calls', () => {
  // The name matches in either state, so the locator keeps to the same row's button when a tap
  // turns Play into Pause.
  const player = (app: App, place: number) =>
    app
      .row('')
      .getByRole('button', { name: /^(Play|Pause) recording$/ })
      .nth(place);
  /** What sounds, of all that was ever played: the elements stand on no screen. */
  const sounding = (app: App) =>
    app.page.evaluate(() => {
      // Runs inside the page, where nothing from this file is in reach but what is passed in. The
      // list is kept on globalThis for that reason.
      const { played = [] } = globalThis as { played?: HTMLMediaElement[] };
      return played.filter(({ paused }) => !paused).length;
    });

  test.beforeEach(async ({ page }) => {
    // An init script runs before the page's own scripts, so the app finds play already replaced.
    // It runs again at each load, which starts the list anew.
    await page.addInitScript(() => {
      const played = ((globalThis as { played?: object[] }).played = [] as object[]);
      const { play } = HTMLMediaElement.prototype;
      HTMLMediaElement.prototype.play = function () {
        played.push(this);
        // On a busy machine, one that ends would look as if it had been paused.
        this.loop = true;
        // The browser's own function still does the playing, called with the same element, and its
        // promise goes back to the app so that failures reach it.
        return play.call(this);
      };
    });
  });

  test('are heard one at a time, until the user goes elsewhere', async ({
    app,
    page,
    crm,
    otherCrm,
  }) => {
    const requests: Record<string, string>[] = [];
    // Listening starts before the app does, so the first request for a recording is among them.
    // Its headers are looked at later: the user's authorization must not go along.
    page.on('request', (request) => {
      if (request.url().endsWith('.wav')) requests.push(request.headers());
    });
    // Both installations have to be known to the app for the switch further down; the one named
    // second is where it starts.
    await app.remember(otherCrm, maren);
    await app.startAs(maren, crm);
    await app.chooseInMenu('AI Call logs');
    await player(app, 0).click();
    await expect(player(app, 0)).toHaveAccessibleName('Pause recording');
    await player(app, 1).click();
    await expect(player(app, 1)).toHaveAccessibleName('Pause recording');
    await expect(player(app, 0)).toHaveAccessibleName('Play recording');
    // The button of the first has turned back to Play, but a label proves no silence, so the
    // elements themselves are counted.
    expect(await sounding(app)).toBe(1);
    await player(app, 1).click();
    await expect(player(app, 1)).toHaveAccessibleName('Play recording');
    expect(await sounding(app)).toBe(0);
    await player(app, 1).click();
    await expect(player(app, 1)).toHaveAccessibleName('Pause recording');
    expect(requests[0]).not.toHaveProperty('authorization');

    const [call] = await otherCrm.rows('call_logs');
    // A single call with a number of its own, so that finding it and nothing else proves that the
    // list is the other installation's.
    await otherCrm.trouble({ on: 'call_logs', json: [{ ...call, to_number: '+1 555 2468' }] });
    await app.switchInstallation();
    await expect(app.row('+1 555 2468')).toHaveCount(1);
    await expect(app.row('')).toHaveCount(1);
    expect(await sounding(app)).toBe(0);
  });

  test('that can not be heard say so', async ({ app, page, crm }) => {
    await page.route('**/*.wav', (route) => route.fulfill({ status: 404 }));
    await app.startAs(maren, crm);
    await app.chooseInMenu('AI Call logs');
    await player(app, 0).click();
    // Any words at all will do, as the message isn't what matters here.
    await expect(app.toast(/./)).toBeVisible();
    await expect(player(app, 0)).toBeEnabled();
    // With the recording within reach again, the same button must work: a failure may not leave it
    // stuck.
    await page.unroute('**/*.wav');
    await player(app, 0).click();
    await expect(player(app, 0)).toHaveAccessibleName('Pause recording');
  });

  test('go from the screen of whoever may not see them any more', async ({ app, crm }) => {
    await app.startAs(maren, crm);
    await app.chooseInMenu('AI Call logs');
    await expect(app.row('').first()).toBeVisible();
    await crm.trouble({ on: 'call_logs', status: 403 });
    await app.pullDown();
    await expect(app.toast(/Forbidden/)).toBeVisible();
    // Being refused the list empties it. The next test shows the contrast: after an error of the
    // server the rows stay and can still be tapped.
    await expect(app.row('')).toHaveCount(0);
  });

  test('of a lead tell what was said', async ({ app, page, crm }) => {
    const call = (await crm.rows('call_logs')).find((row) => row['transcripts'].length > 3)!;
    await app.remember(crm, maren);
    await app.start(`/admin/leads/view/${call['rel_id']}`);
    await page.getByRole('tab', { name: 'Call Logs' }).click();
    await expect(app.row('').first()).toBeVisible();
    await crm.trouble({ on: 'call_logs', status: 500, times: 1 });
    await app.pullDown();
    await expect(app.toast(/Internal Server Error/)).toBeVisible();
    await app
      .row('')
      .filter({ has: page.getByText('Ended Call') })
      .first()
      .click();
    const recording = page.locator('audio');
    // The duration is NaN until the browser has read the beginning of the recording, and NaN is
    // never greater than 5, so this asks again until it is known.
    await expect
      .poll(() => recording.evaluate((audio: HTMLAudioElement) => audio.duration))
      .toBeGreaterThan(5);
    // As on Android's web view.
    await page.context().grantPermissions(['clipboard-read']);
    // Writing through the clipboard's interface is made to fail, so the app has to copy in another
    // way. Reading stays allowed, as the test looks at what really arrived.
    await page.evaluate(() => {
      navigator.clipboard.writeText = () => Promise.reject(new Error('Write permission denied'));
    });
    await page.getByText('Call ID').click();
    await expect(app.toast('Copied to clipboard')).toBeVisible();
    const call_id = await page.evaluate(() => navigator.clipboard.readText());
    // It is enough that the copied text is the id of some call the CRM knows.
    expect((await crm.rows('call_logs')).map((row) => row['call_id'])).toContain(call_id);
    await page.getByRole('tab', { name: 'Transcripts' }).click();
    await expect(page.getByText(/assistant of Halden Marsh/)).toBeVisible();
    // The player belongs to the tab that was left, and goes with it.
    await expect(recording).toHaveCount(0);
  });
});

test('who sells may change a lead, but not delete it or its files', async ({ app, page, crm }) => {
  await app.startAs(tobias, crm);
  await app.chooseInMenu('Leads');
  // Takes just the buttons directly under the row, which are the ones offered for it: Edit, and no
  // Delete.
  await expect(app.row('').first().locator('> button')).toHaveText(['Edit']);
  // Starts from a file and goes to its lead, so the tab is sure to have a row to look behind.
  const { rel_id } = (await crm.rows('attachments')).find(({ rel_type }) => rel_type === 'lead')!;
  await app.start(`/admin/leads/view/${rel_id}`);
  await page.getByRole('tab', { name: 'Attachments' }).click();
  expect(await app.behind(app.row('.pdf').first())).toEqual([]);
});
