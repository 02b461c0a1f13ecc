import { daysOverdue, isAwaitingPayment } from './billing.ts';
import { currencyOf } from './currencies.ts';
import type { Installation, Row } from './installation.ts';
import { seen, type Viewer } from './kind.ts';
import { money } from './money.ts';

/** What summaries and the dashboard tell of the records: of those alone that the reader may see. */

export const count = (
  call: Viewer,
  kind: string,
  test: (row: Row) => unknown = () => true,
): number => seen(kind, call).filter(test).length;

export const sum = (rows: Row[], field: string): number =>
  rows.reduce((total, row) => total + Number(row[field]), 0);

/** An amount as the server writes it into its summaries: a ready piece of HTML. */
export const amount = (crm: Installation, value: number, currency?: unknown): string =>
  `<span class="amount">${money(value, currencyOf(crm, currency))}</span>`;

/** The records of a kind at one of its statuses. */
export const standingAt = (call: Viewer, kind: string, status: Row): Row[] =>
  seen(kind, call).filter((row) => String(row['status']) === String(status['id']));

/** A bar for each status, to be laid over the list's own chart. */
export const chart = (call: Viewer, kind: string, statuses: string) => ({
  xAxis: { data: call.crm.rows(statuses).map(({ name }) => name) },
  series: [
    { data: call.crm.rows(statuses).map((status) => standingAt(call, kind, status).length) },
  ],
});

/** How many records stand at each status of their kind. */
export const perStatus =
  (kind: string, statuses: string) =>
  (call: Viewer): Row[] =>
    call.crm
      .rows(statuses)
      .map((status) => ({ ...status, total: standingAt(call, kind, status).length }));

/** The share of a part in the whole, with two decimals. */
export const percentOf = (part: number, whole: number): number =>
  whole ? Number(((part / whole) * 100).toFixed(2)) : 0;

/** What is owed and what was paid in one currency: amounts in several don't add up. */
export function invoiceStats(call: Viewer, { id, name, symbol }: Row) {
  const { crm } = call;
  const rows = seen('invoices', call).filter(({ currency }) => currency === id);
  const open = rows.filter(isAwaitingPayment);
  return {
    currency: { symbol, name },
    formatted_due: amount(crm, sum(open, 'total_left_to_pay'), id),
    formatted_paid: amount(crm, sum(rows, 'total_paid'), id),
    formatted_overdue: amount(crm, sum(open.filter(daysOverdue), 'total_left_to_pay'), id),
  };
}
