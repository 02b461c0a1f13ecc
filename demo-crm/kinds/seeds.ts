import type { Dice } from '../dice.ts';
import type { Installation, Row } from '../installation.ts';
import { kindCalled } from '../relations.ts';
import { COMPANIES } from './names.ts';

export const numbered = (rows: Row[]): Row[] =>
  rows.map((row, index) => ({ id: String(index + 1), ...row }));

/** Every record of some kinds, as notes, files and the like refer to it. */
export const recordsOf = (crm: Installation, types: string[]): Row[] =>
  types.flatMap((rel_type) => {
    const kind = kindCalled(rel_type);
    const key = crm.keyOf(kind);
    return crm.rows(kind).map((row) => ({ rel_type, rel_id: row[key] }));
  });

export const times = (count: number, make: (index: number) => Row): Row[] =>
  Array.from({ length: count }, (_, index) => make(index));

/** Somebody of the staff who has work to do. */
export const anybody = (dice: Dice): string => String(dice.between(1, 6));

/** The id of a customer. Half of the business is with the oldest ones. */
export const client = (dice: Dice): string =>
  String(dice.between(1, dice.chance(0.5) ? COMPANIES.length : 600));
