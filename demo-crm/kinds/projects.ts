/*
 * Keeps projects: checks what is sent, shows them in lists and singly, and answers the routes for
 * copying, notes, charts and the visibility of activities. A body passes through take, which
 * refuses bad values and rebuilds members and settings; for a new project, written then turns
 * estimate lines into tasks through add. Copying uses the same add for the project itself, but
 * writes milestones and tasks straight into their tables. showOne builds on show and puts back
 * what lists leave out.
 */
import { log } from '../activity.ts';
import { currencyOf } from '../currencies.ts';
import { day, now, showDate } from '../dates.ts';
import { isEmpty, isTicked } from '../fields.ts';
import { filesFor } from '../files.ts';
import { perStatus } from '../figures.ts';
import { Refusal } from '../http.ts';
import type { Installation, Row } from '../installation.ts';
import { accepted, type Call, demand, type Kind, named, ok, switchIn } from '../kind.ts';
import { pastProjects } from '../past/projects.ts';
import { fullName, signature } from '../people.ts';
import { FEATURES, figures, hoursChart, RIGHTS, tasksOf } from '../projects.ts';
import { add } from '../protocol.ts';
import { fieldOf, listOf } from '../query.ts';
import { table } from '../table.ts';

/** What is no longer worked on. */
const OVER = ['4', '5'];

/**
 * The rows stand in the order of the work, not of the ids: 5 comes before 4. Code that tests a
 * status, such as OVER, goes by the id, so the rows can be moved but not renumbered.
 */
export const project_statuses = table(
  ['id', 'name', 'color'],
  [
    ['1', 'Not Started', '#989898'],
    ['2', 'In Progress', '#03a9f4'],
    ['3', 'On Hold', '#ff6f00'],
    ['5', 'Finished', '#16a34a'],
    ['4', 'Cancelled', '#84c529'],
  ],
);

/**
 * Brings one id, a list or nothing into a list of texts: 3 becomes ['3'], null becomes [].
 * Duplicates stay in. A refusal names the first id that no staff member has.
 */
function staffIn(crm: Installation, sent: unknown): string[] {
  const ids = [sent ?? []].flat().map(String);
  const stranger = ids.find((id) => !crm.find('staffs', id));
  if (stranger) throw new Refusal(`There is no staff number ${stranger}.`);
  return ids;
}

/**
 * Runs its checks before it writes to the row, apart from the members, whose ids are checked on
 * the way in. Members and settings are built from what was sent and not merged with what the row
 * had: a body without project_members leaves the project with no members, and one without settings
 * turns every feature and right off.
 */
function take(row: Row, sent: Row, { crm }: Call): void {
  if (!crm.find('customers', row['clientid'])) throw new Refusal('Choose a customer.');
  if (!crm.find('project_statuses', row['status'])) throw new Refusal('Choose a status.');
  if (!['1', '2', '3'].includes(row['billing_type'])) throw new Refusal('Choose a billing type.');
  // The range is tested in the positive and then negated so that text which is no number is
  // refused as well. Number('abc') is NaN, both comparisons are false, and the negation makes that
  // a refusal; testing for below 0 or above 100 would let it through.
  if (!(Number(row['progress']) >= 0 && Number(row['progress']) <= 100)) {
    throw new Refusal('The progress lies between 0 and 100.');
  }
  // A deadline is optional, and one on the day of the start is fine.
  if (row['deadline'] && row['deadline'] < row['start_date']) {
    throw new Refusal('The deadline lies before the start.');
  }
  row['members'] = staffIn(crm, sent['project_members']);
  // A right that is off is left out.
  const settings = sent['settings'] ?? {};
  // Filtering FEATURES by what was sent, rather than the other way round, drops unknown names and
  // duplicates and keeps the fixed order.
  const features = listOf(settings['available_features'] ?? []);
  row['settings'] = {
    available_features: FEATURES.filter((feature) => features.includes(feature)),
    rights: RIGHTS.filter((right) => isTicked(settings[right])),
  };
}

/** Lines of an estimate that the project came from are its first tasks. */
function takeLines(project: Row, call: Call): void {
  // Does nothing for a project without an estimate. Otherwise it links the estimate to the project
  // and creates one task for each chosen line, in the order sent. It needs the project's id and
  // stored start date, so it has to run after the project was written.
  const { crm, body } = call;
  const { estimate_id, items, items_assignee } = body.values;
  if (isEmpty(estimate_id)) return;
  const estimate = crm.find('estimates', estimate_id);
  if (!estimate) throw new Refusal('Estimate not found');
  estimate['project_id'] = project['id'];
  // The index ties a line to its assignees: the third id in items goes with the third entry of
  // items_assignee. Sorting or filtering the ids beforehand would give tasks to the wrong people.
  for (const [index, id] of [items ?? []].flat().entries()) {
    const line = estimate['items']?.find((line: Row) => String(line['id']) === String(id));
    if (!line) throw new Refusal('This line belongs to another estimate.');
    const values = {
      name: line['description'],
      description: line['long_description'] ?? '',
      startdate: showDate(crm, project['start_date'], 'date'),
      priority: '2',
      rel_type: 'project',
      rel_id: project['id'],
      assignees: listOf((items_assignee as string[])[index]).filter(Boolean),
    };
    // Only the body is swapped, so the task is created by the same person in the same
    // installation, with the usual handling of a new task.
    add('tasks', { ...call, body: { parts: [], values } });
  }
}

/** The customer's main contact has no right to see projects. */
const isHidden = (crm: Installation, { clientid }: Row): boolean => {
  const PROJECTS = '6';
  const contact = crm
    .rows('contacts')
    .find(({ userid, is_primary }) => userid === clientid && is_primary === '1');
  // A customer without a main contact gives false: the warning needs a contact who lacks the
  // permission.
  return !!contact && !contact['permissions'].includes(PROJECTS);
};

/**
 * Copies a project in an order that matters. The project comes first, because its new id goes into
 * everything else; milestones come before tasks, because tasks look up their new milestone in the
 * map filled there. Checklist items, assignees and followers follow inside the loop over the
 * tasks, so they are taken only if tasks are.
 */
function copy(call: Call) {
  const { crm, staff, body, params } = call;
  demand(staff, 'projects', 'create');
  const original = named('projects', call);
  const { name, clientid_copy_project, start_date, deadline, copy_project_task_status, ...parts } =
    body.values;
  // A part counts as chosen only if it came as exactly 'on'; a '1' or a missing part leaves it
  // out.
  const isTaken = (part: string) => parts[part] === 'on';
  // The stored settings hold rights as a list, while take reads them as single ticks. Each right
  // in the list is therefore turned into its own key with '1' before the values go through add, or
  // the copy would lose its rights.
  const settings = { ...original['settings'] };
  const values = {
    ...original,
    name,
    clientid: clientid_copy_project,
    start_date,
    deadline,
    status: '2',
    project_members: isTaken('members') ? original['members'] : [],
    settings: {
      available_features: settings.available_features,
      ...Object.fromEntries(settings.rights.map((right: string) => [right, '1'])),
    },
  };
  const project = add('projects', { ...call, body: { parts: [], values } });
  project['custom_fields'] = original['custom_fields'];
  const milestones = new Map<string, string>();
  if (isTaken('milestones')) {
    // filter returns a new array, so the rows pushed inside the loop are not visited by it.
    for (const row of crm.rows('milestones').filter((row) => row['project_id'] === params['id'])) {
      const id = crm.nextId('milestones');
      milestones.set(row['id'], id);
      crm.rows('milestones').push({ ...row, id, project_id: project['id'] });
    }
  }
  // Copies the rows of one kind that belong to the old task. own is spread after the row, so its
  // taskid replaces the old one, and the new id comes last so that neither can override it.
  const takeAlong = (option: string, kind: string, from: string, own: Row) => {
    if (!isTaken(option)) return;
    for (const row of crm.rows(kind).filter((row) => row['taskid'] === from)) {
      crm.rows(kind).push({ ...row, ...own, id: crm.nextId(kind) });
    }
  };
  for (const task of isTaken('tasks') ? tasksOf(crm, original) : []) {
    const id = crm.nextId('tasks');
    // If milestones were not taken along, the map is empty and each task gets '0'. Keeping the old
    // id would tie the new task to a milestone of the original project.
    const milestone = milestones.get(task['milestone']) ?? '0';
    const status = String(copy_project_task_status);
    // What belongs to the original's past is replaced: the copy is added now, is not billed, and
    // has the status chosen in the form instead of the old task's.
    const own = { id, milestone, status, rel_id: project['id'], dateadded: now(), billed: 0 };
    crm.rows('tasks').unshift({ ...task, ...own });
    const steps = { taskid: id, finished_from: '0' };
    takeAlong('tasks_include_checklist_items', 'checklist_items', task['id'], steps);
    takeAlong('task_include_assignees', 'task_assignees', task['id'], { taskid: id });
    takeAlong('task_include_followers', 'task_followers', task['id'], { taskid: id });
  }
  return accepted('Project copied successfully.', { insert_id: Number(project['id']) });
}

/**
 * Works in two steps: the outer call builds the map of customers once, the returned function is
 * then run for each row. Settings, staff notes and description are taken out by the destructuring,
 * so a new field that lists should not tell has to be named there as well.
 */
const show = (crm: Installation) => {
  const customers = crm.byId('customers');
  // The lookup expects every member to exist. Deleting a staff member therefore also takes the id
  // out of all projects; an id left behind would make the destructuring throw.
  const person = (staffid: string) => {
    const { email } = crm.find('staffs', staffid)!;
    const { full_name, profile_url } = signature(crm, staffid);
    return { staffid, full_name, email, profile_url };
  };
  return ({ members, settings: _, staff_notes: __, description: ___, ...row }: Row): Row => {
    const customer = customers.get(row['clientid']);
    return {
      ...row,
      company: customer?.['company'] ?? '',
      currency: currencyOf(crm, customer?.['default_currency']),
      project_members: members.map(person),
    };
  };
};

export const projects: Kind = {
  feature: 'projects',
  label: 'Project',
  isPublic: true,
  fieldto: 'projects',
  customFields: {
    52: ['input', 'Hosting'],
    53: ['select', 'Kind of site', 'Shop, Office, Warehouse'],
  },
  fields: {
    name: 'text',
    clientid: 'text',
    progress_from_tasks: 'flag',
    progress: 'text',
    status: 'text',
    billing_type: 'text',
    project_cost: 'decimal',
    project_rate_per_hour: 'decimal',
    estimated_hours: 'decimal',
    start_date: 'date',
    deadline: 'date',
    description: 'text',
    send_created_email: 'flag',
    contact_notification: 'text',
  },
  required: ['name', 'clientid', 'billing_type', 'start_date'],
  search: ['id', 'name', fieldOf('customers', 'clientid', 'company')],
  filters: {
    // With '1' wanted, a row passes if its status is not in OVER, so a project on hold still
    // counts as active. With any other value the comparison turns round and only finished and
    // cancelled ones pass.
    active: (wanted) => (row) => OVER.includes(row['status']) !== (String(wanted) === '1'),
    staff_id:
      (wanted) =>
      ({ members }) =>
        members.includes(String(wanted)),
  },
  sorts: {
    company: fieldOf('customers', 'clientid', 'company'),
    // Sorts by the members' full names, joined by commas in the order in which the project holds
    // them.
    members: (crm) => {
      const staff = crm.byId('staffs');
      return ({ members }) => members.map((id: string) => fullName(staff.get(id)!)).join();
    },
  },
  // The '0' matters to take: without a progress, Number(undefined) would be NaN and the project
  // would be refused.
  fresh: () => ({ project_created: day(0), staff_notes: '', progress: '0' }),
  take,
  // Without this condition a later save that still names the estimate would create the tasks
  // again.
  written: (row, call, before) => {
    if (!before) takeLines(row, call);
  },
  beforeDelete: (row, { crm }) => {
    // The ids are collected before the tasks are removed, as timesheets know only their task and
    // could not be found afterwards.
    const own = new Set(tasksOf(crm, row).map(({ id }) => id));
    crm.remove('tasks', ({ id }) => own.has(id));
    crm.remove('timesheets', ({ task_id }) => own.has(task_id));
    for (const kind of ['milestones', 'discussions']) {
      crm.remove(kind, ({ project_id }) => project_id === row['id']);
    }
    // The set holds the file rows themselves, so the removal goes by identity and not by id.
    const files = new Set(filesFor(crm, 'projects')(row));
    crm.remove('attachments', (file) => files.has(file));
  },
  summary: perStatus('projects', 'project_statuses'),
  show,
  // Settings change their form here: a feature becomes the number 1 or 0, a right the text '1' or
  // '0', and those that are off are listed, too. The deadline is added in its formatted form only
  // if there is one.
  showOne: (crm) => {
    const shown = show(crm);
    return (row) => {
      const { available_features, rights } = row['settings'];
      return {
        ...shown(row),
        client_data: { company: crm.find('customers', row['clientid'])?.['company'] },
        description: row['description'],
        staff_notes: row['staff_notes'],
        ...(row['deadline'] && { formatted_deadline: showDate(crm, row['deadline'], 'date') }),
        settings: {
          available_features: Object.fromEntries(
            FEATURES.map((feature) => [feature, Number(available_features.includes(feature))]),
          ),
          ...Object.fromEntries(
            RIGHTS.map((right) => [right, String(Number(rights.includes(right)))]),
          ),
        },
        ...figures(crm, row),
        project_customer_permission_warning: isHidden(crm, row),
      };
    };
  },
  files: { folder: 'project_attachment', key: 'id', path: 'v1/projects/files' },
  // project_created is a day without a time, so a fixed hour is added to make a full timestamp.
  history: (row) => [
    {
      description: 'created the project',
      date: `${row['project_created']} 09:10:00`,
      staffid: '1',
    },
  ],
  actions: {
    'GET mark_action_status/:status/:id': (row, call) => {
      const status = call.crm.find('project_statuses', call.params['status']);
      if (!status) throw new Refusal('There is no such status.');
      row['status'] = status['id'];
      log(call, 'projects', row, `marked the project as <b>${status['name']}</b>`);
      return 'Status changed.';
    },
    'POST add_member/:id': (row, call) => {
      const sent = staffIn(call.crm, call.body.values['project_members']);
      // With members 1 and 2, sending 2 and 3 adds just 3. Sending only 2 leaves nobody to add and
      // is refused.
      const joining = sent.filter((id) => !row['members'].includes(id));
      if (!joining.length) throw new Refusal('They are members already.');
      row['members'] = [...row['members'], ...joining];
      log(call, 'projects', row, 'added members');
      return 'Members added successfully.';
    },
  },
  routes: {
    'POST v1/projects/copy/:id': copy,
    'GET v1/projects/get_chart_data/:id/:range': (call) =>
      ok(hoursChart(call.crm, named('projects', call), call.params['range']!)),
    'POST v1/projects/save_note/:id': (call) => {
      // Asks for the right to create notes, not for one to edit projects. The text replaces the
      // earlier note as a whole, and a missing content empties it.
      demand(call.staff, 'notes', 'create');
      named('projects', call)['staff_notes'] = String(call.body.values['content'] ?? '');
      return accepted('Notes saved.');
    },
    'GET v1/projects/change_activity_visibility/:id/:status': (call) => {
      demand(call.staff, 'projects', 'edit');
      // The id in this path is that of an activity, not of a project. An unknown id and an
      // activity of something else end in the same refusal.
      const entry = call.crm.find('activities', call.params['id']);
      if (entry?.['rel_type'] !== 'project') throw new Refusal('Activity not found');
      entry['visible_to_customer'] = switchIn(call);
      return accepted('Visibility changed.');
    },
  },
  seed: pastProjects,
  talk: {
    files: ['Floor plan.pdf', 'Offer of the carpenter.pdf', 'Photos of the old signs.pdf'],
  },
};
