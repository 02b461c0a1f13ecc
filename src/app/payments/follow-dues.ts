import { inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { filter } from 'rxjs';
import { SharedService } from '../core/events';
import { type Id, sameId } from '../core/values';
import type { RecordList } from '../records/list/record-list';
import type { Payment } from './payment';

/** Tells of each invoice for which money or credit has come or gone, as long as the calling screen lives. */
export function onDueChange(listener: (invoiceid: Id) => void): void {
  inject(SharedService)
    .eventObservable$.pipe(
      filter(({ event }) => event === 'admin:changed_invoice'),
      takeUntilDestroyed(),
    )
    .subscribe(({ data }) => listener((data as { id: Id }).id));
}

/** Each payment tells how its invoice stands. A row that no longer knows has its receipt read anew. */
export function followDues(list: RecordList<Payment>): void {
  onDueChange((invoiceid) => {
    for (const row of list.rows()) {
      if (sameId(row.invoiceid, invoiceid)) list.change(row.id, { invoice_status: undefined });
    }
  });
}
