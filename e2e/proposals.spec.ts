/*
 * Drives the proposal screens in a browser against a demo CRM, then compares the CRM's rows and
 * recorded requests with what was entered or shown. Tests choose their proposals by properties
 * instead of fixed ids, so a change to the demo data can leave a test without a match. Each test
 * calls app.remember before the app starts, opens a screen, acts through its buttons and waits for
 * a visible result before it reads rows again. Refusals, lost answers and a missing network are
 * arranged just before the tap that is to meet them, because the screen itself has to load first.
 */
import type { Row } from '../demo-crm/installation.ts';
import type { App } from './support/app.ts';
import type { Crm } from './support/crm.ts';
import { expect, jonas, maren, test } from './support/test.ts';

/**
 * Rows hold ids, flags and amounts as strings, so these constants are strings as well and can be
 * compared with ===.
 */
const EURO = '2';
const SENT = '4';

/**
 * Reads the rows anew at each call, so a call after an action sees its result. The first match
 * wins, and any truthy answer of isMeant counts as a match. If nothing matches, the result is
 * undefined despite the type, and the test fails at its first use.
 */
const proposalThat = async (crm: Crm, isMeant: (proposal: Row) => unknown): Promise<Row> =>
  (await crm.rows('proposals')).find(isMeant)!;

/**
 * An empty or missing id means that no invoice or estimate was made yet. The test is for
 * truthiness, so an id of '0' would count as converted.
 */
const isToCustomer = ({ rel_type, invoice_id, estimate_id, status }: Row) =>
  rel_type === 'customer' && !invoice_id && !estimate_id && status === SENT;

/**
 * Both dates are compared as text, which follows time as long as the year comes first. A bare date
 * is shorter than the timestamp that begins with it, so '2030-05-01' is less than
 * '2030-05-01T08:00:00.000Z': an offer that ends today no longer counts as running.
 */
const isRunning = (row: Row) => isToCustomer(row) && row['open_till'] > new Date().toISOString();

/**
 * Returns only once the heading shows the proposal's number, so that callers may prepare trouble
 * or open menus without disturbing the first load.
 */
async function open(app: App, { id }: Row): Promise<void> {
  await app.start(`/admin/proposals/view/${id}`);
  // Id '12' becomes PRO-000012. An id of more than six digits would stay uncut.
  const number = `PRO-${id.padStart(6, '0')}`;
  await expect(app.page.getByRole('heading', { name: number })).toBeVisible();
}

/** Screens may lie over the one that they were opened from. */
const title = (app: App, name: string) => app.page.locator('ion-title').filter({ hasText: name });
/**
 * A locator is looked up afresh at each expectation, so the same call serves before and after an
 * item is added.
 */
const total = (app: App) => app.page.locator('app-totals-card .total dd');

test('an offer is made to a customer whom only a search finds', async ({ app, page, crm }) => {
  await crm.writeGermanDates();
  const projects = await crm.rows('projects');
  // Takes the matching customer nearest the end of the rows. Each condition is needed further
  // down: the currency for the totals in euros, a project to pick, and a city to compare with the
  // written proposal.
  const customer = (await crm.rows('customers')).findLast(
    ({ userid, default_currency, active, billing_city }) =>
      default_currency === EURO &&
      active === '1' &&
      billing_city &&
      projects.some(({ clientid }) => clientid === userid),
  )!;
  const project = projects.find(({ clientid }) => clientid === customer['userid'])!;
  const contact = (await crm.rows('contacts')).find(
    ({ userid, is_primary }) => userid === customer['userid'] && is_primary === '1',
  )!;
  const [item] = await crm.rows('items');
  // A known rate without taxes makes the totals below predictable, whatever the demo data says
  // about this item.
  await crm.change('items', item!['id'], { rate: '47.50', tax: '', tax2: '' });

  await app.remember(crm, maren);
  await app.start('/admin/proposals/list');
  await app.button('New Proposal').click();
  await page.getByLabel('Subject').fill('Shelves for the cellar');
  await app.choose('Related', 'Customer');
  await app.pick('* Customer', customer['company']);
  await app.pick('Projects', project['name']);
  await expect(page.getByLabel('Email')).toHaveValue(contact['email']);
  await app.choose('Discount Type', 'Before Tax');
  // Saved too early on purpose: there is no item yet. The form has to survive the refusal with
  // subject, customer and project, as they are expected in the written row.
  await app.button('Save').click();
  await expect(app.toast('Please add at least one item to create the proposal')).toBeVisible();
  await page.getByLabel('Item', { exact: true }).fill('Shelf');
  await page.getByLabel('Unit').fill('pcs');
  await page.getByLabel('Qty').fill('5');
  await page.getByLabel('Rate').fill('55.5');
  await app.button('Add').click();
  // Turns the discount from a percentage into an amount. Five shelves at 55.50 make 277.50, and
  // less 25 that is 252.50; 25 percent off would give about 208.13.
  await app.button('%').click();
  await app.button('Fixed Amount').click();
  await page.getByLabel('Discount', { exact: true }).fill('25');
  await expect(total(app)).toHaveText('252,50€');
  // An item from the CRM's own list brings its description and rate along. One piece at 47.50
  // lifts 252.50 to 300.00, and the fixed discount stays at 25.
  await app.pick('Add Item', item!['description']);
  await app.button('Add').click();
  await expect(total(app)).toHaveText('300,00€');
  await app.button('Save').click();
  // This text belongs to the saved proposal. Waiting for it keeps the rows from being read before
  // the CRM has written the new one.
  await expect(page.getByText(`This proposal is related to project`)).toContainText(
    project['name'],
  );

  // The subject is the only handle on the new row, as its id isn't known here. The CRM keeps
  // '300.00' where the screen shows 300,00€.
  const written = await proposalThat(crm, ({ subject }) => subject === 'Shelves for the cellar');
  expect(written).toMatchObject({
    rel_type: 'customer',
    rel_id: customer['userid'],
    project_id: project['id'],
    currency: EURO,
    address: customer['billing_street'],
    city: customer['billing_city'],
    total: '300.00',
    discount_total: '25.00',
    items: [
      { rate: '55.50', unit: 'pcs' },
      { description: item!['description'], rate: '47.50', unit: '' },
    ],
  });
});

// Customers are found by userid and named by company, leads by id and name. The table carries
// these column names so that one test body serves both.
for (const [kind, rows, key, name, label] of [
  ['customer', 'customers', 'userid', 'company', '* Customer'],
  ['lead', 'leads', 'id', 'name', '* Lead'],
] as const) {
  test(`the ${kind} of an offer, picked once more, changes nothing`, async ({ app, page, crm }) => {
    await app.remember(crm, maren);
    const proposal = await proposalThat(crm, ({ rel_type }) => rel_type === kind);
    const recipient = (await crm.rows(rows)).find((row) => row[key] === proposal['rel_id'])!;
    await app.start(`/admin/proposals/edit/${proposal['id']}`);
    // The address typed here differs from the recipient's own. If picking the same recipient again
    // filled the form from their record, it would be overwritten, and the comparison at the end
    // would show it.
    await page.getByLabel('Email').fill('orders@example.com');
    await app.pick(label, recipient[name]);
    await app.button('Update').click();
    // The editor gives way to this screen after the update, so the rows are read only then.
    await app.isAt('View Proposal');
    const { rel_id, proposal_to, phone } = proposal;
    expect(await proposalThat(crm, ({ id }) => id === proposal['id'])).toMatchObject({
      rel_id,
      proposal_to,
      phone,
      email: 'orders@example.com',
    });
  });
}

test('an offer is accepted, and billed once as it was accepted', async ({ app, page, crm }) => {
  await app.remember(crm, maren);
  // Number() matters here: '0.00' is a truthy string but the number 0, so proposals without a
  // percentage discount are passed over.
  const proposal = await proposalThat(
    crm,
    ({ discount_percent, rel_type, status }) =>
      Number(discount_percent) && rel_type === 'customer' && status === '1',
  );
  await open(app, proposal);
  await app.chooseFrom('More', 'Mark as Accepted');
  await expect(app.status).toHaveText('Accepted');
  await app.chooseFrom('Convert', 'Invoice');
  await expect(title(app, 'Convert to Invoice')).toBeVisible();
  await expect(total(app)).toContainText(proposal['total']);
  await app.button('Save').click();
  await expect(title(app, 'View Invoice')).toBeVisible();
  const [invoice] = await crm.rows('invoices');
  const modes = (await crm.rows('payment_modes')).map(({ id }) => id);
  // The conversion is sent as a form of named parts. Lists travel in it as one string joined by
  // commas, so the ids '3' and '4' are expected as '3,4'.
  const { parts } = (await crm.requests('convert_to_invoice'))[0]!;
  const ids = proposal['items'].map(({ id }: Row) => id);
  expect(parts).toContainEqual({ name: 'allowed_payment_modes', value: modes.join() });
  expect(parts).toContainEqual({ name: 'removed_items', value: ids.join() });
  // The total is renamed because the helper of that name is already used in this test.
  const { total: agreed, discount_type, discount_percent, rel_id, items } = proposal;
  // Of the items only the units are compared, but toMatchObject also wants arrays of equal length,
  // so a lost or doubled item would fail.
  expect(invoice).toMatchObject({
    clientid: rel_id,
    project_id: '',
    total: agreed,
    discount_type,
    discount_percent,
    allowed_payment_modes: modes,
    items: items.map(({ unit }: Row) => ({ unit })),
  });

  // The screens beneath keep their own Back buttons in the page. The last one belongs to the
  // screen on top.
  await app.button('Back').last().click();
  await app.isAt('View Proposal');
  await expect(app.button('Convert')).toBeHidden();
  await app.button('More').click();
  // Copy has to be seen first. While the menu is still closed, the next expectation would hold at
  // once and prove nothing.
  await expect(app.button('Copy')).toBeVisible();
  await expect(page.getByRole('button', { name: 'Mark as' })).toHaveCount(0);
  await app.button('Cancel').click();
  await app.button(invoice!['invoice_number']).click();
  await expect(title(app, 'View Invoice')).toBeVisible();
});

test('a customer is reminded of an offer, and its copy opens in the editor', async ({
  app,
  page,
  crm,
  network,
}) => {
  await app.remember(crm, maren);
  const proposal = await proposalThat(crm, isRunning);
  await open(app, proposal);
  // The answer to the first reminder gets lost, so the app can't know whether the CRM has acted.
  // It has to say so instead of reporting success or failure, and let the user try again.
  await network.loseAnswer('DELETE', 'v1/proposals/send_expiry_reminder/*');
  await app.chooseFrom('More', 'Send expiration reminder');
  await expect(app.toast('Check whether it was saved before you try again')).toBeVisible();
  await app.chooseFrom('More', 'Send expiration reminder');
  await expect(app.toast('Expiration reminder sent successfully.')).toBeVisible();
  const before = await crm.rows('proposals');
  const reminded = before.filter(({ is_expiry_notified }) => is_expiry_notified);
  // Comparing the whole list shows two things at once: this proposal changed in nothing but the
  // mark, and no other proposal was marked.
  expect(reminded).toEqual([{ ...proposal, is_expiry_notified: '1' }]);

  await app.chooseFrom('More', 'Copy');
  await app.isAt('Edit Proposal');
  // The copy is expected at the head of the rows. That the others equal the earlier list proves
  // that copying left the original alone.
  const [copy, ...others] = await crm.rows('proposals');
  // Within this test, total is now the proposal's figure and hides the helper of the same name.
  const { subject, rel_id, total } = proposal;
  expect(copy).toMatchObject({ subject, rel_id, total });
  expect(others).toEqual(before);
  await expect(page).toHaveURL(`/admin/proposals/edit/${copy!['id']}`);
});

test('an offer that a colleague has billed is not billed again', async ({ app, crm }) => {
  await app.remember(crm, maren);
  const proposal = await proposalThat(crm, isToCustomer);
  await open(app, proposal);
  // The proposal must be loaded as unbilled before the prepared answer takes its place. Otherwise
  // Convert would be missing from the start, and the test couldn't choose it.
  await expect(app.button('Convert')).toBeVisible();
  const billed = { ...proposal, invoice_id: '7', formated_invoice_id: 'INV-000007' };
  await crm.trouble({ on: `v1/proposals/${proposal['id']}`, json: billed });
  // The number INV-000007 exists only in the prepared answer, so it can appear only if the
  // proposal is read again before the conversion screen opens.
  await app.chooseFrom('Convert', 'Invoice');
  await expect(app.button('INV-000007')).toBeVisible();
  await expect(app.button('Convert')).toBeHidden();
  await expect(title(app, 'Convert to Invoice')).toHaveCount(0);
});

test('an offer to a lead carries what the lead is known by, in any currency', async ({
  app,
  page,
  crm,
}) => {
  await app.remember(crm, maren);
  // The lead needs an address, which is compared below, and must not be a customer yet, since the
  // test first meets the refusal and then converts them.
  const lead = (await crm.rows('leads')).find(({ address, clientid }) => address && !clientid)!;
  await app.start(`/admin/leads/view/${lead['id']}`);
  await page.getByRole('tab', { name: 'Proposals' }).click();
  await app.button('New Proposal').click();
  await expect(page.getByLabel('Email')).toHaveValue(lead['email']);
  await expect(app.button(`* Lead ${lead['name']}`)).toBeVisible();

  await page.getByLabel('Subject').fill('Two shelves');
  // Seen enabled here, the button can be disabled further down only because of the change of
  // recipient.
  await expect(app.button('Save')).toBeEnabled();

  // Somebody else, after a look at the customers.
  await app.choose('Related', 'Customer');
  // The lead's number would mean a customer who has nothing to do with it.
  await expect(app.button('Save')).toBeDisabled();
  await app.choose('Related', 'Lead');
  await app.pick('* Lead', lead['name']);
  await app.choose('Currency', 'EUR €');
  await page.getByLabel('Item', { exact: true }).fill('Shelf');
  // No quantity is entered, so the total of 40,00€ seen later also shows that an item starts with
  // a quantity of one.
  await page.getByLabel('Rate').fill('40');
  await app.button('Add').click();
  await app.button('Save as Draft').click();
  await expect(title(app, 'View Proposal')).toBeVisible();
  const written = await proposalThat(crm, ({ subject }) => subject === 'Two shelves');
  expect(written).toMatchObject({
    rel_type: 'lead',
    rel_id: lead['id'],
    currency: EURO,
    status: '6',
    proposal_to: lead['name'],
    phone: lead['phonenumber'],
    address: lead['address'],
    city: lead['city'],
    country: lead['country'],
  });

  await app.chooseFrom('Convert', 'Estimate');
  await expect(app.toast(/convert the lead to customer in order to create Estimate/)).toBeVisible();
  await app.button('Back').last().click();
  await expect(app.row('Two shelves')).toContainText('40,00€');

  // Whoever does as they are told can go on from the row that they know.
  await app.showTab('Profile');
  await app.button('Convert to customer').click();
  await page.getByLabel('First Name').fill('Ada');
  await page.getByLabel('Last Name').fill('Quill');
  await app.button('Save').click();
  await expect(app.button('View Customer')).toBeVisible();
  await app.showTab('Proposals');
  await app.row('Two shelves').click();
  await app.chooseFrom('Convert', 'Estimate');
  await expect(title(app, 'Convert to Estimate')).toBeVisible();
  await expect(total(app)).toContainText('40,00€');
  await app.button('Save').click();
  await expect(title(app, 'View estimate')).toBeVisible();
  // The lead is read again because the row from the start of the test has no clientid; it was
  // chosen for that. The estimate must belong to the customer made from this lead.
  const { clientid } = (await crm.rows('leads')).find(({ id }) => id === lead['id'])!;
  expect((await crm.rows('estimates'))[0]).toMatchObject({ clientid, currency: EURO });
});

test('leads that could not be read are offered when the network returns', async ({
  app,
  page,
  crm,
  network,
}) => {
  await app.remember(crm, maren);
  await app.start('/admin/proposals/create');
  // Once this button shows, the form stands. Going offline earlier would hit the loading of the
  // editor instead of the reading of the leads.
  await expect(app.button('Assigned')).toBeVisible();
  await network.goAway();
  await app.choose('Related', 'Lead');
  await expect(app.toast('No internet connection available.')).toBeVisible();
  await network.comeBack();
  // The field is tapped again without choosing Lead a second time, so the tap itself has to fetch
  // what failed before.
  await app.button('* Lead').click();
  await expect(page.locator('app-choices-sheet').getByRole('radio').first()).toBeVisible();
});

test('what the CRM refuses or nobody answers leaves the proposal as it is', async ({
  app,
  page,
  crm,
  network,
}) => {
  await app.remember(crm, maren);
  const proposal = await proposalThat(crm, isRunning);
  await open(app, proposal);
  const refusals = [
    ['More', 'Mark as Declined', 'mark_action_status'],
    ['More', 'Copy', 'proposals/copy'],
    ['More', 'Send expiration reminder', 'send_expiry_reminder'],
    ['PDF', 'View PDF', 'proposals/pdf'],
  ] as const;
  for (const [menu, entry, call] of refusals) {
    // Each refusal holds for one call, and its text names the entry. A message left over from the
    // previous round therefore can't satisfy this one.
    await crm.trouble({ on: call, refusal: `Not today: ${entry}`, times: 1 });
    await app.chooseFrom(menu, entry);
    await expect(app.toast(`Not today: ${entry}`)).toBeVisible();
    await app.isAt('View Proposal');
    await expect(app.status).toHaveText('Sent');
  }

  await app.chooseFrom('Convert', 'Estimate');
  // The same form is saved three times: refused, without a network, and at last with success. It
  // has to stay open and usable after both failures.
  await crm.trouble({ on: 'convert_to_estimate', refusal: 'The books are closed.', times: 1 });
  await app.button('Save').click();
  await expect(app.toast('The books are closed.')).toBeVisible();
  await network.goAway();
  await app.button('Save').click();
  await expect(app.toast('No internet connection available.')).toBeVisible();
  expect(await crm.rows('proposals')).toContainEqual(proposal);
  await network.comeBack();
  // It is made, but the proposal can't be read: it is not offered a second time.
  await crm.trouble({ on: `v1/proposals/${proposal['id']}`, status: 500 });
  await app.button('Save').click();
  await expect(title(app, 'View estimate')).toBeVisible();
  await expect(page.locator('app-document-totals')).toContainText('$');
  await app.button('Back').last().click();
  await app.isAt('View Proposal');
  await expect(app.button('Convert')).toBeHidden();
  const [estimate] = await crm.rows('estimates');
  expect(estimate!['total']).toBe(proposal['total']);
});

test('what is said on a proposal, and the texts kept with it', async ({ app, page, crm }) => {
  await app.remember(crm, maren);
  await open(app, await proposalThat(crm, isToCustomer));
  // Button and field may bear the same name, as they do for comments. Asking for a textbox tells
  // them apart.
  const write = async (button: string, field: string, text: string) => {
    await app.button(button).click();
    await page.getByRole('textbox', { name: field }).fill(text);
  };
  await page.getByRole('tab', { name: 'Comments' }).click();
  await write('Write a Comment', 'Write a Comment', 'Oak or ash?\nThey decide on Monday.');
  await app.button('Save').click();
  await app.chooseBehind(app.row('Oak or ash?'), 'Edit');
  const field = page.getByRole('textbox', { name: 'Write a Comment' });
  // The line break has to come back from the CRM as it was typed, neither dropped nor turned into
  // markup.
  await expect(field).toHaveValue('Oak or ash?\nThey decide on Monday.');
  await field.fill('Oak.\nThey have decided.');
  await app.button('Update').click();
  await expect(app.row('Oak or ash?')).toBeHidden();
  await app.deleteRow(app.row('They have decided.'));
  await expect(app.row('They have decided.')).toBeHidden();

  await page.getByRole('tab', { name: 'Templates' }).click();
  await write('Add Template', 'Title', 'Terms of delivery');
  await app.button('Save').click();
  await expect(app.row('Terms of delivery')).toBeVisible();
  const [template, ...others] = await crm.rows('templates');
  await app.chooseBehind(app.row('Terms of delivery'), 'Edit');
  await page.getByRole('textbox', { name: 'Title' }).fill('Terms of collection');
  await app.writing.fill('From our yard.');
  await app.button('Update').click();
  await expect(app.row('Terms of collection')).toBeVisible();
  // Order counts in this comparison: the changed template keeps its place and the others stay as
  // they were. Plain words typed into the formatted field are stored as a paragraph.
  expect(await crm.rows('templates')).toEqual([
    { ...template, name: 'Terms of collection', content: '<p>From our yard.</p>' },
    ...others,
  ]);
});

test('a wide picture in a template fits on the screen', async ({ app, page, crm }) => {
  await app.remember(crm, maren);
  const content = '<p><img src="/assets/app-icon.svg" alt="Plan" width="1200"></p>';
  await crm.trouble({ on: 'templates/search', json: [{ id: '1', name: 'Plan', content }] });
  await open(app, await proposalThat(crm, isToCustomer));
  await page.getByRole('tab', { name: 'Templates' }).click();
  // The box is null while the picture can't be seen. Its right edge is x + width, so a picture
  // that starts at 16 must be narrower than 374, although its markup asks for 1200.
  const { x, width } = (await page.getByRole('img', { name: 'Plan' }).boundingBox())!;
  expect(x + width).toBeLessThan(390);
});

test('before its version 294, the CRM hears of no project', async ({ app, page, crm }) => {
  await crm.changeSettings({ orvane_current_version: '290' });
  await app.remember(crm, maren);
  // The proposal has a project on purpose. With an empty one, a project_id left out of the request
  // would say little.
  const { id } = await proposalThat(crm, (row) => isToCustomer(row) && row['project_id']);
  await app.start(`/admin/proposals/edit/${id}`);
  // Waits until the stored subject has arrived in the form. Words typed before that could be
  // overwritten by it.
  await expect(page.getByLabel('Subject')).not.toHaveValue('');
  await page.getByLabel('Subject').fill('New words');
  await expect(app.button('Update')).toBeEnabled();
  await expect(page.getByRole('button', { name: 'Projects' })).toBeHidden();
  await app.button('Update').click();
  await app.isAt('View Proposal');
  const [request] = await crm.requests(`v1/proposals/${id}`, 'PUT');
  expect(request!.values).toMatchObject({ subject: 'New words' });
  // Not even an empty project_id may be sent, so the property itself has to be absent.
  expect(request!.values).not.toHaveProperty('project_id');
});

test('who may only look converts, copies and marks nothing', async ({ app, page, crm }) => {
  await app.remember(crm, jonas);
  const comments = (await crm.rows('comments')).filter(({ rel_type }) => rel_type === 'proposal');
  // An unconverted proposal is needed so that a hidden Convert comes from the person's rights and
  // not from an existing invoice. It also needs a comment whose actions can be looked for.
  const proposal = await proposalThat(
    crm,
    ({ id, invoice_id, estimate_id }) =>
      !invoice_id && !estimate_id && comments.some(({ rel_id }) => rel_id === id),
  );
  await open(app, proposal);
  await expect(app.button('Convert')).toBeHidden();
  await app.button('More').click();
  await expect(app.button('View Proposal as Customer')).toBeVisible();
  await expect(app.button('Copy')).toBeHidden();
  await expect(page.getByRole('button', { name: 'Mark as' })).toHaveCount(0);
  await app.button('Cancel').click();
  await app.showTab('Comments');
  const { content } = comments.find(({ rel_id }) => rel_id === proposal['id'])!;
  // The row is looked up by the first line of the comment alone, since the text may run over
  // several.
  expect(await app.behind(app.row(content.split('\n')[0]).first())).toEqual([]);
  await expect(app.button('Write a Comment')).toHaveCount(0);
});

test('a proposal that is deleted on its screen leaves the list, and nobody asks for its comments', async ({
  app,
  crm,
}) => {
  await app.remember(crm, maren);
  await app.start('/admin/proposals/list');
  const [newest] = (await crm.rows('proposals')).slice(-1);
  const number = `PRO-${newest!['id'].padStart(6, '0')}`;
  await app.row(number).click();
  // Counts the requests made so far whose address holds this part, so the figures only grow during
  // the test.
  const askedFor = async (what: string) => (await crm.requests(`proposals/${what}`)).length;
  await app.showTab('Comments');
  await expect.poll(() => askedFor('comment')).toBe(1);
  await app.showTab('Proposal');
  await app.chooseFrom('More', 'Delete');
  await app.confirmDelete();
  await app.isAt('Proposals');
  await expect(app.row('PRO-').first()).toBeVisible();
  await expect(app.row(number)).toBeHidden();
  // One search came with the start and the second follows the deletion. Waiting for it gives a
  // stray request for comments time to show up before the last count.
  await expect.poll(() => askedFor('search')).toBe(2);
  expect(await askedFor('comment')).toBe(1);
});
