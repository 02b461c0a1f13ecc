/*
 * Shows one timesheet as a row that can be swiped to change or delete it. The permissions for
 * tasks decide which of the two is on offer. Deleting goes through the list that is handed in, and
 * editing calls the function from `write`, so the card sends no request itself.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { AuthenticationService } from '../core/authentication.service';
import type { RecordList } from '../records/list/record-list';
import { RowActions } from '../records/list/row-actions';
import { SwipeRow } from '../records/list/swipe-row';
import type { Timesheet } from './task';
import { TimesheetFacts } from './timesheet-facts';

@Component({
  selector: 'app-timesheet-list-card',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [SwipeRow, TimesheetFacts],
  template: `
    @let row = record();
    <app-swipe-row
      [isStill]="true"
      [canDelete]="session.hasPermission('tasks', 'delete')"
      [canEdit]="session.hasPermission('tasks', 'edit')"
      (edit)="write()(row)"
      (delete)="actions.delete(list(), row)"
    >
      <app-timesheet-facts [timesheet]="row" [heading]="row.full_name" />
    </app-swipe-row>
  `,
})
export class TimesheetListCard {
  protected readonly session = inject(AuthenticationService);
  protected readonly actions = inject(RowActions);

  readonly record = input.required<Timesheet>();
  /**
   * Has to be the list that holds `record`, since the row is deleted through it.
   */
  readonly list = input.required<RecordList<Timesheet>>();
  /** Opens the timesheet's editor. */
  readonly write = input.required<(timesheet: Timesheet) => void>();
}
