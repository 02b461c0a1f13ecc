import { daysOverdue, isAwaitingPayment } from './billing.ts';
import type { Installation, Row } from './installation.ts';
import { currencyOf } from './kinds/lookups.ts';
import { money } from './money.ts';

/** What summaries and the dashboard tell of the records. */

export type Status = [id: string, name: string, color?: string];

export const ESTIMATE_STATUSES: Status[] = [
  ['1', 'Draft', 'muted'],
  ['2', 'Sent', 'info'],
  ['5', 'Expired', 'warning'],
  ['3', 'Declined', 'danger'],
  ['4', 'Accepted', 'success'],
];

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

/** A bar for each status, to be laid over the list's own chart. */
export const chart = (crm: Installation, kind: string, statuses: Status[]) => ({
  xAxis: { data: statuses.map(([, name]) => name) },
  series: [
    { data: statuses.map(([id]) => count(crm, kind, (row) => String(row['status']) === id)) },
  ],
});

const INVOICE_STATUSES: Status[] = [
  ['1', 'Unpaid'],
  ['2', 'Paid'],
  ['3', 'Partially Paid'],
  ['4', 'Overdue'],
  ['6', 'Draft'],
];

export const invoiceChart = (crm: Installation) => chart(crm, 'invoices', INVOICE_STATUSES);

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
