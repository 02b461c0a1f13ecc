import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { RouterLink } from '@angular/router';
import { IonRouterLink } from '@ionic/angular/ion-router-link';
import { AuthenticationService } from '../core/authentication.service';
import { onAppEvent } from '../core/events';
import { TextPipe } from '../core/texts';
import { AddButton } from '../records/add-button';
import { ListHeader } from '../records/list-header';
import { RecordList } from '../records/record-list';
import { RecordListComponent, RowOf } from '../records/record-list.component';
import { ItemApiService } from './item-api.service';
import { ListCardComponent } from './item-list-card';

@Component({
  selector: 'app-list',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    AddButton,
    IonRouterLink,
    ListCardComponent,
    ListHeader,
    RecordListComponent,
    RouterLink,
    RowOf,
    TextPipe,
  ],
  template: `
    <app-list-header [title]="'items' | text" [list]="items" />
    <app-record-list [list]="items">
      <item-list-card *appRowOf="items; let item" [record]="item" [list]="items" />
      @if (session.hasPermission('invoice_items', 'create')) {
        <app-add-button label="new_invoice_item" routerLink="/admin/invoice_items/create" />
      }
    </app-record-list>
  `,
})
export class ListPage {
  protected readonly session = inject(AuthenticationService);
  protected readonly items = new RecordList({ api: inject(ItemApiService), key: 'id' });

  constructor() {
    onAppEvent('admin:invoice_item_created', () => void this.items.open());
    onAppEvent('admin:invoice_item_updated', () => void this.items.open());
  }

  ngOnInit(): void {
    void this.items.open();
  }
}
