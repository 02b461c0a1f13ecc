import { Refusal } from './http.ts';
import type { Installation } from './installation.ts';

const two = (value: number) => String(value).padStart(2, '0');

/** The CRM keeps moments as `2026-03-01 14:05:00` and days as `2026-03-01`. */
const write = (date: Date): string =>
  `${date.getFullYear()}-${two(date.getMonth() + 1)}-${two(date.getDate())} ` +
  [date.getHours(), date.getMinutes(), date.getSeconds()].map(two).join(':');

export const now = (): string => write(new Date());

/** A moment, counted in days from today. */
export function moment(fromToday: number, hour = 9, minute = 0): string {
  const date = new Date();
  date.setHours(hour, minute, 0);
  date.setDate(date.getDate() + fromToday);
  return write(date);
}

export const day = (fromToday: number): string => moment(fromToday).slice(0, 10);

export const hoursAgo = (hours: number): string => write(new Date(Date.now() - hours * 3_600_000));

/** How many days have gone by since Monday. */
export const weekday = (): number => (new Date().getDay() + 6) % 7;

/** "Mar 2", in one piece, which keeps charts from breaking it. */
export const shortDay = (date: string): string =>
  new Date(date)
    .toLocaleDateString('en', { month: 'short', day: 'numeric', timeZone: 'UTC' })
    .replace(' ', '\u00a0');

/** How many days ago a day was; less than 0 for one that is still to come. */
export const daysSince = (date: string): number =>
  Math.round((Date.parse(day(0)) - Date.parse(date)) / 86_400_000);

/** The day some weeks or months after another. Months that are too short end with their last day. */
export function stepsFrom(date: string, steps: number, unit: 'week' | 'month'): string {
  const [year = 0, month = 1, day = 1] = date.split('-').map(Number);
  if (unit === 'week') return write(new Date(year, month - 1, day + steps * 7)).slice(0, 10);
  const lastDay = new Date(year, month + steps, 0).getDate();
  return write(new Date(year, month - 1 + steps, Math.min(day, lastDay))).slice(0, 10);
}

const UNITS: [unit: Intl.RelativeTimeFormatUnit, seconds: number][] = [
  ['year', 31_536_000],
  ['month', 2_592_000],
  ['day', 86_400],
  ['hour', 3600],
  ['minute', 60],
  ['second', 1],
];

/** "3 hours ago". */
export function timeAgo(moment: string): string {
  const seconds = Math.max(1, (Date.now() - new Date(moment).getTime()) / 1000);
  const [unit, length] = UNITS.find(([, length]) => seconds >= length)!;
  return new Intl.RelativeTimeFormat('en').format(-Math.floor(seconds / length), unit);
}

export type DateType = 'date' | 'datetime';

/** What the letters of the CRM's date and time formats stand for. */
const LETTERS: Record<string, string> = {
  Y: String.raw`(?<Y>\d{4})`,
  m: String.raw`(?<m>\d{2})`,
  d: String.raw`(?<d>\d{2})`,
  H: String.raw`(?<H>\d{2})`,
  g: String.raw`(?<g>\d{1,2})`,
  i: String.raw`(?<i>\d{2})`,
  A: '(?<A>AM|PM)',
};

function formatOf(crm: Installation, type: DateType): string {
  const { dateformat, time_format } = crm.settings['localization'];
  const [date] = dateformat.split('|');
  return type === 'date' ? date : `${date} ${time_format === '24' ? 'H:i' : 'g:i A'}`;
}

/** A date that somebody sends has to be written as this installation writes them. */
export function readDate(crm: Installation, text: unknown, type: DateType): string | null {
  if (text === '' || text === null) return null;
  const format = formatOf(crm, type);
  const pattern = format
    .replace(/\W/g, String.raw`\$&`)
    .replace(/\w/g, (letter) => LETTERS[letter] ?? letter);
  const read = new RegExp(`^${pattern}$`).exec(String(text))?.groups ?? {};
  const hour = read['g'] ? (Number(read['g']) % 12) + (read['A'] === 'PM' ? 12 : 0) : read['H'];
  const date = `${read['Y']}-${read['m']}-${read['d']}`;
  const time = `${two(Number(hour ?? 0))}:${read['i'] ?? '00'}:00`;
  // A 30th of February turns into a day of March.
  const parsed = new Date(`${date}T${time}Z`);
  if (Number.isNaN(parsed.getTime()) || !parsed.toISOString().startsWith(date)) {
    throw new Refusal(`"${text}" is not a date in the format ${format}.`);
  }
  return type === 'date' ? date : `${date} ${time}`;
}

export function showDate(crm: Installation, stored: string, type: DateType): string {
  const [Y, m, d, H = '00', i = '00'] = stored.split(/[- :]/);
  const hour = Number(H);
  const parts: Record<string, unknown> = {
    Y,
    m,
    d,
    H,
    i,
    g: hour % 12 || 12,
    A: hour < 12 ? 'AM' : 'PM',
  };
  return formatOf(crm, type).replace(/\w/g, (letter) => String(parts[letter] ?? letter));
}
