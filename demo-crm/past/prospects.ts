/*
 * Makes up 64 leads, each from one land, so that name, company, address, phone and perhaps
 * language fit together. The countries must be in the installation already, as the lands know only
 * their codes. Each lead ends up as won, lost, junk or still open, and no two of these at once.
 */
import { moment } from '../dates.ts';
import type { Dice } from '../dice.ts';
import type { Installation, Row } from '../installation.ts';
import { inAddress } from '../people.ts';
import { phoneIn, placeIn } from './companies.ts';
import { sampleValues } from './custom-values.ts';
import { LANDS } from './lands.ts';
import { anybody, numbered, times } from './seeds.ts';

const WISHES = [
  'Wants to stock our range in two shops.\nDecides after the summer season.',
  'Looks for somebody who delivers within a day.',
  'Refits the whole kitchen and needs an offer by the end of the month.',
  'Read about us in the newsletter.',
  '',
];

const TAGS = ['trade fair', 'call back', 'wholesale', 'samples'];

/** Who has shown interest, the oldest first. Some have become customers, some won't. */
export function prospects(crm: Installation, dice: Dice): Row[] {
  // From the code that a land carries to the id that a lead stores.
  const countries = new Map(crm.rows('countries').map((row) => [row['iso2'], row['country_id']]));
  const customValues = sampleValues(crm, 'leads', dice);
  const count = 64;
  return numbered(
    times(count, (index) => {
      // The first land gets more than half, since the second draw can hit it, too.
      const land = dice.chance(0.5) ? LANDS[0]! : dice.pick(LANDS);
      const [firstname, lastname] = [dice.pick(land.firstnames), dice.pick(land.lastnames)];
      // The star in a company's pattern stands for the family name of the lead, so owner and firm
      // match.
      const company = dice.pick(land.companies).replace('*', lastname);
      // A name of which inAddress leaves nothing still needs a domain, so the lead's number makes
      // one up. Website and email share it.
      const site = inAddress(company) || `prospect-${index + 1}`;
      const { street, city, state, zip } = placeIn(land, dice);
      // Three days lie between one lead and the next: the first came 190 days ago, the last (64 -
      // 63) * 3 - 2 = 1 day ago. This keeps the ids in the order of the dates.
      const age = (count - index) * 3 - 2;
      // Won leads get status '1' and a customer's id. The later questions are asked only of what
      // is left: lost is a tenth of the other 85 in a hundred, so 8.5, and junk 8 in a hundred of
      // those that remain.
      const isWon = dice.chance(0.15);
      const isLost = !isWon && dice.chance(0.1);
      return {
        name: `${firstname} ${lastname}`,
        title: dice.pick(['Owner', 'Head of purchasing', 'Office manager', '']),
        company,
        email: `${inAddress(firstname) || 'office'}${index + 1}@${site}.example`,
        phonenumber: phoneIn(land, dice),
        website: dice.chance(0.7) ? `www.${site}.example` : '',
        lead_value: `${dice.between(2, 160) * 250}.00`,
        description: dice.pick(WISHES),
        address: street,
        city,
        state,
        zip,
        country: countries.get(land.code),
        default_language: dice.chance(0.5) ? land.language : '',
        status: isWon ? '1' : dice.pick(['2', '2', '3', '4']),
        source: String(dice.between(1, 5)),
        assigned: dice.chance(0.1) ? '0' : anybody(dice),
        is_public: dice.chance(0.3) ? '1' : '0',
        tags: TAGS.filter(() => dice.chance(0.25)).join(),
        dateadded: moment(-age, dice.between(8, 17), dice.between(0, 59)),
        lastcontact: dice.chance(0.8) ? moment(-dice.between(0, age), dice.between(7, 9)) : null,
        lost: isLost ? '1' : '0',
        junk: !isWon && !isLost && dice.chance(0.08) ? '1' : '0',
        clientid: isWon ? String(dice.between(1, 600)) : null,
        custom_fields: customValues(),
      };
    }),
  );
}
