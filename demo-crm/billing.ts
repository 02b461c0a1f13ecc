import { day, daysSince } from './dates.ts';
import type { Row } from './installation.ts';
import { Decimal } from './money.ts';

/** Where an invoice stands: what is paid, what is left, and what follows from it. */

export const UNPAID = '1';
export const PAID = '2';
export const PARTIALLY_PAID = '3';
export const OVERDUE = '4';
export const CANCELLED = '5';
export const DRAFT = '6';

const isPast = (date: string | null) => !!date && date < day(0);

/** Whether money or credit has come in for it. */
export const isBegun = ({ total_paid, credits_applied }: Row): boolean =>
  !!Number(total_paid) || !!Number(credits_applied);

function statusOf(invoice: Row): string {
  const { status, sent, duedate, total_left_to_pay } = invoice;
  const isSettled = Number(total_left_to_pay) <= 0;
  if (status === CANCELLED) return status;
  if (isBegun(invoice)) return isSettled ? PAID : PARTIALLY_PAID;
  if (status === DRAFT && sent === '0') return DRAFT;
  if (isSettled) return PAID;
  return isPast(duedate) ? OVERDUE : UNPAID;
}

/** Has to follow every change of an invoice. */
export function settle(invoice: Row): void {
  const { total, total_paid, credits_applied } = invoice;
  const left = Decimal.of(total).minus(Decimal.of(total_paid)).minus(Decimal.of(credits_applied));
  invoice['total_left_to_pay'] = left.toCents();
  invoice['status'] = statusOf(invoice);
}

/** Books a payment, or takes one back when the amount is below 0. */
export function pay(invoice: Row, amount: Decimal): void {
  invoice['total_paid'] = Decimal.of(invoice['total_paid']).plus(amount).toCents();
  settle(invoice);
}

/** Takes credit, or gives it back when the amount is below 0. */
export function credit(invoice: Row, amount: Decimal): void {
  invoice['credits_applied'] = Decimal.of(invoice['credits_applied']).plus(amount).toCents();
  settle(invoice);
}

export const isAwaitingPayment = ({ status }: Row): boolean =>
  [UNPAID, PARTIALLY_PAID, OVERDUE].includes(status);

/** Also counts for what is partly paid. */
export const daysOverdue = (invoice: Row): number =>
  isAwaitingPayment(invoice) && isPast(invoice['duedate']) ? daysSince(invoice['duedate']) : 0;
