import { daysSince, moment } from '../dates.ts';
import { Dice } from '../dice.ts';
import type { Installation, Row } from '../installation.ts';
import type { Talk } from '../kind.ts';
import { aboutRow } from '../relations.ts';
import { COMPANIES } from './names.ts';

export const numbered = (rows: Row[]): Row[] =>
  rows.map((row, index) => ({ id: String(index + 1), ...row }));

export const times = (count: number, make: (index: number) => Row): Row[] =>
  Array.from({ length: count }, (_, index) => make(index));

/** Somebody of the staff who has work to do. */
export const anybody = (dice: Dice): string => String(dice.between(1, 6));

/** Only the oldest customers have bought anything. */
export const BUYERS = 600;

/** The id of a customer. Half of the business is with the oldest ones. */
export const client = (dice: Dice): string =>
  String(dice.between(1, dice.chance(0.5) ? COMPANIES.length : BUYERS));

/** The day on which a record came to be, whatever its kind calls it. */
const birthday = (row: Row): string =>
  ['dateadded', 'datecreated', 'date', 'start_date', 'startdate']
    .map((field) => row[field])
    .find(Boolean)
    ?.slice(0, 10);

/** A working hour between a record's first day and today. */
export function since(row: Row, dice: Dice): string {
  const age = Math.max(0, daysSince(birthday(row)));
  return moment(-dice.between(0, Math.min(age, 400)), dice.between(7, 9), dice.between(0, 59));
}

/** What has been said on the records of all kinds that have such texts, or done, or attached to them. */
export function talkedOf(
  crm: Installation,
  topic: keyof Talk,
  make: (texts: string[], dice: Dice, record: Row) => Row[],
): Row[] {
  return numbered(
    Object.entries(crm.kinds).flatMap(([name, { talk }]) => {
      const texts = talk?.[topic];
      if (!texts) return [];
      // Dice of its own for each kind: what is said on one doesn't depend on the others.
      const dice = new Dice(`${topic} ${name}`);
      return crm
        .rows(name)
        .flatMap((row) =>
          make(texts, dice, row).map((said) => ({ ...aboutRow(crm, name, row), ...said })),
        );
    }),
  );
}
