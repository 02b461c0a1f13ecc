import { inject } from '@angular/core';
import { tap } from 'rxjs';
import { type Id, sameId } from '../core/values';
import type { ListTab } from '../records/view/list-tab';
import type { OpenedRecord } from '../records/view/opened-record';
import { LARGE_SHEET, Overlays } from '../records/overlays';
import { isAccepted } from '../records/api/requests';
import { rowsWithin } from '../records/view/rows-within';
import { type Task, timerOf, type Timesheet } from './task';
import { TaskApiService } from './task-api.service';
import { TimesheetListCard } from './timesheet-list-card';

/** What the editor of timesheets starts with. On a project, the task is chosen there. */
export interface TimesheetStart {
  task?: Task | Promise<Task | undefined>;
  project_id?: Id;
  /** None for a new one. It is taken from the task, and as old as that. */
  timesheet?: Timesheet;
}

/** Opens the editor of timesheets; true when the server has taken one. */
export async function writeTimesheet(
  overlays: Overlays,
  { task, project_id, timesheet: old }: TimesheetStart,
): Promise<boolean> {
  const screen = () => import('./create-timesheet.page').then((m) => m.CreateTimesheetPage);
  const find = (now?: Task) => (now?.timesheets || []).find(({ id }) => sameId(id, old!.id));
  const timesheet = old && Promise.resolve(task).then(find);
  return !!(await overlays.sheet<true>(screen, { task, project_id, timesheet }, LARGE_SHEET));
}

/** The time that was spent on a task. */
export function timesheetsOf(task: OpenedRecord<Task>): ListTab {
  const api = inject(TaskApiService);
  const overlays = inject(Overlays);
  const write = async (timesheet?: Timesheet) => {
    const start = { task: timesheet ? task.recent() : task.record(), timesheet };
    if (await writeTimesheet(overlays, start)) await task.showSaved();
  };
  const remove = (id: Id) =>
    api.deleteTimeSheet(id).pipe(
      tap((answer) => {
        const timer = timerOf(task.record());
        // A timer that runs is a timesheet, too. Gone, there is nothing left to stop.
        if (isAccepted(answer) && timer && sameId(timer.id, id)) {
          task.change({ is_timer_started: false });
        }
      }),
    );
  return {
    value: 'timesheets',
    label: 'record_timesheet',
    list: rowsWithin(task, 'timesheets', { key: 'id', api: { delete: remove } }),
    card: TimesheetListCard,
    settings: { write },
    source: () => task.load(),
    add: { label: 'record_timesheet', feature: 'tasks', open: () => write() },
    isPlain: true,
  };
}
