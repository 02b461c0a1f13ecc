/*
 * Works out what is shown of a project beyond its stored fields: progress, days left, hours,
 * expenses and the bars of a chart. Both calculations start from the project's tasks, because
 * timesheets are matched by their `task_id`, while expenses are matched by `project_id` directly.
 * Nothing is written back to the project. Chart days are offsets from today, -1 being yesterday,
 * and become dates only when they are compared or named.
 */
import { day, daysSince, shortDay, weekday } from './dates.ts';
import { isTicked } from './fields.ts';
import { amount, percentOf, sum } from './figures.ts';
import { HttpFailure } from './http.ts';
import type { Installation, Row } from './installation.ts';
import { clockOf, COMPLETE, hoursOf } from './tasks.ts';

/** The parts of a project that its customer may be shown, in the order of the tabs. */
export const FEATURES = [
  'project_overview',
  'project_tasks',
  'project_timesheets',
  'project_milestones',
  'project_files',
  'project_discussions',
  'project_gantt',
  'project_tickets',
  'project_contracts',
  'project_proposals',
  'project_estimates',
  'project_invoices',
  'project_subscriptions',
  'project_expenses',
  'project_credit_notes',
  'project_notes',
  'project_activity',
];

/** What the customer may do there. */
export const RIGHTS = [
  'view_tasks',
  'create_tasks',
  'edit_tasks',
  'comment_on_tasks',
  'view_task_comments',
  'view_task_attachments',
  'view_task_checklist_items',
  'upload_on_tasks',
  'view_task_total_logged_time',
  'view_finance_overview',
  'upload_files',
  'open_discussions',
  'view_milestones',
  'view_gantt',
  'view_timesheets',
  'view_activity_log',
  'view_team_members',
  'hide_tasks_on_main_tasks_table',
];

/**
 * Both comparisons are strict: a `rel_id` kept as a number would not match an `id` kept as text.
 */
export const tasksOf = (crm: Installation, { id }: Row): Row[] =>
  crm.rows('tasks').filter(({ rel_type, rel_id }) => rel_type === 'project' && rel_id === id);

/** What is worked out for a project alone, from its tasks, the time spent on them, and its expenses. */
export function figures(crm: Installation, row: Row): Row {
  const tasks = tasksOf(crm, row);
  const open = tasks.filter(({ status }) => status !== COMPLETE).length;
  const done = percentOf(tasks.length - open, tasks.length);
  // Only the text "1" derives progress from the tasks: 3 of 8 finished is 37.5, rounded to 38.
  // Otherwise the stored figure counts, whatever the tasks say.
  const percent = row['progress_from_tasks'] === '1' ? Math.round(done) : Number(row['progress']);
  // Started 10 days ago and due in 20, a project has 10 - (-20) = 30 days, 20 of them left. One
  // that starts in 5 days and is due in 20 has 15 in total, and the outer limit below keeps the
  // days left at 15 too. Without a deadline both are 0.
  const total = row['deadline'] ? daysSince(row['start_date']) - daysSince(row['deadline']) : 0;
  const left = Math.min(total, Math.max(0, -daysSince(row['deadline'] ?? day(0))));
  const byTask = new Map(tasks.map((task) => [task['id'], task]));
  // Spans of other tasks have to go here, since `hours` looks up the task of a span without
  // checking that there is one.
  const spans = crm.rows('timesheets').filter(({ task_id }) => byTask.has(task_id));
  const hours = (isMeant: (task: Row) => boolean) =>
    clockOf(
      spans
        .filter(({ task_id }) => isMeant(byTask.get(task_id)!))
        .reduce((sum, span) => sum + hoursOf(span), 0),
    );
  const isBillable = (task: Row) => isTicked(task['billable']);
  const isBilled = (task: Row) => isTicked(task['billed']);
  const expenses = crm.rows('expenses').filter(({ project_id }) => project_id === row['id']);
  // The test counts by truthiness, so `invoiceid` itself can serve as one. An expense without an
  // invoice therefore needs null or an empty text there; the text "0" would count as billed.
  const money = (isMeant: (expense: Row) => unknown) =>
    amount(crm, sum(expenses.filter(isMeant), 'amount'), row['currency']);
  return {
    percent,
    percent_circle: percent / 100,
    total_tasks: tasks.length,
    tasks_not_completed: open,
    tasks_not_completed_progress: percentOf(open, tasks.length),
    project_days_left: left,
    project_total_days: total,
    project_time_left_percent: percentOf(left, total),
    project_total_logged_time: hours(() => true),
    hours: {
      logged: hours(() => true),
      billable: hours(isBillable),
      billed: hours((task) => isBillable(task) && isBilled(task)),
      unbilled: hours((task) => isBillable(task) && !isBilled(task)),
    },
    expenses: {
      total: money(() => true),
      billable: money(({ billable }) => isTicked(billable)),
      billed: money(({ invoiceid }) => invoiceid),
      unbilled: money(({ billable, invoiceid }) => isTicked(billable) && !invoiceid),
    },
  };
}

/** The days of a chart, counted from today, with the names under their bars. Months are told by the week. */
function spansOf(range: string): [name: string, from: number, to: number][] {
  // Weekdays count from Monday as 0. On a Wednesday this week's Monday is -2 and last week's is
  // -9.
  const monday = -weekday() - (range === 'last_week' ? 7 : 0);
  if (range === 'this_week' || range === 'last_week') {
    const names = 'Monday Tuesday Wednesday Thursday Friday Saturday Sunday'.split(' ');
    return names.map((name, index) => [name, monday + index, monday + index]);
  }
  if (range !== 'this_month' && range !== 'last_month') {
    throw new HttpFailure(404, 'There is no such chart');
  }
  const today = new Date();
  // In January last month is -1, which the Date constructor turns into December of the year
  // before.
  const month = today.getMonth() - Number(range === 'last_month');
  // Day 0 of the next month is the last day of this one. On the 15th of a month with 31 days the
  // offsets are -14 and 16. Rounding is needed because a clock change in between makes a day 23 or
  // 25 hours long.
  const [first, last] = [
    new Date(today.getFullYear(), month, 1),
    new Date(today.getFullYear(), month + 1, 0),
  ].map((date) => Math.round((date.getTime() - today.setHours(0, 0, 0, 0)) / 86_400_000));
  const spans: [string, number, number][] = [];
  // Weeks run from the 1st, not from Monday, and the last is cut at the month's end: 31 days give
  // four full bars and one of three days.
  for (let from = first!; from <= last!; from += 7) {
    spans.push([shortDay(day(from)), from, Math.min(last!, from + 6)]);
  }
  return spans;
}

/** The hours logged on a project, as the part of a chart's options that has the values. */
export function hoursChart(crm: Installation, project: Row, range: string): Row {
  const own = new Set(tasksOf(crm, project).map(({ id }) => id));
  const times = crm.rows('timesheets').filter(({ task_id }) => own.has(task_id));
  const spans = spansOf(range);
  // Times are compared as text, which works while both sides begin with year, month and day. The
  // upper bound is the day after `to`, exclusive, so that the whole last day counts.
  const within = (from: number, to: number) =>
    times
      .filter(({ start_time }) => start_time >= day(from) && start_time < day(to + 1))
      .reduce((sum, time) => sum + hoursOf(time), 0);
  return {
    xAxis: { data: spans.map(([name]) => name) },
    series: [
      {
        name: 'Total Logged Hours',
        type: 'bar',
        data: spans.map(([, from, to]) => Number(within(from, to).toFixed(2))),
        color: ['#03a9f4'],
      },
    ],
  };
}
