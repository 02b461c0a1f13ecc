import type { Kind } from '../records/kind';
import type { Item } from './item';

/** An item has no screen to read it on: what can be done with it lies behind its row. */
export const ITEM: Kind<Item> = {
  name: 'invoice_item',
  key: 'id',
  listedOnly: [
    'name',
    'subtext',
    'group_name',
    'tax_id_1',
    'taxname_1',
    'taxrate_1',
    'tax_id_2',
    'formated_taxrate_1',
    'formated_taxrate_2',
    'symbol',
    'placement',
    'decimal_separator',
    'thousand_separator',
  ],
  feature: 'items',
  address: '/admin/invoice_items',
  list: () => import('./list.page').then((m) => m.ListPage),
  create: () => import('./create.page').then((m) => m.CreatePage),
};
