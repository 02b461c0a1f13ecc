/*
 * Describes the sold items and their groups for the demo CRM: which fields an item takes, how
 * lists are searched and sorted, and how an item is answered. An item row keeps only the ids of
 * its group and its two taxes, so names and rates are looked up when a row is read or sorted.
 * Lookups work in two steps: a function given the CRM fetches an index once, and the function it
 * returns is run per row. Lists and single items name their tax fields differently, which is why
 * show and showOne both go through taxAs.
 */
import { currencyOf } from '../currencies.ts';
import { isEmpty, isTicked, readField } from '../fields.ts';
import type { Installation, Row } from '../installation.ts';
import type { Kind } from '../kind.ts';
import type { Column } from '../query.ts';
import { catalogue } from '../past/catalogue.ts';
import { table } from '../table.ts';

/**
 * An item without a group, or with one that is not found, gives '' here, so searching and sorting
 * by group get a text.
 */
const groupName: Column = (crm) => {
  const groups = crm.byId('item_groups');
  return ({ group_id }) => groups.get(group_id)?.['name'] ?? '';
};

/**
 * A row without that tax counts as rate 0.
 */
const rateOf =
  (field: string): Column =>
  (crm) => {
    const taxes = crm.byId('taxes');
    return (row) => taxes.get(row[field])?.['taxrate'] ?? 0;
  };

/** The names that a tax has in an answer, which differ between lists and single items. */
const taxAs = (tax: Row | undefined, id: string, name: string, rate: string): Row => ({
  [id]: tax?.['id'] ?? null,
  [name]: tax?.['name'] ?? null,
  [rate]: tax?.['taxrate'] ?? null,
});

/** A rate for people to read, without idle zeros. */
const readable = (crm: Installation, tax: Row | undefined): string =>
  String(Number(tax?.['taxrate'] ?? 0)).replace('.', crm.profile.formats.decimal_separator);

export const item_groups = table(
  ['id', 'name'],
  [
    ['1', 'Furniture'],
    ['2', 'Lighting'],
    ['3', 'Signs'],
    ['4', 'Print'],
    ['5', 'Services'],
    ['6', 'Web shop'],
    ['7', 'Delivery'],
  ],
  'v1/items/get_groups',
);

export const items: Kind = {
  feature: 'items',
  label: 'Item',
  isPublic: true,
  fieldto: 'items',
  customFields: { 18: ['number', 'Weight in kg'], 19: ['input', 'Shelf'] },
  fields: {
    description: 'text',
    long_description: 'lines',
    rate: 'decimal',
    unit: 'text',
    group_id: 'text',
  },
  required: ['description'],
  search: ['description', 'long_description', groupName],
  sorts: {
    name: () => (row) => row['description'],
    subtext: () => (row) => row['long_description'],
    taxrate_1: rateOf('tax'),
    taxrate_2: rateOf('tax2'),
    group_name: groupName,
  },
  fresh: () => ({ active: '1' }),
  // Both taxes are written on each call, so saving an item without sending its tax takes the tax
  // off.
  take: (row, sent, { crm }) => {
    // The app leaves out a tax that nobody has chosen.
    for (const tax of ['tax', 'tax2']) row[tax] = String(sent[tax] ?? '');
    for (const { id, isdefault } of crm.rows('currencies')) {
      const field = `rate_currency_${id}`;
      // The default currency gets no field of its own, and a currency that was not sent keeps its
      // stored rate.
      if (isTicked(isdefault) || !(field in sent)) continue;
      // An emptied rate is stored as '' and is not read as a decimal.
      row[field] = isEmpty(sent[field]) ? '' : readField(crm, 'decimal', sent[field], field);
    }
  },
  copy: () => ({}),
  seed: catalogue,
  show: (crm) => {
    const taxes = crm.byId('taxes');
    const group = groupName(crm);
    const format = currencyOf(crm, '');
    return (row) => {
      const [first, second] = [taxes.get(row['tax']), taxes.get(row['tax2'])];
      return {
        id: row['id'],
        name: row['description'],
        description: row['description'],
        subtext: row['long_description'],
        rate: row['rate'],
        unit: row['unit'],
        group_name: group(row),
        ...taxAs(first, 'tax_id_1', 'taxname_1', 'taxrate_1'),
        ...taxAs(second, 'tax_id_2', 'taxname_2', 'taxrate_2'),
        formated_taxrate_1: readable(crm, first),
        formated_taxrate_2: readable(crm, second),
        ...format,
      };
    };
  },
  showOne: (crm) => {
    const taxes = crm.byId('taxes');
    // The raw tax ids are split off from the row, so the answer carries them only as taxid and
    // taxid_2.
    return ({ tax, tax2, ...row }) => ({
      ...row,
      ...taxAs(taxes.get(tax), 'taxid', 'taxname', 'taxrate'),
      ...taxAs(taxes.get(tax2), 'taxid_2', 'taxname_2', 'taxrate_2'),
    });
  },
};
