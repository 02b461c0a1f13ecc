/*
 * Builds the items for sale by crossing each group's goods with its kinds, so that five pieces of
 * furniture in four woods and colours make twenty items. Prices, taxes and descriptions are filled
 * in on the way, partly by the dice. The item groups and currencies have to be in the installation
 * already, because the items point to them.
 */
import type { Dice } from '../dice.ts';
import type { Installation, Row } from '../installation.ts';
import { sampleValues } from './custom-values.ts';
import { numbered } from './seeds.ts';

/** What the company sells: the group, the unit, the goods with their prices, and what each comes in. */
const GOODS: [group: string, unit: string, goods: string, kinds: string][] = [
  [
    'Furniture',
    'pcs',
    'Wall shelf 48.5, Shop counter 890, Display table 315, Clothes rail 129.9, Glass cabinet 640',
    'oak, ash, walnut, white',
  ],
  [
    'Lighting',
    'pcs',
    'Track spot 64.9, Pendant lamp 118, Light strip 22.75, Window light 87.5',
    'warm white, neutral white, dimmable',
  ],
  [
    'Signs',
    '',
    'Hanging sign 240, Door plate 35.4, Window lettering 18.25, Pavement board 96, Price rail 12.75',
    'small, medium, large',
  ],
  [
    'Print',
    '100 pcs',
    'Price tags 14.9, Flyers 39, Menus 72.8, Posters 55.55, Carrier bags 61.2',
    'one colour, full colour, recycled paper',
  ],
  [
    'Services',
    'h',
    'Carpentry 54, Electrical work 58.5, Painting 46, Planning 82, Project lead 95',
    'on weekdays, at night, on Sundays',
  ],
  [
    'Web shop',
    'month',
    'Hosting 12.5, Payment module 39.9, Newsletter 18, Backups 6.75, Support 85',
    'basic, business, premium',
  ],
  [
    'Delivery',
    '',
    'Delivery 35, Express delivery 68.4, Removal of old fittings 120, Assembly 75',
    'in town, in the region, abroad',
  ],
];

/**
 * The empty text stands here twice so that it is drawn more often than any other.
 */
const DETAILS = [
  '',
  '',
  'Made to measure, please allow three weeks.',
  'Delivered in parts.\nAssembly takes about an hour.',
  'From certified forests.\nFive years of warranty.\nSpare parts for ten.',
];

/** The items that an installation starts with. Their prices in other currencies are set by hand, or not at all. */
export function catalogue(crm: Installation, dice: Dice): Row[] {
  // Groups are found by name, so a name in GOODS has to be spelled as in item_groups, or the item
  // ends up without a group_id.
  const groups = new Map(crm.rows('item_groups').map(({ id, name }) => [name, id]));
  const others = crm.rows('currencies').filter(({ isdefault }) => isdefault === '0');
  const customValues = sampleValues(crm, 'items', dice);
  return numbered(
    GOODS.flatMap(([group, unit, goods, kinds]) =>
      goods.split(', ').flatMap((good) =>
        kinds.split(', ').map((kind, index) => {
          // Takes "Wall shelf 48.5" apart into name and price. Every entry in GOODS must end in a
          // space and a number, or there is no match to take apart.
          const [, name, price] = /^(.+) ([\d.]+)$/.exec(good)!;
          // Each further kind costs a quarter of the base price more: the shop counter is 890 in
          // oak, 1112.50 in ash, 1335 in walnut and 1557.50 in white.
          const rate = Number(price) * (1 + index / 4);
          // Nine tenths of the rate, rounded up and less ten cents, so that prices end in .90:
          // 48.50 gives 43.65, then 44, then 43.90. An empty text means that no price is set.
          const prices = others.map(({ id }) => [
            `rate_currency_${id}`,
            dice.chance(0.7) ? (Math.ceil(rate * 0.9) - 0.1).toFixed(2) : '',
          ]);
          return {
            description: `${name}, ${kind}`,
            long_description: dice.pick(DETAILS),
            rate: rate.toFixed(2),
            ...Object.fromEntries(prices),
            unit,
            group_id: groups.get(group),
            tax: dice.pick(['', '1', '1', '1', '2']),
            tax2: dice.chance(0.15) ? '3' : '',
            active: '1',
            custom_fields: customValues(),
          };
        }),
      ),
    ),
  );
}
