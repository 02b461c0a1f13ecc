/*
 * Shows the time spent on a project as a tab over the list of its tasks, where each task's card
 * draws one row for each of its timesheets. `timesheetsOf` builds the tab and hands `write` and
 * `deleted` to the cards through its settings. A deletion changes the task in the shared list at
 * once, whereas writing reads the list anew. Both also refresh the project, whose figures count
 * the time.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { TavAlertService } from '../core/alert.service';
import { AuthenticationService } from '../core/authentication.service';
import { sameId } from '../core/values';
import { answerTo } from '../records/api/answers';
import type { ListTab, TabChanges } from '../records/view/list-tab';
import type { OpenedRecord } from '../records/view/opened-record';
import { Overlays } from '../records/overlays';
import type { RecordList } from '../records/list/record-list';
import { RecordRow } from '../records/list/record-row';
import { isAccepted } from '../records/api/requests';
import { SwipeRow } from '../records/list/swipe-row';
import { type Task, timerOf, type Timesheet } from '../tasks/task';
import { TaskApiService } from '../tasks/task-api.service';
import { TASK } from '../tasks/task-kind';
import { TimesheetFacts } from '../tasks/timesheet-facts';
import { writeTimesheet } from '../tasks/timesheets-tab';
import type { Project } from './project';

/** The time that was spent on one task of a project. */
@Component({
  selector: 'app-task-time',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [SwipeRow, TimesheetFacts],
  template: `
    @let task = record();
    @for (time of task.timesheets || []; track time.id) {
      <app-swipe-row
        [canDelete]="session.hasPermission('tasks', 'delete')"
        [canEdit]="session.hasPermission('tasks', 'edit')"
        (open)="row.open()"
        (edit)="write()(task, time)"
        (delete)="delete(time)"
      >
        <app-timesheet-facts [timesheet]="time" [heading]="task.name" />
      </app-swipe-row>
    }
  `,
})
class TaskTime {
  private readonly api = inject(TaskApiService);
  private readonly alerts = inject(TavAlertService);
  protected readonly session = inject(AuthenticationService);
  protected readonly row = new RecordRow(TASK, this);

  readonly record = input.required<Task>();
  readonly list = input.required<RecordList<Task>>();
  readonly write = input.required<(task: Task, timesheet: Timesheet) => void>();
  readonly deleted = input.required<() => void>();

  /**
   * Ends without a change when the question is declined or the server doesn't accept the deletion,
   * so a row goes only once its timesheet is gone.
   */
  protected async delete({ id }: Timesheet): Promise<void> {
    if (!(await this.alerts.deleteAlertMessage())) return;
    const answer = await answerTo(this.list().veiled(this.api.deleteTimeSheet(id)));
    if (!isAccepted(answer)) return;
    // Read after the answer and not before, so that timesheets which arrived in the meantime
    // aren't lost from the new array.
    const task = this.record();
    const timesheets = (task.timesheets || []).filter((other) => !sameId(other.id, id));
    // A timer that runs is a timesheet, too. Gone, there is nothing left to stop.
    const isTimer = sameId(timerOf(task)?.id, id);
    // Spreading `false` adds nothing: unless the deleted timesheet was the running timer,
    // `is_timer_started` keeps its value.
    this.list().change(task.id, { timesheets, ...(isTimer && { is_timer_started: false }) });
    this.deleted()();
  }
}

/** The time that was spent on a project. It comes with the project's tasks, whose list this tab shares. */
export function timesheetsOf(
  project: OpenedRecord<Project>,
  tasks: ListTab,
  changes?: TabChanges,
): ListTab {
  // Injected here and not within `write`, which runs on a tap, when there is no injection context
  // any more. `timesheetsOf` itself must therefore be called within one.
  const overlays = inject(Overlays);
  // The project's own figures count the time.
  const count = () => void project.showSaved();
  const write = async (task?: Task, timesheet?: Timesheet) => {
    // Takes the list's latest state of the task, as the card may hold an older one. Without a
    // task, as from the add button, the sheet starts with the project alone.
    const now = task && tasks.list.latest(task);
    const start = { project_id: project.id(), task: now, timesheet };
    // A sheet that was closed without writing leaves both project and list as they are.
    if (!(await writeTimesheet(overlays, start))) return;
    count();
    await tasks.list.showSaved();
  };
  // The keys of `settings` match the inputs `write` and `deleted` of TaskTime and have to be
  // renamed together with them. `changes` is spread last, so a caller's value or label wins over
  // those given here.
  return {
    value: 'timesheets',
    label: 'project_timesheets',
    list: tasks.list,
    card: TaskTime,
    settings: { write, deleted: count },
    add: { label: 'record_timesheet', feature: 'tasks', open: () => write() },
    isPlain: true,
    isReadAnew: true,
    ...changes,
  };
}
