/*
 * Shows the staff as a list. A single RecordList, made from the staff API and the staff kind, goes
 * to the screen around and to each card, so that what a card changes is changed in the list on
 * display.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { ListScreen } from '../records/list/list-screen';
import { RecordList } from '../records/list/record-list';
import { RowOf } from '../records/list/record-list.component';
import { StaffApiService } from './staff-api.service';
import { STAFF } from './staff-kind';
import { ListCardComponent } from './staff-list-card';

@Component({
  selector: 'app-list',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [ListCardComponent, ListScreen, RowOf],
  template: `
    <app-list-screen title="staff_members" add="new_staff" [list]="list" [isAvatar]="true">
      <staff-list-card *appRowOf="list; let staff" [record]="staff" [list]="list" />
    </app-list-screen>
  `,
})
export class ListPage {
  /**
   * Made in a field, since inject() works only while the page is being created.
   */
  protected readonly list = new RecordList({ api: inject(StaffApiService), kind: STAFF });
}
