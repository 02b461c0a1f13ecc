/*
 * Makes up past contracts from a few model agreements, spread over time so that some have run out
 * and others have hardly begun. One age in days is drawn for each contract, and its start, its
 * end, the day it was added and whether it may be signed all follow from that. The projects must
 * exist beforehand, because some contracts point to one.
 */
import { day, moment } from '../dates.ts';
import type { Dice } from '../dice.ts';
import type { Installation, Row } from '../installation.ts';
import { sampleValues } from './custom-values.ts';
import { anybody, client, numbered, times } from './seeds.ts';

const COUNT = 54;

/** What is agreed on: the subject, the number of its type, the months that it runs, and the text. */
const AGREEMENTS: [subject: string, type: string, months: number, text: string][] = [
  [
    'Maintenance of the lighting',
    '1',
    24,
    '<p>Two visits a year, new lamps included. Spare parts are <strong>10 % off</strong>.</p><p>If something fails between two visits, we come within three working days.</p>',
  ],
  [
    'Hosting of the web shop',
    '2',
    12,
    '<p>Hosting, backups every night, and help on weekdays.</p><p>The texts and pictures stay the property of the shop.</p>',
  ],
  [
    'Refit of the shop',
    '3',
    6,
    '<p>Payment in three parts:</p><ul><li>40 % on order</li><li>40 % when the counter stands</li><li>20 % on hand-over</li></ul><p>If the opening is late because of us, the last part becomes two per cent smaller with each week.</p>',
  ],
  ['Storage of the fair stand', '4', 36, 'The stand lies dry and insured in our hall.'],
  ['Price tags every quarter', '2', 12, ''],
];

/** Most customers sign on their page, some on paper. */
const SIGNATURES = [
  { signed: '1', marked_as_signed: '0' },
  { signed: '1', marked_as_signed: '0' },
  { signed: '0', marked_as_signed: '1' },
  { signed: '0', marked_as_signed: '0' },
];

/** The contracts that an installation starts with, the oldest first. */
export function pastContracts(crm: Installation, dice: Dice): Row[] {
  const projects = Map.groupBy(crm.rows('projects'), ({ clientid }) => clientid);
  const customValues = sampleValues(crm, 'contracts', dice);
  return numbered(
    times(COUNT, (index) => {
      const [subject, contract_type, months, description] = dice.pick(AGREEMENTS);
      // Contracts lie about nine days apart: the first is 474 to 486 days old, the last between 9
      // and -3, where a minus means that it starts in the days to come.
      const age = (COUNT - index) * 9 + dice.between(-12, 0);
      // Drawn once and kept, so that a contract can only point to a project of its own client.
      const userid = client(dice);
      // A month counts as 30 days here: twelve months at an age of 100 days end 260 days from now.
      // Contracts younger than ten days are always unsigned. The project is the client's first
      // one, or '0' if there is none or the dice decide against it.
      return {
        subject,
        client: userid,
        project_id: dice.chance(0.5) ? (projects.get(userid)?.[0]?.['id'] ?? '0') : '0',
        contract_value: `${dice.between(4, 240) * 50}.00`,
        contract_type,
        description,
        datestart: day(-age),
        dateend: dice.chance(0.85) ? day(months * 30 - age) : null,
        dateadded: moment(Math.min(0, -age - 6), dice.between(7, 9), 5),
        trash: dice.chance(0.04) ? '1' : '0',
        not_visible_to_client: dice.chance(0.1) ? '1' : '0',
        ...(age < 10 ? SIGNATURES[3] : dice.pick(SIGNATURES)),
        hash: `${index + 1}${dice.roll().toString(36).slice(2)}`,
        addedfrom: anybody(dice),
        custom_fields: customValues(),
      };
    }),
  );
}
