import { inject } from '@angular/core';
import type { ListTab, TabChanges } from '../records/list-tab';
import { RecordList } from '../records/record-list';
import { PaymentApiService } from './payment-api.service';
import { PAYMENT } from './payment-kind';
import { ListCardComponent } from './payment-list-card';

/** The payments of a customer, as the server filters by it: `() => ({ clientid: this.id() })`. */
export const paymentsOf = (within: () => object, changes?: TabChanges): ListTab => ({
  value: 'payments',
  label: 'payments',
  list: new RecordList({
    api: inject(PaymentApiService),
    kind: PAYMENT,
    within,
    // A payment doesn't say whose it is.
    takesIn: () => false,
    isTab: true,
  }),
  card: ListCardComponent,
  ...changes,
});
