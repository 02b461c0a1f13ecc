import type { Tax } from '../core/common-api.service';
import type { CurrencyFormat } from '../core/formats/numbers';
import type { Id } from '../core/values';

export interface ItemGroup {
  id: Id;
  name: string;
}

/** What an item costs in another currency than the base one. */
export type CurrencyRate = `rate_currency_${Id}`;

export const isCurrencyRate = (field: string): field is CurrencyRate =>
  field.startsWith('rate_currency_');

/** A row of the catalogue. */
export interface Item extends CurrencyFormat {
  id: Id;
  name: string;
  description: string;
  subtext?: string;
  rate: string;
  unit?: string;
  group_name?: string;
  tax_id_1?: Id | null;
  taxname_1?: string;
  taxrate_1?: string;
  tax_id_2?: Id | null;
  taxname_2?: string;
  taxrate_2?: string;
  /** Spelt so by the server. */
  formated_taxrate_1?: string;
  formated_taxrate_2?: string;

  // Only the record of one item has these; it names the taxes in its own way.
  long_description?: string;
  group_id?: Id | null;
  taxid?: Id | null;
  taxname?: string;
  taxrate?: string;
  taxid_2?: Id | null;
  [rate: CurrencyRate]: string | null | undefined;
}

/** The two taxes of an item's record, either of which may be missing. */
export function taxesOf(item: Item): [Tax | undefined, Tax | undefined] {
  const tax = (id?: Id | null, name = '', taxrate = '') =>
    Number(id) ? { id: id!, name, taxrate } : undefined;
  return [
    tax(item.taxid, item.taxname, item.taxrate),
    tax(item.taxid_2, item.taxname_2, item.taxrate_2),
  ];
}
