/*
 * Describes the formatted texts that belong to a proposal or a contract, and makes the first ones
 * for a new installation. On creation, relation() works out from the call what a text belongs to.
 * The seed writes the same link itself, as rel_type and rel_id.
 */
import type { Kind } from '../kind.ts';
import { numbered } from '../past/seeds.ts';
import { relation } from '../relations.ts';

const TEXTS: [name: string, content: string][] = [
  [
    'Scope of work',
    '<p>We</p><ul><li>take the old fittings out,</li><li>deliver and assemble,</li><li>leave the room <strong>swept</strong>.</li></ul>',
  ],
  [
    'Answering times',
    '<p>On working days we answer <strong>within one day</strong>, also on Sundays if the shop stands still.</p>',
  ],
  ['How we end it', '<p>Either side may end the agreement in writing, four weeks ahead.</p>'],
];

/** Formatted texts that are kept with a proposal or a contract. */
export const templates: Kind = {
  feature: 'templates',
  label: 'Template',
  isPublic: true,
  path: 'v2/templates',
  olderPath: 'v1/templates',
  fields: { name: 'text', content: 'text' },
  required: ['name'],
  search: ['name', 'content'],
  fresh: (call) => relation(call),
  // The pick is the number of texts that a record gets: two of its four choices are 0 and leave
  // the record without any, 1 gives the scope of work alone, and 3 gives all of TEXTS in their
  // order.
  seed: (crm, dice) =>
    numbered(
      ['proposals', 'contracts'].flatMap((rel_type) =>
        crm.rows(rel_type).flatMap(({ id: rel_id }) =>
          TEXTS.slice(0, dice.pick([0, 0, 1, 3])).map(([name, content]) => ({
            rel_type,
            rel_id,
            name,
            content,
          })),
        ),
      ),
    ),
};
