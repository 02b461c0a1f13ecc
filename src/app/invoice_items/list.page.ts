import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { onAppEvent } from '../core/events';
import { ListScreen } from '../records/list/list-screen';
import { RecordList } from '../records/list/record-list';
import { RowOf } from '../records/list/record-list.component';
import { ItemApiService } from './item-api.service';
import { ITEM } from './item-kind';
import { ListCardComponent } from './item-list-card';

@Component({
  selector: 'app-list',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [ListCardComponent, ListScreen, RowOf],
  template: `
    <app-list-screen title="items" add="new_invoice_item" addFeature="invoice_items" [list]="list">
      <item-list-card *appRowOf="list; let item" [record]="item" [list]="list" />
    </app-list-screen>
  `,
})
export class ListPage {
  protected readonly list = new RecordList({
    api: inject(ItemApiService),
    kind: ITEM,
    // An item's record names neither currency nor taxes as rows do.
    takesIn: () => false,
  });

  constructor() {
    // No screen reads a saved item, so that nobody else tells the list of it.
    onAppEvent('admin:invoice_item_created', () => void this.list.showSaved());
    onAppEvent('admin:invoice_item_updated', () => void this.list.showSaved());
  }
}
