import { inject } from '@angular/core';
import { onAppEvent } from '../core/events';
import type { ListTab, TabChanges } from '../records/view/list-tab';
import { RecordList } from '../records/list/record-list';
import { followDues } from './follow-dues';
import { PaymentApiService } from './payment-api.service';
import { PAYMENT } from './payment-kind';
import { ListCardComponent } from './payment-list-card';

/** The payments of a customer, as the server filters by it: `() => ({ clientid: this.id() })`. */
export function paymentsOf(within: () => object, changes?: TabChanges): ListTab {
  const list = new RecordList({
    api: inject(PaymentApiService),
    kind: PAYMENT,
    within,
    // A payment doesn't say whose it is: whether a new one belongs here, only the server knows.
    takesIn: () => false,
    isTab: true,
  });
  followDues(list);
  onAppEvent('admin:payment_created', () => void (list.isRead() && list.showSaved()));
  return { value: 'payments', label: 'payments', list, card: ListCardComponent, ...changes };
}
