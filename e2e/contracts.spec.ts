/*
 * Follows contracts through the app: writing, editing, signing, copying, printing, deleting, and
 * the files, comments, templates and tasks that hang on them. The tests take their contract from
 * the rows the demo CRM holds, act on it through the screens, and read the rows or the noted
 * requests again to see what was really stored. A row that was read earlier is a snapshot, so it
 * serves as the state before and has to be fetched anew for the state after. Refusals are arranged
 * for one call only, so the same step can be repeated at once and succeed.
 */
import type { Row } from '../demo-crm/installation.ts';
import type { App } from './support/app.ts';
import type { Crm } from './support/crm.ts';
import { expect, jonas, maren, test } from './support/test.ts';

/**
 * Gives the first contract that fits. The exclamation mark only quiets the type checker: if none
 * fits, the result is undefined and the test breaks where it is used.
 */
const contractThat = async (crm: Crm, fits: (row: Row) => unknown): Promise<Row> =>
  (await crm.rows('contracts')).find(fits)!;

/**
 * A contract can be signed by the customer or marked as signed by staff, and the two flags are
 * kept apart as text. Only '0' in both leaves every signing action open.
 */
const isUnsigned = (row: Row) => row['signed'] === '0' && row['marked_as_signed'] === '0';

/**
 * Waits for the subject, so that what follows acts on a loaded contract.
 */
async function open(app: App, { id, subject }: Row): Promise<void> {
  await app.start(`/admin/contracts/view/${id}`);
  await expect(app.page.getByText(subject, { exact: true })).toBeVisible();
}

const statusOn = (app: App) => app.page.locator('.plate app-status-pill');

test('a contract is written, changed and deleted', async ({ app, page, crm }) => {
  await crm.writeGermanDates();
  // The cast promises at least one project, which lets the first be used without a check for
  // undefined. The others serve to find a customer who has work of his own.
  const [project, ...others] = (await crm.rows('projects')) as [Row, ...Row[]];
  // It is the contract of somebody with whom the customer of the project works.
  const { userid, company } = (await crm.rows('customers')).find(
    ({ userid, active }) =>
      userid !== project['clientid'] &&
      active === '1' &&
      others.some(({ clientid }) => clientid === userid),
  )!;

  await app.startAs(maren, crm);
  await app.chooseInMenu('Contracts');
  await app.button('New Contract').click();
  await page.getByRole('checkbox', { name: 'Hide from customer' }).click();
  await page.getByLabel('Subject').fill('Two new counters');
  // The subject alone is not enough, as the customer is still to be picked.
  await expect(app.button('Save')).toBeDisabled();
  await app.pick('Customer', company);
  await app.pick('Projects', project['name']);
  await page.getByLabel('Contract Value').fill('1250.5');
  await app.pick('Contract type', 'Works');
  await page.getByRole('checkbox', { name: 'Drawings' }).click();
  await page.getByLabel('Description').fill('Oak & ash.\nNo varnish. <ada@quill.example>');
  // The first Save is refused and the second goes through. The form has to keep its content in
  // between, which the comparison of the two requests proves further down.
  await crm.trouble({ on: 'v1/contracts', method: 'POST', refusal: 'Not on Sundays.', times: 1 });
  await app.button('Save').click();
  await expect(app.toast('Not on Sundays.')).toBeVisible();
  await app.button('Save').click();
  await app.isAt('View Contract');
  await expect(statusOn(app)).toHaveText('Not Signed');
  const description = page.getByText('No varnish.');
  // The inner text keeps the line break as it is displayed, and the address in angle brackets must
  // appear as text instead of vanishing as markup.
  await expect(description).toHaveText('Oak & ash.\nNo varnish. <ada@quill.example>', {
    useInnerText: true,
  });

  const [first, second] = await crm.requests('v1/contracts', 'POST');
  expect(second!.parts).toEqual(first!.parts);
  // The CRM takes any flag that is named for one that is on.
  expect(second!.values).toMatchObject({ not_visible_to_client: 'true', dateend: '' });
  // As the name alone switches a flag on, sending trash with any value would count, so it must be
  // left out altogether.
  expect(second!.values).not.toHaveProperty('trash');
  // The newest row comes first.
  const written = (await crm.rows('contracts'))[0]!;
  expect(written).toMatchObject({
    subject: 'Two new counters',
    client: userid,
    project_id: project['id'],
    contract_value: '1250.50',
    contract_type: '3',
    custom_fields: { 64: ['Drawings'] },
  });

  await app.button('Edit Contract').click();
  await page.getByLabel('Subject').fill('Three new counters');
  await app.button('Update').click();
  await expect(page.getByText('Three new counters')).toBeVisible();
  await app.button('Back').last().click();
  await app.row('Three new counters').click();
  await app.chooseFrom('More', 'Delete');
  await app.confirmDelete();
  await app.isAt('Contracts');
  // A row must be there before the absence of another means anything. On a list that is still
  // loading, the check below would pass at once.
  await expect(app.row('#').first()).toBeVisible();
  await expect(app.row('Three new counters')).toBeHidden();
});

test('a contract brings its project and its type, however late the lists come', async ({
  app,
  page,
  crm,
}) => {
  await app.remember(crm, maren);
  // Number turns '0' and an empty text into 0, which does not fit, so only a contract with a
  // project is taken.
  const contract = await contractThat(crm, ({ project_id }) => Number(project_id));
  const type = (await crm.rows('contract_types')).find(
    ({ id }) => id === contract['contract_type'],
  )!;
  // Both lists are held back before the page opens. The form has to show the project and the type
  // from the contract itself, and must not lose them when the lists arrive.
  const lists = [await crm.hold('projects/search'), await crm.hold('contract_type')];
  await app.start(`/admin/contracts/edit/${contract['id']}`);
  // The space after the number matters: '#1 ' does not match '#12 '.
  await expect(page.getByRole('button', { name: 'Projects' })).toContainText(
    `#${contract['project_id']} `,
  );
  await expect(page.getByRole('button', { name: 'Contract type' })).toContainText(type['name']);
  for (const list of lists) await app.receive(list);
  await app.button('Update').click();
  await app.isAt('View Contract');
  // Everything but the custom fields has to come back unchanged from a save without edits.
  const { custom_fields: _, ...content } = contract;
  expect(await contractThat(crm, ({ id }) => id === contract['id'])).toMatchObject(content);

  await app.button('Edit Contract').click();
  await app.pick('Customer', 'Yilmaz');
  await app.button('Update').click();
  await app.isAt('View Contract');
  // Another customer takes the project away. Number accepts '0' as well as an empty text for none.
  const moved = await contractThat(crm, ({ id }) => id === contract['id']);
  expect(moved['client']).not.toBe(contract['client']);
  expect(Number(moved['project_id'])).toBe(0);
});

test('signatures come and go, and a refusal says so', async ({ app, page, crm }) => {
  await app.remember(crm, maren);
  const contract = await contractThat(crm, isUnsigned);
  await open(app, contract);
  // Menu, entry and the call behind it. Each call is refused once, and the toast carries the name
  // of the entry, so a toast left over from the round before cannot satisfy the check.
  const refusals = [
    ['More', 'Mark as signed', 'mark_as_signed'],
    ['More', 'Copy', 'contracts/copy'],
    ['PDF', 'View PDF', 'contracts/pdf'],
  ] as const;
  for (const [menu, entry, call] of refusals) {
    await crm.trouble({ on: call, refusal: `Not today: ${entry}`, times: 1 });
    await app.chooseFrom(menu, entry);
    await expect(app.toast(`Not today: ${entry}`)).toBeVisible();
    await app.isAt('View Contract');
    await expect(statusOn(app)).toHaveText('Not Signed');
  }
  // The whole row is compared with the one read at the start, so a refused call may not have
  // altered a single field.
  expect(await crm.rows('contracts')).toContainEqual(contract);

  await app.chooseFrom('More', 'Mark as signed');
  await expect(statusOn(app)).toHaveText('Marked As Signed');
  await app.chooseFrom('More', 'Unmark as signed');
  await expect(statusOn(app)).toHaveText('Not Signed');

  await open(app, await contractThat(crm, ({ signed }) => signed === '1'));
  await expect(statusOn(app)).toHaveText('Signed');
  await app.button('More').click();
  await expect(app.button('Clear Signature')).toBeVisible();
  // The name matches parts and ignores case, so this one check rules out both 'Mark as signed' and
  // 'Unmark as signed'.
  await expect(page.getByRole('button', { name: 'as signed' })).toHaveCount(0);
  await app.button('Clear Signature').click();
  await expect(statusOn(app)).toHaveText('Not Signed');
});

test("a contract goes to paper, to the customer's page and into a copy", async ({
  app,
  page,
  crm,
}) => {
  await app.remember(crm, maren);
  const contract = await contractThat(crm, isUnsigned);
  await open(app, contract);
  // The wait is set up before the click, because the event could otherwise be over before anybody
  // listens. The same holds for the popup below.
  const downloading = page.waitForEvent('download');
  await app.chooseFrom('PDF', 'Download PDF');
  expect((await downloading).suggestedFilename()).toBe(`contract_${contract['id']}.pdf`);
  const opening = page.waitForEvent('popup');
  await app.chooseFrom('More', 'View Contract');
  await expect((await opening).getByText(contract['subject'])).toBeVisible();
  await app.chooseFrom('More', 'Copy');
  await app.isAt('Edit Contract');
  const copy = (await crm.rows('contracts'))[0]!;
  // Makes sure that the first row really is the copy, before the address and the subject are
  // checked against it.
  expect(copy['id']).not.toBe(contract['id']);
  await expect(page).toHaveURL(new RegExp(`/edit/${copy['id']}$`));
  await expect(page.getByLabel('Subject')).toHaveValue(contract['subject']);
});

test('left without a save, a copy leads back to its original, and is in the list', async ({
  app,
  crm,
}) => {
  await app.remember(crm, maren);
  await app.start('/admin/contracts/list');
  const { id, subject } = (await crm.rows('contracts')).at(-1)!;
  await app.row(`#${id} - ${subject}`).click();
  await app.chooseFrom('More', 'Copy');
  await app.isAt('Edit Contract');
  // The first Back leads from the form to the original and the second to the list. Pages beneath
  // keep their own Back button, so the last one is pressed.
  await app.button('Back').last().click();
  await app.isAt('View Contract');
  await app.button('Back').last().click();
  await app.isAt('Contracts');
  // The copy exists although its form was never saved. It is expected under the id after the
  // original's: from #12 comes #13, with the same subject.
  await expect(app.row(`#${Number(id) + 1} - ${subject}`)).toBeVisible();
});

test('files, comments, tasks and templates belong to their contract', async ({
  app,
  page,
  crm,
}) => {
  await app.remember(crm, maren);
  const contract = await contractThat(crm, isUnsigned);
  await open(app, contract);

  await app.showTab('Attachments');
  const plan = { name: 'Signed.pdf', mimeType: 'application/pdf', buffer: Buffer.from('x') };
  // The same file is chosen twice. The refused upload must leave no row behind and must not stop
  // the second attempt.
  await crm.trouble({ on: 'contracts/files', method: 'POST', refusal: 'Too many.', times: 1 });
  await page.locator('input[type=file]').setInputFiles(plan);
  await expect(app.toast('Too many.')).toBeVisible();
  await expect(page.getByText('Signed.pdf')).toBeHidden();
  await page.locator('input[type=file]').setInputFiles(plan);
  await expect(app.row('Signed.pdf')).toContainText('No Activity');
  const downloading = page.waitForEvent('download');
  await app.row('Signed.pdf').click();
  expect((await downloading).suggestedFilename()).toBe('Signed.pdf');

  // Opens a form by its button, fills one field, saves and waits for the new row. The row is
  // sought by the first line only: 'Three months?\nThey say two.' is found as 'Three months?'.
  const write = async (button: string, field: string, text: string) => {
    await app.button(button).click();
    await page.getByRole('textbox', { name: field }).fill(text);
    await app.button('Save').click();
    await expect(app.row(text.split('\n')[0]!)).toBeVisible();
  };
  await app.showTab('Comments');
  await write('Write a Comment', 'Write a Comment', 'Three months?\nThey say two.');
  await app.chooseBehind(app.row('Three months?'), 'Edit');
  // The editor has to bring back both lines, not just the one by which the row was found.
  await expect(page.getByRole('textbox')).toHaveValue('Three months?\nThey say two.');
  await page.getByRole('textbox').fill('Two months.');
  await app.button('Update').click();
  await expect(app.row('Two months.')).toBeVisible();
  await expect(app.row('Three months?')).toHaveCount(0);
  await app.deleteRow(app.row('Two months.'));
  await expect(app.row('Two months.')).toHaveCount(0);

  await app.showTab('Templates');
  await write('Add Template', 'Title', 'Terms of payment');
  await app.deleteRow(app.row('Terms of payment'));
  await expect(app.row('Terms of payment')).toBeHidden();
  expect(await crm.requests('v1/contracts/template')).toHaveLength(1);

  await app.showTab('Tasks');
  await app.button('New Task').click();
  await page.getByLabel('Subject').fill('Send it by post');
  await app.button('Save').click();
  await expect(page.locator('ion-title').last()).toHaveText('Send it by post');
  await app.button('Back').last().click();
  await expect(app.row('Send it by post')).toBeVisible();
  const [task] = await crm.rows('tasks');
  // The task was started from the contract's tab and nothing was picked by hand, so the link to
  // the contract must come from where the form was opened.
  expect(task).toMatchObject({ rel_type: 'contracts', rel_id: contract['id'] });
});

test('who may only look changes no contract', async ({ app, page, crm }) => {
  await app.remember(crm, jonas);
  await app.start('/admin/contracts/list');
  // An empty text fits any row, so this takes the first one, whichever it is. No action may lie
  // behind it.
  expect(await app.behind(app.row('').first())).toEqual([]);
  await expect(app.button('New Contract')).toBeHidden();
  await app.row('').first().click();
  await app.button('More').click();
  // A list of texts must match the buttons one for one and in this order, so one entry too many
  // fails as well.
  await expect(page.locator('.action-sheet-button')).toHaveText([
    'View Contract',
    'Delete',
    'Cancel',
  ]);
});
