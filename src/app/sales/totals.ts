import { readNumber } from '../core/formats/numbers';
import { type Line, type LineTax, taxKey } from './line';

export type DiscountType = '' | 'before_tax' | 'after_tax';
export type DiscountKind = 'discount-type-percent' | 'discount-type-fixed';

export interface Discount {
  type: DiscountType;
  kind: DiscountKind;
  /** A percentage or an amount, as the kind says. */
  value: unknown;
}

export interface TaxTotal {
  name: LineTax['name'];
  taxrate: number | string;
  subTotal: number;
}

export interface SalesTotals {
  subTotal: number;
  taxes: TaxTotal[];
  total_discount: number;
  total: number;
}

/** What is typed into a number field; nothing counts as 0. */
const numberOf = (value: unknown): number => readNumber(value) ?? 0;

/**
 * The figures of any sales document. The server works them out in the same order and rounds only in the
 * end, so nothing is rounded here. Taxes are taken from the undiscounted lines, whatever the discount.
 */
export function totalsOf(
  lines: readonly Line[],
  discount: Discount,
  adjustment: unknown,
): SalesTotals {
  const taxes = new Map<string, TaxTotal>();
  let subTotal = 0;
  let total = 0;
  for (const line of lines) {
    const amount = numberOf(line.rate) * numberOf(line.qty);
    subTotal += amount;
    total += amount;
    for (const lineTax of line.taxrate ?? []) {
      const { name, taxrate } = lineTax;
      const tax = (amount / 100) * numberOf(taxrate);
      const before = taxes.get(taxKey(lineTax))?.subTotal ?? 0;
      taxes.set(taxKey(lineTax), { name, taxrate, subTotal: before + tax });
      total += tax;
    }
  }
  const total_discount = discountOn({ before_tax: subTotal, after_tax: total }, discount);
  const due = total - total_discount + numberOf(adjustment);
  return {
    subTotal,
    taxes: [...taxes.values()].sort(
      (a, b) =>
        String(a.name).localeCompare(String(b.name)) || numberOf(a.taxrate) - numberOf(b.taxrate),
    ),
    total_discount,
    // What binary digits leave of an amount that is wholly taken away would read as "-$0.00".
    total: Math.abs(due) < 1e-9 ? 0 : due,
  };
}

/** The taxes of a stored document, whose other figures the server has worked out. */
export const taxesOn = (lines: readonly Line[]): TaxTotal[] =>
  totalsOf(lines, { type: '', kind: 'discount-type-fixed', value: 0 }, 0).taxes;

function discountOn(
  base: Record<'before_tax' | 'after_tax', number>,
  { type, kind, value }: Discount,
): number {
  if (!type) return 0;
  const given = numberOf(value);
  return kind === 'discount-type-percent' ? (base[type] / 100) * given : given;
}

/** The figures as they go to the server beside the lines. */
export const sentTotals = (
  { subTotal, total, total_discount }: SalesTotals,
  { kind, value }: Discount,
) => ({
  subtotal: subTotal.toFixed(2),
  total: total.toFixed(2),
  discount_percent: kind === 'discount-type-percent' ? numberOf(value) : '',
  discount_total: total_discount > 0 ? total_discount.toFixed(2) : 0,
});
