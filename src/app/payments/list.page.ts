/*
 * Lists all payments as cards, with one RecordList shared by the screen, its rows and followDues,
 * which clears a row's invoice status when that invoice changes.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { ListScreen } from '../records/list/list-screen';
import { RecordList } from '../records/list/record-list';
import { RowOf } from '../records/list/record-list.component';
import { followDues } from './follow-dues';
import { PaymentApiService } from './payment-api.service';
import { PAYMENT } from './payment-kind';
import { ListCardComponent } from './payment-list-card';

@Component({
  selector: 'app-list',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [ListCardComponent, ListScreen, RowOf],
  template: `
    <app-list-screen title="payments" [list]="list">
      <app-payment-list-card *appRowOf="list; let payment" [record]="payment" [list]="list" />
    </app-list-screen>
  `,
})
export class ListPage {
  protected readonly list = new RecordList({
    api: inject(PaymentApiService),
    kind: PAYMENT,
    filters: { status: '', sale_agent: '' },
    // New payments arrive through their invoices.
    takesIn: () => false,
  });

  /**
   * followDues injects a service and ends its subscription with this page, so it has to be called
   * in an injection context such as this constructor.
   */
  constructor() {
    followDues(this.list);
  }
}
