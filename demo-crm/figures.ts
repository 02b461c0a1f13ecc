import { daysOverdue, isAwaitingPayment } from './billing.ts';
import { currencyOf } from './currencies.ts';
import type { Installation, Row } from './installation.ts';
import { type Call } from './kind.ts';
import { money } from './money.ts';

/** What summaries and the dashboard tell of the records. */

export const count = (
  crm: Installation,
  kind: string,
  test: (row: Row) => unknown = () => true,
): number => crm.rows(kind).filter(test).length;

export const sum = (rows: Row[], field: string): number =>
  rows.reduce((total, row) => total + Number(row[field]), 0);

/** An amount as the server writes it into its summaries: a ready piece of HTML. */
export const amount = (crm: Installation, value: number, currency?: unknown): string =>
  `<span class="amount">${money(value, currencyOf(crm, currency))}</span>`;

/** The records of a kind at one of its statuses. */
export const standingAt = (crm: Installation, kind: string, status: Row): Row[] =>
  crm.rows(kind).filter((row) => String(row['status']) === String(status['id']));

/** A bar for each status, to be laid over the list's own chart. */
export const chart = (crm: Installation, kind: string, statuses: string) => ({
  xAxis: { data: crm.rows(statuses).map(({ name }) => name) },
  series: [{ data: crm.rows(statuses).map((status) => standingAt(crm, kind, status).length) }],
});

/** How many records stand at each status of their kind. */
export const perStatus =
  (kind: string, statuses: string) =>
  ({ crm }: Call): Row[] =>
    crm
      .rows(statuses)
      .map((status) => ({ ...status, total: standingAt(crm, kind, status).length }));

/** The share of a part in the whole, with two decimals. */
export const percentOf = (part: number, whole: number): number =>
  whole ? Number(((part / whole) * 100).toFixed(2)) : 0;

/** What is owed and what was paid in one currency: amounts in several don't add up. */
export function invoiceStats(crm: Installation, { id, name, symbol }: Row) {
  const rows = crm.rows('invoices').filter(({ currency }) => currency === id);
  const open = rows.filter(isAwaitingPayment);
  return {
    currency: { symbol, name },
    formatted_due: amount(crm, sum(open, 'total_left_to_pay'), id),
    formatted_paid: amount(crm, sum(rows, 'total_paid'), id),
    formatted_overdue: amount(crm, sum(open.filter(daysOverdue), 'total_left_to_pay'), id),
  };
}
