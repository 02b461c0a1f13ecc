import type { Row } from '../demo-crm/installation.ts';
import type { App } from './support/app.ts';
import type { Crm, Person } from './support/crm.ts';
import { expect, maren, priya, test } from './support/test.ts';

/**
 * A string, because `taskOf` compares it with `===`; the number 4 would match no row that holds
 * its status as text.
 */
const IN_PROGRESS = '4';

/**
 * Works for kinds whose rows name their task in `taskid`. Timesheets use `task_id`, so they have
 * to be filtered separately. The rows are fetched on each call, which lets a test poll this
 * function until a change has been stored.
 */
const partsOf = async (crm: Crm, kind: string, { id }: Row): Promise<Row[]> =>
  (await crm.rows(kind)).filter((row) => row['taskid'] === id);

/** A task in progress that somebody works on, with a checklist. */
async function taskOf(crm: Crm, { staffid }: Person): Promise<Row> {
  // The names on the left follow the order of the kinds in the array; changing one without the
  // other would silently mix up people and checklist items.
  const [tasks, people, items] = await Promise.all(
    ['tasks', 'task_assignees', 'checklist_items'].map((kind) => crm.rows(kind)),
  );
  // Two items at least, since the checklist test writes in the first and the second. The first
  // task that fits is taken. The `!` checks nothing at run time: with no such task the result is
  // undefined, and `open` fails when it takes the task apart.
  return tasks!.find(
    ({ id, status }) =>
      status === IN_PROGRESS &&
      people!.some((entry) => entry['taskid'] === id && entry['staffid'] === staffid) &&
      items!.filter(({ taskid }) => taskid === id).length > 1,
  )!;
}

async function open(app: App, { id, name }: Row, tab?: string): Promise<void> {
  // The name has to be on the page before a tab is clicked, so that the click meets this task and
  // not a page still loading. Without `tab` the task stays on the tab it opens with.
  await app.start(`/admin/tasks/view/${id}`);
  await app.isAt(name);
  if (tab) await app.page.getByRole('tab', { name: tab }).click();
}

test('a task is written, worked on by the clock, and done', async ({ app, page, crm }) => {
  await crm.writeGermanDates();
  await app.remember(crm, maren);
  await app.start('/admin/tasks/list');
  await app.button('New Task').click();
  await page.getByLabel('Subject').fill('Paint the door');
  await app.choose('Related To', 'Customer');
  await app.button('Customer').click();
  // Only the first search is to fail. The longer text typed afterwards starts a second one, which
  // has to work although the first ended in an error.
  await crm.trouble({ on: 'get_relation_data', status: 500, times: 1 });
  await page.getByRole('searchbox').fill('kest');
  await expect(app.toast(/Internal Server Error/)).toBeVisible();
  await page.getByRole('searchbox').fill('kestrel');
  const customer = page.getByRole('radio', { name: 'Kestrel Coffee' });
  await customer.click();
  // What a search has found stays on offer.
  await page.getByRole('button', { name: 'Customer Kestrel' }).click();
  await customer.click();
  await app.button('Assignees').click();
  await page.getByRole('checkbox', { name: 'Maren' }).click();
  await app.button('Select').click();
  await app.button('Followers').click();
  await page.getByRole('checkbox', { name: 'Priya' }).click();
  await app.button('Select').click();
  const steps = ['Put the tools back', 'Send the photos'];
  await app.button('Insert Checklist Templates').click();
  for (const name of steps) await page.getByRole('checkbox', { name }).click();
  await app.button('Select').click();
  await page.getByRole('checkbox', { name: 'Billable' }).click();
  await app.button('Save').click();
  await app.isAt('Paint the door');
  await expect(page.locator('.plate')).toContainText('Related: Kestrel Coffee Roasters');
  // A new task is expected at the front of the rows, whereas a new timesheet is looked up at the
  // end with `at(-1)`.
  const [task] = await crm.rows('tasks');
  // Billable is stored as '0' after a single click on its box, so the form must offer it ticked.
  // Nothing here touches `visible_to_client`; its '1' comes from what the form sends by itself.
  expect(task).toMatchObject({ billable: '0', visible_to_client: '1', rel_type: 'customer' });
  const followers = await partsOf(crm, 'task_followers', task!);
  // `toEqual` also rules out extra rows: whoever was chosen as assignee must not become a follower
  // too. The checklist below is compared the same way, including the order of its steps.
  expect(followers.map(({ staffid }) => staffid)).toEqual([priya.staffid]);
  const checklist = await partsOf(crm, 'checklist_items', task!);
  expect(checklist.map(({ description }) => description)).toEqual(steps);
  await app.chooseFrom('Priority', 'Urgent');
  await expect(page.getByRole('main').getByText('Urgent')).toBeVisible();

  await app.button('Start Timer').click();
  await expect(app.button('Stop Timer')).toBeEnabled();
  await app.chooseFrom('Status', 'Mark as Complete');
  await expect(page.getByRole('main').getByText('Complete', { exact: true })).toBeVisible();
  // Its time counts on until somebody stops it.
  await app.button('Stop Timer').click();
  const prompt = page.getByRole('alertdialog');
  // This first Save is pressed with no note written. The dialog has to stay open, because the next
  // step writes in it, and only the second Save stops the timer.
  await prompt.getByRole('button', { name: 'Save' }).click();
  await prompt.getByRole('textbox').fill('Two coats');
  await prompt.getByRole('button', { name: 'Save' }).click();
  // On a task that is complete, stopping the clock must not offer a new start.
  await expect(app.button('Start Timer')).toBeDisabled();
  expect((await crm.rows('timesheets')).at(-1)).toMatchObject({ note: 'Two coats', staff_id: '1' });
  await app.button('Back').click();
  await expect(app.row('Paint the door')).toContainText('Complete');
});

test('a task that is written on a customer stands among theirs', async ({ app, page, crm }) => {
  await app.remember(crm, maren);
  await app.start('/admin/customers/view/1');
  await page.getByRole('tab', { name: 'Tasks' }).click();
  await app.button('New Task').click();
  await expect(app.button('Customer Kestrel Coffee Roasters')).toBeVisible();
  await page.getByLabel('Subject').fill('Bring the cups');
  await app.button('Save').click();
  await expect(app.button('Edit Task')).toBeVisible();
  // Playwright refuses to click when a locator matches several elements, so `last()` settles on
  // one if more than one "Back" is in the document.
  await app.button('Back').last().click();
  await expect(app.row('Bring the cups')).toBeVisible();
  // The id '1' is the one in the address this test started from, so the customer was carried into
  // the form without being chosen there.
  expect((await crm.rows('tasks'))[0]).toMatchObject({ rel_type: 'customer', rel_id: '1' });
});

test('a checklist keeps what somebody writes, and shows what is stored', async ({
  app,
  page,
  crm,
}) => {
  await app.remember(crm, maren);
  const task = await taskOf(crm, maren);
  await open(app, task, 'Checklist Items');
  const items = page.locator('app-checklist-item');
  // Locators are resolved anew whenever they are used, so `text(1)` means whichever item is second
  // at that moment, even after the list has been drawn again.
  const text = (index: number) => items.nth(index).getByRole('textbox');
  // Taken before anything is written. The later steps need these texts and their number to tell
  // what has changed from what must be as before.
  const stored = (await partsOf(crm, 'checklist_items', task)).map(
    ({ description }) => description,
  );

  // The answer to the first item comes while the second is being written.
  const answer = await crm.hold('tasks/checklist');
  await text(0).fill('Ask Jonas');
  // Moving to the second field takes the focus from the first, and that sends its text. The held
  // answer then arrives while this half-written text has not been sent, and must not overwrite it.
  await text(1).fill('Half a sen');
  await answer.arrived;
  await app.receive(answer);
  await expect(text(0)).toHaveValue('Ask Jonas');
  await expect(text(1)).toHaveValue('Half a sen');
  // A refusal is the CRM's decision, so the field returns to the stored text. The failure with
  // status 500 further down is treated differently: there the words stay and the field is marked
  // invalid.
  await crm.trouble({ on: 'tasks/checklist', refusal: 'This list is closed.', times: 1 });
  await text(1).blur();
  await expect(app.toast('This list is closed.')).toBeVisible();
  await expect(text(1)).toHaveValue(stored[1]);

  // Without a network the words stay, whatever tab is opened, and go out when somebody leaves them again.
  await crm.trouble({ on: 'tasks/checklist', status: 500 });
  await text(1).fill('Ask Elif');
  await text(1).blur();
  await expect(text(1)).toHaveAttribute('aria-invalid', 'true');
  await app.showTab('Files');
  await app.showTab('Checklist Items');
  await expect(text(1)).toHaveValue('Ask Elif');
  // The trouble above was given no `times`, so it goes on until it is called off here.
  await crm.calm();
  // Nothing is typed this time. Leaving the field has to be enough to send the words that were
  // kept.
  await text(1).focus();
  await text(1).blur();
  // Polled because `blur` returns before the CRM has stored anything. With stored texts A, B, C, D
  // the result must be Ask Jonas, Ask Elif, C, D, so the untouched items keep both text and place.
  await expect
    .poll(async () =>
      (await partsOf(crm, 'checklist_items', task)).map((item) => item['description']),
    )
    .toEqual(['Ask Jonas', 'Ask Elif', ...stored.slice(2)]);

  const box = items.first().getByRole('checkbox');
  // Whether the first item is ticked depends on the data, so its state is read and not assumed.
  // The refused click must leave it so, and the next one must turn it over.
  const wasTicked = (await box.getAttribute('aria-checked')) === 'true';
  await crm.trouble({ on: 'checkbox_action', refusal: 'Not you.', times: 1 });
  await box.click();
  await expect(app.toast('Not you.')).toBeVisible();
  await expect(box).toBeChecked({ checked: wasTicked });
  await box.click();
  await expect(box).toBeChecked({ checked: !wasTicked });

  await app.chooseBehind(items.first(), 'Assign Staff');
  await page.getByRole('radio', { name: 'Tobias' }).click();
  await expect(items.first()).toContainText('Tobias');
  await app.chooseBehind(items.first(), 'Add To Template');
  await expect
    .poll(async () => (await crm.rows('checklist_templates')).at(-1))
    .toMatchObject({ description: 'Ask Jonas' });

  await app.button('Add Checklist Template').click();
  await page.getByRole('radio', { name: 'Send the photos' }).click();
  // With three items stored, the template makes four, the blank item five, and deleting the last
  // leaves four.
  await expect(items).toHaveCount(stored.length + 1);
  await app.button('Add Checklist Item').click();
  await expect(items).toHaveCount(stored.length + 2);
  // Cutting off the first `stored.length` rows leaves what was added, which has to come at the end
  // and in the order it was asked for. The blank item is stored with an empty description.
  const added = (await partsOf(crm, 'checklist_items', task)).slice(stored.length);
  expect(added.map(({ description }) => description)).toEqual(['Send the photos', '']);
  await app.deleteRow(items.last());
  await expect(items).toHaveCount(stored.length + 1);

  // Somebody else has emptied the list meanwhile.
  await crm.trouble({ on: 'checkbox_action', refusal: 'It is not there any more.', times: 1 });
  const emptied = { ...task, checklist_items: '', timesheets: '' };
  // Both troubles stand ready before the click: the tick is refused, and the task that is then
  // read again has an empty string where its list was. That has to count as no items, not break
  // the page.
  await crm.trouble({ on: `v1/tasks/${task['id']}`, json: emptied, times: 1 });
  await box.click();
  await expect(items).toHaveCount(0);
});

test('the text of an item that could not be sent goes out when somebody goes back', async ({
  app,
  page,
  crm,
}) => {
  await app.remember(crm, maren);
  const task = await taskOf(crm, maren);
  await open(app, task, 'Checklist Items');
  const text = page.locator('app-checklist-item').getByRole('textbox').first();
  await crm.trouble({ on: 'tasks/checklist', status: 500, times: 1 });
  await text.fill('Ask Elif');
  await text.blur();
  await expect(text).toHaveAttribute('aria-invalid', 'true');
  // The single failure is used up by now, so leaving the page can send the text successfully.
  // Polling gives that request time to be stored.
  await app.button('Back').click();
  await expect
    .poll(() => partsOf(crm, 'checklist_items', task))
    .toContainEqual(expect.objectContaining({ description: 'Ask Elif' }));
});

test('the text of an item and the note of a timer wait for whoever has to sign in again', async ({
  app,
  page,
  crm,
}) => {
  await app.remember(crm, maren);
  const task = await taskOf(crm, maren);
  await open(app, task, 'Checklist Items');
  const text = page.locator('app-checklist-item').getByRole('textbox').first();
  // The 401 is held back so that the tab has already changed, and the field is out of sight, when
  // the session turns out to be over.
  const refusal = await crm.hold('tasks/checklist', { status: 401 });
  await text.fill('Ask Jonas');
  await app.showTab('Task Info');
  await refusal.arrived;
  await refusal.release();
  await app.signIn(maren);
  await app.showTab('Checklist Items');
  await expect(text).toHaveValue('Ask Jonas');
  // The text is back in its field but has not been stored. Entering the field and leaving it by
  // changing the tab sends it again.
  await text.click();
  await app.showTab('Task Info');
  await expect
    .poll(() => partsOf(crm, 'checklist_items', task))
    .toContainEqual(expect.objectContaining({ description: 'Ask Jonas' }));

  await app.button('Start Timer').click();
  await app.button('Stop Timer').click();
  const note = page.getByRole('alertdialog').getByRole('textbox');
  await note.fill('Measured');
  // The session ends after the note is written, so it is the Save that fails. `note` is a locator
  // and finds the field of the dialog opened after signing in, which must already hold the text.
  await crm.expire(maren);
  await app.button('Save').click();
  await app.signIn(maren);
  await app.button('Stop Timer').click();
  await expect(note).toHaveValue('Measured');
  await app.button('Save').click();
  await expect(app.button('Start Timer')).toBeEnabled();
});

test('a timer is stopped by its own id', async ({ app, crm }) => {
  await app.remember(crm, maren);
  const task = await taskOf(crm, maren);
  // A CRM may have an empty list for no timer.
  const idle = { ...task, current_user_is_assigned: true, is_timer_started: [] };
  // This idle answer serves the first reading of the task only. What is read after that comes from
  // the CRM and can name a running timer.
  await crm.trouble({ on: `v1/tasks/${task['id']}`, json: idle, times: 1 });
  await open(app, task);
  await crm.trouble({ on: 'timer_tracking', refusal: 'The clock is broken.', times: 1 });
  await app.button('Start Timer').click();
  await expect(app.toast('The clock is broken.')).toBeVisible();
  await expect(app.button('Start Timer')).toBeEnabled();

  // The timer runs, but the task that would name it doesn't come.
  await crm.trouble({ on: `v1/tasks/${task['id']}`, status: 500, times: 1 });
  await app.button('Start Timer').click();
  await expect(app.button('Stop Timer')).toBeDisabled();
  // Pulling down reads the task again, now without trouble, and brings the id that "Stop Timer"
  // needs. The click below waits until the button is enabled.
  await app.pullDown();
  await app.button('Stop Timer').click();
  await app.page.getByRole('textbox').fill('Done');
  await app.button('Save').click();
  await expect(app.button('Start Timer')).toBeEnabled();

  // One that was started by mistake is deleted with its timesheet.
  await app.button('Start Timer').click();
  await expect(app.button('Stop Timer')).toBeEnabled();
  await app.showTab('Timesheet');
  const timesheets = app.page.locator('app-timesheet-list-card');
  // `count()` does not wait for anything, so without this line it could return 0 before the list
  // is drawn.
  await timesheets.last().waitFor();
  const count = await timesheets.count();
  await app.deleteRow(timesheets.last());
  await expect(app.toast('Timesheet deleted.')).toBeVisible();
  await expect(timesheets).toHaveCount(count - 1);
  await app.showTab('Task Info');
  // A new start is possible only if deleting the timesheet has also ended its timer. The number of
  // cards then goes from n to n - 1 and back to n.
  await app.button('Start Timer').click();
  await expect(app.button('Stop Timer')).toBeEnabled();
  await app.showTab('Timesheet');
  await expect(timesheets).toHaveCount(count);
});

test('people join a task and leave it', async ({ app, page, crm }) => {
  await app.remember(crm, maren);
  const task = await taskOf(crm, maren);
  const kinds = ['task_assignees', 'task_followers'];
  // Assignees and followers are put together so that `free` is somebody in neither group, who can
  // be added first to one and then to the other.
  const people = (await Promise.all(kinds.map((kind) => partsOf(crm, kind, task)))).flat();
  const taken = people.map(({ staffid }) => staffid);
  const free = (await crm.rows('staffs')).find(({ staffid }) => !taken.includes(staffid))!;
  // The real answer is fetched and only its project members are replaced by an empty string. With
  // nobody named there, the choice must still offer people.
  const sent = await crm.does(maren, 'GET', `tasks/${task['id']}`);
  const alone = { ...sent, project_members: '' };
  await crm.trouble({ on: `v1/tasks/${task['id']}`, json: alone, times: 1 });
  await open(app, task);
  // The first block holds those who work on the task, the last one those who follow it.
  const block = page.locator('app-task-people').first();
  const add = async () => {
    await block.getByRole('button', { name: 'Add' }).click();
    const offered = page.getByRole('radio', { name: free['firstname'] });
    await expect(offered).toBeVisible();
    // Somebody who is already on the task must not be offered a second time. The check waits until
    // `offered` is visible, since a list not yet drawn would pass it too.
    await expect(page.getByRole('radio', { name: 'Maren' })).toHaveCount(0);
    await offered.click();
  };

  // Only the first attempt is refused, and it must leave no row behind. The same steps are then
  // repeated and succeed.
  await crm.trouble({ on: 'tasks/assignees', refusal: 'She is on leave.', times: 1 });
  await add();
  await expect(app.toast('She is on leave.')).toBeVisible();
  await expect(app.row(free['lastname'])).toHaveCount(0);
  await add();
  const row = block.locator('app-swipe-row').filter({ hasText: free['lastname'] });
  await expect(row).toBeVisible();
  await row.getByText('Delete').last().click();
  await row.getByRole('button', { name: 'Delete' }).click();
  await app.confirmDelete();
  await expect(row).toHaveCount(0);

  // Who follows a task has no part in the work.
  const follower = page.locator('app-task-people').last().locator('app-swipe-row', {
    hasText: free['lastname'],
  });
  await page.locator('app-task-people').last().getByRole('button', { name: 'Add' }).click();
  await page.getByRole('radio', { name: free['firstname'] }).click();
  await expect(follower).toBeVisible();
  // `row` looks in the first block and `follower` in the last, so this shows that following did
  // not make an assignee of the same person.
  await expect(row).toHaveCount(0);
  await app.deleteRow(follower);
  await expect(follower).toHaveCount(0);
});

test('time is booked, corrected and taken back', async ({ app, page, crm }) => {
  await crm.writeGermanDates();
  await app.remember(crm, maren);
  const task = await taskOf(crm, maren);
  await open(app, task, 'Timesheet');
  // Counted before any time is booked, so that the end of the test can show that only the new
  // entry has gone.
  const booked = (await crm.rows('timesheets')).filter(({ task_id }) => task_id === task['id']);
  await app.button('Timesheet').click();
  await page.getByRole('button', { name: 'Member' }).click();
  await page.getByRole('radio', { name: 'Maren' }).click();
  await app.button('Enter Time Duration instead').click();
  await expect(app.button('Save')).toBeDisabled();
  // This 9 is left in the duration field when the form goes back to start and end. If it still
  // counted, the Save below would book nine hours and raise no error.
  await page.getByLabel('Time Spent').fill('9');
  await app.button('Enter Time Duration instead').click();
  // Begun and ended in the same minute, whatever was written before.
  await app.button('Save').click();
  await expect(app.toast('The end has to come after the start.')).toBeVisible();
  await app.button('Enter Time Duration instead').click();
  await page.getByLabel('Time Spent').fill('1:30');
  await page.getByLabel('Note').fill('Sanding');
  await app.button('Save').click();
  const row = page.locator('app-timesheet-list-card').last();
  // 1:30 means one hour and 30 of 60 minutes, shown as the decimal 1.50.
  await expect(row).toContainText('1.50 h');

  // Whose time it was stays to be seen when they have left the task.
  await app.showTab('Task Info');
  // The person taken off the task is the one signed in, so the timer is closed to her while her
  // booked time stays editable.
  await app.deleteRow(
    page.locator('app-task-people').first().locator('app-swipe-row', { hasText: 'Maren' }),
  );
  await expect(app.button('Start Timer')).toBeDisabled();
  await app.showTab('Timesheet');
  await app.chooseBehind(row, 'Edit');
  await expect(page.getByRole('button', { name: 'Member' })).toContainText('Maren');
  await expect(page.getByLabel('Note')).toHaveValue('Sanding');
  await expect(app.button('Enter Time Duration instead')).toBeHidden();
  await page.getByLabel('Note').fill('Sanding and\npainting');
  await app.button('Update').click();
  await expect(app.button('Update')).toBeHidden();
  expect((await crm.rows('timesheets')).at(-1)!['note']).toBe('Sanding and\npainting');

  await app.deleteRow(row);
  await expect(page.locator('app-timesheet-list-card')).toHaveCount(booked.length);
});

test('deleted time stays away when its task is opened again', async ({ app, page, crm }) => {
  await app.remember(crm, maren);
  const [time] = await crm.rows('timesheets');
  const task = { id: time!['task_id'], name: 'Paint the door', checklist_items: [] };
  // With no `times`, the list goes on answering with this timesheet even after it is deleted. The
  // second opening must therefore not bring it back from what the list says.
  await crm.trouble({ on: 'tasks/search', json: [{ ...task, timesheets: [time] }] });
  await app.start('/admin/tasks/list');
  await app.row(task.name).click();
  await app.showTab('Timesheet');
  await app.deleteRow(page.locator('app-timesheet-list-card'));
  await expect(page.locator('app-empty')).toBeVisible();
  await app.button('Back').click();
  await app.isAt('Tasks');
  await app.row(task.name).click();
  await app.showTab('Timesheet');
  await expect(page.locator('app-empty')).toBeVisible();
});

test('a task is changed, commented on, copied and deleted', async ({ app, page, crm }) => {
  await app.remember(crm, maren);
  // A repeating task that belongs to something has values in the fields compared below; on a plain
  // task many of them could be empty and a loss would go unnoticed.
  const task = (await crm.rows('tasks')).find(
    ({ custom_recurring: is, rel_type }) => is === 1 && rel_type,
  )!;
  await open(app, task);
  await app.button('Edit Task').click();
  await expect(page.getByLabel('Subject')).toHaveValue(task['name']);
  await page.getByLabel('Subject').fill('Another name');
  await app.button('Update').click();
  await app.isAt('Another name');
  const now = (await crm.rows('tasks')).find(({ id }) => id === task['id'])!;
  // What nobody touched is as it was.
  const kept = ['startdate', 'duedate', 'rel_id', 'repeat_every', 'recurring_type', 'description'];
  // Saving may turn a number into text, so 5 and '5' count as equal here. The second argument
  // names the field when the comparison fails.
  for (const field of kept) expect(String(now[field]), field).toBe(String(task[field]));
  expect(Number(now['billable'])).toBe(Number(task['billable']));

  await page.getByRole('tab', { name: 'Comments' }).click();
  await app.button('Write a Comment').click();
  await page.getByRole('textbox', { name: 'Write a Comment' }).fill('Use <b>\nhere');
  await app.button('Save').click();
  // The tag has to be readable as typed, not turned into bold text, and the line break has to
  // survive as white space. The editor must get back the exact characters, with the break as `\n`.
  await expect(app.row('Use <b> here').getByText(/^Use <b>\s+here$/)).toBeVisible();
  const [comment, ...others] = await crm.rows('comments');
  await app.chooseBehind(app.row('Use <b> here'), 'Edit');
  const field = page.getByRole('textbox', { name: 'Write a Comment' });
  await expect(field).toHaveValue(/^Use <b>\nhere$/);
  await field.fill('Use <i>\nthere');
  await app.button('Update').click();
  await expect(app.row('Use <i> there')).toBeVisible();
  // The other comments are compared as well, so an edit that reached the wrong one, or changed the
  // order, would fail.
  expect(await crm.rows('comments')).toEqual([
    { ...comment, content: 'Use <i>\nthere' },
    ...others,
  ]);

  await page.getByRole('tab', { name: 'Files' }).click();
  // The file exists only in memory; Playwright hands its name, type and bytes to the input without
  // a file dialog.
  const plan = { name: 'Plan.png', mimeType: 'image/png', buffer: Buffer.from('a picture') };
  await page.locator('input[type=file]').setInputFiles(plan);
  await expect(app.row('Plan.png')).toBeVisible();

  await page.getByRole('tab', { name: 'Task Info' }).click();
  await app.chooseFrom('More', 'Copy Task');
  await page.getByRole('checkbox', { name: 'Attachments' }).click();
  await page.getByRole('radio', { name: 'Testing' }).click();
  await app.button('Confirm').click();
  // The copy bears the same name as its original, so `isAt` alone would already pass on the old
  // page. The address has to change first.
  await expect(page).not.toHaveURL(new RegExp(`/view/${task['id']}$`));
  await app.isAt('Another name');
  const [copy] = await crm.rows('tasks');
  await expect(page).toHaveURL(new RegExp(`/tasks/view/${copy!['id']}`));
  await app.showTab('Files');
  await expect(app.row('Plan.png')).toBeVisible();
  await app.showTab('Task Info');
  await app.chooseFrom('More', 'Delete Task');
  await app.isAt('Tasks');
  expect((await crm.rows('tasks')).map(({ id }) => id)).not.toContain(copy!['id']);
});

test('a task outlives a second tap on "Cancel"', async ({ app, page, crm }) => {
  await app.remember(crm, maren);
  const [task] = await crm.rows('tasks');
  await open(app, task!);
  await app.button('More').click();
  const menu = page.getByRole('dialog');
  await expect(menu).toBeVisible();
  // Going down, the menu has brought the entry above under the finger.
  await menu.evaluate((sheet) => {
    // The last two buttons are the final entry and "Cancel". Both clicks happen in one script run,
    // so the page has no time to remove the menu between them, and the second must still do
    // nothing.
    const [entry, cancel] = [...sheet.querySelectorAll('button')].slice(-2);
    cancel!.click();
    entry!.click();
  });
  await expect(menu).toBeHidden();
  await app.isAt(task!['name']);
  expect(await crm.rows('tasks')).toContainEqual(task);
});

test('a second tap on what opens a long menu chooses nothing', async ({ app, page, crm }) => {
  await page.setViewportSize({ width: 320, height: 568 });
  // Here it is the way up that matters.
  await app.showTransitions();
  await app.remember(crm, maren);
  await open(app, await taskOf(crm, maren));
  const { x, y, width, height } = (await app.button('Status').boundingBox())!;
  // The middle of the button, four pixels above its lower edge. A button at x 16, y 200, 100 wide
  // and 40 high gives 66 and 236.
  const finger = [x + width / 2, y + height - 4] as const;
  // Not awaited here, because the watching has to begin before the click that opens the menu. Each
  // frame it looks for the sheet's animations, notes while they run whether a menu button lies
  // under the finger, and ends once none is running.
  const meets = page.evaluate(async ([x, y]) => {
    const met = new Set<boolean>();
    let isRising: boolean | undefined;
    while (isRising !== false) {
      await new Promise(requestAnimationFrame);
      const moves = document.querySelector('ion-action-sheet')?.getAnimations({ subtree: true });
      if (!moves?.length) continue;
      isRising = moves.some(({ playState }) => playState === 'running');
      if (isRising) met.add(!!document.elementFromPoint(x, y)?.closest('ion-action-sheet button'));
    }
    return [...met];
  }, finger);
  await page.mouse.click(...finger);
  // The set keeps each finding once, so `[false]` says that frames were seen and none had a button
  // there. An empty list, with nothing observed, would fail as well.
  expect(await meets).toEqual([false]);
  const menu = page.getByRole('dialog');
  await menu.getByRole('button', { name: 'Mark as Testing' }).click();
  await expect(menu).toBeHidden();
});

test("a task's milestone is one of its project's", async ({ app, page, crm }) => {
  await app.remember(crm, maren);
  const milestones = await crm.rows('milestones');
  // `Number` makes '0', 0 and an empty string all count as no milestone.
  const task = (await crm.rows('tasks')).find(({ milestone }) => Number(milestone))!;
  const known = milestones.find(({ id }) => id === task['milestone'])!;
  const other = milestones.find(({ project_id }) => project_id !== task['rel_id'])!;
  const projects = await crm.rows('projects');
  const nameOf = (wanted: unknown) => projects.find(({ id }) => id === wanted)!['name'];
  const stored = async () =>
    (await crm.rows('tasks')).find(({ id }) => id === task['id'])!['milestone'];
  const field = page.getByRole('button', { name: 'Milestone' });
  // "Edit Task" comes back when the form has closed, so `stored` does not read the row too early.
  const update = async () => {
    await app.button('Update').click();
    await expect(app.button('Edit Task')).toBeVisible();
  };
  await open(app, task);

  await crm.trouble({ on: 'milestones/search', status: 500, times: 1 });
  await app.button('Edit Task').click();
  // Without the list of milestones there is no name to show, so the id stands in: milestone 3
  // reads "#3". Saving in this state must keep the milestone and not clear it.
  await expect(field).toContainText(`#${task['milestone']}`);
  await update();
  expect(await stored()).toBe(task['milestone']);

  await app.button('Edit Task').click();
  await expect(field).toContainText(known['name']);
  await app.pick(`Project ${nameOf(task['rel_id'])}`, nameOf(other['project_id']));
  // `toHaveText` compares the whole text, so only the label may be left: a milestone of the former
  // project is dropped as soon as another project is chosen.
  await expect(field).toHaveText('Milestone');
  await app.pick('Milestone', other['name']);
  await update();
  expect(await stored()).toBe(other['id']);
});

test('who may only see her own tasks works on them, and changes nothing else', async ({
  app,
  page,
  crm,
}) => {
  await app.remember(crm, priya);
  const task = await taskOf(crm, priya);
  await app.start('/admin/tasks/list');
  // An empty text fits every row, so this takes the first task in the list and expects no actions
  // behind it.
  expect(await app.behind(app.row('').first())).toEqual([]);
  await expect(app.button('New Task')).toBeHidden();
  await open(app, task, 'Checklist Items');
  const item = page.locator('app-checklist-item').first();
  await item.getByRole('textbox').fill('Rung twice');
  await item.getByRole('textbox').blur();
  await expect
    .poll(() => partsOf(crm, 'checklist_items', task))
    .toContainEqual(expect.objectContaining({ description: 'Rung twice' }));
  // The checkbox has a role of its own and is not counted here. Writing in an item stays possible,
  // while the buttons for changing the list must be absent.
  await expect(item.getByRole('button')).toHaveCount(0);
});
