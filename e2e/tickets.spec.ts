/*
 * Takes tickets through their life in the app: opened, answered, closed, handed on, filtered, and
 * reached from a customer or a project. The tests act through the screens, then compare what these
 * show with the rows the demo CRM stores and the requests it received. Where a failure matters,
 * they make the CRM refuse or take the network away first, and expect the open form to carry on
 * afterwards. The last tests look at the edges: foreign markup, a hasty second tap, memory and old
 * drafts.
 */
import type { Locator } from '@playwright/test';
import type { Row } from '../demo-crm/installation.ts';
import type { App } from './support/app.ts';
import type { Crm } from './support/crm.ts';
import { expect, jonas, maren, priya, test, tobias } from './support/test.ts';

/**
 * Asks the CRM anew at each call, so the same condition used after a change gives the row as it is
 * stored by then. The first match wins. With no match the result is undefined in spite of its
 * type, and the test stops at the first field it reads.
 */
const ticket = async (crm: Crm, fits: (row: Row) => unknown): Promise<Row> =>
  (await crm.rows('tickets')).find(fits)!;
/**
 * Ids are text in these rows, so having no contact is the string '0', which would count as true if
 * it were tested by itself.
 */
const isOfContact = ({ contactid }: Row) => contactid !== '0';

/**
 * The bytes are all zero, so this is a picture by name and type only. The size is what a test
 * varies.
 */
const picture = (name: string, size = 9) => ({
  name,
  mimeType: 'image/png',
  buffer: Buffer.alloc(size),
});

/** Into the frame of the text editor. */
async function write(app: App, text: string): Promise<void> {
  await app.writing.fill(text);
}

test('a ticket is opened for a contact, answered and closed', async ({ app, page, crm }) => {
  // Customer 3 is fixed here because the stored ticket is compared with `userid: '3'` further
  // down.
  const [contact] = (await crm.rows('contacts')).filter(({ userid }) => userid === '3');
  const name = `${contact!['firstname']} ${contact!['lastname']}`;
  await app.startAs(maren, crm);
  await app.chooseInMenu('Tickets');
  await app.button('New Ticket').click();
  await page.getByLabel('Subject').fill('The counter wobbles');
  await app.pick('* Contact', contact!['email']);
  await expect(page.getByRole('button', { name: '* Contact' })).toContainText(name);
  await expect(page.getByLabel('Email Address')).toHaveValue(contact!['email']);
  await expect(page.getByLabel('Email Address')).toBeDisabled();
  await app.pick('Departments', 'Support');
  await page.getByLabel('CC', { exact: true }).pressSequentially('a@north.example, b');
  await expect(app.button('Save')).toBeDisabled();
  await page.getByLabel('CC', { exact: true }).pressSequentially('@north.example');
  await write(app, 'Since Monday.');
  const files = page.locator('input[type=file]');
  // 2 × 1,048,576 + 1 = 2,097,153 bytes: the second picture is a single byte over the limit.
  await files.setInputFiles([picture('Leg.png'), picture('Top.png', 2_097_153)]);
  await expect(app.toast('Top.png file size must be less than or equal to 2MB.')).toBeVisible();
  await files.setInputFiles([picture('Leg.png')]);
  // Only the first attempt is refused. The second tap on "Save" comes without filling in anything
  // again, so it succeeds only if the form has kept its fields and its file.
  await crm.trouble({ on: 'v1/tickets', method: 'POST', refusal: 'We are closed.', times: 1 });
  await app.button('Save').click();
  await expect(app.toast('We are closed.')).toBeVisible();
  await app.button('Save').click();
  await app.isAt('The counter wobbles');
  const thread = page.locator('app-ticket-thread article');
  await expect(thread).toContainText(['Since Monday.']);
  await expect(app.button('Leg.png')).toBeVisible();
  const written = await ticket(crm, ({ subject }) => subject === 'The counter wobbles');
  // Priority and assignee were never picked in this test: they are what a new ticket gets when the
  // form is left alone. The name is null because the contact supplies it.
  expect(written).toMatchObject({
    contactid: contact!['id'],
    userid: '3',
    department: '2',
    priority: '2',
    assigned: maren.staffid,
    cc: 'a@north.example, b@north.example',
    name: null,
  });

  await app.button('Add Reply').click();
  await crm.trouble({ on: 'add_reply', refusal: 'The mailbox is full.', times: 1 });
  await write(app, 'We come tomorrow.');
  await page
    .locator('input[type=file]')
    .last()
    .setInputFiles([picture('Way.png')]);
  await app.pick('Status Open', 'Answered');
  await app.button('Save').click();
  await expect(app.toast('The mailbox is full.')).toBeVisible();
  await app.button('Save').click();
  await expect(thread).toContainText(['Since Monday.', 'We come tomorrow.']);
  await expect(thread.last().getByRole('button', { name: 'Way.png' })).toBeVisible();
  await expect(page.locator('.plate')).toContainText('Answered');
  // Both attempts are compared, the refused one and the repeated one. The list is exact, so a part
  // that is lost, added or moved on the second try fails, the attachment included.
  const replies = await crm.requests('add_reply');
  expect(replies.map(({ parts }) => parts.map((part) => part.name))).toEqual(
    // A contact's ticket has no address of its own.
    Array(2).fill(['message', 'cc', 'ticketid', 'status', 'attachments[0]']),
  );

  await crm.trouble({ on: 'mark_action_status', refusal: 'Not before noon.', times: 1 });
  await app.button('Status').click();
  await expect(app.button('Closed')).toBeVisible();
  // The reply has set the ticket to "Answered", and the status it already has is not offered
  // again.
  await expect(app.button('Answered')).toBeHidden();
  await app.button('Closed').click();
  await expect(app.toast('Not before noon.')).toBeVisible();
  await app.button('Status').click();
  await app.button('Closed').click();
  await expect(page.locator('.plate')).toContainText('Closed');
  await app.button('Back').click();
  // The list was opened before the ticket existed, so its row has to follow what happened on the
  // screens above it.
  await expect(app.row('The counter wobbles')).toContainText('Closed');
});

test('a ticket changes hands between a contact and somebody else', async ({ app, page, crm }) => {
  // Priority '2' is what an untouched new ticket gets, as the first test shows. A ticket with
  // another one reveals a form that falls back to that value instead of keeping what was stored.
  const old = await ticket(crm, (row) => isOfContact(row) && row['priority'] !== '2');
  const stored = () => ticket(crm, ({ ticketid }) => ticketid === old['ticketid']);
  await app.remember(crm, maren);
  await app.start(`/admin/tickets/view/${old['ticketid']}`);

  // What is chosen from lists that don't come stays as it was.
  for (const list of [
    'departments',
    'priorities',
    'services',
    'staffs/search',
    'contacts/search',
  ]) {
    await crm.trouble({ on: list, status: 500 });
  }
  await app.button('Edit Ticket').click();
  await page.getByLabel('Subject').fill('Another subject');
  await app.button('Update').click();
  await app.isAt('Another subject');
  const custom_fields = expect.anything();
  // The whole row is compared, so a field that was emptied because its list failed to load shows
  // up here. Custom fields may come back in another shape and need only be there.
  expect(await stored()).toEqual({ ...old, subject: 'Another subject', custom_fields });
  // The lists have to answer again from here on, since a contact is picked later in this test.
  await crm.calm();

  await app.button('Edit Ticket').click();
  const contact = page.getByRole('button', { name: '* Contact' });
  const name = await page.getByLabel('Name').inputValue();
  await app.button('Ticket without contact').click();
  await page.getByLabel('Email Address').fill('ada@quill.example');
  await page.getByLabel('Name').fill('Ada Quill');
  // Switching back and forth must lose neither side: the contact is still chosen here, and after
  // the next switch "Ada Quill" is saved without being typed again.
  await app.button('Ticket to contact').click();
  await expect(contact).toContainText(name);
  await app.button('Ticket without contact').click();
  await app.button('Update').click();
  await app.isAt('Another subject');
  expect(await stored()).toMatchObject({
    contactid: '0',
    name: 'Ada Quill',
    email: 'ada@quill.example',
    priority: old['priority'],
    assigned: old['assigned'],
    message: old['message'],
  });
  // The requests stand in the order they were sent: the first was saved with a contact, the second
  // without one. Each may carry only the fields of its own kind, and the CRM still stores contact
  // '0' for the second.
  const changes = await crm.requests(`v1/tickets/${old['ticketid']}`, 'PUT');
  expect(changes[0]!.values).not.toHaveProperty('email');
  expect(changes[1]!.values).not.toHaveProperty('contactid');

  // A reply goes to the address that the ticket has, and an emptied one travels empty.
  await app.button('Add Reply').click();
  await expect(page.getByLabel('To', { exact: true })).toHaveValue('ada@quill.example');
  await page.getByLabel('To', { exact: true }).fill('');
  await write(app, 'Hello');
  await app.button('Save').click();
  await expect(page.locator('article').last()).toContainText('Hello');
  const [reply] = await crm.requests('add_reply');
  expect(reply!.values).toMatchObject({ email: '' });

  // With another contact it goes to their customer.
  const { id, userid, email } = (await crm.rows('contacts')).find(
    (row) => row['userid'] !== old['userid'] && row['userid'] !== row['id'],
  )!;
  await app.button('Edit Ticket').click();
  await app.button('Ticket to contact').click();
  await app.pick('* Contact', email);
  await app.button('Update').click();
  await app.isAt('Another subject');
  // The contact was looked up so that its customer is neither the ticket's former one nor has the
  // same number as the contact. Mixing up the two ids, or keeping the old customer, would
  // therefore fail.
  expect(await stored()).toMatchObject({ contactid: id, userid, name: null });
});

test('who hands a ticket on no longer finds it among her own', async ({ app, crm }) => {
  await app.startAs(priya, crm);
  await app.chooseInMenu('Tickets');
  const title = await app.row('#').first().locator('.row-title').textContent();
  // The title is read while the ticket is still in the list. The locator searches afresh at each
  // use, so it can later tell that the row has gone.
  const row = app.row(title!.trim());
  await app.chooseBehind(row, 'Edit');
  await app.pick('Assign ticket', tobias.name);
  await app.button('Update').click();
  // The ticket belongs to somebody else once it is saved, and a refusal is what she is expected to
  // see then.
  await expect(app.toast(/Forbidden/)).toBeVisible();
  await app.onTop(app.button('Back')).click();
  await app.isAt('Tickets');
  // Waits for some row first, because a list that is still loading has no rows at all and would
  // satisfy the count of zero too early.
  await expect(app.row('#').first()).toBeVisible();
  await expect(row).toHaveCount(0);
});

test('a status can be chosen when the network is back', async ({ app, crm, network }) => {
  await app.remember(crm, maren);
  await app.start('/admin/tickets/list');
  await app.row('Open').first().click();
  await network.goAway();
  await app.button('Add Reply').click();
  await expect(app.toast('No internet connection available.')).toBeVisible();
  await network.comeBack();
  // The reply form was opened while offline and is not opened again, so its statuses have to be
  // fetched after all when they are asked for.
  await app.pick('Status Open', 'Answered');
  await app.button('Back').last().click();
  await app.button('Back').click();
  await app.isAt('Tickets');

  // The same for the filters of the list: opened without a network, they must offer "On Hold" once
  // it is back.
  await network.goAway();
  await app.button('Filters').click();
  await expect(app.toast('No internet connection available.')).toBeVisible();
  await network.comeBack();
  await app.button('On Hold').click();
  await app.button('Show Results').click();
  await expect(app.row('').first()).toContainText('On Hold');
});

test('the opening message shows in either order, and without replies', async ({
  app,
  page,
  crm,
}) => {
  // Starting from a reply gives a ticket that has at least one. Without any, first and last would
  // be the same article, and the order would prove nothing.
  const [reply] = await crm.rows('ticket_replies');
  const { ticketid, message } = await ticket(crm, (row) => row['ticketid'] === reply!['ticketid']);
  // Drops the tags and keeps the first 20 characters, to compare markup with what is read on the
  // screen: "<p>Good morning</p>" becomes "Good morning".
  const text = (markup: string) => markup.replace(/<[^>]+>/g, '').slice(0, 20);
  const articles = page.locator('app-ticket-thread article');
  await app.remember(crm, maren);
  await app.start(`/admin/tickets/view/${ticketid}`);
  await expect(articles.first()).toContainText(text(message));
  await crm.changeSettings({ ticket_replies_order: 'desc' });
  await app.pullDown();
  await expect(articles.last()).toContainText(text(message));
  // This answer has no field for replies at all, not even an empty list, and the opening message
  // must still show as the only article.
  await crm.trouble({
    on: `v1/tickets/${ticketid}`,
    json: { ticketid, subject: 'Bare', message, admin: null },
  });
  await app.start(`/admin/tickets/view/${ticketid}`);
  await app.isAt('Bare');
  await expect(articles).toHaveCount(1);
  await expect(articles).toContainText(text(message));
});

test("a customer's markup runs nothing, neither in the thread nor in the editor", async ({
  app,
  page,
  crm,
}) => {
  const { ticketid, subject } = await ticket(crm, isOfContact);
  const message =
    '<p><b>It wobbles.</b><img src="data:," alt="Leg" onerror="top.hasRun = true"></p>';
  // Written straight to the CRM, past the app's own editor, so the markup reaches the thread as a
  // customer could have sent it.
  await crm.does(maren, 'PUT', `tickets/${ticketid}`, { message });
  /** Nobody knows when a picture gives up by itself, so it is made to. */
  const runsIn = async (text: Locator) => {
    // An `onerror` that has survived runs on this event. It sets its mark on `top`, so a run
    // inside the editor's frame is also seen from the page.
    await text.locator('img[alt=Leg]').dispatchEvent('error');
    return page.evaluate(() => 'hasRun' in globalThis);
  };
  await app.remember(crm, maren);
  await app.start(`/admin/tickets/view/${ticketid}`);
  await app.isAt(subject);
  const thread = page.locator('app-ticket-thread');
  // The message must be on the screen before the picture is tried, and its harmless markup must
  // have been kept.
  await expect(thread.locator('b').first()).toHaveText('It wobbles.');
  expect(await runsIn(thread)).toBe(false);
  // The content policy would hide that the sanitizer has gone.
  await expect(thread.locator('[onerror]')).toHaveCount(0);

  // The editor keeps markup as it came. Here there is nothing but the policy.
  await app.button('Edit Ticket').click();
  await expect(app.writing).toContainText('It wobbles.');
  expect(await runsIn(app.writing)).toBe(false);
});

test('who may only read tickets finds them by their status', async ({ app, page, crm }) => {
  const tickets = await crm.rows('tickets');
  await app.startAs(jonas, crm);
  await app.chooseInMenu('Tickets');
  await app.isAt('Tickets');
  expect(await app.behind(app.row('').first())).toEqual([]);
  await expect(app.button('New Ticket')).toBeHidden();
  await app.button('Filters').click();
  await app.button('On Hold').click();
  await app.button('Show Results').click();
  const waiting = tickets.filter(({ status }) => status === '4');
  // A page of the list holds 20 cards: of 27 waiting tickets 20 would show, of 5 all 5.
  await expect(page.locator('app-ticket-list-card')).toHaveCount(Math.min(20, waiting.length));
  // The recorded path has no host, and `URL` does not parse it without one. The base is only there
  // for that.
  const asked = (await crm.requests('tickets/search')).map(({ path }) =>
    new URL(path, 'http://x').searchParams.get('filters'),
  );
  // Exactly two searches: one without a filter as the list opens, one for status '4' after "Show
  // Results". Tapping "On Hold" alone must not search.
  expect(asked).toEqual(['{"status":[],"assigned":[]}', '{"status":["4"],"assigned":[]}']);
});

test('a ticket is changed over its customer, and over its project', async ({ app, page, crm }) => {
  // The ticket needs both a contact and a project, since it is looked for under its customer first
  // and under its project afterwards.
  const { userid, project_id, subject, ticketid } = await ticket(
    crm,
    (row) => isOfContact(row) && row['project_id'] !== '0',
  );
  await app.remember(crm, maren);
  await app.start(`/admin/customers/view/${userid}`);
  await page.getByRole('tab', { name: 'Tickets' }).click();
  await app.row(`#${ticketid} - ${subject}`).click();
  const over = page.locator('ion-modal');
  await expect(over.locator('app-ticket-thread article').first()).toBeVisible();
  await app.button('Edit Ticket').click();
  await expect(page.getByLabel('Subject')).toHaveValue(subject);
  await page.getByLabel('Subject').fill('Seen to');
  await app.button('Update').click();
  // The new subject has to reach the ticket in the modal and, once that is closed, the customer's
  // row beneath it.
  await expect(over.locator('ion-title')).toHaveText('Seen to');
  await over.getByRole('button', { name: 'Back' }).click();
  await expect(app.row(`#${ticketid} - Seen to`)).toBeVisible();

  await app.start(`/admin/projects/view/${project_id}`);
  await page.getByRole('tab', { name: 'Tickets' }).click();
  await expect(app.row(`#${ticketid} - Seen to`)).toBeVisible();
});

test('a second tap on "Add Reply" sends no empty one', async ({ app, page, crm }) => {
  await app.remember(crm, maren);
  const [ticket] = await crm.rows('tickets');
  await app.start(`/admin/tickets/view/${ticket!['ticketid']}`);
  await app.isAt(ticket!['subject']);
  // Deliberately not awaited here. The watch must run in the page before the tap, and it ends only
  // when the button appears, which takes that very tap: awaiting it at once would wait forever.
  const isMet = page.evaluate(async () => {
    let save: Element | null | undefined;
    // A button that is missing or has no height yet keeps the loop going, one look per frame, so
    // the style is read in the first frame that shows it.
    while (!save?.clientHeight) {
      await new Promise(requestAnimationFrame);
      save = document.querySelector('app-save-button ion-button');
    }
    return getComputedStyle(save).pointerEvents !== 'none';
  });
  await app.button('Add Reply').click();
  // False means that the button let taps through when it first appeared, so a second tap on the
  // same spot could not hit "Save".
  expect(await isMet).toBe(false);
  // A moment later it takes taps.
  await app.button('Save').click({ trial: true });
});

test('a text editor that was closed is not kept in memory', async ({ app, page, crm }) => {
  /** What the editor's own plugins leave behind holds the whole screen. */
  const isKept = () =>
    page.evaluate(() => {
      // The editor's library puts itself on the global object, where its type is unknown to the
      // test. Only the one method needed is declared.
      const { hugerte } = globalThis as unknown as {
        hugerte: { hasEventListeners(name: string): boolean };
      };
      return hugerte.hasEventListeners('BeforeUnload');
    });
  await app.remember(crm, maren);
  await app.start('/admin/tickets/create');
  await expect(app.writing).toBeEditable();
  // Seen to be true once, so that the false at the end means something. A check that could not
  // find the listeners would give false from the start.
  expect(await isKept()).toBe(true);
  await app.button('Back').click();
  await app.isAt('Tickets');
  // Polled, because the clearing up may finish later than the change of screens.
  await expect.poll(isKept).toBe(false);
});

test('drafts that nobody can restore any more are removed', async ({ app, page, crm }) => {
  const drafts = () =>
    page.evaluate(() => Object.keys(localStorage).filter((key) => key.includes('-/admin/')));
  // The app has to be open before the keys are written, since local storage belongs to the address
  // of the page.
  await app.startAs(maren, crm);
  await page.evaluate(() => {
    // Each task gets two keys, a text and the time it was stored: "old" lies 21 × 60,000 =
    // 1,260,000 ms back, "fresh" 300,000 ms. The limit is thus only pinned down to somewhere
    // between 5 and 21 minutes.
    for (const [task, age] of Object.entries({ old: 21, fresh: 5 })) {
      localStorage.setItem(`north-1-/admin/${task}-text-draft`, '<p>Sand the door</p>');
      localStorage.setItem(`north-1-/admin/${task}-text-time`, `${Date.now() - age * 60_000}`);
    }
  });
  await app.start('/admin/tickets/create');
  await expect(app.writing).toBeEditable();
  // The four keys must shrink to two after an editor has opened on another screen, which shows
  // that the clearing is not limited to that screen's own draft.
  await expect.poll(drafts).toHaveLength(2);
  // Sorted, because local storage promises no order of its keys. Text and time must stay or go
  // together.
  expect((await drafts()).sort()).toEqual([
    'north-1-/admin/fresh-text-draft',
    'north-1-/admin/fresh-text-time',
  ]);
});
