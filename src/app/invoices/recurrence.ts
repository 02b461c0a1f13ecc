import { readServerDate, writeDate } from '../core/formats/php-date';
import type { Invoice } from './invoice';

const MONTHS_IN: Record<string, number> = { month: 1, year: 12 };
const DAYS_IN: Record<string, number> = { day: 1, week: 7 };

/** When a recurring invoice produces the next one, or the empty text. */
export function nextInvoiceDate({
  date,
  recurring,
  repeat_every_custom,
  repeat_type_custom = '',
}: Partial<Invoice>): string {
  const isCustom = recurring === 'custom';
  const count = Number(isCustom ? repeat_every_custom : recurring);
  const unit = isCustom ? repeat_type_custom : 'month';
  const next = readServerDate(date ?? '');
  if (!next || !count) return '';
  if (MONTHS_IN[unit]) addMonths(next, count * MONTHS_IN[unit]);
  else if (DAYS_IN[unit]) next.setUTCDate(next.getUTCDate() + count * DAYS_IN[unit]);
  else return '';
  return writeDate(next, 'Y-m-d');
}

/** The 31st of a shorter month is its last day. */
function addMonths(date: Date, months: number): void {
  const day = date.getUTCDate();
  date.setUTCMonth(date.getUTCMonth() + months);
  if (date.getUTCDate() !== day) date.setUTCDate(0);
}
