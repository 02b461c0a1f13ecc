/*
 * Builds the two tabs beneath an opened invoice: its payments, which are fetched, and its child
 * invoices, which are read from the invoice itself. Both share the opened record as their source.
 * The function injects services and creates an effect, so it must be called in an injection
 * context.
 */
import { effect, inject, untracked } from '@angular/core';
import { of, tap } from 'rxjs';
import { type Id, sameId } from '../core/values';
import type { Payment } from '../payments/payment';
import { PaymentApiService } from '../payments/payment-api.service';
import { ListCardComponent as PaymentCard } from '../payments/payment-list-card';
import type { ListTab } from '../records/list-tab';
import type { OpenedRecord } from '../records/opened-record';
import { RecordList } from '../records/record-list';
import type { Invoice } from './invoice';
import { InvoiceApiService } from './invoice-api.service';
import { ListCardComponent as InvoiceCard } from './invoice-list-card';

/** The tabs that list what belongs to an invoice. */
export function invoiceTabs(id: Id, invoice: OpenedRecord<Invoice>): ListTab[] {
  const source = () => invoice.load();
  const api = inject(PaymentApiService);
  // Any offset past 0 gets an empty page without a request, or the same payments would be listed
  // again. A deletion reloads the invoice only if the answer has a truthy status.
  const payments = new RecordList<Payment>({
    api: {
      sorts: api.sorts,
      sort: api.sort,
      // They all come in one answer.
      search: ({ search, offset, filters } = {}) =>
        offset ? of([]) : api.search({ search, filters }),
      // Without a payment the invoice is due again.
      delete: (payment) =>
        api.delete(payment).pipe(tap(({ status }) => status && void invoice.load())),
    },
    key: 'id',
    kind: 'payment',
    filters: { invoice_id: id },
    takesIn: () => false,
    isTab: true,
  });

  const invoiceApi = inject(InvoiceApiService);
  // Makes no request to list: until the invoice is loaded the list is empty.
  const children = new RecordList<Invoice>({
    api: {
      // The invoice brings them along.
      search: ({ offset } = {}) =>
        of(offset ? [] : (invoice.record()?.invoice_recurring_invoices ?? [])),
      delete: (child) => invoiceApi.delete(child),
    },
    key: 'id',
    kind: 'invoice',
    // Only an invoice that stems from this one belongs here.
    takesIn: ({ is_recurring_from }) => sameId(is_recurring_from, id),
    isTab: true,
  });
  // Reading the record is what makes the effect run again when the invoice changes. The reload is
  // untracked, so signals it reads don't set the effect off as well.
  effect(() => {
    invoice.record();
    untracked(() => void children.reload(true));
  });

  return [
    { value: 'payments', label: 'payments', list: payments, card: PaymentCard, source },
    {
      value: 'child_invoice',
      label: 'child_invoices',
      list: children,
      card: InvoiceCard,
      settings: { isModal: true, page: 'invoice' },
      source,
    },
  ];
}
