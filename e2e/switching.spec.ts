/*
 * Checks what becomes of open screens, unsent text and late answers when the app goes on from one
 * company to another, by the menu or by a tapped notification. The tests put data straight into
 * the installations, have the app remember its sign-ins, and only then start it. Many hold back an
 * answer, or trouble it, so that the change falls at a known moment; the hold has to be set before
 * the step that causes the request. Afterwards they compare the screen with the stored rows and
 * with the requests that the companies have logged, which shows where something went as well as
 * what was displayed.
 */
import type { Row } from '../demo-crm/installation.ts';
import { goOn } from './support/app.ts';
import type { Crm, Person } from './support/crm.ts';
import { expect, maren, test, tobias } from './support/test.ts';

/**
 * Both installations share one origin, so `domain` has to be the full address with the
 * installation's name in it. `action_url` is handed on as given: a path such as
 * `invoices/invoice/7`, or a fragment such as `#leadid=7`.
 */
const notice = (crm: Crm, action_url: string) => ({
  domain: crm.address,
  identifier: crm.name,
  action_url,
});

/**
 * Takes the last stored invoice whose status is the text '1'; the number 1 would not match. There
 * has to be one, because the tests destructure the result and would throw on undefined. It is a
 * parsed answer, so later changes in the installation don't show in it.
 */
const unpaidInvoice = async (crm: Crm): Promise<Row> =>
  (await crm.rows('invoices')).findLast(({ status }) => status === '1')!;

test.describe('what one company has open', () => {
  test.beforeEach(async ({ app, crm, otherCrm }) => {
    const known = [{ userid: '3', company: 'Known to the first' }];
    // Gives the first company a customer name that the tests can look for once the other company
    // is open.
    await crm.trouble({ on: 'customers/search', json: known });
    await app.remember(otherCrm, tobias);
    await app.startAs(maren, crm);
  });

  test('is closed when the other one is chosen', async ({ app, page, crm, otherCrm }) => {
    // Wide enough for the menu to stand beside the screens.
    await page.setViewportSize({ width: 1200, height: 800 });
    await page.getByRole('button', { name: 'Customers', exact: true }).click();
    await app.row('Known to the first').click();
    await app.button('Edit Customer').click();
    await expect(page.getByLabel('Company')).not.toHaveValue('');
    await page.getByLabel('Company').fill('Written for the first');
    // Playwright refuses to click a locator that matches several elements, so `first()` settles
    // which button of this name is meant, by its order in the page.
    await page.getByRole('button', { name: 'haldenmarsh.com', exact: true }).first().click();

    await app.isAt('Customers');
    await expect(app.row('Known to the first')).toHaveCount(0);
    // The count of zero above would hold for an empty list too. A visible row with an @ in it
    // shows that the list has been filled again.
    await expect(app.row('@').first()).toBeVisible();
    // Counts elements in the document, visible or not, so a screen that is merely hidden beneath
    // the list would fail here as well.
    await expect(page.locator('app-create, app-view')).toHaveCount(0);

    // The browser remembers the way, but not the customer.
    await page.goBack();
    await page.goBack();
    await expect(app.button('Edit Customer')).toBeVisible();
    await expect(page.getByText('Known to the first')).toHaveCount(0);
    for (const each of [crm, otherCrm]) {
      // Both logs are searched: the text typed for the first company must neither be saved there
      // on the way out nor be sent to the other one.
      const written = (await each.requests('customers')).filter(({ method }) => method !== 'GET');
      expect(written).toEqual([]);
    }
  });

  test('is closed when a notification of the other one is tapped', async ({
    app,
    page,
    crm,
    otherCrm,
    phone,
  }) => {
    const { id, invoice_number } = await unpaidInvoice(crm);
    await app.start(`/admin/invoices/view/${id}`);
    await app.button('Payment').click();
    await expect(page.getByLabel('Amount Received')).toBeVisible();
    await phone.tapNotification(notice(otherCrm, `invoices/list_invoices/${id}`));
    // The invoice's id was read from the first company but is used for the other one, so the
    // heading alone can't tell whose invoice is shown. The request in the other company's log
    // does.
    await expect.poll(() => otherCrm.requests(`invoices/${id}`)).not.toEqual([]);
    await expect(page.getByLabel('Amount Received')).toHaveCount(0);
    await expect(page.getByRole('heading', { name: invoice_number })).toHaveCount(1);
  });
});

// Each case names the trouble that the save meets, the message that the user must see and the note
// that must be stored in the end. With a refusal or with silence the note stays empty, so only the
// first case expects 'Ours'.
for (const [title, trouble, message, adminnote] of [
  ['reaches its own company', undefined, 'Invoice updated successfully.', 'Ours'],
  ['is told to be refused', { refusal: 'Ask Maren.' }, 'Ask Maren.', ''],
  ['is told to be uncertain', { silence: true }, 'Check whether it was saved', ''],
] as const) {
  test(`what is saved as somebody goes on to another company ${title}`, async ({
    app,
    page,
    crm,
    otherCrm,
  }) => {
    const { id } = await unpaidInvoice(crm);
    // Starts from an empty note, so that 'Ours' at the end can only come from this save, and an
    // empty one means that nothing was written.
    await crm.change('invoices', id, { adminnote: '' });
    await app.remember(otherCrm, tobias);
    // The company remembered last is the one that the app starts with, so the first company has to
    // come second here.
    await app.remember(crm, maren);
    // Wide enough for the menu to stand beside the editor.
    await page.setViewportSize({ width: 1200, height: 800 });
    await app.start(`/admin/invoices/edit/${id}`);
    await page.getByLabel('Admin Note').fill('Ours');
    // Reading and saving the invoice use the same path, so the method keeps the hold off the PUT.
    // It is set once the editor is filled, because it catches the next matching request and is
    // meant for the one that Update causes.
    const reading = await crm.hold(`invoices/${id}`, { method: 'GET' });
    if (trouble) await crm.trouble({ on: `invoices/${id}`, method: 'PUT', ...trouble });
    await app.button('Update').click();
    await reading.arrived;
    await page.getByRole('button', { name: 'haldenmarsh.com', exact: true }).first().click();
    // Long enough for the other company to take over, if nothing kept it waiting.
    await page.evaluate(() => new Promise((later) => setTimeout(later, 300)));
    await app.receive(reading);
    await expect(app.toast(message)).toBeVisible();
    await app.isAt('Invoices');
    await expect(page.locator('app-create, app-view')).toHaveCount(0);
    const stored = (await crm.rows('invoices')).find((invoice) => invoice['id'] === id);
    expect(stored).toMatchObject({ adminnote });
    // A read or a save that went out after the change, with the other company's address, would
    // leave a path with this id here.
    expect(await otherCrm.requests(`invoices/${id}`)).toEqual([]);
  });
}

test('a record that is saved just as somebody goes on to another company stays nowhere', async ({
  app,
  page,
  crm,
  otherCrm,
}) => {
  const { id } = await unpaidInvoice(crm);
  await app.remember(otherCrm, tobias);
  await app.remember(crm, maren);
  await page.setViewportSize({ width: 1200, height: 800 });
  await app.showTransitions();
  await app.start(`/admin/invoices/edit/${id}`);
  // The scripted click below doesn't wait for the button to be ready, as Playwright's own click
  // would, and a disabled button ignores it.
  await expect(app.button('Update')).toBeEnabled();
  const update = await app.button('Update').elementHandle();
  const other = page.getByRole('button', { name: 'haldenmarsh.com', exact: true }).first();
  // Both clicks happen within one call in the page, so no answer can be handled between them. Two
  // Playwright clicks would give the app time to finish the first. The update button is passed as
  // a handle because a locator can't be handed to code in the page.
  await other.evaluate((company: HTMLElement, update) => {
    (update as HTMLElement).click();
    company.click();
  }, update);
  // Tobias is signed in only at the other company, so his name shows that the change is complete
  // before the screens are checked.
  await expect(page.getByText('Tobias Achterberg')).toBeVisible();
  await app.isAt('Invoices');
  await expect(page.locator('app-create, app-view')).toHaveCount(0);
});

test.describe('the other company hears nothing', () => {
  const sentTo = async (crm: Crm, path: string) =>
    (await crm.requests(path)).map(({ method, path }) => `${method} ${path}`);

  // Asking for `phone` is enough to have it set up, though the hook doesn't use it. Its bridge has
  // to be in place before a test starts the app.
  test.beforeEach(async ({ app, crm, otherCrm, phone: _ }) => {
    await app.showTransitions();
    await app.remember(otherCrm, maren);
    await app.remember(crm, maren);
  });

  // `undefined` stands for somebody who only puts the cursor into the text; the description must
  // then stay as it was.
  for (const written of ['Ask Jonas', undefined]) {
    test(`of a checklist item that somebody ${written ? 'writes' : 'looks into'}`, async ({
      app,
      page,
      crm,
      otherCrm,
      phone,
    }) => {
      const items = await crm.rows('checklist_items');
      const task = (await crm.rows('tasks')).find(
        ({ id, status }) => status === '4' && items.some(({ taskid }) => taskid === id),
      )!;
      // This is the task's first stored item, while `text` below is the first text box on the
      // screen. The last check relies on both being the same item.
      const item = items.find(({ taskid }) => taskid === task['id'])!;
      const { id, invoice_number } = await unpaidInvoice(otherCrm);
      await app.start('/admin/tasks/list');
      await app.row('').first().waitFor();
      await goOn(page, `/admin/tasks/view/${task['id']}`);
      await app.showTab('Checklist Items');
      const text = page.locator('app-checklist-item').getByRole('textbox').first();
      // Whoever only looks in has the task read first, and the text follows that.
      const reading = await crm.hold(`v1/tasks/${task['id']}`);
      await (written ? text.fill(written) : text.focus());
      await reading.arrived;
      await phone.tapNotification(notice(otherCrm, `invoices/invoice/${id}`));
      await expect(page.getByRole('heading', { name: invoice_number })).toBeVisible();
      await expect(text).toHaveCount(0);
      // Released only after the item has left the screen, so the answer reaches an app that is
      // already at the other company. Whatever still follows from it must go to the first one.
      await app.receive(reading);

      expect(await sentTo(otherCrm, 'tasks/checklist')).toEqual([]);
      expect(await sentTo(otherCrm, `tasks/${task['id']}`)).toEqual([]);
      // Polls because the write may still be on its way. The whole row is compared: with 'Ask
      // Jonas' only the description may differ from `item`, and without a text nothing may.
      await expect
        .poll(() => crm.rows('checklist_items'))
        .toContainEqual({ ...item, description: written ?? item['description'] });
    });
  }

  test('of a photo that is being taken', async ({ app, page, otherCrm, phone }) => {
    const { id, invoice_number } = await unpaidInvoice(otherCrm);
    // The phone's camera awaits this promise, so the picture stays untaken until the test resolves
    // it. It has to be set before the button is clicked, since a camera without a photo counts as
    // cancelled.
    const photo = Promise.withResolvers<string>();
    phone.photo = photo.promise;
    await app.start('/admin/staffs/view/2');
    await app.button('Take a photo').click();
    await phone.tapNotification(notice(otherCrm, `invoices/invoice/${id}`));
    await expect(page.getByRole('heading', { name: invoice_number })).toBeVisible();
    photo.resolve(`data:image/jpeg;base64,${btoa('smile')}`);
    // By the time that a later request has been answered, the photo would have arrived.
    await app.showTab('Activity Log');
    await expect(page.getByText('created the invoice')).toBeVisible();
    expect(await sentTo(otherCrm, 'profile_image')).toEqual([]);
  });
});

test.describe('while the settings of a company are on their way', () => {
  test('a new invoice waits for its own words', async ({ app, page, crm, otherCrm }) => {
    await crm.changeSettings({ predefined_clientnote_invoice: 'Words of the first' });
    await app.remember(otherCrm, tobias);
    await app.startAs(maren, crm);
    const settings = await otherCrm.hold('common/settings');
    await app.switchInstallation();
    await app.isAtDashboardOf(tobias);
    await app.chooseInMenu('Invoices');
    await app.button('New Invoice').click();
    const note = page.getByLabel('Client Note');
    // The other company's settings are still held back, so the note must be empty: the words of
    // the first company don't belong in this invoice.
    await expect(note).toHaveValue('');
    await app.receive(settings);
    await expect(note).toHaveValue('Thank you for your business.');
  });

  test('whoever is back at once finds the dates of the first as they were', async ({
    app,
    page,
    crm,
    otherCrm,
  }) => {
    // The first writes the month before the day.
    const localization = { dateformat: 'd-m-Y|%d-%m-%Y', time_format: '12' };
    await otherCrm.changeSettings({ localization });
    const [task] = await crm.rows('tasks');
    // Day and month are both 12 or less, so a mix-up gives another valid date instead of an error.
    // 2026-11-05 written month first and read day first would be stored as 2026-05-11, and
    // 2026-12-06 as 2026-06-12.
    const dates = { startdate: '2026-11-05', duedate: '2026-12-06' };
    await crm.change('tasks', task!['id'], dates);
    await app.remember(otherCrm, tobias);
    await app.startAs(maren, crm);
    const goTo = async (person: Person, place: number) => {
      await app.switchInstallation(place);
      await app.isAtDashboardOf(person);
    };
    // The first round lets the settings of both companies through, so the app has received each of
    // them once before the quick change there and back.
    for (const [person, place, company] of [
      [tobias, 0, otherCrm],
      [maren, 1, crm],
    ] as const) {
      const settings = await company.hold('common/settings');
      await goTo(person, place);
      await settings.arrived;
      await app.receive(settings);
    }
    // Nobody releases these two, so the task is edited while the newest settings of either company
    // are still outstanding.
    await Promise.all([crm, otherCrm].map((each) => each.hold('common/settings')));
    await goTo(tobias, 0);
    await goTo(maren, 1);
    await goOn(page, `/admin/tasks/edit/${task!['id']}`);
    await app.button('Update').click();
    await expect(app.button('Edit Task')).toBeVisible();
    // Nothing was changed in the editor, so the dates must survive being written out and read back
    // by the same format.
    expect((await crm.rows('tasks')).find(({ id }) => id === task!['id'])).toMatchObject(dates);
  });
});

test.describe('a tapped notification', () => {
  test('opens its record over an editor that lies over another one', async ({
    app,
    page,
    crm,
    phone,
  }) => {
    const { ticketid, subject } = (await crm.rows('tickets'))[0]!;
    await app.remember(crm, maren);
    await app.start('/admin/customers/view/1');
    await app.showTab('Invoices');
    await app.button('New Invoice').click();
    await page.getByLabel('Item', { exact: true }).fill('Shelf');
    await page.getByLabel('Rate').fill('62.5');
    await app.button('Add').click();
    // Leaves the choice of an agent open, so the notification finds a picker on top of the editor,
    // which itself lies over the customer.
    await page.getByRole('button', { name: 'Sale Agent' }).click();
    await page.getByRole('searchbox').waitFor();
    await phone.tapNotification(notice(crm, `tickets/ticket/${ticketid}`));
    await expect(app.onTop(page.locator('ion-title'))).toHaveText(subject);
    await app.onTop(app.button('Back')).click();
    await app.button('Save').click();
    await expect(app.onTop(page.locator('ion-title'))).toHaveText('View Invoice');
    // The new invoice is expected at the front of the rows. Its customer comes from the page on
    // which the editor was opened, and one shelf at 62.5 is stored as the text '62.50'.
    expect((await crm.rows('invoices'))[0]).toMatchObject({ clientid: '1', total: '62.50' });
  });

  test('leads to a list over what somebody is writing there', async ({ app, page, crm, phone }) => {
    await app.startAs(maren, crm);
    await app.chooseInMenu('Items');
    await app.button('New Item').click();
    await page.getByLabel('Description').first().fill('Aftercare');
    await phone.tapNotification(notice(crm, 'invoice_items/list'));
    await app.isAt('Items');
    await app.chooseBehind(app.row('').first(), 'Edit');
    await app.isAt('Edit Item');
    await app.onTop(app.button('Update')).click();
    await app.isAt('Items');
    // The edited item is done with, so one step back from the list has to uncover the unfinished
    // new item and not the editor that was just saved.
    await phone.goBack();
    await app.isAt('New Item');
    await expect(page.getByLabel('Description').first()).toHaveValue('Aftercare');
  });

  test('leads back to what somebody was writing, whatever they did with its record', async ({
    app,
    page,
    crm,
    phone,
  }) => {
    // The lead has to belong to a customer, because its View Customer button must lead to the very
    // customer whose editor is open beneath.
    const { id, clientid } = (await crm.rows('leads')).find(({ clientid }) => clientid)!;
    const tapped = notice(crm, `#leadid=${id}`);
    await app.remember(crm, maren);
    await app.start('/admin/customers/list');
    await app.row('').first().waitFor();
    await goOn(page, `/admin/customers/view/${clientid}`);
    await app.button('Edit Customer').click();
    await app.isAt(`Edit Customer # ${clientid}`);
    await page.getByLabel('Company').fill('Written meanwhile');
    await phone.tapNotification(tapped);

    // The customer's own page lies beneath their editor.
    await app.button('View Customer').click();
    await app.button('Edit Customer').waitFor();
    await app.onTop(app.button('Back')).click();
    await app.button('Edit Lead').click();
    await app.button('Update').click();
    await app.isAt('View Lead');

    // The same with a look at something else before it is saved.
    await app.button('Edit Lead').click();
    await app.isAt('Edit Lead');
    await phone.tapNotification(notice(crm, 'staffs/view/2'));
    await app.isAt('View staff # 2');
    await app.button('Back').click();
    await app.isAt('Edit Lead');
    await app.button('Update').click();
    await app.isAt('View Lead');

    await app.button('Back').click();
    await app.isAt(`Edit Customer # ${clientid}`);
    await expect(page.getByLabel('Company')).toHaveValue('Written meanwhile');
    // Once the customer's editor has been left, there is nothing to return to, so the same
    // notification now leads back to the list of leads.
    await app.button('Back').click();
    await phone.tapNotification(tapped);
    await app.isAt('View Lead');
    await app.button('Back').click();
    await app.isAt('Leads');
  });

  test('opens its record anew, above what is open', async ({ app, page, crm, phone }) => {
    const { id, invoice_number } = await unpaidInvoice(crm);
    await app.remember(crm, maren);
    await app.start(`/admin/invoices/view/${id}`);
    await expect(page.getByRole('heading', { name: invoice_number })).toBeVisible();
    await app.button('Payment').click();
    await expect(page.getByLabel('Amount Received')).toBeVisible();
    // The same invoice is already open, so its heading would prove nothing. Only a further request
    // shows that it was opened anew.
    const asked = (await crm.requests(`invoices/${id}`)).length;
    await phone.tapNotification(notice(crm, `invoices/invoice/${id}`));
    await expect
      .poll(async () => (await crm.requests(`invoices/${id}`)).length)
      .toBeGreaterThan(asked);
    await expect(page.getByLabel('Amount Received')).toHaveCount(0);
  });

  test('waits for the sign-in that its company needs', async ({
    app,
    page,
    crm,
    otherCrm,
    phone,
  }) => {
    const { id, invoice_number } = await unpaidInvoice(otherCrm);
    // Remembered without a person: the app knows the company but has no sign-in for it.
    await app.remember(otherCrm);
    await app.startAs(maren, crm);
    await phone.tapNotification(notice(otherCrm, `invoices/invoice/${id}`));
    await app.signIn(maren);
    await expect(page.getByRole('heading', { name: invoice_number })).toBeVisible();
  });

  test('waits for whoever finds that their sign-in has expired', async ({
    app,
    page,
    crm,
    phone,
  }) => {
    const { id, invoice_number } = await unpaidInvoice(crm);
    await app.startAs(maren, crm);
    // Holding the 401 back lets the invoice's screen open first. The hold is for one request only,
    // so the read after the new sign-in gets an ordinary answer.
    const refusal = await crm.hold(`invoices/${id}`, { status: 401 });
    await phone.tapNotification(notice(crm, `invoices/invoice/${id}`));
    await app.isAt('View Invoice');
    await refusal.release();
    await app.signIn(maren);
    await expect(page.getByRole('heading', { name: invoice_number })).toBeVisible();
  });

  test('starts the app, whoever was signed in last', async ({
    app,
    page,
    crm,
    otherCrm,
    phone,
  }) => {
    const { id, invoice_number } = await unpaidInvoice(otherCrm);
    await app.remember(otherCrm, maren);
    // The company remembered last has nobody signed in, so the tap must lead past it to the one
    // where Maren still is.
    await app.remember(crm);
    await app.start();
    await phone.tapNotification(notice(otherCrm, `invoices/invoice/${id}`));
    await expect(page.getByRole('heading', { name: invoice_number })).toBeVisible();
  });

  test('opens its record in its own company, right after one of another', async ({
    app,
    page,
    crm,
    otherCrm,
    phone,
  }) => {
    const { id, invoice_number } = await unpaidInvoice(crm);
    await app.remember(otherCrm, maren);
    await app.startAs(maren, crm);
    // A phone that is slow to start hands both over at once.
    await Promise.all([
      phone.tapNotification(notice(otherCrm, 'tickets/ticket/7')),
      phone.tapNotification(notice(crm, `invoices/invoice/${id}`)),
    ]);
    await expect(page.getByRole('heading', { name: invoice_number })).toBeVisible();
    await expect.poll(() => crm.requests(`invoices/${id}`)).toHaveLength(1);
    expect(await otherCrm.requests(`invoices/${id}`)).toEqual([]);
  });

  test('changes nothing when it speaks of a screen that the app lacks', async ({
    app,
    page,
    crm,
    otherCrm,
    phone,
  }) => {
    await app.remember(otherCrm, tobias);
    await app.startAs(maren, crm);
    // Both the company and the screen differ from what is open. The app must not change company
    // for a screen that it can't show.
    await phone.tapNotification(notice(otherCrm, 'unheard-of/view/7'));
    await app.chooseInMenu('Customers');
    await expect(page).toHaveURL('/admin/customers/list');
    // A new start shows which company was kept as the last one: Maren's dashboard, not that of
    // Tobias.
    await app.start();
    await app.isAtDashboardOf(maren);
  });
});
