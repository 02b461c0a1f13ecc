/*
 * Describes tasks: how they are checked, saved, copied, shown, counted and deleted. On saving,
 * take checks the row, and a new one is then furnished with people and checklist items. Those
 * parts, like timesheets and attachments, are rows of other tables that point back at the task, so
 * copying, showing and deleting each have to deal with them separately. The routes for status and
 * priority change the stored task directly, without passing through take.
 */
import { now, timeAgo } from '../dates.ts';
import { filesFor } from '../files.ts';
import { isEmpty } from '../fields.ts';
import { standingAt } from '../figures.ts';
import { Refusal } from '../http.ts';
import type { Installation, Row } from '../installation.ts';
import { accepted, type Call, demand, hasWritten, type Kind, named } from '../kind.ts';
import { pastTasks } from '../past/tasks.ts';
import { fullName, signature, titleOf } from '../people.ts';
import { type Filter, listOf } from '../query.ts';
import { table } from '../table.ts';
import { repetitionIn } from '../repetition.ts';
import { clockOf, hoursOf, isOnTask, taskAtHand } from '../tasks.ts';

/**
 * The ids do not follow the order of work. The summary goes by the order of this list, so moving
 * an entry moves it there too.
 */
export const task_statuses = table(
  ['id', 'name', 'color'],
  [
    ['1', 'Not Started', '#989898'],
    ['4', 'In Progress', '#03a9f4'],
    ['3', 'Testing', '#c4bebe'],
    ['2', 'Awaiting Feedback', '#adca65'],
    ['5', 'Complete', '#84c529'],
  ],
);

/**
 * Texts, because includes compares strictly: the route delivers texts, and take converts before
 * asking.
 */
const PRIORITIES = ['1', '2', '3', '4'];

/** Kinds by whose own field a task is found, beside its relation. */
const relatedTo =
  (rel_type: string): Filter =>
  (wanted) =>
  (row) =>
    row['rel_type'] === rel_type && listOf(wanted).includes(String(row['rel_id']));

/** The parts of tasks, by the task's id. */
const partsOf = (crm: Installation, kind: string, owner = 'taskid') => {
  // Grouped once, so that many tasks can be shown without searching the table for each. The groups
  // do not follow later additions, and ids must match in type as well as value.
  const parts = Map.groupBy(crm.rows(kind), (row) => row[owner]);
  return ({ id }: Row): Row[] => parts.get(id) ?? [];
};

/**
 * row is the task about to be saved, sent what came with the request. Besides checking, it writes
 * the repetition and the milestone into row.
 */
function take(row: Row, sent: Row, { crm }: Call): void {
  const { rel_type, rel_id, priority } = row;
  if (!PRIORITIES.includes(String(priority))) throw new Refusal('Choose a priority.');
  // rel_type also serves as the name of the kind to search. Empty means that the task stands on
  // its own.
  if (rel_type && !crm.find(rel_type, rel_id)) throw new Refusal(`Which ${rel_type} is it for?`);
  // Due on the day it starts is allowed, and so is no due date at all. The comparison relies on
  // the stored form of dates sorting in order of time.
  if (row['duedate'] && row['duedate'] < row['startdate']) {
    throw new Refusal('The task is due before it starts.');
  }
  // Repetition is not among the fields below, so it is read from what was sent. Without cycles, 0
  // is stored.
  Object.assign(row, repetitionIn(sent), { cycles: String(sent['cycles'] ?? 0) });
  // Three outcomes are kept apart: null when none was chosen, undefined when the chosen one is not
  // found, otherwise the milestone. The first passes and the second is refused. A milestone of
  // project 3 is refused for a task whose rel_id is 4.
  const milestone = Number(row['milestone']) ? crm.find('milestones', row['milestone']) : null;
  if (milestone === undefined || (milestone && milestone['project_id'] !== String(rel_id))) {
    throw new Refusal('This milestone belongs to another project.');
  }
  // No milestone is stored as '0', however the form left it out.
  row['milestone'] = milestone?.['id'] ?? '0';
}

/** People and steps that a new task starts with. */
function furnish({ id: taskid }: Row, { crm, staff, body }: Call): void {
  // Accepts a list, a single value or nothing: ['3', '4'] stays two entries, '3' becomes a list of
  // one, and a missing field gives an empty list, so the loops below simply do nothing.
  const given = (field: string) => [body.values[field] ?? []].flat().map(String);
  const join = (kind: string, row: Row) =>
    crm.rows(kind).push({ id: crm.nextId(kind), taskid, ...row });
  for (const staffid of given('assignees')) join('task_assignees', { staffid });
  for (const staffid of given('followers')) join('task_followers', { staffid });
  for (const template of given('checklist_items')) {
    // The text is copied, so later changes to the template do not reach the item. An unknown
    // template gives an item without text.
    const description = crm.find('checklist_templates', template)?.['description'] ?? '';
    const item = { description, addedfrom: staff['staffid'], finished_from: '0', assigned: null };
    join('checklist_items', item);
  }
}

/**
 * The checks for permission, original and status all come before the first write, so a refusal
 * cannot leave half a copy behind.
 */
function copy(call: Call) {
  const { crm, staff, body } = call;
  demand(staff, 'tasks', 'create');
  const original = named('tasks', call, body.values['copy_from']);
  const status = String(body.values['copy_task_status']);
  if (!crm.find('task_statuses', status)) throw new Refusal('Choose a status.');
  const id = crm.nextId('tasks');
  // The copy goes to the front of the table. It counts as added now and not yet billed; everything
  // not named here, addedfrom included, comes over from the original.
  crm.rows('tasks').unshift({ ...original, id, status, dateadded: now(), billed: 0 });
  // The options arrive as texts, and anything but 'true' leaves that kind out. changes overrides
  // copied fields, but id and taskid come last and cannot be overridden.
  const takeAlong = (option: string, kind: string, changes: Row = {}) => {
    if (body.values[option] !== 'true') return;
    // filter makes a separate list, so the rows pushed meanwhile into the same table are not
    // walked through themselves.
    for (const row of crm.rows(kind).filter(({ taskid }) => taskid === original['id'])) {
      crm.rows(kind).push({ ...row, ...changes, id: crm.nextId(kind), taskid: id });
    }
  };
  takeAlong('copy_task_assignees', 'task_assignees');
  takeAlong('copy_task_followers', 'task_followers');
  // The steps are open again in the copy, whoever had ticked them in the original.
  takeAlong('copy_task_checklist_items', 'checklist_items', { finished_from: '0' });
  if (body.values['copy_task_attachments'] === 'true') {
    // Only the entry is doubled. It keeps its attachment_key, so both tasks refer to the same
    // upload.
    for (const file of filesFor(crm, 'tasks')(original)) {
      crm.rows('attachments').push({ ...file, id: crm.nextId('attachments'), rel_id: id });
    }
  }
  return accepted('Task copied successfully.', { new_task_id: Number(id) });
}

/** Makes ready to tell everything that belongs to tasks. */
function shown(crm: Installation, staff: Row): (row: Row) => Row {
  // Prepares the look-ups once and returns the function that shows a single task. The names on the
  // left must keep the order of the kinds on the right.
  const [assignees, followers, items] = ['task_assignees', 'task_followers', 'checklist_items'].map(
    (kind) => partsOf(crm, kind),
  );
  const timesheets = partsOf(crm, 'timesheets', 'task_id');
  const files = filesFor(crm, 'tasks');
  const templates = crm.rows('checklist_templates');
  const nameOf = (id: unknown) => signature(crm, id)['full_name'];
  // id is that of the entry, not of the person. For somebody no longer on the staff list, email is
  // undefined.
  const person = ({ id, staffid }: Row) => {
    const { email } = crm.find('staffs', staffid) ?? {};
    return { id, ...signature(crm, staffid), email, staff: { email } };
  };
  return ({ rel_type, rel_id, ...row }) => {
    // Without a relation, or when its target has gone, rel_name is empty and relational_values is
    // null.
    const related = rel_type && crm.find(rel_type, rel_id);
    const rel_name = related ? titleOf(related) : '';
    // All time on the task feeds the totals and the billable amount; own, the part of whoever is
    // looking, feeds user_logged_time and the timer.
    const spent = timesheets(row);
    const own = spent.filter(({ staff_id }) => staff_id === staff['staffid']);
    const hours = (rows: Row[]) => rows.reduce((sum, each) => sum + hoursOf(each), 0);
    const timer = own.find(({ end_time }) => end_time === null);
    // The flag may be a number or a text, hence String. An empty rate counts as 0 and so is not
    // billable. At a rate of 40, two and a half hours give '100.00'.
    const isBillable = String(row['billable']) === '1' && Number(row['hourly_rate']) > 0;
    // Some types are uneven on purpose of the answer's shape: finished is the text '0' while open
    // but the number 1 once ticked, and is_timer_started is either false or an object. An item can
    // become a template only if it has a text that no template has yet. Times are cut after
    // sixteen characters.
    return {
      ...row,
      rel_type,
      rel_id,
      rel_name,
      relational_values: related
        ? { addedfrom: '1', id: rel_id, name: rel_name, subtext: '', type: rel_type }
        : null,
      assignees: assignees!(row).map((entry) => ({
        ...person(entry),
        assigneeid: entry['staffid'],
      })),
      // Numbers here, texts there.
      assignees_ids: assignees!(row).map(({ staffid }) => Number(staffid)),
      followers: followers!(row).map(person),
      followers_ids: followers!(row).map(({ staffid }) => staffid),
      project_members:
        rel_type === 'project'
          ? (related?.['members'] ?? []).map((staff_id: string) => ({ staff_id }))
          : null,
      checklist_items: items!(row).map(({ finished_from, addedfrom, assigned, ...item }) => ({
        ...item,
        finished: finished_from === '0' ? '0' : 1,
        finished_from_fullname: finished_from === '0' ? null : nameOf(finished_from),
        addedfrom_fullname: nameOf(addedfrom),
        assigned_fullname: assigned && nameOf(assigned),
        can_be_template:
          !isEmpty(item['description']) &&
          !templates.some(({ description }) => description === item['description']),
      })),
      checklistTemplates: templates,
      timesheets: spent.map(({ start_time, end_time, ...span }) => ({
        ...span,
        full_name: nameOf(span['staff_id']),
        start_time: start_time.slice(0, 16),
        end_time: end_time?.slice(0, 16) ?? null,
        time_h: hoursOf({ start_time, end_time }).toFixed(2),
      })),
      attachments: files(row).map((file) => ({
        id: file['id'],
        attachment_key: file['attachment_key'],
        file_name: file['file_name'],
        filetype: file['filetype'],
        is_image: file['filetype'].startsWith('image/'),
        src: file['filetype'].startsWith('image/')
          ? `${crm.address}/uploads/files/${file['attachment_key']}`
          : 'mime mime-pdf',
        time_ago: timeAgo(file['dateadded']),
        addedby: nameOf(file['staffid']),
      })),
      current_user_is_assigned: isOnTask({ crm, staff }, row),
      is_timer_started: timer ? { id: timer['id'], start_time: timer['start_time'] } : false,
      user_logged_time: clockOf(hours(own)),
      total_logged_time: clockOf(hours(spent)),
      billable_amount: isBillable ? (hours(spent) * Number(row['hourly_rate'])).toFixed(2) : '',
    };
  };
}

export const tasks: Kind = {
  feature: 'tasks',
  label: 'Task',
  // Any one of three suffices: having written the task, the task being public, or working on it.
  isOwn: (row, staff, crm) =>
    hasWritten(row, staff) || row['is_public'] === '1' || isOnTask({ crm, staff }, row),
  fieldto: 'tasks',
  customFields: {
    31: ['input', 'Room'],
    32: ['checkbox', 'Bring along', 'Ladder, Samples, Camera'],
    33: ['date_picker', 'Announced for'],
  },
  fields: {
    name: 'text',
    hourly_rate: 'decimal',
    startdate: 'date',
    duedate: 'date',
    priority: 'text',
    rel_type: 'text',
    rel_id: 'text',
    description: 'lines',
    is_public: 'flag',
    billable: 'flag',
    visible_to_client: 'flag',
    milestone: 'text',
    tags: 'text',
  },
  required: ['name', 'startdate'],
  search: ['name', 'tags', 'description'],
  filters: {
    // Collects the matching task ids in a set first, so testing a task is one look-up. A task with
    // several of the wanted people still appears once.
    assigned: (wanted, crm) => {
      const staff = listOf(wanted);
      const own = crm.rows('task_assignees').filter(({ staffid }) => staff.includes(staffid));
      const found = new Set(own.map(({ taskid }) => taskid));
      return ({ id }) => found.has(id);
    },
    project_id: relatedTo('project'),
    proposal_id: relatedTo('proposal'),
    contract_id: relatedTo('contracts'),
  },
  sorts: {
    // Sorts by the full names joined with commas, in the order of the assignments; a task with
    // nobody gives an empty text. Each assignee must still be among the staff, as the look-up is
    // not checked.
    assignees: (crm) => {
      const assignees = partsOf(crm, 'task_assignees');
      const staff = crm.byId('staffs');
      return (row) =>
        assignees(row)
          .map(({ staffid }) => fullName(staff.get(staffid)!))
          .join();
    },
  },
  // Status '1' is Not Started in the list above, and '2' is one of the allowed priorities. billed
  // starts at 0, as it does for a copy.
  fresh: ({ staff }) => ({
    status: '1',
    priority: '2',
    dateadded: now(),
    addedfrom: staff['staffid'],
    billed: 0,
    repeat_every: '0',
    recurring_type: null,
    custom_recurring: '0',
  }),
  take,
  // before is missing only for a new task. Furnishing again on each edit would double its people
  // and steps.
  written: (row, call, before) => {
    if (!before) furnish(row, call);
  },
  // Takes the parts along, since their routes find the task through them and would be left with
  // one that is gone.
  beforeDelete: ({ id }, { crm }) => {
    for (const kind of ['task_assignees', 'task_followers', 'checklist_items']) {
      crm.remove(kind, ({ taskid }) => taskid === id);
    }
    // Done apart from the loop because timesheets name their task in task_id.
    crm.remove('timesheets', ({ task_id }) => task_id === id);
  },
  show: shown,
  // total_my_tasks counts the tasks the caller works on, which is narrower than isOwn: having
  // written a task or its being public is not enough.
  summary: (call) =>
    call.crm.rows('task_statuses').map((status) => {
      const rows = standingAt(call, 'tasks', status);
      const own = rows.filter((row) => isOnTask(call, row));
      const { id, color } = status;
      return { id, status_id: id, color, total_my_tasks: own.length, total_tasks: rows.length };
    }),
  files: { folder: 'taskattachment', key: 'attachment_key', path: 'v1/tasks/files' },
  comments: { owner: 'taskid', isPlain: true },
  routes: {
    'POST v1/tasks/copy': copy,
    'GET v1/tasks/mark_action_status/:status/:id': (call) => {
      // The status must be in the table before the task is looked up. Timers running on the task
      // are left alone, even when it becomes complete; their owners can still stop them.
      const status = call.params['status']!;
      if (!call.crm.find('task_statuses', status)) throw new Refusal('There is no such status.');
      taskAtHand(call, call.params['id'])['status'] = status;
      return accepted('Status changed.');
    },
    'GET v1/tasks/mark_action_priority/:priority/:id': (call) => {
      const priority = call.params['priority']!;
      // The same list as in take, so this shortcut admits no priority that the form would refuse.
      if (!PRIORITIES.includes(priority)) throw new Refusal('There is no such priority.');
      taskAtHand(call, call.params['id'])['priority'] = priority;
      return accepted('Priority changed.');
    },
  },
  seed: pastTasks,
  talk: {
    reminders: ['Ask how far it is', 'Bring the samples back'],
    comments: [
      'The drawings are in the blue folder.',
      'Done, but for the last window.\nI need the long ladder for that.',
      'Use <b> for the title, not <strong>',
    ],
    files: ['Sketch.pdf', 'Measurements.pdf'],
  },
  news: [['not_task_assigned_to_you', '#taskid=', 'has given you the task *', true]],
};
