/*
 * Drives the customer screens in a browser and compares the outcome with the rows that the demo
 * CRM holds. Where the CRM is to misbehave, `crm.trouble` or `crm.hold` has to come before the
 * action whose request it concerns; the test then acts through visible controls and waits for a
 * visible result. Rows are read only after that wait, because a click returns before the CRM has
 * answered. The first group starts in the customer list, the second at customer 1, and the
 * remaining tests pick their own account and address.
 */
import type { Row } from '../demo-crm/installation.ts';
import { plain } from '../demo-crm/query.ts';
import type { App } from './support/app.ts';
import type { Crm } from './support/crm.ts';
import { expect, maren, test, tobias } from './support/test.ts';

/**
 * Compares strictly and gives the first match, so ids are passed as text: '1' finds a row that
 * holds '1', the number 1 would not. Without a match the result is undefined, which the checks
 * after a deletion rely on; callers that need a row add `!`.
 */
const stored = async (crm: Crm, kind: string, field: string, value: string) =>
  (await crm.rows(kind)).find((row) => row[field] === value);

/**
 * Needs the list with its Search button on screen. Waiting for exactly one row lets callers click
 * `app.row(company)` afterwards, since Playwright refuses to act on a locator that matches several
 * elements.
 */
async function searchFor(app: App, company: string): Promise<void> {
  await app.button('Search').click();
  await app.page.getByRole('searchbox').fill(company);
  await expect(app.row(company)).toHaveCount(1);
}

test.describe('among the customers', () => {
  test.beforeEach(async ({ app, crm }) => {
    await app.startAs(maren, crm);
    await app.chooseInMenu('Customers');
  });

  test('a new one is written, found and deleted', async ({ app, page, crm }) => {
    const company = 'Lantern Books';
    // Takes the second group, so the demo data must hold at least two.
    const group = (await crm.rows('customer_groups'))[1]!;
    // Held before the form opens, because opening it is what asks for the custom fields.
    const fields = await crm.hold('custom_fields');
    await app.button('New Customer').click();
    await page.getByLabel('Company').fill(company);
    // From here on the request is known to be waiting in the CRM. The company is filled in
    // already, so an empty name cannot be what keeps Save disabled.
    await fields.arrived;
    await expect(app.button('Save'), 'waits for what a customer has to have').toBeDisabled();
    await fields.release();
    await page.getByRole('button', { name: 'Groups' }).click();
    await page.getByRole('checkbox', { name: group['name'] }).click();
    await app.button('Select').click();
    await page.getByRole('checkbox', { name: 'Dark Red' }).click();
    // Delivery terms are still missing, so a group and a colour alone must not enable Save.
    await expect(app.button('Save')).toBeDisabled();
    await page.locator('ion-select').filter({ hasText: 'Delivery terms' }).click();
    await page.getByRole('radio', { name: 'Collected' }).click();
    await app.button('OK').click();

    // Refuses the first POST only. The second tap on Save sends the same form again without
    // filling anything in, so a refusal must leave the input as it was.
    await crm.trouble({ on: 'v1/customers', method: 'POST', refusal: 'Ask Maren.', times: 1 });
    await app.button('Save').click();
    await expect(app.toast('Ask Maren.')).toBeVisible();
    await app.button('Save').click();
    await expect(app.button('Edit Customer')).toBeVisible();
    // The keys are ids of custom fields: 5 takes one choice as plain text, while 7 takes a list
    // even when a single box is ticked.
    expect(await stored(crm, 'customers', 'company', company)).toMatchObject({
      groups_in: [group['id']],
      custom_fields: { 5: 'Collected', 7: ['Dark Red'] },
    });

    await app.button('Back').click();
    await searchFor(app, company);
    // Cancelling must leave the row in place, otherwise the two deletions that follow would have
    // nothing to act on.
    await app.deleteRow(app.row(company), 'Cancel');
    // Used up by the next deletion, so the one after it goes through. The row has to outlast the
    // refusal to be deleted again.
    await crm.trouble({ on: 'delete/customers', refusal: 'They owe us money.', times: 1 });
    await app.deleteRow(app.row(company));
    await expect(app.toast('They owe us money.')).toBeVisible();
    await app.deleteRow(app.row(company));
    await expect(app.row(company)).toBeHidden();
    expect(await stored(crm, 'customers', 'company', company)).toBeUndefined();
  });

  test('choices of nothing but digits stay, also when they come as numbers', async ({
    app,
    page,
    crm,
  }) => {
    // Options are numbers here, and 20 is contained in 200, so a comparison by parts of the text
    // would mix them up.
    const halls = { custom_field_id: 7, label: 'Halls', type: 'checkbox', options: [2, 20, 200] };
    await crm.trouble({ on: 'custom_fields/customers/1', json: [{ ...halls, value: 20 }] });
    await app.start('/admin/customers/edit/1');
    // Without `exact` the name '20' would match the box '200' as well, and the locator would be
    // ambiguous.
    await expect(page.getByRole('checkbox', { name: '20', exact: true })).toBeChecked();
    await app.button('Update').click();
    await expect(app.button('Edit Customer')).toBeVisible();
    const customer = (await crm.rows('customers')).find(({ userid }) => userid === '1');
    // The number 20 came in as a bare value and goes back as a list of text, ['20'], although
    // nobody touched the box.
    expect(customer).toMatchObject({ custom_fields: { 7: ['20'] } });
  });

  test('choices that are no longer offered stay, and line breaks are no letters', async ({
    app,
    page,
    crm,
  }) => {
    // One option has a comma within its own name, so the value cannot simply be split at commas.
    // 'Red, Blue, dark, Teal' has to become Red, 'Blue, dark' and Teal, where Teal is not on offer
    // any more.
    const colours = { label: 'Colours', type: 'multiselect', options: ['Red', 'Blue, dark'] };
    const way = { label: 'Way', type: 'textarea', value: 'Left<br />\nthen right' };
    const json = [
      { ...colours, custom_field_id: 7, value: 'Red, Blue, dark, Teal' },
      { ...colours, custom_field_id: 8, value: false },
      { label: 'Motto', type: 'input', custom_field_id: 9, value: false },
      { ...way, custom_field_id: 11 },
    ];
    await crm.trouble({ on: 'custom_fields/customers/1', json });
    // The real record is fetched before its address is given another answer, so that the answer
    // below differs from it only in `customfields`.
    const customer = await crm.does(maren, 'GET', 'customers/1');
    await crm.trouble({
      on: 'v1/customers/1',
      method: 'GET',
      json: { ...customer, customfields: [way] },
    });
    await app.start('/admin/customers/edit/1');
    // The break tag and the newline after it count as one line break together, not as two.
    await expect(page.getByLabel('Way')).toHaveValue('Left\nthen right');
    await expect(
      page.getByRole('button', { name: 'Colours, Red, Blue, dark, Teal' }),
    ).toBeAttached();
    await app.button('Update').click();
    // `toHaveText` folds white space, so a line break passes as a blank here, but a tag shown as
    // letters would fail.
    await expect(page.locator('app-custom-facts bdi')).toHaveText('Left then right');
    // A value of false means nothing was chosen or written: it is stored as an empty list for the
    // multiselect 8 and as null for the input 9.
    expect(await stored(crm, 'customers', 'userid', '1')).toMatchObject({
      custom_fields: { 7: ['Red', 'Blue, dark', 'Teal'], 8: [], 9: null },
    });
  });

  test('a filter is emptied by "Clear"', async ({ app, page }) => {
    await app.button('Filters').click();
    await page.getByRole('button', { name: 'Invoices' }).click();
    await page.getByRole('checkbox', { name: 'Overdue' }).click();
    // Tapped while the box is ticked but nothing is applied yet, so the tick itself has to go from
    // the open sheet.
    await app.button('Clear').click();
    await expect(page.getByRole('checkbox', { name: 'Overdue' })).not.toBeChecked();
  });

  test('fields of their own come with the network', async ({ app, page, network }) => {
    // Cut off before the form opens, so the form has to do without its custom fields at first.
    await network.goAway();
    await app.button('New Customer').click();
    await page.getByLabel('Company').fill('Lantern Books');
    await network.comeBack();
    await expect(page.getByRole('checkbox', { name: 'Dark Red' })).toBeVisible();
    // The company was typed before the fields arrived; their arrival must not build the form anew
    // and lose it.
    await expect(page.getByLabel('Company')).toHaveValue('Lantern Books');
  });

  test('dates of their own are sent as the CRM writes them, however late it says how', async ({
    app,
    page,
    crm,
    network,
  }) => {
    // Read before anything changes, as the measure for the whole record at the end.
    const before = (await stored(crm, 'customers', 'company', 'Łódź Transport S.A.'))!;
    await crm.writeGermanDates();
    // Set before the app starts, so that the form opens while the settings, and with them the way
    // of writing dates, are still unknown.
    await crm.trouble({ on: 'common/settings', status: 500 });
    await app.start(`/admin/customers/edit/${before['userid']}`);
    await expect(page.getByRole('button', { name: 'Contract since' })).toBeVisible();
    await crm.calm();
    // The form stays open while the network goes and returns. Nothing is loaded anew by the test,
    // so the app has to catch up on the settings by itself before Update.
    await network.goAway();
    await network.comeBack();
    await app.button('Update').click();
    await expect(app.button('Edit Customer')).toBeVisible();
    // Nothing was edited, so each value has to match again. A date sent in the wrong notation
    // would show up here as a different date or none.
    expect(await stored(crm, 'customers', 'userid', before['userid'])).toMatchObject(before);
  });

  test('only what was edited changes', async ({ app, page, crm }) => {
    // Has an address of two lines, groups, a currency, a language, ticked options and a date.
    const company = 'Łódź Transport S.A.';
    const website = 'https://lodz.example';
    const before = (await stored(crm, 'customers', 'company', company))!;
    // Matches only while the box is ticked. Locators are looked up afresh at each use, so this one
    // serves both for the failed opening and for the second one.
    const darkRed = page.getByRole('checkbox', { name: 'Dark Red', checked: true });
    // With the list of groups kept from the form, the groups of this customer can outlast the save
    // only if they are not taken from that list.
    await crm.trouble({ on: 'customer_groups', silence: true });
    await searchFor(app, company);
    await app.row(company).click();

    // Fails once, which leaves the form open without its record although the custom fields have
    // come. After going back, the second opening gets the record.
    await crm.trouble({ on: `v1/customers/${before['userid']}`, status: 500, times: 1 });
    await app.button('Edit Customer').click();
    await expect(app.toast(/Internal Server Error/)).toBeVisible();
    await expect(darkRed).toBeVisible();
    // Whatever somebody wrote now would go as the record comes.
    const field = page.getByLabel('Company');
    // Typed key by key, since `fill` would wait for an editable field and time out on one that
    // takes no input.
    await field.focus();
    await page.keyboard.type('Lantern Books');
    await expect(field).toHaveValue('');
    // A form that is filled in all the same knows nothing of the rest of the record.
    await field.evaluate((input: HTMLInputElement, company) => {
      // Sets the value past the keyboard and reports it as a browser would. Update must stay
      // disabled even so, or the empty rest of the form could overwrite the customer.
      input.value = company;
      input.dispatchEvent(new Event('input', { bubbles: true }));
    }, company);
    await expect(app.button('Update')).toBeDisabled();
    await page.goBack();

    await app.button('Edit Customer').click();
    await expect(page.getByLabel('Website')).toHaveValue(before['website']);
    await expect(darkRed).toBeVisible();
    await page.getByLabel('Website').fill(website);
    await app.button('Update').click();
    await expect(app.link(website)).toBeVisible();
    // The later `website` replaces the one in `before`; all other values have to be those read at
    // the start.
    expect(await stored(crm, 'customers', 'company', company)).toMatchObject({
      ...before,
      website,
    });
  });

  test('some are found by their state, their groups and their records', async ({
    app,
    page,
    crm,
  }) => {
    const customers = await crm.rows('customers');
    // Builds a test for customers who own a record of this kind in this status. Proposals name
    // their owner in `rel_id`, which for a lead is a lead's number: without the check on
    // `rel_type`, a proposal to lead 3 would count for customer 3. Rows that have no `rel_type`
    // pass that check.
    const having = async (kind: string, status: string) => {
      const owners = (await crm.rows(kind))
        .filter((row) => row['status'] === status && row['rel_type'] !== 'lead')
        .map((row) => row['clientid'] ?? row['rel_id']);
      return ({ userid }: Row) => owners.includes(userid);
    };
    // Each entry pairs a choice in the filter sheet with the same condition written out over the
    // raw rows. The owners are collected once, before the first filter is applied.
    const filters: [field: string, choice: string, fits: (customer: Row) => boolean][] = [
      ['Status', 'Inactive', ({ active }) => active === '0'],
      ['Groups', 'VIP', ({ groups_in }) => groups_in.includes('3')],
      ['Invoices', 'Partially Paid', await having('invoices', '3')],
      ['Estimates', 'Declined', await having('estimates', '3')],
      ['Projects', 'Finished', await having('projects', '5')],
      ['Proposals', 'Sent', await having('proposals', '4')],
      // The CRM knows no such state, and would find nobody.
      ['Status', 'All', () => true],
    ];
    await app.isAt('Customers');
    for (const [field, choice, fits] of filters) {
      await app.button('Filters').click();
      // Filters would add up from one round to the next; after a reset each choice works alone.
      await app.button('Reset').click();
      await page.locator('app-filters').getByRole('button', { name: field }).click();
      await page.locator('app-choices-sheet').getByText(choice, { exact: true }).click();
      await app.button('Apply').click();
      await app.button('Show Results').click();
      // Works out what the first page has to show: the fitting names, ordered by their `plain`
      // form, cut to 20. Given a list, `toHaveText` demands the same number of rows in the same
      // order, so one customer too many fails as well.
      const firstPage = customers
        .filter(fits)
        .map(({ company }) => company as string)
        .sort((a, b) => (plain(a) < plain(b) ? -1 : 1))
        .slice(0, 20);
      await expect(app.row('').locator('.row-title'), `${field}: ${choice}`).toHaveText(firstPage);
    }
  });

  test('one is switched off when the CRM agrees', async ({ app, crm, network }) => {
    const company = 'Kestrel Coffee Roasters';
    // Two locators for the same switch, one for each state. Seeing `on` therefore proves that the
    // switch is there and still on.
    const [on, off] = [true, false].map((checked) =>
      app.row(company).getByRole('switch', { checked }),
    );
    // Refuses the first tap only; the second meets a dead network, and the third gets through.
    await crm.trouble({ on: 'change_client_status', refusal: 'Not before May.', times: 1 });
    await searchFor(app, company);
    await on!.click();
    await expect(app.toast('Not before May.')).toBeVisible();
    await network.goAway();
    await on!.click();
    await expect(app.toast('No internet connection available.')).toBeVisible();
    // After a failed attempt the switch has to stand where the CRM has it, not where the tap would
    // have put it.
    await expect(on!).toBeVisible();
    await network.comeBack();
    await on!.click();
    await expect(app.toast(/inactive now/)).toBeVisible();
    await expect(off!).toBeVisible();
    expect(await stored(crm, 'customers', 'company', company)).toMatchObject({ active: '0' });
  });
});

test.describe('a customer has', () => {
  // Opens customer 1 directly with a remembered account, without passing through the list.
  test.beforeEach(async ({ app, crm }) => {
    await app.remember(crm, maren);
    await app.start('/admin/customers/view/1');
  });

  test('contacts, also beyond the first page', async ({ app, page, crm }) => {
    await page.getByRole('tab', { name: 'Contacts' }).click();
    // The first page holds 20 contacts. Rows are counted by the '@' in their addresses.
    await expect(app.row('@')).toHaveCount(20);
    await app.button('New Contact').click();
    await page.getByLabel('First Name').fill('Ines');
    await page.getByLabel('Last Name').fill('Okafor');
    await page.getByLabel('Email').fill('ines@kestrel.example');
    // The taps toggle, and two of them can add at most two rights. Four are expected in the end,
    // so at least two come from what the form has set beforehand.
    for (const permission of ['Contracts', 'Projects']) {
      await page.getByRole('switch', { name: permission }).click();
    }
    // Saved, but not read anew at once: it comes by itself.
    await crm.trouble({ on: 'v1/contacts/', method: 'GET', status: 500, times: 2 });
    await app.button('Save').click();
    await expect(app.row('Ines Okafor')).toBeVisible();
    expect(await stored(crm, 'contacts', 'lastname', 'Okafor')).toMatchObject({
      userid: '1',
      permissions: ['1', '2', '4', '5'],
    });

    // Contact 4 has to lie beyond the first 20. The check that its row is hidden fails if the demo
    // data should ever move it forward.
    const before = (await stored(crm, 'contacts', 'id', '4'))!;
    const { email } = before;
    const title = 'Head of tasting';
    await expect(app.row(email)).toBeHidden();
    // Reaching the last row is what makes the list fetch its next page.
    await app.row('@').last().scrollIntoViewIfNeeded();
    await app.chooseBehind(app.row(email), 'Edit');
    await page.getByLabel('Position').fill(title);
    await app.button('Update').click();
    await expect(app.row(email)).toContainText(title);
    expect(await stored(crm, 'contacts', 'id', '4')).toMatchObject({ ...before, title });
  });

  test('contacts that keep their rights, also when the list says nothing of them', async ({
    app,
    page,
    crm,
  }) => {
    const before = (await stored(crm, 'contacts', 'userid', '1'))!;
    // Guards the test itself: with no rights to lose, the comparison at the end would prove
    // nothing.
    expect(before['permissions']).not.toEqual([]);
    const { id, firstname, lastname, email } = before;
    // Leaves out `permissions` on purpose. An editor filled from this row alone would have no
    // rights to send back.
    const json = [{ id, userid: '1', firstname, lastname, email }];
    await crm.trouble({ on: 'contacts/search', json, times: 1 });
    await app.showTab('Contacts');
    // The first tap meets this failure and ends in a message. The second gets the full contact,
    // from which the rights can be kept.
    await crm.trouble({ on: `contacts/${id}`, status: 500, times: 1 });
    await app.row(email).click();
    await expect(app.toast(/./)).toBeVisible();
    await app.row(email).click();
    await page.getByLabel('Position').fill('Buyer');
    await app.button('Update').click();
    await expect(app.row(email)).toContainText('Buyer');
    expect(await stored(crm, 'contacts', 'id', id)).toMatchObject({ ...before, title: 'Buyer' });
  });

  test('old contacts, who show what keeps them from being saved, but for blanks around an address', async ({
    app,
    page,
    crm,
  }) => {
    const { id, email } = (await stored(crm, 'contacts', 'userid', '1'))!;
    // Lacks a last name and has a blank after the address. The first has to be reported, the
    // second must not get in the way of saving.
    const json = [{ id, userid: '1', firstname: 'Ines', email: `${email} `, permissions: [] }];
    const since = { custom_field_id: 9, label: 'Since', type: 'date_picker', required: 1 };
    await crm.trouble({ on: 'contacts/search', json });
    // Only the first opening gets the required date without a value. The second gets the usual
    // fields, so the last name alone is left to fill in.
    await crm.trouble({ on: `custom_fields/contacts/${id}`, json: [since], times: 1 });
    await app.showTab('Contacts');
    await app.row(email).click();
    const lastName = page.getByLabel('Last Name');
    // Nothing has been touched yet: the faults have to be marked as soon as the editor opens.
    await expect(lastName).toHaveAttribute('aria-invalid', 'true');
    await expect(page.getByRole('button', { name: 'Since' })).toHaveAttribute(
      'aria-invalid',
      'true',
    );
    await app.onTop(app.button('Back')).click();
    await app.row(email).click();
    await lastName.fill('Okafor');
    await app.button('Update').click();
    await expect(app.row('Ines Okafor')).toBeVisible();
    // `email` comes from the stored row, without the blank that the list had added.
    expect(await stored(crm, 'contacts', 'id', id)).toMatchObject({ email });
  });

  test('a new contact, whose picture follows when the editor has closed', async ({
    app,
    page,
    crm,
  }) => {
    // The bytes are no real image. That is enough, as only the address of the picture is looked
    // at, which contains the file name.
    const picture = { name: 'Ines.png', mimeType: 'image/png', buffer: Buffer.from('Ines') };
    await app.showTab('Contacts');
    await app.button('New Contact').click();
    await page.getByLabel('First Name').fill('Ines');
    await page.getByLabel('Last Name').fill('Okafor');
    await page.getByLabel('Email').fill('ines@kestrel.example');
    await page.locator('input[type=file]').setInputFiles(picture);
    // Held before Save, so that the editor can be seen to close while the upload is still under
    // way.
    const upload = await crm.hold('contacts/profile_image');
    await app.button('Save').click();
    await expect(page.getByLabel('First Name')).toHaveCount(0);
    const photo = app.row('Ines Okafor').locator('img');
    // The contact is listed already, but must not point to a picture that has not arrived.
    await expect(photo).not.toHaveAttribute('src', /Ines/);
    await upload.release();
    await expect(photo).toHaveAttribute('src', /Ines/);

    // Browsers would go on showing the first one under its old address.
    const address = (await photo.getAttribute('src'))!;
    await app.row('Ines Okafor').click();
    // Makes sure that the editor has opened before Delete is looked for.
    await app.button('Update').waitFor();
    await app.button('Delete').click();
    await app.confirmDelete();
    await expect(photo).not.toHaveAttribute('src', /Ines/);
    await page.locator('input[type=file]').setInputFiles(picture);
    await app.button('Update').click();
    await expect(photo).toHaveAttribute('src', /Ines/);
    // The same file name is uploaded again, and still the address has to differ from the first
    // one.
    expect(await photo.getAttribute('src')).not.toBe(address);
  });

  test('a file in place of a picture, which can be taken away', async ({ app, page, crm }) => {
    const contacts = await crm.rows('contacts');
    // Needs a contact that has a picture in the CRM, or the null at the end would be there from
    // the start.
    const { id, email } = contacts.find((row) => row['userid'] === '1' && row['profile_image'])!;
    const card = { attachment: 'card.pdf', filetype: 'application/pdf', permissions: [] };
    const json = [{ id, userid: '1', firstname: 'Ines', lastname: 'Okafor', email, ...card }];
    await crm.trouble({ on: 'contacts/search', json, times: 1 });
    await app.showTab('Contacts');
    await app.row(email).click();
    // Written before the file is removed and looked at afterwards: taking the file away must not
    // reset what is not saved yet.
    await page.getByLabel('Position').fill('Buyer');
    await app.button('Remove file').click();
    await app.confirmDelete();
    await expect(page.getByText('card.pdf (application/pdf)')).toBeHidden();
    await expect(page.getByLabel('Position')).toHaveValue('Buyer');
    // Update was never tapped, so the removal has to reach the CRM on its own.
    expect(await stored(crm, 'contacts', 'id', id)).toMatchObject({ profile_image: null });
  });

  test('an address that unpaid invoices take over, if somebody wants it', async ({
    app,
    page,
    crm,
  }) => {
    const [paid, overdue] = ['2', '4'];
    // Starting from an overdue invoice guarantees an owner with at least one unpaid invoice, so
    // the list compared at the end is not empty.
    const owner = (await stored(crm, 'invoices', 'status', overdue))!['clientid'];
    const own = async () => (await crm.rows('invoices')).filter((row) => row['clientid'] === owner);
    const unpaid = (await own()).filter(({ status }) => status !== paid);
    const street = '7 Wharf Lane';
    // Asks the CRM again at each call, because it is needed both before and after the invoices
    // change.
    const reached = async () => (await own()).filter((row) => row['billing_street'] === street);

    await app.start(`/admin/customers/edit/${owner}`);
    await page.getByLabel('Website').fill('wharf.example');
    await app.button('Update').scrollIntoViewIfNeeded();
    await app.showTab('Billing & Shipping');
    // The page was scrolled down to Update on the first tab. The new tab has to begin at its top,
    // not at the old position.
    await expect(page.getByLabel('Street').first()).toBeInViewport();
    await page.getByLabel('Street').first().fill(street);
    await app.button('Update').click();
    await app.isAt(`View customer # ${owner}`);
    // The customer is saved with the new street, but the box was not ticked, so no invoice may
    // have it.
    expect(await reached()).toEqual([]);
    await app.button('Edit Customer').click();
    await app.isAt(`Edit Customer # ${owner}`);
    await app.showTab('Billing & Shipping');
    await page.getByRole('checkbox', { name: /all previous invoices/ }).click();
    await app.button('Update').click();
    await app.isAt(`View customer # ${owner}`);
    // Lists have to agree in length and order, so a paid invoice that took over the street would
    // fail here too.
    expect(await reached()).toMatchObject(unpaid.map(({ id }) => ({ id })));
  });

  test('records of their own, and nobody else’s', async ({ app, crm }) => {
    const own = { clientid: '1' };
    const related = { rel_type: 'customer', rel_id: '1' };
    // The filters are compared as JSON text, which makes the order of the keys count: `rel_type`
    // has to come before `rel_id`. Tasks also send two empty lists.
    const tabs: [tab: string, kind: string, filters: object][] = [
      ['Invoices', 'invoices', own],
      ['Payments', 'payments', own],
      ['Credit Notes', 'credit_notes', own],
      ['Proposals', 'proposals', related],
      ['Estimates', 'estimates', own],
      ['Projects', 'projects', own],
      ['Tasks', 'tasks', { ...related, status: [], assigned: [] }],
      ['Tickets', 'tickets', own],
    ];
    for (const [tab, kind, filters] of tabs) {
      await app.showTab(tab);
      const asked = async () =>
        (await crm.requests(`${kind}/search`)).map(({ path }) =>
          new URL(path, 'http://x').searchParams.get('filters'),
        );
      // Polls, since the request may leave after the tab has opened. Exactly one is expected, for
      // invoices with the text {"clientid":"1"}.
      await expect.poll(asked).toEqual([JSON.stringify(filters)]);
    }
  });

  test('notes', async ({ app, page, crm }) => {
    const note = page.getByRole('textbox');
    // Without `exact` the tab 'Credit Notes' would match too.
    await page.getByRole('tab', { name: 'Notes', exact: true }).click();
    await app.button('Write a Note').click();
    await note.fill('Likes it dark.\nRing twice.');
    // Saved, but not read anew at once: it comes by itself.
    await crm.trouble({ on: 'v1/notes', method: 'GET', status: 500, times: 1 });
    await app.button('Save').click();
    await app.chooseBehind(app.row('Likes it dark.'), 'Edit');
    await expect(note).toHaveValue('Likes it dark.\nRing twice.');
    await note.fill('Likes it light.');
    await app.button('Update').click();

    await app.deleteRow(app.row('Likes it light.'), 'Cancel');
    // Counted after the cancelled deletion and before the real one, so that exactly one row has to
    // go.
    const count = await app.row('').count();
    await app.deleteRow(app.row('Likes it light.'));
    await expect(app.row('Likes it light.')).toBeHidden();
    await expect(app.row('')).toHaveCount(count - 1);
    expect(await stored(crm, 'notes', 'description', 'Likes it light.')).toBeUndefined();
  });
});

test('whose main contact somebody has become stays that when the former one is edited', async ({
  app,
  page,
  crm,
}) => {
  const contacts = await crm.rows('contacts');
  // Looks for the main contact of a customer other than 1 who has at least one more contact to
  // hand the role to.
  const former = contacts.find(
    ({ id, userid, is_primary }) =>
      userid !== '1' &&
      is_primary === '1' &&
      contacts.some((row) => row['userid'] === userid && row['id'] !== id),
  )!;
  const other = contacts.find(
    ({ id, userid }) => userid === former['userid'] && id !== former['id'],
  )!;
  await app.remember(crm, maren);
  await app.start(`/admin/customers/view/${former['userid']}`);
  await app.showTab('Contacts');
  await app.row(other['email']).click();
  await page.getByRole('checkbox', { name: 'Primary Contact' }).click();
  await app.button('Update').click();
  // Waits until the first editor has closed, so that the next 'Position' belongs to the former
  // main contact.
  await expect(page.getByLabel('Position')).toHaveCount(0);
  await app.row(former['email']).click();
  await page.getByLabel('Position').fill('Retired');
  await app.button('Update').click();
  await expect(app.row(former['email'])).toContainText('Retired');
  // The former contact was read as the main one before the change. Saving him must not send that
  // back and take the role from the other.
  expect(await stored(crm, 'contacts', 'id', other['id'])).toMatchObject({ is_primary: '1' });
});

test('what somebody writes in a sheet stays when they tap beside it, and goes when they go back', async ({
  app,
  page,
  crm,
  phone,
}) => {
  await app.startAs(maren, crm);
  await app.start('/admin/customers/view/1');
  await app.showTab('Notes');
  await app.button('Write a Note').click();
  // A click goes to the middle of an element by default, where the sheet would lie over the
  // backdrop; hence the position near the corner.
  const beside = page.locator('ion-modal ion-backdrop');
  await page.getByRole('textbox').fill('Rings at noon');
  await beside.click({ position: { x: 20, y: 20 } });
  // Only works if the sheet has stayed open with its text after the tap beside it.
  await app.button('Save').click();
  await expect(app.row('Rings at noon')).toBeVisible();

  await app.button('Write a Note').click();
  // The same tap on an empty sheet closes it, as there is nothing to lose.
  await beside.click({ position: { x: 20, y: 20 } });
  await expect(page.getByRole('textbox')).toHaveCount(0);

  await app.button('Write a Note').click();
  await page.getByRole('textbox').fill('Wrong customer');
  await phone.goBack();
  await expect(page.getByRole('textbox')).toHaveCount(0);
});

test('who sells may delete notes, but no customer and no contact', async ({ app, page, crm }) => {
  // Looked up anew on each page, so one locator serves the customers, the contacts and the notes.
  // The lists it is compared with are complete: a Delete button too many fails.
  const offered = app.row('').first().locator('> button');
  await app.startAs(tobias, crm);
  await app.chooseInMenu('Customers');
  await expect(offered).toHaveText(['Edit']);
  await app.start('/admin/customers/view/1');
  await page.getByRole('tab', { name: 'Contacts' }).click();
  await expect(offered).toHaveText(['Edit']);
  await page.getByRole('tab', { name: 'Notes', exact: true }).click();
  await expect(offered).toHaveText(['Delete', 'Edit']);
});
