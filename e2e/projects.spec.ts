/*
 * Drives the project pages in a browser and compares what they show with what the demo
 * installation stores. Most tests pick a fitting record from the installation's rows, open its
 * project, act as a user would and then read the rows again. That second read is usually not
 * repeated, so it has to follow a sign on the page that the save is done. Failures are arranged on
 * the installation beforehand, often for a single request, so that the same action can be tried
 * again and succeed.
 */
import type { Row } from '../demo-crm/installation.ts';
import { numberOf } from '../demo-crm/proposals.ts';
import { type App, goOn } from './support/app.ts';
import type { Crm } from './support/crm.ts';
import { expect, maren, test, tobias } from './support/test.ts';

/**
 * A string, because the rows carry their status as text and are compared strictly; the number 2
 * would match no project.
 */
const IN_PROGRESS = '2';

/**
 * Reads the rows afresh on each call, so it tells what is stored at that moment. It gives the
 * first row of that name, or undefined if there is none.
 */
const byName = async (crm: Crm, kind: string, name: string): Promise<Row | undefined> =>
  (await crm.rows(kind)).find((row) => row['name'] === name);

/** A running project with a deadline, people and notes. */
const running = async (crm: Crm): Promise<Row> =>
  (await crm.rows('projects')).find(
    ({ status, deadline, members, staff_notes }) =>
      status === IN_PROGRESS && deadline && members.length && staff_notes,
  )!;

/**
 * Waiting for the heading makes sure that the project is loaded before a test goes on. The app is
 * started anew, so changes made to the installation before this call are taken into account.
 */
async function open(app: App, { id, name }: Row): Promise<void> {
  await app.start(`/admin/projects/view/${id}`);
  await expect(app.page.getByRole('heading', { name })).toBeVisible();
}

test('a project is planned and begun', async ({ app, page, crm }) => {
  // The date format is changed before the app starts, so the whole creation has to work with it.
  await crm.writeGermanDates();
  await app.remember(crm, maren);
  await app.start('/admin/projects/list');
  await app.button('New Project').click();
  await page.getByLabel('Project Name').fill('Tasting room');
  await app.pick('Customer', 'Kestrel');
  await app.choose('Billing Type', 'Project Hours');
  await page.getByLabel('Rate Per Hour').fill('85.5');
  await app.button('Members').click();
  await page.getByRole('checkbox', { name: 'Priya' }).click();
  await app.button('Select').click();
  await app.showTab('Project Settings');
  // This right is ticked from the outset, so the click takes it away. The untouched `view_tasks`
  // must still be among the saved rights.
  await page.getByRole('checkbox', { name: 'upload files' }).click();
  await app.button('Save').click();
  await expect(page.getByRole('heading', { name: 'Tasting room' })).toBeVisible();
  const project = (await byName(crm, 'projects', 'Tasting room'))!;
  // The installation stores the typed 85.5 with two decimals, and Priya by her staff id.
  expect(project).toMatchObject({
    clientid: '1',
    project_rate_per_hour: '85.50',
    members: ['3'],
    contact_notification: '1',
  });
  expect(project['settings'].rights).toContain('view_tasks');
  expect(project['settings'].rights).not.toContain('upload_files');

  for (const [mark, status] of Object.entries({ Finished: '5', Cancelled: '4', 'On Hold': '3' })) {
    await app.chooseFrom('Status', `Mark as ${mark}`);
    await expect(app.status).toHaveText(mark);
    // The row is read just once, so the page may show the new mark only after the installation has
    // stored it.
    expect(await byName(crm, 'projects', 'Tasting room')).toMatchObject({ status });
  }
  await app.button('Add').click();
  await page.getByRole('checkbox', { name: 'Tobias' }).click();
  await app.button('Apply').click();
  // With a list, both the number of members and their order have to match.
  await expect(page.locator('.member')).toHaveText([/Priya/, /Tobias/]);
  // Applying an unchanged selection must close the dialog without a request, which is why the
  // count below stays at one.
  await app.button('Add').click();
  await app.button('Apply').click();
  await expect(app.button('Apply')).toBeHidden();
  expect(await crm.requests('add_member')).toHaveLength(1);

  await app.showTab('Milestones');
  await app.button('Milestones').click();
  await page.getByLabel('Name').fill('Counter stands');
  // The checkbox is found without a name, which works only as long as the form has exactly one.
  await page.getByRole('checkbox').click();
  await app.button('Save').click();
  await expect(app.row('Counter stands')).toBeVisible();
  expect(await byName(crm, 'milestones', 'Counter stands')).toMatchObject({
    project_id: project['id'],
    description_visible_to_customer: 1,
  });
});

test('a project is copied, and its copy deleted', async ({ app, page, crm }) => {
  await app.remember(crm, maren);
  const project = await running(crm);
  // Records are compared by name, since the milestones of a copy have ids of their own.
  const ofProject = async (kind: string, id: unknown) =>
    (await crm.rows(kind)).filter(({ project_id }) => project_id === id).map(({ name }) => name);
  await app.start('/admin/projects/list');
  await app.row(project['name']).click();
  await app.chooseFrom('More', 'Copy Project');
  await expect(page.getByRole('radio', { name: 'In Progress' })).toBeChecked();
  await page.getByLabel('Project Name').fill('Once more');
  // Members are copied unless somebody unticks them, so this click is the reason for the empty
  // list expected below.
  await page.getByRole('checkbox', { name: 'Members' }).click();
  await app.button('Copy Project').click();
  await expect(page.getByRole('heading', { name: 'Once more' })).toBeVisible();
  const copy = (await byName(crm, 'projects', 'Once more'))!;
  const { clientid, custom_fields } = project;
  // Customer and custom fields come from the original. The deadline does not, although `running`
  // picks a project that has one.
  expect(copy).toMatchObject({ clientid, custom_fields, members: [], deadline: null });
  expect(await ofProject('milestones', copy['id'])).toEqual(
    await ofProject('milestones', project['id']),
  );

  // Only the first attempt is refused. It must leave the user on the project, from where the same
  // menu entry then succeeds.
  await crm.trouble({ on: 'v1/projects/', method: 'DELETE', refusal: 'Not today.', times: 1 });
  await app.chooseFrom('More', 'Delete');
  await expect(app.toast('Not today.')).toBeVisible();
  await expect(page.getByRole('heading', { name: 'Once more' })).toBeVisible();
  await app.chooseFrom('More', 'Delete');
  await app.isAt('Projects');
  // The original is awaited first: in a list that is still loading, the copy would be hidden as
  // well and the next check would prove nothing.
  await expect(app.row(project['name'])).toBeVisible();
  await expect(app.row('Once more')).toBeHidden();
});

test("a project's tabs show its own records, and not all of its customer's", async ({
  app,
  page,
  crm,
}) => {
  // Each tab is paired with the kind of its rows and with the way it writes a title. A
  // subscription with id 3 and the name "Hosting" is shown as "#3 - Hosting".
  const tabs: [tab: string, kind: string, titleOf: (row: Row) => string][] = [
    ['Invoices', 'invoices', (row) => row['invoice_number']],
    ['Estimates', 'estimates', (row) => row['estimate_number']],
    ['Proposals', 'proposals', numberOf],
    ['Credit Notes', 'credit_notes', (row) => row['credit_note_number']],
    ['Subscriptions', 'subscriptions', ({ id, name }) => `#${id} - ${name}`],
  ];
  const projects = await crm.rows('projects');
  await app.remember(crm, maren);
  await app.start('/admin/projects/list');
  await app.row('').first().waitFor();
  for (const [tab, kind, titleOf] of tabs) {
    // The `rel_id` of a record made for a lead is no customer's id, yet it could equal one and be
    // counted for the wrong customer below.
    const rows = (await crm.rows(kind)).filter(({ rel_type }) => rel_type !== 'lead');
    const own = ({ id }: Row) => rows.filter(({ project_id }) => project_id === id);
    // Rows without a `clientid` name their customer in `rel_id`, which is used only if the former
    // is null or missing.
    const customers = ({ clientid }: Row) =>
      rows.filter((row) => (row['clientid'] ?? row['rel_id']) === clientid);
    // The project needs records of its own and a customer with more of them. If it has one of
    // three, a tab that filters by customer shows three titles and fails.
    const project = projects.find(
      (project) => own(project).length && customers(project).length > own(project).length,
    )!;
    await goOn(page, `/admin/projects/view/${project['id']}`);
    await app.showTab(tab);
    // The whole list is compared, so a foreign record fails the test just as a missing one does.
    // The tab's name is given as the message to tell which round failed.
    await expect.poll(() => app.rowTitles(), tab).toEqual(own(project).map(titleOf).sort());
  }
});

test("a project's tasks and estimates are narrowed to a status, and stay its own", async ({
  app,
  crm,
}) => {
  await app.remember(crm, maren);
  // Tasks that belong to something other than a project give false here and end up in one group
  // under that key.
  const ofTask = ({ rel_type, rel_id }: Row) => rel_type === 'project' && rel_id;
  const ofEstimate = ({ project_id }: Row) => project_id;
  for (const [tab, kind, projectOf, mark, status] of [
    ['Tasks', 'tasks', ofTask, 'Testing', '3'],
    ['Estimates', 'estimates', ofEstimate, 'Sent', '2'],
  ] as const) {
    const projects = Map.groupBy(await crm.rows(kind), projectOf);
    // `Number` turns false, null and '0' into 0, which skips the group without a project. At least
    // two rows are needed, or narrowing would change nothing.
    const [id, rows] = [...projects].find(([id, { length }]) => Number(id) && length > 1)!;
    const [meant, ...others] = rows;
    await crm.change(kind, meant!['id'], { status });
    // All the others get a status that the filter does not ask for. Of three tasks, one then has
    // '3' and two have '1', so the count must fall from three to one.
    for (const other of others) await crm.change(kind, other['id'], { status: '1' });

    await app.start(`/admin/projects/view/${id}`);
    await app.showTab(tab);
    // The full count is awaited before filtering, so that the single row afterwards is the
    // filter's doing.
    await expect(app.row('')).toHaveCount(rows.length);
    await app.button('Filters').click();
    await app.button(mark).click();
    await app.button('Show Results').click();
    await expect(app.row('')).toHaveCount(1);
    await expect(app.row(meant!['name'] ?? meant!['estimate_number'])).toBeVisible();
  }
});

test('a save changes what was edited, whatever the lists say', async ({ app, page, crm }) => {
  await app.remember(crm, maren);
  const before = await running(crm);
  // The lists of staff and customers cannot be loaded during this edit. Members and customer of
  // the project must be saved unchanged nevertheless.
  await crm.trouble({ on: 'staffs/search', status: 500 });
  await crm.trouble({ on: 'customers/search', status: 500 });
  // The first version that asks whom to write to is the next one.
  await crm.changeSettings({ orvane_current_version: '290' });
  await open(app, before);
  await app.button('Edit Project').click();
  // The form has to be filled from the project before anything is typed, or the loaded name could
  // replace the new one.
  await expect(page.getByLabel('Project Name')).toHaveValue(before['name']);
  await page.getByLabel('Project Name').fill('Under another name');
  const deadline = page.getByRole('button', { name: 'Deadline' });
  await deadline.click();
  await app.button('Clear').click();
  // Without a date the button shows nothing but its label.
  await expect(deadline).toHaveText('Deadline');
  await app.button('Update').click();
  await expect(page.getByRole('heading', { name: 'Under another name' })).toBeVisible();
  // Every field of the old row is expected again, and only the two that follow the spread may
  // differ.
  expect(await byName(crm, 'projects', 'Under another name')).toMatchObject({
    ...before,
    name: 'Under another name',
    deadline: null,
  });
  const [sent] = await crm.requests('v1/projects', 'PUT');
  // The field has to be absent from the request altogether; an empty value would fail here too.
  expect(sent!.values).not.toHaveProperty('contact_notification');
});

test('a button that is the first to change a text changes what is saved', async ({ app, crm }) => {
  await app.remember(crm, maren);
  const project = (await crm.rows('projects')).find(({ description }) =>
    description.includes('Work only'),
  )!;
  await open(app, project);
  await app.button('Edit Project').click();
  const text = app.writing;
  // A double click selects the word under the pointer, and a point near the upper left corner hits
  // the first one, "Work". Nothing is typed, so the button makes the only change to the text.
  await text.getByText('Work only').dblclick({ position: { x: 5, y: 5 } });
  await app.button('Bold').click();
  await expect(text.locator('strong')).toHaveText('Work');
  await app.button('Update').click();
  // The form must have given way to the project before the row is read, as that happens only once.
  await app.isAt('View Project');
  expect(await byName(crm, 'projects', project['name'])).toMatchObject({
    description: expect.stringContaining('<strong>Work</strong> only'),
  });
});

test('what somebody writes outlives refusals and reloads', async ({ app, page, crm }) => {
  await app.remember(crm, maren);
  const project = await running(crm);
  await open(app, project);
  await app.showTab('Notes');
  const notes = app.writing;
  // The stored notes have to be there before they are replaced, so that loading them cannot undo
  // what is typed.
  await expect(notes).toContainText('Ms Ellery');
  await notes.fill('The key is under the pot.');

  await app.showTab('Discussions');
  await app.button('Discussions').click();
  const subject = page.getByLabel('Subject');
  await subject.fill('Who waters the plants?');
  // The refusal holds for one request, so the second press of the same button sends the kept
  // subject successfully.
  await crm.trouble({ on: 'discussions', method: 'POST', refusal: 'Not on Sundays.', times: 1 });
  await app.button('Save').click();
  await expect(app.toast('Not on Sundays.')).toBeVisible();
  await expect(subject).toHaveValue('Who waters the plants?');
  await app.button('Save').click();
  await expect(app.row('Who waters the plants?')).toContainText('Not Visible');

  // That has read the project anew.
  await app.showTab('Notes');
  // The notes were never saved up to here, so this text can only be the draft, kept while the
  // project was read again.
  await expect(notes).toContainText('under the pot');
  // This time the server fails instead of refusing with a message of its own. The draft must
  // survive that as well, since the next press saves it without further typing.
  await crm.trouble({ on: 'save_note', status: 500, times: 1 });
  await app.button('Save Notes').click();
  await expect(app.toast(/Internal Server Error/)).toBeVisible();
  await app.button('Save Notes').click();
  await expect(app.toast('Notes saved.')).toBeVisible();
  expect(await byName(crm, 'projects', project['name'])).toMatchObject({
    staff_notes: expect.stringContaining('under the pot'),
  });
});

test('a milestone and a discussion change only where somebody edits them', async ({
  app,
  page,
  crm,
}) => {
  await app.remember(crm, maren);
  const parts = [
    { kind: 'milestones', tab: 'Milestones', label: 'Name', field: 'name' },
    { kind: 'discussions', tab: 'Discussions', label: 'Subject', field: 'subject' },
  ];
  for (const { kind, tab, label, field } of parts) {
    // The two kinds name their visibility differently, and `??` takes the one that exists. The
    // record is a hidden one, so a save that makes it visible by mistake is noticed.
    const before = (await crm.rows(kind)).find(
      (row) => !Number(row['description_visible_to_customer'] ?? row['show_to_customer']),
    )!;
    await app.start(`/admin/projects/view/${before['project_id']}`);
    await app.showTab(tab);
    await app.chooseBehind(app.row(before[field]), 'Edit');
    await page.getByLabel(label).fill('Another name');
    await app.button('Update').click();
    await expect(app.row('Another name')).toBeVisible();
    const now = (await crm.rows(kind)).find(({ id }) => id === before['id'])!;
    // Values are turned into text, so that 1 and '1' count as equal. Every field is still
    // compared, and in the same order.
    const texts = (row: Row) => Object.entries(row).map(([name, value]) => `${name}: ${value}`);
    // Overwriting a field after a spread keeps its place, so the expected list has the same order
    // as the stored one.
    expect(texts(now)).toEqual(texts({ ...before, [field]: 'Another name' }));
  }
});

test('files come and go, and customers see what happened', async ({ app, page, crm }) => {
  await app.remember(crm, maren);
  await open(app, await running(crm));
  await app.showTab('Files');
  const plan = {
    name: 'Plan of the bar.pdf',
    mimeType: 'application/pdf',
    buffer: Buffer.from('x'),
  };
  // Shared by both failures, each of which affects one upload. The third upload therefore goes
  // through.
  const upload = { on: 'projects/files', method: 'POST', times: 1 };
  // Name and type in this form mark a file that the page still keeps after a failed upload.
  const held = page.getByText('Plan of the bar.pdf (application/pdf)');
  await crm.trouble({ ...upload, status: 500 });
  await page.locator('input[type=file]').setInputFiles(plan);
  await expect(app.toast(/Internal Server Error/)).toBeVisible();
  // After a server error the file stays at hand, whereas the refusal below lets go of it.
  await expect(held).toBeVisible();
  await crm.trouble({ ...upload, refusal: 'Too many.' });
  await page.locator('input[type=file]').setInputFiles(plan);
  await expect(app.toast('Too many.')).toBeVisible();
  await expect(held).toBeHidden();
  await page.locator('input[type=file]').setInputFiles(plan);
  await expect(app.row('Plan of the bar.pdf')).toContainText('No Activity');
  await expect(held).toBeHidden();
  await app.deleteRow(app.row('Plan of the bar.pdf'));
  await expect(app.row('Plan of the bar.pdf')).toBeHidden();

  await app.showTab('Activity');
  const entry = page.getByRole('switch');
  // The position is taken before the click to be compared with the one after the label has
  // changed.
  const place = await entry.boundingBox();
  await entry.click();
  await expect(app.toast('Visibility changed.')).toBeVisible();
  await expect(page.getByText('Hide from customer')).toBeVisible();
  // Whoever taps again hits the same switch, whatever is written over it now.
  expect(await entry.boundingBox()).toEqual(place);
});

test('time is booked for nobody who only works on another task', async ({ app, page, crm }) => {
  await app.remember(crm, maren);
  const [tasks, people] = await Promise.all([crm.rows('tasks'), crm.rows('task_assignees')]);
  const teamOf = ({ id }: Row) =>
    people.filter(({ taskid }) => taskid === id).map(({ staffid }) => staffid);
  // Finds tasks of the same project on which the first assignee of the given task does not work.
  // If that task has the team 1 and 3, a task with only 2 qualifies and one with 2 and 1 does not.
  // A task with a team never qualifies beside itself.
  const isBesides = (task: Row) => (other: Row) =>
    other['rel_type'] === 'project' &&
    other['rel_id'] === task['rel_id'] &&
    !teamOf(other).includes(teamOf(task)[0]);
  // The check for a team is needed: without one, the first assignee is undefined, no team includes
  // that, and the task would even count as its own counterpart.
  const task = tasks.find(
    (task) => task['rel_type'] === 'project' && teamOf(task).length && tasks.some(isBesides(task)),
  )!;
  const other = tasks.find(isBesides(task))!;
  await open(
    app,
    (await crm.rows('projects')).find(({ id }) => id === task['rel_id'])!,
  );
  await app.showTab('Timesheets');
  await app.button('Timesheet').click();
  await app.pick('Task', task['name']);
  const { firstname } = (await crm.rows('staffs')).find(
    ({ staffid }) => staffid === teamOf(task)[0],
  )!;
  const member = page.getByRole('button', { name: 'Member' });
  await app.pick('Member', firstname);
  await expect(member).toContainText(firstname);
  // Saving is possible with this member, so the disabled button below is due to the change of
  // task.
  await expect(app.button('Save')).toBeEnabled();
  // The chosen member does not work on the second task, so the choice must be dropped rather than
  // booked with it.
  await app.pick('Task', other['name']);
  await expect(member).not.toContainText(firstname);
  await expect(app.button('Save')).toBeDisabled();
});

test('the time that is spent on a project counts at once', async ({ app, page, crm }) => {
  await app.remember(crm, maren);
  // Only a task with assignees will do, so that there is somebody to choose as the member.
  const workedOn = (await crm.rows('task_assignees')).map(({ taskid }) => taskid);
  const task = (await crm.rows('tasks')).find(
    ({ id, rel_type }) => rel_type === 'project' && workedOn.includes(id),
  )!;
  const project = (await crm.rows('projects')).find(({ id }) => id === task['rel_id'])!;
  await open(app, project);
  const logged = page.locator('app-fact', { hasText: 'Total Logged Hours' });
  // The total is kept as rendered text. The later comparisons use `useInnerText` for the same
  // reason, as the raw text content can differ in white space.
  const before = await logged.innerText();
  await app.showTab('Timesheets');
  await app.button('Timesheet').click();
  await app.button('Enter Time Duration instead').click();
  // 45 minutes are three quarters of an hour, so the row is found by "23.75 h" from here on.
  await page.getByLabel('Time Spent').fill('23:45');
  await app.pick('Task', task['name']);
  await page.getByRole('button', { name: 'Member' }).click();
  await page.getByRole('radio').first().click();
  await app.button('Save').click();
  await expect(app.row('23.75 h')).toBeVisible();
  await app.showTab('Overview');
  await expect(logged).not.toHaveText(before, { useInnerText: true });

  await app.showTab('Timesheets');
  // Counted after the booking, so that an edit that adds a second timesheet instead of changing
  // the first is noticed.
  const booked = (await crm.rows('timesheets')).length;
  await app.chooseBehind(app.row('23.75 h'), 'Edit');
  await page.getByLabel('Note').fill('Without a break');
  await app.button('Update').click();
  // The form closes once the change is saved, and only then are the rows read.
  await expect(app.button('Update')).toHaveCount(0);
  const timesheets = await crm.rows('timesheets');
  expect(timesheets).toHaveLength(booked);
  expect(timesheets.at(-1)).toMatchObject({ note: 'Without a break' });
  await app.deleteRow(app.row('23.75 h'));
  await app.showTab('Overview');
  // Deleting the booking must bring back exactly the total from the start, without the app being
  // started again.
  await expect(logged).toHaveText(before, { useInnerText: true });
});

test('a project counts what happens to its tasks', async ({ app, page, crm }) => {
  await app.remember(crm, maren);
  await open(app, await running(crm));
  const openTasks = page.locator('app-ring-card', { hasText: 'Open Tasks' });
  // The first two numbers on the card are the open tasks and all tasks; later ones are ignored.
  // From "4 of 9" the new task leads to 5 of 10, and completing it to 4 of 10.
  const [left, all] = (await openTasks.innerText()).match(/\d+/g)!.map(Number) as [number, number];
  await app.button('New Task').click();
  await page.getByLabel('Subject').fill('Sweep the yard');
  await app.button('Save').click();
  // Saving leads to the new task's own page, which has to be there before going back from it.
  await app.button('Edit Task').waitFor();
  await app.onTop(app.button('Back')).click();
  // The anchor at the start keeps a 5 from being found inside a 15.
  await expect(openTasks).toContainText(new RegExp(`^${left + 1}\\s*of ${all + 1}`));

  await app.showTab('Tasks');
  await app.row('Sweep the yard').click();
  await app.chooseFrom('Status', 'Mark as Complete');
  await app.onTop(app.button('Back')).click();
  await app.showTab('Overview');
  await expect(openTasks).toContainText(new RegExp(`^${left}\\s*of ${all + 1}`));
});

test('a project is overdue from the day after its deadline', async ({ app, page, crm }) => {
  const project = await running(crm);
  const notice = page.getByText('This project is overdue');
  await app.remember(crm, maren);
  // The clock stands at nine in the evening of 10 May, so a deadline of that day has not passed,
  // however late it is. With the day before, the notice must speak of one day.
  await page.clock.setSystemTime('2026-05-10T21:00');
  // An empty list expects no notice at all. The dot in the pattern stands for whatever single
  // character comes before the 1.
  for (const [deadline, told] of [
    ['2026-05-10', []],
    ['2026-05-09', [/by .1 day ago/]],
  ] as const) {
    await crm.change('projects', project['id'], { deadline });
    await open(app, project);
    // `open` has waited for the project by now, so the absence of a notice is not just that of an
    // unfinished page. The copy is needed because `as const` makes the list read-only.
    await expect(notice).toHaveText([...told]);
  }
});

test("a timer that was deleted among a project's timesheets runs no more", async ({ app, crm }) => {
  await app.remember(crm, maren);
  // The timer is started by Maren, so the task has to be one she is assigned to.
  const own = (await crm.rows('task_assignees'))
    .filter(({ staffid }) => staffid === maren.staffid)
    .map(({ taskid }) => taskid);
  const task = (await crm.rows('tasks')).find(
    ({ id, rel_type, status }) => rel_type === 'project' && status === '4' && own.includes(id),
  )!;
  await open(
    app,
    (await crm.rows('projects')).find(({ id }) => id === task['rel_id'])!,
  );
  await app.showTab('Tasks');
  await app.row(task['name']).first().click();
  await app.button('Start Timer').click();
  // Once this button appears the timer is running, and its timesheet can be read as the last row
  // further down.
  await app.button('Stop Timer').waitFor();
  await app.onTop(app.button('Back')).click();
  await app.showTab('Timesheets');
  const timer = (await crm.rows('timesheets')).at(-1)!;
  // Date, hour and minute identify the row: "2026-05-10 09:30:12" is cut to "2026-05-10 09:30".
  const row = app.row(timer['start_time'].slice(0, 16));
  await app.deleteRow(row);
  await expect(row).toHaveCount(0);
  await app.showTab('Tasks');
  await app.row(task['name']).first().click();
  // Had the task still counted the deleted timer as running, it would offer to stop it instead.
  await expect(app.button('Start Timer')).toBeEnabled();
});

test('a description that was written for a wide screen stays within a narrow one', async ({
  app,
  page,
  crm,
}) => {
  // Twelve cells in one row and an image 1500 pixels wide both exceed the screen unless the page
  // restrains them.
  const cells = '<td>Measurements</td>'.repeat(12);
  const description = `<img src="/assets/app-icon.svg" width="1500"><table><tr>${cells}</tr></table>`;
  await app.remember(crm, maren);
  for (const kind of ['projects', 'tasks']) {
    const record = { id: '1', name: 'Wide', status: '2', description };
    // These fields serve both kinds, so that one made-up answer can stand for a project as well as
    // for a task.
    const parts = { settings: {}, expenses: null, checklist_items: [], timesheets: [] };
    await crm.trouble({ on: `v1/${kind}/1`, json: { ...record, ...parts } });
    await app.start(`/admin/${kind}/view/1`);
    for (const wide of ['img[width]', 'table']) {
      // Left edge plus width gives the right edge, which must lie within 390 pixels. An image
      // shown in full size at x = 16 would end at 1516.
      const { x, width } = (await page.locator(`.record ${wide}`).boundingBox())!;
      expect(x + width, `${wide} of ${kind}`).toBeLessThan(390);
    }
  }
});

test('who has no right to projects can look at them', async ({ app, page, crm }) => {
  await app.remember(crm, tobias);
  await app.start('/admin/projects/list');
  // The first row offers no actions behind it to somebody without the right.
  expect(await app.behind(app.row('').first())).toEqual([]);
  await expect(app.button('New Project')).toBeHidden();
  await app.row('').first().click();
  await app.button('Status').click();
  // The status can still be tapped, but its sheet has no change to offer and can only be closed.
  await expect(page.locator('.action-sheet-button')).toHaveText(['Cancel']);
});
