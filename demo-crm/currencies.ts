import { isTicked } from './fields.ts';
import type { Installation, Row } from './installation.ts';

/** The one that the company keeps its books in. */
export const ownCurrency = (crm: Installation): Row =>
  crm.rows('currencies').find(({ isdefault }) => isTicked(isdefault))!;

/** How amounts in a currency are written. An id that is no currency's stands for the company's own. */
export function currencyOf(crm: Installation, id: unknown): Row {
  const found = crm.rows('currencies').find((row) => row['id'] === id) ?? ownCurrency(crm);
  const { id: _, name: currency_name, ...format } = found;
  return { currency_name, ...format };
}
