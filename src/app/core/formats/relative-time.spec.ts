/*
 * Checks the wording of time distances against a fixed present, for dates with and without a zone.
 */
import { relativeTime } from './relative-time';

// Units are rounded: 10:05 lies 115 minutes back, which makes 2 hours. A bare date is measured
// from midnight, hence "in 1 day".
it.each([
  ['2026-05-10 11:59:40', 'less than a minute ago'],
  ['2026-05-10 11:59:00', '1 minute ago'],
  ['2026-05-10 10:05:00', '2 hours ago'],
  ['2026-05-07 12:00:00', '3 days ago'],
  ['2026-05-11', 'in 1 day'],
  ['2026-04-05 12:00:00', '1 month ago'],
  ['2023-05-10 12:00:00', '3 years ago'],
  ['2026-05-12 12:00:00', 'in 2 days'],
  ['0000-00-00 00:00:00', ''],
])('%s at noon of 10 May 2026 is "%s"', (date, words) => {
  expect(relativeTime(date, new Date('2026-05-10T12:00:00'))).toBe(words);
});

it.each(['2026-05-10T10:00:00.000Z', '2026-05-10T15:00:00+05:00'])(
  '%s is as long ago wherever somebody reads it',
  (date) => {
    expect(relativeTime(date, new Date('2026-05-10T12:00:00Z'))).toBe('2 hours ago');
  },
);
