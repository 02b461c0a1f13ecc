/*
 * Shows the list of tasks with a row of summary tiles above it. One RecordList, built from the
 * task API, the task kind and the filters, is shared by the screen, the row directive and each
 * card, so that all of them work on the same state.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { CommonApiService } from '../core/common-api.service';
import { Texts } from '../core/texts';
import { ListScreen } from '../records/list/list-screen';
import { rowsOf } from '../records/api/record-api.service';
import { RecordList } from '../records/list/record-list';
import { RowOf } from '../records/list/record-list.component';
import { Summary, summaryFrom } from '../records/list/summary';
import { TaskApiService } from './task-api.service';
import { TASK_FILTERS } from './task-filters';
import { TASK } from './task-kind';
import { ListCardComponent } from './task-list-card';
import { TaskStatuses } from './task-statuses';

@Component({
  selector: 'app-list',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [ListCardComponent, ListScreen, RowOf, Summary],
  template: `
    <app-list-screen title="tasks" add="new_task" [list]="list">
      <app-summary [tiles]="summary.tiles()" />
      <task-list-card *appRowOf="list; let task" [record]="task" [list]="list" />
    </app-list-screen>
  `,
})
export class ListPage {
  private readonly texts = inject(Texts);
  protected readonly list = new RecordList({
    api: inject(TaskApiService),
    kind: TASK,
    choices: TASK_FILTERS,
  });
  /**
   * Turns each status in the answer into a tile. The number is the user's own tasks out of all
   * with that status: 3 and 10 read as 3 of 10. The label is looked up from the status id, whereas
   * the colour comes with the answer.
   */
  protected readonly summary = summaryFrom(inject(CommonApiService).tasks_summary, (counts) =>
    rowsOf(counts).map(({ status_id, color, total_my_tasks, total_tasks }) => ({
      label: this.texts.of(TaskStatuses.get_status_by_id(status_id).name),
      value: total_my_tasks,
      of: total_tasks,
      color,
    })),
  );
}
