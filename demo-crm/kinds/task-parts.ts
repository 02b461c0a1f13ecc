/*
 * Keeps what hangs on a task in tables of its own: assignees, followers, checklist items and
 * timesheets, besides the templates for checklist items. Routes that touch a task's entry first go
 * through taskAtHand or partOf, and only then change the installation's rows in place. Timesheets
 * name their task in task_id, the other parts in taskid, which is why partOf can be told the
 * field. A running timer is an ordinary timesheet row whose end_time is null, so starting,
 * stopping and editing all work on the same table.
 */
import { hoursAgo, now, readDate } from '../dates.ts';
import { isEmpty } from '../fields.ts';
import { Refusal } from '../http.ts';
import type { Row } from '../installation.ts';
import { accepted, type Call, demand, type Kind, ok, type Routes, switchIn } from '../kind.ts';
import { pastChecklists, pastPeople, pastTimesheets } from '../past/tasks.ts';
import { table } from '../table.ts';
import { COMPLETE, isOnTask, taskAtHand } from '../tasks.ts';

/** An entry of a task's list, for somebody who works with that task. */
function partOf(kind: string, call: Call, id: unknown, owner = 'taskid'): Row {
  // The id may come from a page opened a while ago, so an entry that has gone is answered with a
  // refusal.
  const row = call.crm.find(kind, id);
  if (!row) throw new Refusal('This is not there any more.');
  // The task itself is not needed; the call stands here for its refusals, before the caller gets a
  // row to change.
  taskAtHand(call, row[owner]);
  return row;
}

/** Those who do something for tasks, added and taken away one by one. */
function people(kind: string, path: string, field: string, word: string): Routes {
  // Assignees and followers differ only in these four texts. For assignees the path is
  // v1/tasks/assignees, the person comes in the body as assignee, and the message reads "They are
  // assigned now."
  return {
    [`POST v1/tasks/${path}`]: (call) => {
      const { crm, body } = call;
      // The id is taken from the task found and not from the body, so that strict comparisons with
      // stored rows hold.
      const { id: taskid } = taskAtHand(call, body.values['taskid']);
      const staffid = String(body.values[field]);
      if (!crm.find('staffs', staffid)) throw new Refusal(`There is no staff number ${staffid}.`);
      // One person appears at most once per task through this route; a second try is refused
      // instead of adding a double.
      const isThere = (row: Row) => row['taskid'] === taskid && row['staffid'] === staffid;
      if (crm.rows(kind).some(isThere)) throw new Refusal(`They are ${word} already.`);
      crm.rows(kind).push({ id: crm.nextId(kind), taskid, staffid });
      return accepted(`They are ${word} now.`);
    },
    // The task checked is the one the entry itself names; the taskid in the path is not read.
    [`DELETE v1/tasks/${path}/:id/:taskid`]: (call) => {
      demand(call.staff, 'tasks', 'delete');
      const row = partOf(kind, call, call.params['id']);
      // Compares by identity, so exactly the row that partOf checked goes.
      call.crm.remove(kind, (other) => other === row);
      return accepted(`They are no longer ${word}.`);
    },
  };
}

export const task_assignees: Kind = {
  offers: [],
  seed: (crm, dice) => pastPeople(crm, dice, 5),
  routes: people('task_assignees', 'assignees', 'assignee', 'assigned'),
};

export const task_followers: Kind = {
  offers: [],
  seed: (crm, dice) => pastPeople(crm, dice, 2),
  routes: people('task_followers', 'followers', 'follower', 'following'),
};

export const checklist_templates: Kind = {
  ...table(
    ['id', 'description'],
    [
      ['1', 'Ask the customer for a date'],
      ['2', 'Put the tools back'],
      ['3', 'Send the photos'],
    ],
    'v1/tasks/checklist_item_template',
  ),
  routes: {
    'POST v1/tasks/checklist_item_template': ({ crm, staff, body }) => {
      demand(staff, 'tasks', 'create');
      // Trimmed before the test, so a text of nothing but spaces is refused as empty.
      const description = String(body.values['description'] ?? '').trim();
      if (!description) throw new Refusal('A template needs a text.');
      crm.rows('checklist_templates').push({ id: crm.nextId('checklist_templates'), description });
      return accepted('Template saved.');
    },
  },
};

export const checklist_items: Kind = {
  offers: [],
  seed: pastChecklists,
  routes: {
    'POST v1/tasks/checklist': (call) => {
      const { crm, staff, body } = call;
      const { id: taskid } = taskAtHand(call, body.values['taskid']);
      // finished_from holds who ticked the item, with '0' while it is open; assigned stays null
      // until somebody is chosen. The display of tasks depends on both conventions.
      crm.rows('checklist_items').push({
        id: crm.nextId('checklist_items'),
        taskid,
        description: String(body.values['description'] ?? ''),
        addedfrom: staff['staffid'],
        finished_from: '0',
        assigned: null,
      });
      return accepted('Checklist item added.');
    },
    'PUT v1/tasks/checklist': (call) => {
      // listid is the id of the item, not of a list. A missing description empties the text.
      const { listid, description } = call.body.values;
      partOf('checklist_items', call, listid)['description'] = String(description ?? '');
      return accepted('Checklist item updated.');
    },
    'GET v1/tasks/checkbox_action/:id/:status': (call) => {
      const row = partOf('checklist_items', call, call.params['id']);
      // Ticking records the caller, whoever did it before; unticking puts back '0' and so forgets
      // who it was.
      row['finished_from'] = switchIn(call) === '1' ? call.staff['staffid'] : '0';
      return accepted('Checklist item updated.');
    },
    'DELETE v1/tasks/checklist/:id/:taskid': (call) => {
      demand(call.staff, 'tasks', 'delete');
      const row = partOf('checklist_items', call, call.params['id']);
      call.crm.remove('checklist_items', (other) => other === row);
      return accepted('Checklist item deleted.');
    },
    'POST v1/tasks/save_checklist_assigned_staff': (call) => {
      const { checklistId, assigned } = call.body.values;
      const row = partOf('checklist_items', call, checklistId);
      // The name is later looked up by this id, so it has to belong to somebody on the staff.
      if (!call.crm.find('staffs', assigned)) throw new Refusal('Choose somebody of the staff.');
      row['assigned'] = String(assigned);
      return accepted('Checklist item assigned.');
    },
  },
};

/** "1.5" or "1:30", as people write how long something took. */
function durationIn(text: unknown): number {
  // Minutes run from 00 to 59. "1:30" gives 1 + 30 / 60 = 1.5, while "1:75" does not match,
  // becomes NaN as a number and is refused below.
  const [, hours, minutes] = /^(\d+):([0-5]\d)$/.exec(String(text).trim()) ?? [];
  // hours is still a text here, so the '0' in "0:30" counts as present and gives 0.5.
  const spent = hours ? Number(hours) + Number(minutes) / 60 : Number(text);
  // The negation catches NaN as well. Zero is refused; 24 is the longest allowed.
  if (!(spent > 0 && spent <= 24)) throw new Refusal(`"${text}" is not a duration.`);
  return spent;
}

/** What the editor of timesheets sends. A duration ends now, whatever the times beside it say. */
function spanIn({ crm, body }: Call): Row {
  // Both ways out set an end_time, so whatever is saved from the editor is a finished span and
  // never a running timer.
  const { timesheet_duration, start_time, end_time, timesheet_staff_id, note } = body.values;
  const staff_id = String(timesheet_staff_id);
  if (!crm.find('staffs', staff_id)) throw new Refusal('Choose a member.');
  const own = { staff_id, note: String(note ?? '') };
  if (!isEmpty(timesheet_duration)) {
    // A duration of 1.5 starts the span an hour and a half ago.
    return { ...own, start_time: hoursAgo(durationIn(timesheet_duration)), end_time: now() };
  }
  const [start, end] = [start_time, end_time].map((time) => readDate(crm, time, 'datetime'));
  // A missing time is refused along with a reversed span; equal times are refused too, since the
  // span would have no length.
  if (!start || !end || end <= start) throw new Refusal('The end has to come after the start.');
  return { ...own, start_time: start, end_time: end };
}

/** A timer is a timesheet without an end. */
const isRunning = ({ end_time }: Row) => end_time === null;

export const timesheets: Kind = {
  offers: [],
  seed: pastTimesheets,
  routes: {
    'POST v1/tasks/timesheet': (call) => {
      const { crm, body } = call;
      const task = taskAtHand(call, body.values['timesheet_task_id']);
      const row: Row = { id: crm.nextId('timesheets'), task_id: task['id'], ...spanIn(call) };
      if (!isOnTask({ crm, staff: { staffid: row['staff_id'] } }, task)) {
        throw new Refusal('This member does not work on the task.');
      }
      crm.rows('timesheets').push(row);
      return accepted('Timesheet added.');
    },
    'PUT v1/tasks/timesheet/:id': (call) => {
      // A timesheet may move to another task, so both the task it is on and the one it goes to are
      // checked.
      const row = partOf('timesheets', call, call.params['id'], 'task_id');
      const { id: task_id } = taskAtHand(call, call.body.values['timesheet_task_id']);
      // spanIn runs before anything is assigned, so a refused span leaves the timesheet untouched.
      Object.assign(row, { task_id, ...spanIn(call) });
      return accepted('Timesheet updated.');
    },
    'DELETE v1/tasks/timesheet/:id': (call) => {
      demand(call.staff, 'tasks', 'delete');
      const row = partOf('timesheets', call, call.params['id'], 'task_id');
      call.crm.remove('timesheets', (other) => other === row);
      return accepted('Timesheet deleted.');
    },
    'POST v1/tasks/timer_tracking': (call) => {
      // One route starts and stops: with a timer_id it stops that timer, without one it starts a
      // new one.
      const { crm, staff, body } = call;
      const { task_id, timer_id, note } = body.values;
      const task = taskAtHand(call, task_id);
      const staff_id = staff['staffid'];
      // Only the caller's rows on this task count. Nobody can stop a colleague's timer here, and a
      // timer running on another task does not stand in the way.
      const own = crm
        .rows('timesheets')
        .filter((row) => row['staff_id'] === staff_id && row['task_id'] === task['id']);
      // Stopping comes before the checks below, so a timer can still be ended once the member has
      // left the task or the task is complete.
      if (!isEmpty(timer_id)) {
        const timer = own.find((row) => isRunning(row) && row['id'] === String(timer_id));
        if (!timer) throw new Refusal('This timer is not running.');
        Object.assign(timer, { end_time: now(), note: String(note ?? '') });
        return ok({ status: true });
      }
      if (!isOnTask(call, task)) throw new Refusal('You are not assigned to this task.');
      if (task['status'] === COMPLETE) throw new Refusal('The task is complete.');
      if (own.some(isRunning)) throw new Refusal('Your timer is running already.');
      const id = crm.nextId('timesheets');
      // The null end is what makes this row a running timer; the note is only filled in on
      // stopping.
      crm
        .rows('timesheets')
        .push({ id, staff_id, task_id: task['id'], start_time: now(), end_time: null, note: '' });
      return ok({ status: true });
    },
  },
};
