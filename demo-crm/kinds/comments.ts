/*
 * Seeds staff comments for the records that have texts to pick from, none to three each, and shows
 * them the way the commented kind wants them.
 */
import { timeAgo } from '../dates.ts';
import { lineBreaks } from '../fields.ts';
import type { Kind } from '../kind.ts';
import { anybody, since, talkedOf, times } from '../past/seeds.ts';
import { signature } from '../people.ts';
import { kindCalled } from '../relations.ts';

/** What staff have to say to each other, under the record that it is about. */
export const comments: Kind = {
  offers: [],
  seed: (crm) =>
    talkedOf(crm, 'comments', (texts, dice, record) =>
      times(dice.pick([0, 0, 1, 2, 3]), () => ({
        content: dice.pick(texts),
        staffid: anybody(dice),
        dateadded: since(record, dice),
      })),
    ),
  show:
    (crm) =>
    ({ rel_type, rel_id, staffid, ...row }) => {
      // The kind decides under which name the record's id is told: a comment on contract 5 gets
      // contract_id 5. Plain kinds keep raw line breaks.
      const { owner, isPlain } = crm.kinds[kindCalled(rel_type)]!.comments!;
      return {
        ...row,
        [owner]: rel_id,
        content: isPlain ? row['content'] : lineBreaks(row['content']),
        time_ago: timeAgo(row['dateadded']),
        ...signature(crm, staffid),
      };
    },
};
