/*
 * Takes the staff screens through hiring, editing, switching off and deleting, mostly as a user
 * would with menus, rows and forms, and then asks the CRM whether it holds what the screen claims.
 * `app` knows the ways that many tests share, `page` reaches single fields, and `crm` gives the
 * stored rows, lists the requests that came in and can be told to answer badly. Faulty answers are
 * set up before the step that will meet them. Expectations on locators wait and try again, whereas
 * rows and requests are read once, so a test lets the screen settle before it asks the CRM.
 */
import { expect, jonas, maren, priya, test } from './support/test.ts';

test('somebody is taken on as administrator, loses the rights, and leaves', async ({
  app,
  page,
  crm,
}) => {
  await app.startAs(maren, crm);
  await app.chooseInMenu('Staff');
  await app.button('New Staff').click();
  await app.isAt('New Staff');
  await page.getByLabel('First Name').fill('Ilse');
  await page.getByLabel('Last Name').fill('Vanterpool');
  // Names match in part, so `Email` also fits `Email Signature`, and Playwright refuses to fill
  // when a locator fits two fields.
  await page.getByRole('textbox', { name: 'Email' }).first().fill('ilse@haldenmarsh.com');
  await page.getByLabel('Email Signature').fill('Kind regards\nIlse');
  await page.getByLabel('Employee number').fill('E-77');
  await page.getByRole('checkbox', { name: 'Fire safety' }).click();
  await page.getByRole('button', { name: 'Departments' }).click();
  // Waits until the list of departments is open; `Sales` is a checkbox inside it.
  await expect(page.getByRole('searchbox')).toBeFocused();
  await page.getByRole('checkbox', { name: 'Sales' }).click();
  await app.button('Select').click();
  await page.getByRole('checkbox', { name: 'Administrator' }).click();
  await page.locator('input[type=password]').fill('first day');
  await app.button('Save').click();
  await expect(page.getByText('Ilse Vanterpool')).toBeVisible();
  // The same credentials sign in three times: with the rights, without them, and after the
  // deletion, when the CRM has to reject them.
  const ilse = { staffid: '', name: 'Ilse', email: 'ilse@haldenmarsh.com', password: 'first day' };
  expect(await crm.signIn(ilse)).toMatchObject({ data: { administrator: '1' } });

  await app.button('Edit Staff').click();
  await expect(page.getByLabel('Email Signature')).toHaveValue('Kind regards\nIlse');
  await expect(page.getByRole('button', { name: 'Departments' })).toContainText('Sales');
  await expect(page.getByRole('checkbox', { name: 'Fire safety' })).toBeChecked();
  // A click toggles. The box was ticked when she was taken on, so this one takes the rights away.
  await page.getByRole('checkbox', { name: 'Administrator' }).click();
  await page.getByLabel('Last Name').fill('Okonkwo');
  await app.button('Update').click();
  await expect(page.getByText('Ilse Okonkwo')).toBeVisible();
  // The field for the password was empty, which leaves it as it is.
  expect(await crm.signIn(ilse)).toMatchObject({ data: { administrator: '0' } });

  await app.button('Back').click();
  await app.chooseInMenu('Staff');
  const row = app.row('Ilse Okonkwo');
  // The question is first answered with Cancel. That this sends nothing shows at the end, where a
  // single DELETE has reached the CRM.
  await app.deleteRow(row, 'Cancel');
  await app.deleteRow(row);
  await expect(row).toBeHidden();
  // Asked once, without another try, so the row has to be gone from the list before.
  await expect(crm.signIn(ilse)).rejects.toThrow('401');
  const deletions = await crm.requests('v1/staffs/', 'DELETE');
  expect(deletions).toHaveLength(1);
});

test('people whose new id the CRM keeps to itself are saved once, and stand in their lists', async ({
  app,
  page,
  crm,
}) => {
  // The pattern ends at the collection: `v1/staffs` fits, `v1/staffs/1` does not. The request
  // still goes through to the CRM, which really saves the person; just `insert_id` is taken out of
  // the answer on its way back.
  await page.route(/v1\/(staffs|contacts)$/, async (route) => {
    const response = await route.fetch();
    const { insert_id: _, ...json } = await response.json();
    await route.fulfill({ response, json });
  });
  // Fills whichever form is open, for a colleague or a contact, as both have these fields. A
  // second row of the same name would fail here too, since `toBeVisible` accepts one match and no
  // more. The count of zero asks for the form to be gone from the page, not merely covered.
  const write = async () => {
    await page.getByLabel('First Name').fill('Aaron');
    await page.getByLabel('Last Name').fill('Abel');
    await page.getByRole('textbox', { name: 'Email' }).first().fill('aaron@haldenmarsh.com');
    await app.button('Save').click();
    await expect(app.row('Aaron Abel')).toBeVisible();
    await expect(page.getByLabel('First Name')).toHaveCount(0);
  };
  await app.startAs(maren, crm);
  await app.chooseInMenu('Staff');
  await app.button('New Staff').click();
  await page.getByLabel('Employee number').fill('E-78');
  await write();
  await app.start('/admin/customers/view/1');
  await app.showTab('Contacts');
  await app.button('New Contact').click();
  // Five bytes that are no real picture will do, because the last check looks for the file's name
  // in the address of the image and not at what it shows.
  const picture = { name: 'Aaron.png', mimeType: 'image/png', buffer: Buffer.from('Aaron') };
  await page.locator('input[type=file]').setInputFiles(picture);
  await write();
  await expect(app.row('Aaron Abel').locator('img')).toHaveAttribute('src', /Aaron/);
});

test('who changes her own name reads it in the menu', async ({ app, page, crm }) => {
  await app.startAs(maren, crm);
  await app.chooseInMenu('Staff');
  await app.row(maren.email).click();
  await app.button('Edit Staff').click();
  await page.getByLabel('Last Name').fill('Quillfeather');
  await app.button('Update').click();
  // The editor has to be gone before Back is tapped, or the tap might meet a screen that is just
  // leaving.
  await expect(page.getByLabel('Last Name')).toBeHidden();
  await app.button('Back').click();
  // No new start lies between the change and this look, so the running app has to take the new
  // name into its menu.
  const menu = await app.openMenu();
  await expect(menu).toContainText('Quillfeather');
});

test('a colleague can be switched off, but nobody themselves', async ({ app, crm }) => {
  await app.startAs(maren, crm);
  await app.chooseInMenu('Staff');
  const active = app.row('Amara Okafor').getByRole('switch');
  await active.click();
  // The rows are read once further down, so the switch first has to be usable again and off.
  await expect(active).toBeEnabled();
  await expect(active).not.toBeChecked();
  const amara = (await crm.rows('staffs')).find(({ lastname }) => lastname === 'Okafor');
  expect(amara).toMatchObject({ active: '0' });
  const own = app.row(maren.email);
  // The direct buttons of a row are what lies behind it. A list of one text allows for one button,
  // which rules out Delete as well.
  await expect(own.locator('> button')).toHaveText(['Edit']);
  await expect(own.getByRole('switch')).toHaveCount(0);
});

test("somebody's projects are those that they work on", async ({ app, crm }) => {
  const own = (await crm.rows('projects')).filter(({ members }) => members.includes(priya.staffid));
  // The one signed in and the one looked at differ on purpose: the projects have to be those of
  // the profile, not of the user.
  await app.remember(crm, maren);
  await app.start(`/admin/staffs/view/${priya.staffid}`);
  await app.showTab('Projects');
  // `rowTitles` sorts as text, and so does the expected list: `#10 - ` comes before `#2 - ` on
  // both sides. Polling gives the rows time to arrive.
  await expect
    .poll(() => app.rowTitles())
    .toEqual(own.map(({ id, name }) => `#${id} - ${name}`).sort());
});

test('the way back from somebody leads to the list only if they were found there', async ({
  app,
  crm,
}) => {
  await app.startAs(maren, crm);
  await app.chooseInMenu('Staff');
  await app.row('Amara Okafor').click();
  await app.button('Back').click();
  await app.isAt('Staff Members');
  // The list is still the screen underneath, but this profile is opened from the menu, so Back has
  // to pass the list by.
  const menu = await app.openMenu();
  await menu.getByText(maren.email).click();
  await app.isAt('View staff # 1');
  await app.button('Back').click();
  await app.isAtDashboardOf(maren);
  // The CRM may refuse one's own profile to whoever can't see their colleagues.
  expect(await crm.requests('v1/staffs/1')).toEqual([]);
});

test('nobody is called inactive by what a sign-in leaves out', async ({ app, page, crm }) => {
  // The field is absent from this answer rather than `'0'`, and the app must not take the one for
  // the other.
  const { active: _, ...staff } = (await crm.signIn(maren))['data'] as Record<string, unknown>;
  await crm.trouble({ on: 'v2/staffs', json: staff });
  await app.startAs(maren, crm);
  const menu = await app.openMenu();
  await menu.getByText(maren.email).click();
  await app.isAt('View staff # 1');
  // `Inactive` is also hidden on a screen that has not been drawn yet, so the profile has to show
  // something first.
  await expect(page.getByRole('link', { name: maren.email })).toBeVisible();
  await expect(page.getByText('Inactive')).toBeHidden();
});

test('a photo taken with the phone shows once the CRM has it', async ({
  app,
  page,
  crm,
  phone,
}) => {
  const shown = page.getByRole('img', { name: 'Maren Lindqvist' });
  await app.startAs(maren, crm);
  await app.start('/admin/staffs/view/1');
  await expect(shown).toHaveAttribute('src', /portrait/);
  phone.photo = `data:image/jpeg;base64,${btoa('smile')}`;
  // Just the first upload is refused. The old portrait has to stay then, and the second attempt
  // goes through.
  await crm.trouble({ on: 'profile_image', refusal: 'Too dark.', times: 1 });
  await app.button('Take a photo').click();
  await expect(app.toast('Too dark.')).toBeVisible();
  await expect(shown).toHaveAttribute('src', /portrait/);
  await app.button('Take a photo').click();
  await expect(app.toast('Profile image uploaded successfully.')).toBeVisible();
  // The photo itself is a JPEG in a data URL, which this pattern doesn't fit: the image has to
  // come from an address of the CRM.
  await expect(shown).toHaveAttribute('src', /\d+\.png$/);
});

test('who only sees the staff is offered nothing that would change it', async ({ app, crm }) => {
  await app.startAs(jonas, crm);
  await app.chooseInMenu('Staff');
  // `behind` waits for the row, so the missing button below is looked for on a list that has been
  // drawn.
  expect(await app.behind(app.row('Amara Okafor'))).toEqual([]);
  await expect(app.button('New Staff')).toHaveCount(0);
});
