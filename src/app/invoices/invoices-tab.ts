import { inject } from '@angular/core';
import type { ListTab, TabChanges } from '../records/view/list-tab';
import { RecordList } from '../records/list/record-list';
import type { Invoice } from './invoice';
import { InvoiceApiService } from './invoice-api.service';
import { INVOICE } from './invoice-kind';
import { ListCardComponent } from './invoice-list-card';

/** The invoices of a customer or a project, as the server filters by it: `() => ({ clientid: this.id() })`. */
export const invoicesOf = (within: () => Partial<Invoice>, changes?: TabChanges): ListTab => ({
  value: 'invoices',
  label: 'invoices',
  list: new RecordList({ api: inject(InvoiceApiService), kind: INVOICE, within, isTab: true }),
  card: ListCardComponent,
  ...changes,
});
