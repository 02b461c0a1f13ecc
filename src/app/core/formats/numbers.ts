import { isOn } from '../values';
import type { SalesSettings } from '../settings-helper';

/** Any record that carries its currency's fields. */
export interface CurrencyFormat {
  symbol?: string | null;
  decimal_separator?: string | null;
  thousand_separator?: string | null;
  placement?: string | null;
}

const DEFAULT_CURRENCY: CurrencyFormat = {
  symbol: '$',
  decimal_separator: '.',
  thousand_separator: ',',
};

/** The number that a value holds, if it is one decimal number and nothing else. */
export function readNumber(value: unknown): number | undefined {
  if (typeof value === 'number') return Number.isFinite(value) ? value : undefined;
  if (typeof value !== 'string' || !/^\s*[+-]?(\d+\.?\d*|\.\d+)(e[+-]?\d+)?\s*$/i.test(value))
    return undefined;
  return Number(value);
}

/** Binary digits miss a whole amount by a hair: 100 times 4.35 is a little less than 435. */
const isWhole = (value: number): boolean => Math.abs(value - Math.round(value)) < 1e-9;

/**
 * An empty decimal separator reads as a point: without one, 1.5 would show as 150.
 * `toFixed` rounds the exact value, halves away from zero.
 */
function layOutNumber(
  value: number,
  decimals: number,
  decimalSeparator: string | null | undefined,
  thousandSeparator: string | null | undefined,
): string {
  const [whole = '', fraction] = value.toFixed(decimals).split('.');
  const grouped = whole.replace(
    /\d(?=(\d{3})+$)/g,
    `$&${(thousandSeparator ?? ',').replace('$', '$$$$')}`,
  );
  return fraction ? grouped + (decimalSeparator || '.') + fraction : grouped;
}

export function formatMoney(
  amount: unknown,
  record: CurrencyFormat | null | undefined,
  sales: SalesSettings | undefined,
): string {
  const value = readNumber(amount) ?? 0;
  const currency =
    record?.symbol === undefined || record.symbol === null ? DEFAULT_CURRENCY : record;
  const decimals = isOn(sales?.remove_decimals_on_zero) && isWhole(value) ? 0 : 2;
  const text = layOutNumber(
    value,
    decimals,
    currency.decimal_separator,
    currency.thousand_separator,
  );
  const [sign, digits] = text.startsWith('-') ? ['-', text.slice(1)] : ['', text];
  return currency.placement === 'after'
    ? `${sign}${digits}${currency.symbol}`
    : `${sign}${currency.symbol}${digits}`;
}

export function formatNumber(value: unknown, sales: SalesSettings | undefined): string {
  const number = readNumber(value);
  if (number === undefined) return String(value ?? '');
  // Unlike amounts, plain numbers lose their decimals only for the number 1, not for the text.
  const decimals = sales?.remove_decimals_on_zero === 1 && Number.isInteger(number) ? 0 : 2;
  return layOutNumber(number, decimals, sales?.decimal_separator, sales?.thousand_separator);
}
