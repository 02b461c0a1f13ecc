/*
 * Plays through the home screen and what opens from it: figures, to-dos, notifications and the
 * assistant. A test prepares one or two installations of the CRM, signs somebody in, acts through
 * the page and then compares the screen with what the CRM holds or was asked. Answers can be
 * replaced, refused, delayed or held back, and the network can go away, which shows what the app
 * keeps and what it fetches anew. Such troubles have to be set before the action that sends the
 * request. Many tests end on a second person or installation, where nothing of the first may show.
 */
import type { Page } from '@playwright/test';
import type { App } from './support/app.ts';
import type { Crm } from './support/crm.ts';
import { expect, maren, test, tobias } from './support/test.ts';

/**
 * A string matches part of the accessible name, so the first words of a to-do are enough to find
 * it.
 */
const todo = (page: Page, text: string | RegExp) => page.getByRole('checkbox', { name: text });

/**
 * The flag goes through Number, so '0' counts as unread and '1' as read. A row without the flag
 * gives NaN and counts as unread too.
 */
const unreadOf = async (crm: Crm, { staffid }: { staffid: string }) =>
  (await crm.rows('notifications')).filter(
    (row) => row['touserid'] === staffid && !Number(row['isread']),
  );

test('a morning', async ({ app, page, crm, otherCrm, network }) => {
  // Counted from the CRM's own rows, so the expectation follows the demo data. Tasks of status 5
  // are left out, as the ring counts what is not completed.
  const open = (await crm.rows('tasks')).filter(({ status }) => status !== '5').length;
  const openTasks = page.locator('app-ring-card', { hasText: 'Not Completed' });
  // No real count comes near 9999, so this number on the screen proves that the planted answer is
  // showing. It is given once, and later requests get the true figures.
  const yesterday = { tasks: { total_not_finished_tasks: 9999 }, todo: [], todos_finished: [] };
  await crm.trouble({ on: 'v2/dashboard', json: yesterday, times: 1 });
  await app.remember(otherCrm, tobias);
  await app.startAs(maren, crm);
  await expect(openTasks).toContainText('9999');

  await network.goAway();
  await app.start();
  // The CRM cannot be reached now, so 9999 can come only from what the app kept of its last start.
  await expect(openTasks).toContainText('9999');
  await expect(app.toast(/offline|No internet connection/)).toBeVisible();
  await network.comeBack();
  // Nothing is tapped or restarted here: the return of the network alone has to bring the true
  // count.
  await expect(openTasks).toContainText(`${open} of`);

  const news = (await crm.rows('notifications')).find(
    ({ touserid, link }) => touserid === maren.staffid && link?.startsWith('invoices/'),
  )!;
  // The slash before the id keeps invoice 1 from matching a link that ends in 11.
  const invoice = (await crm.rows('invoices')).find(({ id }) => news['link'].endsWith(`/${id}`))!;
  await app.page.getByRole('button', { name: 'Notifications' }).click();
  await app.row(invoice['invoice_number']).first().click();
  await expect(page).toHaveURL(`/admin/invoices/view/${invoice['id']}`);
  await expect(page.locator('app-view').getByText(invoice['invoice_number']).first()).toBeVisible();
  // Once back leads from the invoice to the notifications, once more to the dashboard with its
  // to-dos.
  await page.goBack();
  await page.goBack();

  await todo(page, 'Call the joiner').click();
  await expect(todo(page, 'Call the joiner')).toBeChecked();

  await crm.trouble({ on: 'assistant/chat', delay: 100 });
  await app.button('TAV AI Bot').click();
  await page.getByRole('textbox').fill('Which invoices are overdue?');
  await app.button('Send').click();
  await expect(page.getByText(/\d+ invoices are overdue/)).toBeVisible();
  await app.button('Close').click();

  await app.switchInstallation();
  await app.isAtDashboardOf(tobias);
  // Both installations have a to-do of this name, and the tick set in the first must not show in
  // the second.
  await expect(todo(page, 'Call the joiner')).not.toBeChecked();
});

test('figures that could not be read come with the network', async ({
  app,
  page,
  crm,
  otherCrm,
  network,
}) => {
  const figures = page.locator('app-ring-card', { hasText: 'Converted Leads' });
  await app.remember(otherCrm, tobias);
  await app.startAs(maren, crm);
  // Waits for real figures of the first installation, so that there is something which could
  // wrongly stay on the screen after the switch.
  await expect(figures).toContainText(/[1-9]/);
  await network.goAway();
  await app.switchInstallation();
  await app.isAtDashboardOf(tobias);
  // The second installation has not been opened before, so nothing of it is kept. Zeros have to
  // stand there, not the figures of the first.
  await expect(figures).toContainText('0 of 0');
  await network.comeBack();
  await expect(figures).toContainText(/[1-9]/);
});

test('what customers owe is told in the currency that somebody chooses', async ({
  app,
  page,
  crm,
}) => {
  await app.startAs(maren, crm);
  // The button is labelled with the currency in use, so it opens the choice under one name and is
  // found under the other afterwards.
  await app.button('$ USD').click();
  await app.button('€ EUR').click();
  await expect(app.button('€ EUR')).toBeVisible();
  await expect(page.locator('app-tiles').first()).toContainText('€');
});

test('another installation finds nothing of the one before', async ({
  app,
  page,
  crm,
  otherCrm,
  phone,
}) => {
  // The id is 1 on purpose: the joiner has the same id in the first installation, so a deletion
  // sent to the wrong place would hit a real to-do.
  const cat = { todo: [{ todoid: '1', description: 'Feed the cat' }] };
  await otherCrm.trouble({ on: 'v2/dashboard', json: cat, times: 1 });
  // After the one answer with the cat the dashboard stays silent, so on the second visit the cat
  // has to come from what the app kept.
  await otherCrm.trouble({ on: 'v2/dashboard', silence: true });
  await app.remember(otherCrm, tobias);
  await app.startAs(maren, crm);
  await app.switchInstallation();
  await expect(todo(page, 'Feed the cat')).toBeVisible();

  // A question that was asked there is not answered here, where the number means another to-do.
  await app.chooseBehind(app.row('Feed the cat'), 'Delete');
  // The tap names the first installation, so the app changes over while the question about the cat
  // is still open.
  await phone.tapNotification({ action_url: 'dashboard', identifier: crm.name });
  await expect(app.row('Call the joiner')).toBeVisible();
  await expect(page.getByRole('alertdialog')).toHaveCount(0);

  await app.switchInstallation();
  await expect(todo(page, 'Feed the cat')).toBeVisible();
  await expect(todo(page, 'Call the joiner')).toBeHidden();
  expect(await crm.requests('v1/todo')).toEqual([]);
});

test.describe('the to-dos', () => {
  test.beforeEach(({ app, crm }) => app.startAs(maren, crm));

  test('are written, with their line breaks', async ({ app, page, crm }) => {
    await app.button('ADD').click();
    await page.getByLabel('Description').fill('Buy coffee\nand milk');
    await app.button('Save').click();
    // The line break is matched as a space in the row, while the form further down must give it
    // back unchanged.
    const row = app.row('Buy coffee and milk');
    await expect(row).toBeVisible();
    const asked = await crm.requests('v2/dashboard');
    await app.chooseBehind(row, 'Edit');
    await expect(page.getByLabel('Description')).toHaveValue('Buy coffee\nand milk');
    // The to-dos have just been read, so opening the form sends no further request. The next test
    // moves the clock on to get the opposite.
    expect(await crm.requests('v2/dashboard')).toHaveLength(asked.length);
    await page.getByLabel('Description').fill('Buy tea');
    await app.button('Update').click();
    await expect(app.row('Buy tea')).toBeVisible();
  });

  test('are edited as they were left elsewhere, or as they are known', async ({
    app,
    page,
    crm,
  }) => {
    const description = page.getByLabel('Description');
    const edit = async (text: string) => {
      // A minute is added to the page's own clock, so that what the app knows is old enough to be
      // read again before the form opens. Without it the form would show the known text straight
      // away.
      const now = await page.evaluate(() => Date.now());
      await page.clock.setSystemTime(now + 60_000);
      await app.chooseBehind(app.row(text), 'Edit');
    };
    await expect(todo(page, 'Call the joiner')).toBeVisible();
    await crm.change('todos', '1', { description: 'Call the glazier' });
    // The row still has the old text, so it is found by that, and the form must come up with the
    // new one.
    await edit('Call the joiner');
    await expect(description).toHaveValue('Call the glazier');
    await app.button('Close').click();

    await crm.does(maren, 'DELETE', 'todo/1');
    // Reading again shows that the to-do is gone, so its row disappears.
    await edit('Call the glazier');
    await expect(app.row('Call the glazier')).toBeHidden();

    // On a weak network nobody waits for long.
    const figures = await crm.hold('v2/dashboard');
    // The dashboard is held back until release, so the form has to open with the known text while
    // the request is still out.
    await edit('Book the stand');
    await expect(description).toHaveValue('Book the stand for the spring fair');
    await app.button('Close').click();
    await figures.release();

    await crm.trouble({ on: 'v2/dashboard', status: 500, times: 1 });
    await edit('Book the stand');
    await expect(description).toHaveValue('Book the stand for the spring fair');
    // A failed reading does not keep the form from opening, and it is reported once, not twice.
    await expect(app.toast(/Internal Server Error/)).toHaveCount(1);
  });

  test('change only when the CRM agrees', async ({ app, page, crm }) => {
    const joiner = todo(page, 'Call the joiner');
    const fair = todo(page, 'Book the stand');
    // Every trouble in this test lasts for one request, so the same click succeeds as soon as the
    // failures are used up.
    await crm.trouble({ on: 'change_todo_status', refusal: 'Not today', times: 1 });
    await joiner.click();
    await expect(app.toast('Not today')).toBeVisible();
    // An answer of null brings no message of its own, so the app has to fall back on a general
    // one.
    await crm.trouble({ on: 'change_todo_status', json: null, times: 1 });
    await joiner.click();
    await expect(app.toast('An unknown error occurred')).toBeVisible();
    await joiner.click();
    await expect(joiner).toBeChecked();
    await joiner.click();
    await expect(joiner).not.toBeChecked();

    const row = app.row('Call the joiner');
    // Cancel must leave the row where it is, since the next two deletions need it. Without a
    // second argument deleteRow confirms.
    await app.deleteRow(row, 'Cancel');
    await crm.trouble({ on: 'v1/todo', refusal: 'Keep it', times: 1 });
    await app.deleteRow(row);
    await expect(app.toast('Keep it')).toBeVisible();
    await app.deleteRow(row);
    await expect(joiner).toBeHidden();
    await expect(fair).toBeVisible();
  });

  test('do not come back once they are deleted', async ({ app, page, crm, network }) => {
    const joiner = todo(page, 'Call the joiner');
    const fair = todo(page, 'Book the stand');
    // The list as it was before the deletion, reduced to the joiner. It lacks the stand, so the
    // screen tells whether this late answer was taken over.
    const before = { todo: [{ todoid: '1', description: 'Call the joiner' }] };
    await expect(joiner).toBeVisible();
    const figures = await crm.hold('v2/dashboard', { json: before });
    // The answer to something else got lost, so the dashboard looks what is there.
    await page.evaluate(() => dispatchEvent(new Event('admin:answer_lost')));
    // The request must be on its way before the deletion starts. Otherwise its answer would not be
    // out of date, and the test would prove nothing.
    await figures.arrived;
    await app.deleteRow(app.row('Call the joiner'));
    await expect(joiner).toBeHidden();
    await app.receive(figures);
    // The late answer has the joiner and not the stand. The screen must show the reverse, so the
    // answer may not replace what is there.
    await expect(fair).toBeVisible();
    await expect(joiner).toBeHidden();

    await app.deleteRow(app.row('Book the stand'));
    await expect(fair).toBeHidden();
    await network.goAway();
    await app.start();
    // Another to-do has to show first, or the missing stand could simply mean that the list is not
    // drawn yet.
    await expect(todo(page, 'Go through')).toBeVisible();
    await expect(fair).toBeHidden();
  });
});

test.describe('the notifications', () => {
  test.beforeEach(async ({ app, crm, phone }) => {
    // The phone starts out with its mark for news set, so that a later test can tell whether it
    // was taken away or left.
    phone.hasNews = true;
    await app.startAs(maren, crm);
    await app.page.getByRole('button', { name: 'Notifications' }).click();
  });

  test('count as read, or as unread again, when the CRM has taken it in', async ({
    app,
    page,
    crm,
  }) => {
    // Taken before anything is tapped. Reading one must make the list one shorter, and undoing it
    // must bring back exactly these rows.
    const unread = await unreadOf(crm, maren);
    await crm.trouble({ on: 'mark_as/', refusal: 'Read it first', times: 1 });
    const row = page.locator('app-notifications app-swipe-row').first();
    await app.chooseBehind(row, 'Read');
    await expect(app.toast('Read it first')).toBeVisible();
    await expect(row.getByRole('img', { name: 'Unread' })).toBeVisible();
    await app.chooseBehind(row, 'Read');
    // Without exact, Read would also match Unread, as names are compared by part and without
    // regard to case.
    await expect(row.getByRole('img', { name: 'Read', exact: true })).toBeVisible();
    expect(await unreadOf(crm, maren)).toHaveLength(unread.length - 1);
    await app.chooseBehind(row, 'Unread');
    await expect(row.getByRole('img', { name: 'Unread' })).toBeVisible();
    expect(await unreadOf(crm, maren)).toEqual(unread);
  });

  test('go on with the older ones', async ({ page, crm }) => {
    const texts = page.locator('app-notifications app-swipe-row .text');
    // The CRM sends the texts with bold tags and an escaped ampersand, while the screen shows
    // plain text, so both are resolved before comparing.
    const own = (await crm.rows('notifications'))
      .filter(({ touserid }) => touserid === maren.staffid)
      .map(({ text }) => text.replace(/<\/?b>/g, '').replaceAll('&amp;', '&'));
    await expect(texts).toHaveText(own.slice(0, 15));
    // Reaching the end of the first 15 makes the app fetch the next 15, which have to follow in
    // the same order without gaps or repeats.
    await texts.last().scrollIntoViewIfNeeded();
    await expect(texts).toHaveText(own.slice(0, 30));
  });

  test('come back when they could not all be marked', async ({ app, page, crm, phone }) => {
    const rows = page.locator('app-notifications app-swipe-row');
    await expect(rows).toHaveCount(15);
    await crm.trouble({ on: 'mark_all_as_read', status: 500, times: 1 });
    await app.button('Mark all as read').click();
    await expect(app.toast(/Internal Server Error/)).toBeVisible();
    await expect(rows).toHaveCount(15);
    // As long as the CRM has not agreed, the mark on the phone must stay, because there still are
    // unread notifications.
    expect(phone.hasNews).toBe(true);
    await app.button('Mark all as read').click();
    await expect(page.getByRole('img', { name: 'Unread' })).toHaveCount(0);
    // The screen may be ahead of the CRM and the phone, so both are asked repeatedly until they
    // have caught up.
    await expect.poll(() => unreadOf(crm, maren)).toEqual([]);
    await expect.poll(() => phone.hasNews).toBe(false);
  });

  test('lead to the dashboard when they speak of nothing', async ({ app, page, crm }) => {
    const [news] = await crm.rows('notifications');
    // The list gets this one notification, so the locator below matches a single row. A click on
    // several would be an error.
    await crm.trouble({ on: 'v1/notifications', json: [{ ...news, link: '' }] });
    await app.start('/admin/notifications');
    await page.locator('app-notifications app-swipe-row').click();
    await app.isAtDashboardOf(maren);
  });

  test('stay when they speak of a screen that the app lacks', async ({ app, page, crm }) => {
    const [news] = await crm.rows('notifications');
    await crm.trouble({ on: 'v1/notifications', json: [{ ...news, link: 'unheard-of/7' }] });
    await app.start('/admin/notifications');
    await page.locator('app-notifications app-swipe-row').click();
    await expect(page).toHaveURL('/admin/notifications');
    await app.isAt('Notifications');
  });
});

/** Leaves the assistant while it is thinking. */
async function askAndClose(app: App, crm: Crm) {
  // The answer is held before the question is asked and returned still unreleased. The caller
  // decides when it comes in, or whether it does.
  const answer = await crm.hold('assistant/chat');
  await app.button('TAV AI Bot').click();
  await app.page.getByRole('textbox').fill('Who owes us the most?');
  await app.button('Send').click();
  // Closing before the question has left the app would test something else, so this waits until
  // the CRM has it.
  await answer.arrived;
  await app.button('Close').click();
  return answer;
}

test.describe('the assistant', () => {
  test('hears of one installation only', async ({ app, page, crm, otherCrm }) => {
    await crm.changeSettings({ secret_key: 'first secret' });
    // The settings of the second installation do not arrive, so a key left over from the first
    // would turn up in what ask returns.
    await otherCrm.trouble({ on: 'common/settings', silence: true });
    await app.remember(otherCrm, tobias);
    await app.startAs(maren, crm);

    // Sends a question and gives back the user data that went along with it. The wait for the
    // request starts together with the click, as a request that is already gone would be missed.
    const ask = async () => {
      await app.button('TAV AI Bot').click();
      await page.getByRole('textbox').fill('Hello');
      const [request] = await Promise.all([
        page.waitForRequest('**/assistant/chat'),
        app.button('Send').click(),
      ]);
      await app.button('Close').click();
      return request.postDataJSON().userData;
    };
    expect(await ask()).toMatchObject({
      name: 'Maren',
      site_url: `${crm.address}/`,
      api_url: `${crm.address}/tav_ai_chatbot/`,
      secret_key: 'first secret',
    });
    await app.switchInstallation();
    await app.isAtDashboardOf(tobias);
    expect(await ask()).toMatchObject({ name: 'Tobias', secret_key: '' });
  });

  test('answers, though somebody has closed it meanwhile', async ({ app, page, crm }) => {
    await app.startAs(maren, crm);
    const answer = await askAndClose(app, crm);
    await app.button('TAV AI Bot').click();
    // The question is there again although its answer is still out, and the answer then has to
    // reach the reopened screen.
    await expect(page.getByText('Who owes us the most?')).toBeVisible();
    await answer.release();
    await expect(page.getByText('in each currency')).toBeVisible();
  });

  test('keeps a question that is still being typed', async ({ app, page, crm, phone }) => {
    // As wide as a tablet, where something shows beside the assistant.
    await page.setViewportSize({ width: 900, height: 800 });
    await app.showTransitions();
    await app.startAs(maren, crm);
    await app.button('TAV AI Bot').click();
    const question = page.getByRole('textbox');
    await question.click();
    await question.fill('Who owes us the most?');
    // No finger gets from the last letter to the screen beside it before the app has drawn that.
    await page.locator('.unsaved').waitFor();
    // The corner lies outside the assistant, so this is the tap on the screen beside it, which
    // must not cost the typed question.
    await page.mouse.click(5, 5);
    const { id } = (await crm.rows('invoices'))[0]!;
    // The invoice behind the notification is refused with 401, which leads to the sign-in. The
    // question has to outlast that detour as well.
    const refusal = await crm.hold(`invoices/${id}`, { status: 401 });
    const action_url = `invoices/invoice/${id}`;
    await phone.tapNotification({ domain: crm.address, identifier: crm.name, action_url });
    await refusal.release();
    await app.signIn(maren);
    await app.onTop(app.button('Back')).click();
    await expect(question).toHaveValue('Who owes us the most?');
    await app.button('Send').click();
    await expect(page.getByText('in each currency')).toBeVisible();
  });

  test('remembers, for whoever is signed in', async ({ app, page, crm, phone }) => {
    await crm.trouble({ on: 'assistant/chat', delay: 0 });
    await app.remember(crm, maren);
    await app.start('/chat');
    await page.getByRole('textbox').fill('Who owes us the most?');
    await app.button('Send').click();
    await expect(page.getByText('in each currency')).toBeVisible();
    await app.start('/chat');
    await expect(page.getByText('Who owes us the most?')).toBeVisible();
    // The greeting belongs to the kept conversation, so a second start must not add another one.
    await expect(page.getByText('Hi Maren')).toHaveCount(1);
    // The text breaks off in the middle of the JSON and cannot be parsed, and the assistant must
    // open all the same. The function runs inside the page, so the key is handed over as an
    // argument.
    const damage = (key: string) => localStorage.setItem(key, '{"thread_id":');
    await page.evaluate(damage, `CapacitorStorage.${crm.name}thread-data`);
    await app.start('/chat');
    await expect(page.getByRole('textbox')).toBeVisible();

    // Without its secrets the phone has nobody signed in, though the conversation was kept on it.
    // Neither the old question nor the text field may show then.
    phone.secrets.clear();
    const asked: string[] = [];
    page.on('request', (request) => asked.push(request.url()));
    await app.start('/chat');
    // The heading proves that the screen is drawn, without which the two checks for hidden things
    // would pass too early.
    await expect(page.getByRole('heading', { name: 'TAV AI Bot' })).toBeVisible();
    await expect(page.getByText('Who owes us the most?')).toBeHidden();
    await expect(page.getByRole('textbox')).toBeHidden();
    expect(asked.filter((url) => url.includes('/assistant/'))).toEqual([]);
  });

  // With 500 the first start of the assistant fails, so the first person asks without a
  // conversation having begun. The second must get one of their own either way.
  for (const [begun, status] of Object.entries({ 'a conversation': 200, none: 500 })) {
    test(`tells nobody what a colleague asked on the same phone: it had begun ${begun}`, async ({
      app,
      page,
      crm,
      phone,
    }) => {
      await page.route(
        '**/assistant/start',
        (route) => (status === 200 ? route.continue() : route.fulfill({ status })),
        { times: 1 },
      );
      await crm.trouble({ on: 'assistant/chat', delay: 0 });
      // Asks, waits for the answer and returns the id of the conversation that the question was
      // sent with.
      const threadOf = async (question: string) => {
        await page.getByRole('textbox').fill(question);
        const [request] = await Promise.all([
          page.waitForRequest('**/assistant/chat'),
          app.button('Send').click(),
        ]);
        await expect(page.getByText('in each currency')).toBeVisible();
        return request.postDataJSON().thread_id;
      };
      await app.remember(crm, maren);
      await app.start('/chat');
      const first = await threadOf('Who owes us the most?');

      phone.secrets.clear();
      await app.remember(crm, tobias);
      await Promise.all([page.waitForResponse('**/assistant/start'), app.start('/chat')]);
      await expect(page.getByText('Hi Tobias')).toBeVisible();
      await expect(page.getByText('Who owes us the most?')).toBeHidden();
      // The same id would carry on the colleague's conversation, even if the screen looked empty.
      expect(await threadOf('And who owes us the least?')).not.toBe(first);
    });
  }

  for (const ending of ['signed out', 'whose sign-in has expired']) {
    test(`tells nobody at another company what somebody asked ${ending}`, async ({
      app,
      page,
      crm,
      otherCrm,
      phone,
    }) => {
      await crm.trouble({ on: 'assistant/chat', delay: 0 });
      // The address is remembered without a person, so choosing it later leads to the sign-in.
      await app.remember(otherCrm);
      await app.startAs(maren, crm);
      await app.button('TAV AI Bot').click();
      await page.getByRole('textbox').fill('Who owes us the most?');
      await app.button('Send').click();
      await expect(page.getByText('in each currency')).toBeVisible();
      await app.button('Close').click();
      if (ending === 'signed out') {
        await app.chooseInMenu('Log out');
        await app.button('Yes').click();
        await app.isAtSignIn();
        // The conversation must also be gone from the phone's database, not just from the screen.
        // The query is repeated, as the rows may be removed a little after the sign-in shows.
        const kept = phone.databases.get('mychatdb')!.prepare('SELECT * FROM chats');
        await expect.poll(() => kept.all()).toEqual([]);
      } else {
        // The menu asks for what is new as it opens.
        await crm.expire(maren);
        await app.openMenu();
      }
      await app.link('Manage Accounts').click();
      await app.row(otherCrm.address).click();
      await app.signIn(tobias);
      await app.isAtDashboardOf(tobias);
      await app.button('TAV AI Bot').click();
      // The greeting comes first to make sure that the conversation is drawn before the old
      // question is looked for.
      await expect(page.getByText('Hi Tobias')).toBeVisible();
      await expect(page.getByText('Who owes us the most?')).toHaveCount(0);
    });
  }

  test('tells nobody what a colleague asked who has just signed out', async ({
    app,
    page,
    crm,
    phone,
  }) => {
    await app.startAs(maren, crm);
    // The answer stays out while one person leaves and another signs in, and comes in at the very
    // end.
    const answer = await askAndClose(app, crm);
    await app.chooseInMenu('Log out');
    await app.button('Yes').click();
    await app.signIn(tobias);
    await app.isAtDashboardOf(tobias);

    // The phone no longer lets anybody write there.
    phone.databases.get('mychatdb')!.exec('DROP TABLE chats');
    await app.button('TAV AI Bot').click();
    await expect(page.getByText('Hi Tobias')).toBeVisible();
    await expect(page.getByText('Who owes us the most?')).toBeHidden();
    // The late answer belongs to the colleague who left, so it must not appear in the conversation
    // that is open now.
    await app.receive(answer);
    await expect(page.getByText('in each currency')).toBeHidden();
  });
});
