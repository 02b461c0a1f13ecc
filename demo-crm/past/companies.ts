/*
 * Makes up the customers, with names, addresses and numbers that fit the country they are in.
 * Names and places are gathered first, in a map that keeps each name once, and only then turned
 * into rows. The place in that map decides both the userid and the age of a customer. The
 * countries must be in the installation beforehand.
 */
import { moment } from '../dates.ts';
import type { Dice } from '../dice.ts';
import type { Installation, Row } from '../installation.ts';
import { sampleValues } from './custom-values.ts';
import { type Land, LANDS } from './lands.ts';
import { inAddress } from '../people.ts';
import { COMPANIES } from './names.ts';

/**
 * The number of all customers, those from COMPANIES included.
 */
const COUNT = 2500;

interface Place {
  land: Land;
  street: string;
  city: string;
  state: string;
  zip: string;
}

/** The customers that an installation starts with. */
export function companies(crm: Installation, dice: Dice): Row[] {
  const countries = new Map(crm.rows('countries').map((row) => [row['iso2'], row['country_id']]));
  const customValues = sampleValues(crm, 'customers', dice);
  const found = new Map<string, Place>();
  // The fixed names go in first and so get the lowest ids, all of them in the first land.
  for (const company of COMPANIES) found.set(company, placeIn(LANDS[0]!, dice));
  // Counts names and not rounds, because a name drawn twice adds nothing: it keeps its position
  // and takes the newer place. LANDS must be able to yield enough different names for this to end.
  while (found.size < COUNT) {
    const place = placeIn(dice.pick(LANDS), dice);
    found.set(nameAt(place, dice), place);
  }
  // The day of creation follows the index: the first customer gets (0 - 2500) * 0.8, which is
  // -2000, and the last one -0.8, rounded to -1.
  return [...found].map(([company, home], index) => {
    const { land } = home;
    const country = countries.get(land.code);
    // A separate billing address is in the same land as the home, which is why billing_country can
    // reuse the country.
    const office = dice.chance(0.1) ? placeIn(land, dice) : home;
    // Without a store the shipping fields stay empty and the shipping country is '0'.
    const store = dice.chance(0.3) ? home : undefined;
    const site = inAddress(company);
    return {
      userid: String(index + 1),
      company,
      vat: dice.chance(0.6) ? `${land.code}${dice.between(100_000_000, 999_999_999)}` : '',
      phonenumber: dice.chance(0.9) ? phoneIn(land, dice) : '',
      website: site && dice.chance(0.7) ? `https://www.${site}.example` : '',
      active: dice.chance(0.92) ? '1' : '0',
      datecreated: moment(Math.round((index - COUNT) * 0.8), dice.between(8, 17), index % 60),
      groups_in: ['1', '2', '3', '4', '5'].filter(() => dice.chance(0.2)),
      default_currency: dice.pick(['0', '0', '0', '1', '2', '3']),
      default_language: dice.chance(0.5) ? land.language : '',
      address: home.street,
      city: home.city,
      state: home.state,
      zip: home.zip,
      country,
      billing_street: office.street,
      billing_city: office.city,
      billing_state: office.state,
      billing_zip: office.zip,
      billing_country: country,
      shipping_street: store?.street ?? '',
      shipping_city: store?.city ?? '',
      shipping_state: store?.state ?? '',
      shipping_zip: store?.zip ?? '',
      shipping_country: store ? country : '0',
      show_primary_contact: dice.chance(0.2) ? '1' : '0',
      custom_fields: customValues(),
    };
  });
}

function nameAt({ land, city }: Place, dice: Dice): string {
  const family = dice.pick(land.lastnames);
  // All four forms are built before one is picked, so the same draws are made whichever wins.
  const owner = dice.pick([
    family,
    `${dice.pick(land.firstnames)} ${family}`,
    `${family} & ${dice.pick(land.lastnames)}`,
    dice.chance(0.2) ? city : family,
  ]);
  return dice.pick(land.companies).replace('*', owner);
}

/**
 * A quarter of the streets get a second line from the land's annex. Where a city has no area, the
 * zip stays empty as well.
 */
export function placeIn(land: Land, dice: Dice): Place {
  const [city, state, area] = dice.pick(land.cities);
  const street = dice.pick(land.streets).replace('#', String(dice.between(1, 180)));
  return {
    land,
    city,
    state,
    street: dice.chance(0.25) ? `${street}\n${land.annex}` : street,
    zip: area && `${area}${dice.between(10, 99)}`,
  };
}

export const phoneIn = (land: Land, dice: Dice): string =>
  `${land.phone} 555 ${dice.between(1000, 9999)}`;
