import { computed, inject } from '@angular/core';
import { sameId } from '../core/values';
import type { Item } from '../invoice_items/item';
import { ItemApiService } from '../invoice_items/item-api.service';
import { answerTo, offered } from '../records/api/answers';
import { toLineBreaks } from '../records/api/encoding';
import type { LookUp } from '../records/fields/choice';
import { choicesFrom } from '../records/fields/choice-field';
import type { Line } from './line';

/** What an item brings into the line that is being put together. */
export type ItemToLine = (item: Item) => Partial<Line>;

/** Name, unit and rate, and one tax; what the user described stays. */
export const asOffered: ItemToLine = (item) => {
  const tax = listedTaxes(item).find(({ id }) => Number(id));
  return {
    description: item.name,
    unit: item.unit ?? '',
    rate: Number(item.rate) || 0,
    taxrate: tax ? [{ id: tax.id!, name: tax.name ?? '', taxrate: tax.taxrate ?? 0 }] : [],
  };
};

/** Name, description and rate. The taxes are for the user to choose. */
export const asCredited: ItemToLine = (item) => ({
  description: item.name,
  long_description: toLineBreaks(item.description),
  rate: Number(item.rate) || 0,
});

const listedTaxes = (item: Item) => [
  { id: item.tax_id_1, name: item.taxname_1, taxrate: item.taxrate_1 },
  { id: item.tax_id_2, name: item.taxname_2, taxrate: item.taxrate_2 },
];

/** The items to pick a line from. */
export class Catalogue {
  private readonly api = inject(ItemApiService);
  private readonly items = offered(this.api.search());
  /** What only a search has found, by its id. */
  private readonly found = new Map<string, Item>();
  readonly choices = computed(() => choicesFrom(this.items(), 'id', 'name'));

  constructor(
    private readonly toLine: ItemToLine,
    /** How a search narrows the catalogue. */
    private readonly filters: object = {},
  ) {}

  readonly search: LookUp = async (search) => {
    const query = { search, offset: 0, limit: 20, filters: this.filters };
    const found = await answerTo(this.api.search(query));
    for (const item of found ?? []) this.found.set(String(item.id), item);
    return found && choicesFrom(found, 'id', 'name');
  };

  entryFrom(chosen: unknown): Partial<Line> {
    const item =
      this.found.get(String(chosen)) ?? this.items().find(({ id }) => sameId(id, chosen));
    return item ? this.toLine(item) : {};
  }
}
