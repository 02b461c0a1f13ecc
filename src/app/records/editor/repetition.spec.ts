/*
 * Checks which form values storedRepetition gives for stored counts, units and the custom flag: a
 * count that is zero or null, or a missing unit, reads as no repetition.
 */
import { storedRepetition } from './repetition';

it.each([
  [{ repeat_every: '0' }, '', '', ''],
  [{ repeat_every: null }, '', '', ''],
  [{ repeat_every: '2', recurring_type: null }, '', '', ''],
  [{ repeat_every: '2', recurring_type: 'month', custom_recurring: '0' }, '2-month', '', ''],
  [{ repeat_every: '3', recurring_type: 'week', custom_recurring: 1 }, 'custom', '3', 'week'],
])('reads %j as %j with %j and %j', (stored, repeat_every, count, unit) => {
  // The result also holds cycles, which toMatchObject leaves unchecked.
  expect(storedRepetition(stored)).toMatchObject({
    repeat_every,
    repeat_every_custom: count,
    repeat_type_custom: unit,
  });
});
