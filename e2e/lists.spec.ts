/*
 * Lists, tabs and choices are opened against a demo CRM, and the checks look both at the rows on
 * the screen and at the requests that the CRM has logged. Troubles and holds are set up before the
 * step that sends the request, so that an answer fails, stays away or comes late. While an answer
 * is out, the rows on the screen must come from what the app has stored, which is how several
 * tests look into that store. Many numbers rest on pages of twenty rows: offsets run 0, 20, 40,
 * and `asked` reads them back from the logged paths.
 */
import type { Row } from '../demo-crm/installation.ts';
import { type App, goOn } from './support/app.ts';
import type { Crm } from './support/crm.ts';
import { expect, maren, test, tobias } from './support/test.ts';

const LIST = '/admin/customers/list';

/** The rows of the list, by the customers' names. */
const customersOn = (app: App) => app.row('Created On').locator('h2');

/** What the list has asked the CRM for, value by value. */
const asked = async (crm: Crm, name: 'search' | 'offset', kind = 'customers') =>
  (await crm.requests(`${kind}/search`)).map(({ path }) =>
    new URLSearchParams(path.split('?')[1]).get(name),
  );

// With Maren remembered, a test can open an address directly through `app.start`. A test that
// remembers a second installation has this one at index 0.
test.beforeEach(({ app, crm }) => app.remember(crm, maren));

test('a list stands before the CRM has answered, and offline', async ({
  app,
  page,
  crm,
  network,
}) => {
  const customers = customersOn(app);
  await app.start(LIST);
  await expect(customers).toHaveCount(20);
  // Kept as the measure for both later starts, which must show the same names in the same order.
  const firstPage = await customers.allTextContents();
  const firstDate = page.getByText('Created On').first();
  // As this CRM writes dates.
  await expect(firstDate).toHaveText(/\d\d-\d\d-\d{4}/);

  // The CRM stays silent from here on, so the rows of the next start can't come from an answer.
  await crm.trouble({ on: 'customers/search', silence: true });
  await app.start(LIST);
  await expect(customers).toHaveText(firstPage);
  await network.goAway();
  await app.start(LIST);
  await expect(customers).toHaveText(firstPage);
  // The rows alone would not do: the way this CRM writes dates has to be known offline too.
  await expect(firstDate).toHaveText(/\d\d-\d\d-\d{4}/);
});

test('a photo that cannot be had leaves a plain circle', async ({ app, page }) => {
  await page.route('**/portrait.png', (request) => request.abort());
  await app.start('/admin/tasks/list');
  // The circle is drawn through the CSS `content` of the image. An image without a replacement has
  // `normal` there, not a url.
  await expect(page.locator('app-photos img').first()).toHaveCSS('content', /^url/);
});

test('what could not be read in a dead spot comes with the network', async ({
  app,
  page,
  crm,
  network,
}) => {
  await app.startAs(maren, crm);
  const menu = await app.openMenu();
  await expect(menu).toContainText('Customers');
  // The list has not been opened yet, so there are no rows to show in the meantime and the
  // skeleton stands.
  await network.goAway();
  await menu.getByRole('button', { name: 'Customers', exact: true }).click();
  await expect(page.locator('app-skeleton')).toBeVisible();
  await network.comeBack();
  await expect(customersOn(app)).toHaveCount(20);
  await page.getByText('Summary').click();
  await expect(page.getByText('Inactive Contacts')).toBeVisible();

  const [invoice] = await crm.rows('invoices');
  await app.start('/admin/invoices/list');
  // An app that still starts has more to say to that, and the last word stands.
  await expect(app.row('INV').first()).toBeVisible();
  // On a busy machine the message may have passed by the time that the browser has answered.
  await Promise.all([
    expect(app.toast('You are currently offline')).toBeVisible(),
    network.goAway(),
  ]);
  await app.button('Filters').click();
  await expect(app.toast('No internet connection available.')).toBeVisible();
  await network.comeBack();
  // The filters stay open while the network is away. Their choices have to arrive without the user
  // opening them again.
  await page.getByRole('button', { name: 'Sale Agent' }).click();
  await expect(page.getByRole('checkbox', { name: 'Maren Lindqvist' })).toBeVisible();

  await app.start('/admin/invoices/list');
  await network.goAway();
  await app.button('New Invoice').click();
  await expect(app.toast('No internet connection available.')).toBeVisible();
  await network.comeBack();
  // The same holds for an editor that was opened offline: its custom fields and the customers to
  // choose from are fetched afterwards.
  await expect(page.locator('app-custom-fields').getByText('Cost centre')).toBeVisible();
  await page.getByRole('button', { name: 'Customer' }).click();
  await expect(page.getByRole('radio')).toHaveCount(20);

  await network.goAway();
  await app.start(`/admin/invoices/view/${invoice!['id']}`);
  await expect(page.locator('app-empty')).toBeVisible();
  // Without a record there is nothing to edit, so the button has to stay away along with it.
  await expect(app.button('Edit Invoice')).toBeHidden();
  await network.comeBack();
  await expect(app.status).toBeVisible();
  // The record is there by now, but its log was not read yet. The tab has to wait for the network
  // on its own.
  await network.goAway();
  await app.showTab('Activity Log');
  await expect(page.locator('app-skeleton')).toBeVisible();
  await network.comeBack();
  await expect(page.getByText('created the invoice')).toBeVisible();

  await app.start('/admin/projects/list');
  await expect(app.row('').first()).toBeVisible();
  await network.goAway();
  await app.row('').first().click();
  await expect(app.toast('No internet connection available.')).toBeVisible();
  await network.comeBack();
  await expect(page.getByText('Project Progress')).toBeVisible();
  // The chart lies further down the page and is brought into view before it is expected.
  await page.getByText('Project TimeSheet Stats').scrollIntoViewIfNeeded();
  await expect(page.locator('app-logged-hours app-chart')).toBeVisible();
});

test('whoever has looked for something in vain finds it there once they have written it', async ({
  app,
  page,
}) => {
  await app.start('/admin/expenses/list');
  await app.button('Search').click();
  await page.getByRole('searchbox').fill('Quill');
  await expect(page.locator('app-empty')).toBeVisible();
  await app.button('New Expense').click();
  await page.getByLabel('Name').fill('Quills and ink');
  await page.getByLabel('Amount').fill('12');
  await app.pick('Expense Category', 'Material');
  await app.button('Save').click();
  await app.isAt('View Expense');
  await app.button('Back').click();
  await expect(page.getByRole('searchbox')).toHaveValue('Quill');
  // The kept search 'Quill' found nothing before, and 'Quills and ink' contains it. The old empty
  // result must therefore not be shown again.
  await expect(app.row('Quills and ink')).toBeVisible();
});

test('a page that failed is asked for again', async ({ app, crm }) => {
  const customers = customersOn(app);
  await app.start(LIST);
  await expect(customers).toHaveCount(20);
  const firstPage = await customers.allTextContents();
  // The first page is already in, so the single failure hits the second one, at offset 20.
  await crm.trouble({ on: 'customers/search', status: 500, times: 1 });
  await customers.last().scrollIntoViewIfNeeded();
  await expect(app.toast(/Internal Server Error/)).toBeVisible();
  await expect(customers).toHaveText(firstPage);

  // The list is at its end already. Going up and down again reaches that end anew, which is what
  // asks for the page once more.
  await customers.first().scrollIntoViewIfNeeded();
  await customers.last().scrollIntoViewIfNeeded();
  await expect(customers).toHaveCount(40);
  // Offset 20 stands there twice, once for the failure and once for the repetition. A list that
  // had counted the failed page would have gone on to 40.
  expect(await asked(crm, 'offset')).toEqual(['0', '20', '20']);
});

test('a list that is read anew goes on for whoever is at its end', async ({ app, page, crm }) => {
  // Sixty more contracts make sure that there is something left to load after two pages.
  await crm.fill('contracts', 60);
  await app.start('/admin/contracts/list');
  const contracts = app.row('');
  await expect(contracts).toHaveCount(20);
  await contracts.last().scrollIntoViewIfNeeded();
  await expect(contracts).toHaveCount(40);
  // Index 19 is the last row of the first page, so the user comes back to the spot where that page
  // ends.
  await contracts.nth(19).click();
  await app.chooseFrom('More', 'Delete');
  await app.confirmDelete();
  await expect(page).toHaveURL('/admin/contracts/list');
  // After the deletion the list starts again at 0. Since the user is still at the end of those
  // twenty rows, the page at 20 has to follow without any scrolling.
  await expect.poll(() => asked(crm, 'offset', 'contracts')).toEqual(['0', '20', '0', '20']);
  await expect(contracts).toHaveCount(40);
});

test('whoever deletes a record far down goes on where they were', async ({ app, page, crm }) => {
  await crm.fill('contracts', 90);
  await app.start('/admin/contracts/list');
  const contracts = app.row('');
  // Waiting for the count before scrolling keeps the pages apart: 20, 40 and 60 rows are each
  // seen, and the last scroll leads to 80.
  for (const count of [20, 40, 60]) {
    await expect(contracts).toHaveCount(count);
    await contracts.last().scrollIntoViewIfNeeded();
  }
  await expect(contracts).toHaveCount(80);
  await contracts.nth(50).click();
  await app.chooseFrom('More', 'Delete');
  await app.confirmDelete();
  await expect(page).toHaveURL('/admin/contracts/list');
  const offsets = () => asked(crm, 'offset', 'contracts');
  // Four offsets belong to the way down. Reading anew takes just two requests, from 0 and from 20,
  // although 80 rows have to be there again; page by page, 40 and 60 would follow.
  await expect.poll(offsets).toEqual(['0', '20', '40', '60', '0', '20']);
  await expect(contracts).toHaveCount(80);
  // The same index as the deleted row: its successor has moved up and must be on the screen.
  await expect(contracts.nth(50)).toBeInViewport();
});

test('a search among choices shows the first that it finds', async ({ app, page }) => {
  await app.start('/admin/proposals/create');
  await app.choose('Related', 'Lead');
  await app.button('* Lead').click();
  const leads = page.getByRole('radio');
  // Index 40 is the forty-first choice, so the choices are scrolled far down when the search
  // begins.
  await leads.nth(40).scrollIntoViewIfNeeded();
  await page.getByRole('searchbox').fill('e');
  await expect(leads).toHaveCount(20);
  // If the old scroll position were kept, the first match would lie out of sight above.
  await expect(leads.first()).toBeInViewport();
});

test('who may not see a list any more keeps nothing of it', async ({ app, page, crm }) => {
  const customers = customersOn(app);
  const on = 'customers/search';
  await app.start(LIST);
  await expect(customers).toHaveCount(20);
  // A 500 says nothing about what the user may see, so the stored rows stay beside the message.
  await crm.trouble({ on, status: 500, times: 1 });
  await app.start(LIST);
  await expect(app.toast(/Internal Server Error/)).toBeVisible();
  await expect(customers).toHaveCount(20);

  // A 403 does: the rows have to leave the screen, and the store as well.
  await crm.trouble({ on, status: 403, times: 1 });
  await app.start(LIST);
  await expect(app.toast(/Forbidden/)).toBeVisible();
  await expect(customers).toHaveCount(0);
  // With the answer held, the next start can show only what is stored, and that must be nothing.
  const answer = await crm.hold(on);
  await app.start(LIST);
  await answer.arrived;
  await expect(page.locator('app-empty')).toBeVisible();
});

test('a tab that somebody may not see says so, and holds nothing', async ({ app, page, crm }) => {
  for (const [address, tab, on] of [
    ['projects/view/2', 'Discussions', 'projects/discussions'],
    ['customers/view/1', 'Notes', 'v1/notes'],
    ['invoices/view/1', 'Reminders', 'v1/reminders'],
    ['proposals/view/1', 'Templates', 'templates/search'],
  ] as const) {
    // No `times` here, so the tab is refused again should it ask more than once.
    await crm.trouble({ on, status: 403 });
    await app.start(`/admin/${address}`);
    await app.showTab(tab);
    await expect(app.toast(/Forbidden/)).toBeVisible();
    await expect(page.locator('app-empty'), tab).toBeVisible();
  }
});

test('rows that cannot be had are said to be lost, until somebody asks for them', async ({
  app,
  page,
  crm,
}) => {
  const placeholder = page.locator('app-skeleton');
  // The placeholder has two faces: words once the reading has failed, bars while rows are still
  // expected.
  const words = placeholder.getByText('An unknown error occurred');
  const bars = placeholder.locator('ion-skeleton-text').first();
  const on = 'customers/search';
  // The first reading takes this failure, which counts once, and the second takes the held answer,
  // which fails too.
  await crm.trouble({ on, status: 500, times: 1 });
  const second = await crm.hold(on, { status: 500 });
  await app.start(LIST);
  await expect(words).toBeVisible();
  // The app asks again by itself.
  await second.arrived;
  // The app's own second attempt is under way here. It must not turn the words back into bars, as
  // the user has not asked for anything.
  await expect(words).toBeVisible();
  await app.receive(second);
  await expect(words).toBeVisible();
  // Silence keeps the reading that the user asks for open, so the bars stay long enough to be
  // seen.
  await crm.trouble({ on, silence: true });
  await app.pullDown();
  await expect(bars).toBeVisible();

  await crm.trouble({ on: 'invoices/activity', status: 500, times: 1 });
  // The failure before it is used up by one request, after which this silence takes over.
  await crm.trouble({ on: 'invoices/activity', silence: true });
  await app.start('/admin/invoices/view/1');
  // A log that is open by then is read anew when its record arrives.
  await expect(app.status).toBeVisible();
  await app.showTab('Activity Log');
  await expect(words).toBeVisible();
  await app.pullDown();
  await expect(bars).toBeVisible();
});

test('who sees only their own records any more, and has none, keeps nothing of the others', async ({
  app,
  page,
  crm,
}) => {
  const on = 'customers/search';
  const nothing = page.locator('app-empty');
  await app.start(LIST);
  await expect(customersOn(app)).toHaveCount(20);
  // This refusal stands for an empty result. Unlike the 500 in the test before, it has to clear
  // the stored rows.
  await crm.trouble({ on, refusal: 'No data were found', times: 1 });
  await app.start(LIST);
  await expect(nothing).toBeVisible();
  // Held for the same reason as after a 403: only the store can speak now.
  const answer = await crm.hold(on);
  await app.start(LIST);
  await answer.arrived;
  await expect(nothing).toBeVisible();
});

test('rows that leave room on the screen bring the next page', async ({ app, page, crm }) => {
  // At this height twenty rows end above the foot of the screen, so the second page has to come
  // without scrolling. Forty fill it, and no third is asked for.
  await page.setViewportSize({ width: 800, height: 3000 });
  await app.start(LIST);
  await expect(customersOn(app)).toHaveCount(40);
  expect(await asked(crm, 'offset')).toEqual(['0', '20']);
});

test('whoever deletes row after row comes to those of the next page', async ({
  app,
  page,
  crm,
}) => {
  // Twenty rows reach beyond its foot, sixteen don't.
  await page.setViewportSize({ width: 390, height: 2300 });
  await app.start('/admin/tasks/list');
  const rows = page.locator('app-swipe-row');
  await expect(rows).toHaveCount(20);
  for (let deleted = 1; deleted <= 4; deleted++) {
    await app.deleteRow(rows.first());
    // Waiting for the request of one deletion before starting the next keeps them in order and the
    // count exact.
    await expect.poll(() => crm.requests('v1/tasks/', 'DELETE')).toHaveLength(deleted);
  }
  // Four deletions leave 16 of 20 rows. That is where room appears, and the next page adds 20 to
  // make 36.
  await expect(rows).toHaveCount(36);
});

test('a search asks once per pause, and its last answer stays', async ({ app, page, crm }) => {
  const customers = customersOn(app);
  await app.start(LIST);
  await expect(customers).toHaveCount(20);
  await app.button('Search').click();
  // Opening the search reads the list again with an empty term, hence two empty entries before a
  // letter is typed.
  await expect.poll(() => asked(crm, 'search')).toEqual(['', '']);

  const late = await crm.hold('customers/search');
  // Letter by letter, without the pauses that a busy machine would make.
  await page.getByRole('searchbox').evaluate((field: HTMLInputElement) => {
    // Seven input events follow one another within a single call, so there is no pause among them
    // and one request for the whole word is expected.
    for (const letter of 'kestrel') {
      field.value += letter;
      field.dispatchEvent(new InputEvent('input', { bubbles: true }));
    }
  });
  await late.arrived;
  // The blank at the end must not reach the CRM: the log below has 'harrow lane' without it.
  await page.getByRole('searchbox').fill('harrow lane ');
  await expect(customers).toHaveText(['Harrow Lane Bakery']);
  // The older question is answered last. Its result must not replace that of the newer one.
  await app.receive(late);
  await expect(customers).toHaveText(['Harrow Lane Bakery']);
  expect(await asked(crm, 'search')).toEqual(['', '', 'kestrel', 'harrow lane']);
});

test('whoever searches or sorts from far down begins at the top', async ({ app, page, crm }) => {
  const customers = customersOn(app);
  await app.start(LIST);
  await expect(customers).toHaveCount(20);
  await customers.last().scrollIntoViewIfNeeded();
  await expect(customers).toHaveCount(40);
  await app.button('Search').click();
  await expect(customers).toHaveCount(20);
  await expect(customers.first()).toBeInViewport();

  await customers.last().scrollIntoViewIfNeeded();
  await expect(customers).toHaveCount(40);
  // The letter has to match at least forty customers, because the next step scrolls on to a second
  // page.
  await page.getByRole('searchbox').fill('a');
  await expect(customers).toHaveCount(20);
  await expect(customers.first()).toBeInViewport();

  await customers.last().scrollIntoViewIfNeeded();
  await expect(customers).toHaveCount(40);
  await app.button('Sort').click();
  await page.getByRole('button', { name: 'Descending By Company' }).click();
  await expect(customers).toHaveCount(20);
  await expect(customers.first()).toBeInViewport();
  // Three times a scroll adds offset 20, and opening the search, typing and sorting each begin
  // again at 0. No step may carry on from the offset before it.
  expect(await asked(crm, 'offset')).toEqual(['0', '20', '0', '20', '0', '20', '0']);
});

test('an answer that a switch of installation overtakes is dropped', async ({
  app,
  crm,
  otherCrm,
}) => {
  const on = 'customers/search';
  const customers = customersOn(app);
  // Remembered after the one from `beforeEach`, so this installation has index 1, and it is the
  // one that opens first.
  await app.remember(otherCrm, maren);
  await app.start(LIST);
  await expect(customers).toHaveCount(20);

  // One held answer, then silence for whatever else is asked there. The name 'Late' would give it
  // away if it turned up in the wrong list.
  const late = await otherCrm.hold(on, { json: [{ userid: '1', company: 'Late' }] });
  await otherCrm.trouble({ on, silence: true });
  // The first installation answers once with a single row and is silent afterwards, so later
  // sightings of 'Elsewhere' come from the store.
  await crm.trouble({ on, json: [{ userid: '1', company: 'Elsewhere' }], times: 1 });
  await crm.trouble({ on, silence: true });
  await app.start(LIST);
  await late.arrived;
  await app.switchInstallation(0);
  await expect(customers).toHaveText(['Elsewhere']);
  await app.receive(late);
  await expect(customers).toHaveText(['Elsewhere']);

  // From here on, neither answers: what shows is what was stored.
  await app.switchInstallation(1);
  // Twenty rows, not one: the overtaken answer must not have been stored for its own installation
  // either.
  await expect(customers).toHaveCount(20);
  await app.switchInstallation(0);
  await expect(customers).toHaveText(['Elsewhere']);
});

test('coming back from a record finds the list where it was', async ({ app, crm }) => {
  const customers = customersOn(app);
  await app.start(LIST);
  await expect(customers).toHaveCount(20);
  await customers.last().scrollIntoViewIfNeeded();
  await expect(customers).toHaveCount(40);
  // Index 30 lies on the second page, so a list that began anew with twenty rows would not even
  // contain it.
  await customers.nth(30).click();
  await expect(app.page.getByRole('tab', { name: 'Contacts' })).toBeVisible();
  await app.button('Back').click();
  await expect(customers.nth(30)).toBeInViewport();
  // No further offsets after coming back: the list was kept, not read again.
  expect(await asked(crm, 'offset')).toEqual(['0', '20']);
});

test('a list shows that a row is being deleted', async ({ app, page, crm }) => {
  await app.remember(crm, maren);
  await app.start('/admin/tasks/list');
  const row = page.locator('app-swipe-row').first();
  await app.pull(row, 'start');
  // Held so that the veil over the deletion lasts long enough to be checked.
  const answer = await crm.hold('v1/tasks/');
  await row.getByRole('button', { name: 'Delete' }).click();
  await app.confirmDelete();
  await answer.arrived;
  const veil = page.getByRole('status', { name: 'Loading' });
  await expect(veil).toBeVisible();
  await app.receive(answer);
  await expect(veil).toBeHidden();
  await expect(app.toast('Task deleted successfully.')).toBeVisible();
});

test('a deleted row is not back when its list opens again', async ({ app, crm }) => {
  await app.start('/admin/tasks/list');
  const rows = app.row('');
  await expect(rows).toHaveCount(20);
  // The second title is noted because it has to stand first once the row above it is deleted.
  const [, next] = await rows.locator('.row-title').allTextContents();
  await app.deleteRow(rows.first());
  await expect(rows).toHaveCount(19);
  // While the search is held, the rows come from the store, from which the deletion must have
  // taken its row too.
  const answer = await crm.hold('tasks/search');
  await app.start('/admin/tasks/list');
  await answer.arrived;
  await expect(rows.locator('.row-title').first()).toHaveText(next!);
});

test('a reminder on an invoice is set, changed and deleted', async ({ app, page, crm }) => {
  const [invoice] = await crm.rows('invoices');
  await app.start(`/admin/invoices/view/${invoice!['id']}`);
  await page.getByRole('tab', { name: 'Reminders' }).click();
  await app.button('Reminder').click();
  await page.getByRole('button', { name: 'Set reminder to' }).click();
  await page.getByRole('radio', { name: 'Tobias' }).click();
  // The line break is there on purpose: the editor must give it back unchanged below.
  await page.getByLabel('Description').fill('Ring the\ndoorbell');
  await page.getByRole('checkbox', { name: 'Send also an email' }).click();
  await app.button('Save').click();

  // Both descriptions contain 'doorbell', so this locator finds the reminder before and after the
  // change.
  const reminder = app.row('doorbell');
  await expect(reminder).toContainText('Tobias');
  await app.chooseBehind(reminder, 'Edit');
  await expect(page.getByLabel('Description')).toHaveValue('Ring the\ndoorbell');
  await page.getByLabel('Description').fill('Mend the doorbell');
  await app.button('Update').click();
  await expect(reminder).toContainText('Mend the');
  // Only the words were edited, so the tick for the email has to survive the update.
  expect(await crm.rows('reminders')).toContainEqual(
    expect.objectContaining({ description: 'Mend the doorbell', notify_by_email: '1' }),
  );

  await app.pull(reminder, 'start');
  // A thumb that taps twice is asked once.
  await reminder.getByRole('button', { name: 'Delete' }).dblclick();
  await app.confirmDelete();
  await expect(reminder).toBeHidden();
});

test('a reminder keeps its time and its person when its words change', async ({
  app,
  page,
  crm,
}) => {
  const reminders = await crm.rows('reminders');
  // It must be the only reminder on its invoice, as the row is picked without a text below. It
  // must also be for somebody other than Maren, or an editor that fell back to the user who is
  // signed in would go unnoticed.
  const reminder = reminders.find(
    ({ rel_type, rel_id, staff }) =>
      rel_type === 'invoice' &&
      staff !== maren.staffid &&
      reminders.filter((row) => row['rel_type'] === rel_type && row['rel_id'] === rel_id).length ===
        1,
  )!;
  await app.start(`/admin/invoices/view/${reminder['rel_id']}`);
  await app.showTab('Reminders');
  await app.chooseBehind(app.row(''), 'Edit');
  await page.getByLabel('Description').fill('Ring the doorbell');
  await app.button('Update').click();
  await expect(app.row('Ring the doorbell')).toBeVisible();
  // The whole stored row is compared, so a shifted time or another person fails just as a lost
  // description would.
  expect((await crm.rows('reminders')).find(({ id }) => id === reminder['id'])).toEqual({
    ...reminder,
    description: 'Ring the doorbell',
  });
});

test('files open wherever they lie', async ({ app, page, crm }) => {
  const files = await crm.rows('attachments');
  // Each kind with the tab that lists its files. The addresses are made by adding an s, as in
  // `tickets`.
  const places = { ticket: 'Add Reply', lead: 'Attachments', task: 'Files', project: 'Files' };
  for (const [kind, tab] of Object.entries(places)) {
    const { rel_id, file_name } = files.find(({ rel_type }) => rel_type === kind)!;
    await app.start(`/admin/${kind}s/view/${rel_id}`);
    await app.showTab(tab);
    // Listening starts before the click, since a quick download could otherwise begin unheard.
    const downloading = page.waitForEvent('download');
    await page.getByRole('button', { name: file_name }).first().click();
    expect((await downloading).suggestedFilename()).toBe(file_name);
  }
});

test('records are found by their status and by who has to do with them', async ({
  app,
  page,
  crm,
}) => {
  // What is expected is counted from the CRM's own rows, so the test doesn't depend on fixed
  // numbers.
  const [tasks, leads, proposals, projects, people] = await Promise.all(
    ['tasks', 'leads', 'proposals', 'projects', 'task_assignees'].map((kind) => crm.rows(kind)),
  );
  // Tasks keep their people in rows of their own, while leads and proposals name one person in
  // `assigned`.
  const isOnTask = (id: unknown) =>
    people!.some(({ taskid, staffid }) => taskid === id && staffid === tobias.staffid);
  const isTheirs = ({ assigned }: Row) => assigned === tobias.staffid;
  // The numbers belong to the labels further down and differ by kind: '3' is Testing for a task,
  // but On Hold for a project.
  const found = {
    tasks: tasks!.filter(({ id, status }) => status === '3' && isOnTask(id)),
    leads: leads!.filter((lead) => lead['status'] === '4' && isTheirs(lead)),
    proposals: proposals!.filter((proposal) => proposal['status'] === '4' && isTheirs(proposal)),
    projects: projects!.filter(({ status }) => status === '3'),
  };
  for (const [kind, status, person] of [
    ['tasks', 'Testing', 'Assigned'],
    ['leads', 'Qualified', 'Assigned'],
    ['proposals', 'Sent', 'Sale Agent'],
    ['projects', 'On Hold'],
  ] as const) {
    await app.start(`/admin/${kind}/list`);
    await expect(app.row('').first()).toBeVisible();
    await app.button('Filters').click();
    await app.button(status).click();
    // Projects are filtered by status alone here, so they skip the person.
    if (person) {
      await page.getByRole('button', { name: person }).click();
      await page.getByRole('checkbox', { name: tobias.name }).click();
      await app.button('Apply').click();
    }
    await app.button('Show Results').click();
    // Only the first page shows: 7 matches expect 7 rows, 33 would expect 20.
    await expect(app.row(''), kind).toHaveCount(Math.min(20, found[kind].length));
  }
});

test('notes, reminders and tasks are those of the record on which they stand', async ({
  app,
  page,
  crm,
}) => {
  // These three build the part of a path by which a request is recognised. Notes and reminders
  // carry the owner in plain text, tasks within JSON that is encoded in the address.
  const notes = (owner: string) => `notes?rel_type=${owner}&rel_id=3`;
  const reminders = (owner: string) => `reminders/3/${owner}/search`;
  const tasks = (owner: string) => encodeURIComponent(`"rel_type":"${owner}","rel_id":"3"`);
  const all = { Notes: notes, Reminders: reminders, Tasks: tasks };
  // The owner's name can't be derived from the address: most are singular, but contracts go by
  // 'contracts'.
  const records = {
    tickets: ['ticket', { 'Add Note': notes, Reminder: reminders, Tasks: tasks }],
    leads: ['lead', all],
    expenses: ['expense', { Reminders: reminders, Tasks: tasks }],
    contracts: ['contracts', { Notes: notes, Tasks: tasks }],
    invoices: ['invoice', all],
    estimates: ['estimate', all],
    proposals: ['proposal', all],
    tasks: ['task', { Reminders: reminders }],
    staffs: ['staff', { Notes: notes }],
  } as const;
  await app.start(LIST);
  await app.row('').first().waitFor();
  for (const [kind, [owner, tabs]] of Object.entries(records)) {
    await goOn(page, `/admin/${kind}/view/3`);
    for (const [tab, question] of Object.entries(tabs)) {
      await app.showTab(tab);
      // A tab that asked with another owner, say 'contract' for 'contracts', would leave this at
      // 0.
      await expect.poll(() => crm.requests(question(owner)), `${tab} of ${kind}`).toHaveLength(1);
    }
  }
});

test('a reminder that was begun too early can be saved when the network is back', async ({
  app,
  page,
  crm,
  network,
}) => {
  const [invoice] = await crm.rows('invoices');
  // The settings tell how dates are written. Without them the reminder's time can't be put into
  // words for the CRM.
  await crm.trouble({ on: 'common/settings', status: 500 });
  await app.start(`/admin/invoices/view/${invoice!['id']}`);
  await page.getByRole('tab', { name: 'Reminders' }).click();
  await app.button('Reminder').click();
  await expect(app.toast('Internal Server Error')).toBeVisible();
  await page.getByRole('button', { name: 'Set reminder to' }).click();
  await page.getByRole('radio', { name: 'Tobias' }).click();
  await page.getByLabel('Description').fill('Ring the doorbell');
  // Nobody knows yet how the CRM writes dates.
  await expect(app.button('Save')).toBeDisabled();
  await crm.calm();
  // Once the CRM is calm the settings can be read, and the network's return is what brings the app
  // to ask for them again.
  await network.goAway();
  await network.comeBack();
  // The click waits until the button is enabled, and so until the settings have arrived.
  await app.button('Save').click();
  await expect(app.row('doorbell')).toContainText('Tobias');
});

test('what is deleted over a record is gone from the lists beneath', async ({ app, page, crm }) => {
  // What was credited to an invoice can't be deleted.
  const note = (await crm.rows('credit_notes')).find(
    ({ project_id, applied }) => Number(project_id) && !(applied as unknown[]).length,
  )!;
  // The note needs a project because it has to stand in two lists, the customer's and the
  // project's. `Number` makes 0 of both '0' and null, which rules out notes without one.
  const project = (await crm.rows('projects')).find(({ id }) => id === note['project_id'])!;
  await app.start(`/admin/customers/view/${note['clientid']}`);
  await app.showTab('Credit Notes');
  const row = app.row(String(note['credit_note_number']));
  await expect(row).toBeVisible();
  await app.showTab('Projects');
  // The project opens over the customer, whose list of credit notes has already been read and
  // still holds the row.
  await app.row(String(project['name'])).click();
  await expect(page.getByText('Project Progress')).toBeVisible();
  await app.showTab('Credit Notes');
  await app.deleteRow(row);
  await expect(row).toBeHidden();
  await app.onTop(app.button('Back')).click();
  // Back on the customer, the tab that was read before the deletion must not bring the note back.
  await app.showTab('Credit Notes');
  await expect(page.getByRole('tab', { selected: true })).toHaveText('Credit Notes');
  await expect(row).toBeHidden();
});

test('a tab shows what was switched in it, though nobody waited for the answer', async ({
  app,
  page,
  crm,
}) => {
  const [contact] = await crm.rows('contacts');
  await app.start(`/admin/customers/view/${contact!['userid']}`);
  await app.showTab('Contacts');
  const active = page.getByRole('switch').first();
  await expect(active).toBeChecked();
  const answer = await crm.hold('change_contact_status');
  await active.click();
  await answer.arrived;
  // The tab is left while the switch is still unanswered, and the answer comes while the notes are
  // open.
  await app.showTab('Notes');
  await app.receive(answer);
  await app.showTab('Contacts');
  await expect(active).not.toBeChecked();
  // The sign that something is loading must not be left over from the switch either.
  await expect(page.getByRole('status', { name: 'Loading' })).toBeHidden();
});

test('a file that is deleted stays away, though its tab was left before the answer', async ({
  app,
  crm,
}) => {
  const file = (await crm.rows('attachments')).find(({ rel_type }) => rel_type === 'lead')!;
  await app.start(`/admin/leads/view/${file['rel_id']}`);
  await app.showTab('Attachments');
  const row = app.row(String(file['file_name']));
  await app.chooseBehind(row, 'Delete');
  const answer = await crm.hold('attachment');
  await app.confirmDelete();
  await answer.arrived;
  await app.showTab('Notes');
  // Reading the lead again follows the deletion. Holding that reading shows whether the file is
  // gone before the record arrives, not just after it.
  const record = await crm.hold(`leads/${String(file['rel_id'])}`);
  await app.receive(answer);
  await record.arrived;
  await app.showTab('Attachments');
  await expect(row).toBeHidden();
  await app.receive(record);
  await expect(row).toBeHidden();
});

test('what is typed to search one tab searches no other', async ({ app, page, crm }) => {
  const [payment] = await crm.rows('payments');
  const invoices = await crm.rows('invoices');
  // Going from a payment to its invoice finds a customer who has rows in both tabs.
  const { clientid } = invoices.find(({ id }) => id === payment!['invoiceid'])!;
  const field = page.getByRole('searchbox');
  await app.start(`/admin/customers/view/${clientid}`);
  // Payments comes first and Invoices last, so the invoices are open when the typing begins.
  for (const tab of ['Payments', 'Invoices']) {
    await app.showTab(tab);
    await app.button('Search').click();
    await expect(field).toBeVisible();
  }
  // Both at once, as a busy machine would take longer than the pause after which a search begins.
  await page.getByRole('tab', { name: 'Payments' }).evaluate((tab: HTMLElement) => {
    const field = document.querySelector<HTMLInputElement>('ion-searchbar input')!;
    field.value = 'nobody';
    field.dispatchEvent(new InputEvent('input', { bubbles: true }));
    // Leaves for the payments within the same call, before the pause is over that a search waits
    // for.
    tab.click();
  });
  await expect(field).toHaveValue('');
  // Sorting makes the payments ask again. A term that had strayed into this tab would go along
  // with that request.
  await app.button('Sort').click();
  await page.getByRole('button', { name: 'Ascending' }).first().click();
  await expect(app.row('').first()).toBeVisible();
  // The second request has to be out before the log is searched, or finding no 'nobody' there
  // would prove nothing.
  await expect.poll(async () => (await crm.requests('payments/search')).length).toBe(2);
  expect(await crm.requests('search=nobody')).toEqual([]);
});

test("an invoice's payments stay in sight while they are sorted", async ({ app, page, crm }) => {
  const [payment] = await crm.rows('payments');
  await app.start(`/admin/invoices/view/${payment!['invoiceid']}`);
  await app.showTab('Payments');
  await app.button('Sort').click();
  // Set with the choices already open, so the opening of the tab is answered as usual and the
  // sorting is held.
  const answer = await crm.hold('payments/search');
  await page.getByRole('button', { name: 'Ascending' }).first().click();
  await answer.arrived;
  const tab = page.getByRole('tab', { name: 'Payments' });
  // While the sorted rows are awaited, the tab must stay and the user must not be moved to
  // another.
  await expect(tab).toHaveAttribute('aria-selected', 'true');
  await app.receive(answer);
  await expect(app.row(String(payment!['id']))).toBeVisible();
  // The first request belongs to the opening of the tab and is skipped. The second must carry the
  // order, encoded as it stands in the address.
  const [, sorted] = await crm.requests('payments/search');
  expect(sorted!.path).toContain(encodeURIComponent('"order":"asc"'));
});
