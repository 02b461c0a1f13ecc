/*
 * Draws one task as a row of a list, with its dates, name, owner, priority, status and assignees,
 * and makes the row swipeable. The task and its list come in as inputs; the priority is derived
 * from the task, and what the row can do is left to RecordRow, which works through this card.
 */
import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { DateTimePipe } from '../core/formats/pipes';
import { TextPipe } from '../core/texts';
import { DateBlock } from '../records/list/date-block';
import { Photos } from '../records/pieces/photos';
import type { RecordList } from '../records/list/record-list';
import { RecordRow } from '../records/list/record-row';
import { StatusPill } from '../records/pieces/status-pill';
import { SwipeRow } from '../records/list/swipe-row';
import type { Task } from './task';
import { TASK } from './task-kind';
import { priorityOf, TaskStatuses } from './task-statuses';

@Component({
  selector: 'task-list-card',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [DateBlock, DateTimePipe, Photos, StatusPill, SwipeRow, TextPipe],
  template: `
    @let row = record();
    <app-swipe-row [row]="doings">
      <app-date-block [date]="row.dateadded" />
      <div class="words">
        <p class="row-small">
          {{ 'starting' | text }} <bdi>{{ row.startdate | dateTimeFormat }}</bdi>
        </p>
        <h2 class="row-title">{{ row.name }}</h2>
        <p class="row-line" dir="auto">{{ row.rel_name }}</p>
      </div>
      <div class="row-end">
        <strong [style.color]="priority().color">{{ priority().name | text }}</strong>
        <app-status-pill [status]="statusOf(row.status)" />
        <app-photos [people]="row.assignees || []" />
      </div>
    </app-swipe-row>
  `,
  styles: `
    strong {
      font-size: 0.8125rem;
      line-height: 1.125rem;
      font-weight: 600;
    }
  `,
})
export class ListCardComponent {
  readonly record = input.required<Task>();
  readonly list = input.required<RecordList<Task>>();

  /**
   * Taken off TaskStatuses as a bare function, so the template doesn't call it on that object; it
   * must not rely on being called there.
   */
  protected readonly statusOf = TaskStatuses.get_status_by_id;
  protected readonly priority = computed(() => priorityOf(this.record().priority));
  /**
   * RecordRow gets the card while the card is still being built. The required inputs have no value
   * at that point and reading them would throw, so they can be read only later.
   */
  protected readonly doings = new RecordRow(TASK, this);
}
