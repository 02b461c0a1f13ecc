import { lineBreaks } from './fields.ts';
import { Refusal } from './http.ts';
import type { Installation, Row } from './installation.ts';
import { Decimal, money } from './money.ts';

/** What sales documents have in common: lines, and the figures that follow from them. */

/** Gives lines their ids. Those of a kind of document count on, so that no two share one. */
export function withIds(crm: Installation, kind: string, lines: Row[]): Row[] {
  const known = crm.rows(kind).flatMap(({ items }) => items.map(({ id }: Row) => Number(id)));
  const last = Math.max(0, ...known);
  return lines.map((line, index) => ({ ...line, id: String(last + 1 + index) }));
}

/** Taxes travel as `VAT|19.00`. */
function taxIn(text: string): Row {
  const bar = text.lastIndexOf('|');
  return { name: text.slice(0, bar), taxrate: text.slice(bar + 1) };
}

/**
 * The lines of a document after a save. Whatever is sent is a new line, also when it was there before:
 * the old ones go because the app asks for it.
 */
export function linesAfter(crm: Installation, kind: string, { items }: Row, sent: Row): Row[] {
  const removed = [sent['removed_items']].flat().map(String);
  const added = Object.values<Row>(sent['newitems'] ?? {})
    .sort((a, b) => a['order'] - b['order'])
    .map((line) => ({
      description: String(line['description'] ?? ''),
      long_description: String(lineBreaks(line['long_description'] ?? '')),
      qty: String(line['qty'] ?? ''),
      rate: Decimal.of(line['rate']).toString(),
      unit: String(line['unit'] ?? ''),
      taxrate: (line['taxname'] ?? []).map(taxIn),
    }));
  const kept = items.filter(({ id }: Row) => !removed.includes(id));
  return [...kept, ...withIds(crm, kind, added)];
}

const NOTHING = Decimal.of(0);

/** What a document comes to. The taxes are those of the undiscounted lines, and nothing is rounded yet. */
export function reckon(document: Row) {
  // VAT 7 and VAT 19 are two taxes.
  const taxes = new Map<string, { taxname: string; taxrate: string; amount: Decimal }>();
  let subtotal = NOTHING;
  let taxed = NOTHING;
  for (const { qty, rate, taxrate } of document['items']) {
    const amount = Decimal.of(rate).times(Decimal.of(qty));
    subtotal = subtotal.plus(amount);
    taxed = taxed.plus(amount);
    for (const tax of taxrate) {
      const due = amount.percent(Decimal.of(tax.taxrate));
      const { name: taxname, taxrate } = tax;
      const key = `${taxname}|${taxrate}`;
      const before = taxes.get(key)?.amount ?? NOTHING;
      taxes.set(key, { taxname, taxrate, amount: before.plus(due) });
      taxed = taxed.plus(due);
    }
  }
  const discount = discountOn({ before_tax: subtotal, after_tax: taxed }, document);
  const total = taxed.minus(discount).plus(Decimal.of(document['adjustment']));
  return { subtotal, taxes, total_tax: taxed.minus(subtotal), discount, total };
}

function discountOn(
  bases: Record<string, Decimal>,
  { discount_type, discount_percent, discount_total }: Row,
): Decimal {
  const base = bases[discount_type];
  if (!base) return NOTHING;
  return Number(discount_percent)
    ? base.percent(Decimal.of(discount_percent))
    : Decimal.of(discount_total);
}

/** Books a document's taxes, and refuses one whose sums are not those of its lines. */
export function balance(document: Row, figures = reckon(document)): void {
  const { taxes, total_tax } = figures;
  for (const sum of ['subtotal', 'total'] as const) {
    if (!figures[sum].isAbout(Decimal.of(document[sum]))) {
      throw new Refusal(`The ${sum} is ${figures[sum].toCents()}, not ${document[sum]}.`);
    }
  }
  document['total_tax'] = total_tax.toCents();
  document['taxes'] = Array.from(taxes.values(), ({ taxname, taxrate, amount }) => ({
    taxname,
    taxrate,
    total_tax: amount.toCents(),
  }));
}

const column = (width: number, text: unknown) => String(text).slice(0, width).padEnd(width);
const figure = (width: number, text: unknown) => String(text).padStart(width);

/** A document as it is printed, line by line. */
export function printed(title: string, head: string[], document: Row, format: Row): string[] {
  const sum = (name: string, value: unknown) => figure(60, name) + figure(22, money(value, format));
  const { subtotal, discount_total, adjustment, total, taxes, items } = document;
  return [
    title,
    '',
    ...head,
    '',
    column(4, '#') +
      column(42, 'Item') +
      figure(8, 'Qty') +
      figure(13, 'Rate') +
      figure(15, 'Amount'),
    '-'.repeat(82),
    ...items.map(({ description, qty, rate }: Row, index: number) => {
      const amount = Decimal.of(rate).times(Decimal.of(qty)).toCents();
      const place = column(4, index + 1) + column(42, description);
      return place + figure(8, qty) + figure(13, rate) + figure(15, amount);
    }),
    '-'.repeat(82),
    sum('Sub Total', subtotal),
    ...(Number(discount_total) ? [sum('Discount', -discount_total)] : []),
    ...taxes.map((tax: Row) => sum(`${tax['taxname']} ${tax['taxrate']}%`, tax['total_tax'])),
    ...(Number(adjustment) ? [sum('Adjustment', adjustment)] : []),
    sum('Total', total),
  ];
}
