/*
 * Checks nextInvoiceDate against month ends, custom units and input that has no next date.
 */
import { nextInvoiceDate } from './recurrence';

// A year after 2024-02-29 would be 29 February 2025, which rolls over to 1 March and is drawn back
// to the 28th.
it.each([
  ['2024-01-15', '3', undefined, undefined, '2024-04-15'],
  ['2024-01-31', '1', undefined, undefined, '2024-02-29'],
  ['2024-01-10', 'custom', '2', 'week', '2024-01-24'],
  ['2024-02-28', 'custom', '2', 'day', '2024-03-01'],
  ['2024-02-29', 'custom', '1', 'year', '2025-02-28'],
  ['2024-01-10', 'custom', '2', 'quarter', ''],
  ['2024-01-10', '0', undefined, undefined, ''],
  ['0000-00-00', '1', undefined, undefined, ''],
])('after %s, every %s (%s %s), comes %j', (date, recurring, every, unit, next) => {
  const repetition = { repeat_every_custom: every, repeat_type_custom: unit };
  expect(nextInvoiceDate({ date, recurring, ...repetition })).toBe(next);
});
