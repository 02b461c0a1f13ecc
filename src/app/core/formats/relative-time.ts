import { readServerDate, wallTimeOf } from './php-date';

const WORDS = new Intl.RelativeTimeFormat('en');
const MINUTES_IN = [
  ['year', 525_600],
  ['month', 43_200],
  ['day', 1440],
  ['hour', 60],
  ['minute', 1],
] as const;

/** The CRM writes its own time without one. Add-ons may pass on what others have noted. */
const hasZone = (date: string) => /T.*(Z|[+-]\d\d:\d\d)$/.test(date);

/** How far a server's date lies from now: "2 hours ago", "in 3 days". English in every language. */
export function relativeTime(date: string, now = new Date()): string {
  const time = hasZone(date) ? wallTimeOf(new Date(date)) : readServerDate(date);
  if (!time) return '';
  const present = wallTimeOf(now);
  // From day to day, the hour doesn't count.
  if (!date.includes(':')) present.setUTCHours(0, 0, 0, 0);
  const minutes = (time.getTime() - present.getTime()) / 60_000;
  const unit = MINUTES_IN.find(([, length]) => Math.abs(minutes) >= length);
  if (!unit) return minutes > 0 ? 'in less than a minute' : 'less than a minute ago';
  return WORDS.format(Math.round(minutes / unit[1]), unit[0]);
}
