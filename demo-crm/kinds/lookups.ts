import { isTicked } from '../fields.ts';
import type { Installation, Row } from '../installation.ts';
import type { Kind } from '../kind.ts';

const LANGUAGES =
  'arabic,bulgarian,catalan,chinese,czech,dutch,english,french,german,greek,indonesian,italian,' +
  'japanese,persian,polish,portuguese,romanian,russian,spanish,swedish,turkish,ukrainian,vietnamese';

const COUNTRIES =
  'AD AE AF AG AI AL AM AO AR AS AT AU AW AX AZ BA BB BD BE BF BG BH BI BJ BL BM BN BO BQ BR BS BT BW ' +
  'BY BZ CA CC CD CF CG CH CI CK CL CM CN CO CR CU CV CW CX CY CZ DE DJ DK DM DO DZ EC EE EG EH ER ES ' +
  'ET FI FJ FK FM FO FR GA GB GD GE GF GG GH GI GL GM GN GP GQ GR GT GU GW GY HK HN HR HT HU ID IE IL ' +
  'IM IN IO IQ IR IS IT JE JM JO JP KE KG KH KI KM KN KP KR KW KY KZ LA LB LC LI LK LR LS LT LU LV LY ' +
  'MA MC MD ME MF MG MH MK ML MM MN MO MP MQ MR MS MT MU MV MW MX MY MZ NA NC NE NF NG NI NL NO NP NR ' +
  'NU NZ OM PA PE PF PG PH PK PL PM PN PR PS PT PW PY QA RE RO RS RU RW SA SB SC SD SE SG SH SI SJ SK ' +
  'SL SM SN SO SR SS ST SV SX SY SZ TC TD TG TH TJ TK TL TM TN TO TR TT TV TW TZ UA UG US UY UZ VA VC ' +
  'VE VG VI VN VU WF WS YE YT ZA ZM ZW';

const table = (columns: string[], ...rows: unknown[][]): Kind => ({
  seed: () =>
    rows.map((row) => Object.fromEntries(columns.map((column, index) => [column, row[index]]))),
});

const currency = (
  id: string,
  name: string,
  symbol: string,
  [decimal_separator, thousand_separator]: string,
  placement: 'before' | 'after',
) => ({ id, name, symbol, decimal_separator, thousand_separator, placement });

const CURRENCIES = [
  currency('1', 'USD', '$', '.,', 'before'),
  currency('2', 'EUR', '€', ',.', 'after'),
  currency('3', 'GBP', '£', '.,', 'before'),
];

/** The one that the company keeps its books in. */
export const ownCurrency = (crm: Installation): Row =>
  crm.rows('currencies').find(({ isdefault }) => isTicked(isdefault))!;

/** How amounts in a currency are written. An id that is no currency's stands for the company's own. */
export function currencyOf(crm: Installation, id: unknown): Row {
  const found = crm.rows('currencies').find((row) => row['id'] === id) ?? ownCurrency(crm);
  const { id: _, name: currency_name, ...format } = found;
  return { currency_name, ...format };
}

/** Short lists that records refer to. */
export const lookups: Record<string, Kind> = {
  countries: {
    key: 'country_id',
    seed: () => {
      const names = new Intl.DisplayNames('en', { type: 'region' });
      return COUNTRIES.split(' ')
        .map((iso2) => ({ iso2, short_name: names.of(iso2)! }))
        .sort((a, b) => a.short_name.localeCompare(b.short_name, 'en'))
        .map((country, index) => ({ country_id: String(index + 1), ...country }));
    },
  },
  currencies: {
    seed: ({ profile }) =>
      CURRENCIES.map((currency) => ({
        ...currency,
        isdefault: currency.symbol === profile.formats.currency ? 1 : '0',
      })),
  },
  languages: { seed: () => LANGUAGES.split(',').map((name) => ({ name })) },
  customer_groups: table(
    ['id', 'name'],
    ['1', 'Wholesale'],
    ['2', 'Retail'],
    ['3', 'VIP'],
    ['4', 'Public sector'],
    ['5', 'Newsletter'],
  ),
  departments: {
    ...table(
      ['departmentid', 'name'],
      ['1', 'Sales'],
      ['2', 'Support'],
      ['3', 'Accounts'],
      ['4', 'Warehouse'],
      ['5', 'Marketing'],
    ),
    key: 'departmentid',
  },
  payment_modes: table(
    ['id', 'name'],
    ['1', 'Bank'],
    ['2', 'Credit card'],
    ['3', 'Cash'],
    ['12', 'Cheque'],
  ),
  taxes: table(
    ['id', 'name', 'taxrate'],
    ['1', 'VAT', '19.00'],
    ['2', 'Reduced VAT', '7.00'],
    ['3', 'City tax', '2.50'],
  ),
  item_groups: table(
    ['id', 'name'],
    ['1', 'Furniture'],
    ['2', 'Lighting'],
    ['3', 'Signs'],
    ['4', 'Print'],
    ['5', 'Services'],
    ['6', 'Web shop'],
    ['7', 'Delivery'],
  ),
  expense_categories: table(
    ['id', 'name'],
    ['1', 'Travel'],
    ['2', 'Office supplies'],
    ['3', 'Software'],
    ['4', 'Meals'],
  ),
  project_statuses: table(
    ['id', 'name', 'color'],
    ['1', 'Not Started', '#989898'],
    ['2', 'In Progress', '#03a9f4'],
    ['3', 'On Hold', '#ff6f00'],
    ['5', 'Finished', '#16a34a'],
    ['4', 'Cancelled', '#84c529'],
  ),
  task_statuses: table(
    ['id', 'name', 'color'],
    ['1', 'Not Started', '#989898'],
    ['4', 'In Progress', '#03a9f4'],
    ['3', 'Testing', '#c4bebe'],
    ['2', 'Awaiting Feedback', '#adca65'],
    ['5', 'Complete', '#84c529'],
  ),
  ticket_statuses: table(
    ['id', 'name', 'color'],
    ['1', 'Open', '#ff2d42'],
    ['2', 'In progress', '#22c55e'],
    ['3', 'Answered', '#2563eb'],
    ['4', 'On Hold', '#64748b'],
    ['5', 'Closed', '#03a9f4'],
  ),
  lead_statuses: table(
    ['id', 'name', 'color'],
    ['2', 'New', '#28b8da'],
    ['3', 'Contacted', '#757575'],
    ['4', 'Qualified', '#84c529'],
    ['1', 'Customer', '#7cb342'],
  ),
  subscription_statuses: table(
    ['id', 'name', 'color'],
    ['active', 'Active', '#84c529'],
    ['future', 'Future', '#84c529'],
    ['past_due', 'Past Due', '#ff6f00'],
    ['unpaid', 'Unpaid', '#fc2d42'],
    ['canceled', 'Canceled', '#777'],
  ),
};
