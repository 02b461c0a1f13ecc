/*
 * Splits the chosen interval of a repeating record into count, unit and a custom mark.
 */
import { Refusal } from './http.ts';
import type { Row } from './installation.ts';

/** "3-week" for every three weeks, "custom" with a number and a unit beside it. */
export function repetitionIn({ repeat_every, repeat_every_custom, repeat_type_custom }: Row): Row {
  // Nothing sent yields no fields, so merging the result changes nothing.
  if (repeat_every === undefined) return {};
  const isCustom = repeat_every === 'custom';
  // "3-week" gives "3" and "week"; an empty choice becomes "0-", hence count "0" and no unit.
  const [count, unit] = isCustom
    ? [repeat_every_custom, repeat_type_custom]
    : String(repeat_every || '0-').split('-');
  if (isCustom && !(Number(count) > 0)) throw new Refusal('How often does it repeat?');
  if (Number(count) && !['day', 'week', 'month', 'year'].includes(String(unit))) {
    throw new Refusal(`"${unit}" is not a period.`);
  }
  return {
    repeat_every: String(count),
    recurring_type: unit || null,
    custom_recurring: isCustom ? 1 : '0',
  };
}
