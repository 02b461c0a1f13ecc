/*
 * Supplies the reference lists that other records point to by id: countries, currencies,
 * languages, payment modes and taxes. Countries and currencies are worked out when the data is
 * seeded, the former from region codes and the latter from the profile of the installation. The
 * smaller ones are fixed tables whose ids are texts.
 */
import { type Kind, ok } from '../kind.ts';
import { table } from '../table.ts';

const LANGUAGES =
  'arabic,bulgarian,catalan,chinese,czech,dutch,english,french,german,greek,indonesian,italian,' +
  'japanese,persian,polish,portuguese,romanian,russian,spanish,swedish,turkish,ukrainian,vietnamese';

/**
 * Pieces end in a space, except the last, because the list is split at single spaces. Without it,
 * BW and BY would run together into one code.
 */
const COUNTRIES =
  'AD AE AF AG AI AL AM AO AR AS AT AU AW AX AZ BA BB BD BE BF BG BH BI BJ BL BM BN BO BQ BR BS BT BW ' +
  'BY BZ CA CC CD CF CG CH CI CK CL CM CN CO CR CU CV CW CX CY CZ DE DJ DK DM DO DZ EC EE EG EH ER ES ' +
  'ET FI FJ FK FM FO FR GA GB GD GE GF GG GH GI GL GM GN GP GQ GR GT GU GW GY HK HN HR HT HU ID IE IL ' +
  'IM IN IO IQ IR IS IT JE JM JO JP KE KG KH KI KM KN KP KR KW KY KZ LA LB LC LI LK LR LS LT LU LV LY ' +
  'MA MC MD ME MF MG MH MK ML MM MN MO MP MQ MR MS MT MU MV MW MX MY MZ NA NC NE NF NG NI NL NO NP NR ' +
  'NU NZ OM PA PE PF PG PH PK PL PM PN PR PS PT PW PY QA RE RO RS RU RW SA SB SC SD SE SG SH SI SJ SK ' +
  'SL SM SN SO SR SS ST SV SX SY SZ TC TD TG TH TJ TK TL TM TN TO TR TT TV TW TZ UA UG US UY UZ VA VC ' +
  'VE VG VI VN VU WF WS YE YT ZA ZM ZW';

/**
 * The separators come as one text of two characters, decimal first: ',.' gives a decimal comma and
 * a dot between thousands.
 */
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

/** Short lists that records of many kinds refer to. */
export const countries: Kind = {
  key: 'country_id',
  wholePath: 'v1/countries',
  offers: ['read'],
  // Ids are places in the list sorted by English name, starting at '1'. Adding a code therefore
  // shifts the id of each country sorted after it.
  seed: () => {
    const names = new Intl.DisplayNames('en', { type: 'region' });
    return COUNTRIES.split(' ')
      .map((iso2) => ({ iso2, short_name: names.of(iso2)! }))
      .sort((a, b) => a.short_name.localeCompare(b.short_name, 'en'))
      .map((country, index) => ({ country_id: String(index + 1), ...country }));
  },
};

export const currencies: Kind = {
  wholePath: 'v1/currencies',
  offers: ['read'],
  // The default is the currency whose symbol the profile uses. It gets the number 1 and the others
  // get the text '0', so readers have to cope with both types.
  seed: ({ profile }) =>
    CURRENCIES.map((currency) => ({
      ...currency,
      isdefault: currency.symbol === profile.formats.currency ? 1 : '0',
    })),
};

export const languages: Kind = {
  offers: [],
  // These rows have a name and no id; the route answers with the bare names.
  seed: () => LANGUAGES.split(',').map((name) => ({ name })),
  routes: {
    'GET v1/common/languages': ({ crm }) => ok(crm.rows('languages').map(({ name }) => name)),
  },
};

export const payment_modes = table(
  ['id', 'name'],
  [
    ['1', 'Bank'],
    ['2', 'Credit card'],
    ['3', 'Cash'],
    ['12', 'Cheque'],
  ],
  'v1/common/payment_mode',
);

/**
 * Rates are texts with two decimals. Items show '19.00' as 19, and '2.50' as 2.5 with the
 * separator of the profile.
 */
export const taxes = table(
  ['id', 'name', 'taxrate'],
  [
    ['1', 'VAT', '19.00'],
    ['2', 'Reduced VAT', '7.00'],
    ['3', 'City tax', '2.50'],
  ],
  'v1/common/tax_data',
);
