/**
 * Dates as the CRM writes them: a wall-clock time without a zone, laid out in PHP's date letters.
 * They are held as UTC, so that no daylight saving moves them.
 */
export type WallTime = Date;

/** What a database holds where no date was ever written. */
export const NO_DATES: unknown[] = ['0000-00-00', '0000-00-00 00:00:00'];

const MONTHS =
  'January February March April May June July August September October November December'.split(
    ' ',
  );
const DAYS = 'Sunday Monday Tuesday Wednesday Thursday Friday Saturday'.split(' ');

const two = (value: number) => String(value).padStart(2, '0');
const hour12 = (time: WallTime) => time.getUTCHours() % 12 || 12;

/** The letters behind an English number: 1st, 12th, 23rd. */
function ordinalOf(day: number): string {
  const isTeen = day > 10 && day < 14;
  return (!isTeen && ['th', 'st', 'nd', 'rd'][day % 10]) || 'th';
}

const WRITE: Record<string, (time: WallTime) => string | number> = {
  Y: (time) => String(time.getUTCFullYear()).padStart(4, '0'),
  y: (time) => two(time.getUTCFullYear() % 100),
  m: (time) => two(time.getUTCMonth() + 1),
  n: (time) => time.getUTCMonth() + 1,
  M: (time) => MONTHS[time.getUTCMonth()]!.slice(0, 3),
  F: (time) => MONTHS[time.getUTCMonth()]!,
  d: (time) => two(time.getUTCDate()),
  j: (time) => time.getUTCDate(),
  S: (time) => ordinalOf(time.getUTCDate()),
  D: (time) => DAYS[time.getUTCDay()]!.slice(0, 3),
  l: (time) => DAYS[time.getUTCDay()]!,
  H: (time) => two(time.getUTCHours()),
  G: (time) => time.getUTCHours(),
  h: (time) => two(hour12(time)),
  g: hour12,
  i: (time) => two(time.getUTCMinutes()),
  s: (time) => two(time.getUTCSeconds()),
  A: (time) => (time.getUTCHours() < 12 ? 'AM' : 'PM'),
  a: (time) => (time.getUTCHours() < 12 ? 'am' : 'pm'),
};

interface Parts {
  year: number;
  month: number;
  day: number;
  hour: number;
  minute: number;
  second: number;
  afternoon?: boolean;
}

const monthOf = (name: string) =>
  MONTHS.findIndex((month) => month.slice(0, 3).toLowerCase() === name.slice(0, 3).toLowerCase()) +
  1;

const READ: Record<string, [pattern: string, take: (parts: Parts, text: string) => void]> = {
  Y: ['\\d{4}', (parts, text) => (parts.year = +text)],
  y: ['\\d{2}', (parts, text) => (parts.year = 2000 + +text)],
  m: ['\\d{2}', (parts, text) => (parts.month = +text)],
  n: ['\\d{1,2}', (parts, text) => (parts.month = +text)],
  M: ['[A-Za-z]{3}', (parts, text) => (parts.month = monthOf(text))],
  F: ['[A-Za-z]+', (parts, text) => (parts.month = monthOf(text))],
  d: ['\\d{2}', (parts, text) => (parts.day = +text)],
  j: ['\\d{1,2}', (parts, text) => (parts.day = +text)],
  S: ['st|nd|rd|th', () => undefined],
  D: ['[A-Za-z]{3}', () => undefined],
  l: ['[A-Za-z]+', () => undefined],
  H: ['\\d{2}', (parts, text) => (parts.hour = +text)],
  G: ['\\d{1,2}', (parts, text) => (parts.hour = +text)],
  h: ['\\d{2}', (parts, text) => (parts.hour = +text)],
  g: ['\\d{1,2}', (parts, text) => (parts.hour = +text)],
  i: ['\\d{2}', (parts, text) => (parts.minute = +text)],
  s: ['\\d{2}', (parts, text) => (parts.second = +text)],
  A: ['[AaPp][Mm]', (parts, text) => (parts.afternoon = /^p/i.test(text))],
  a: ['[AaPp][Mm]', (parts, text) => (parts.afternoon = /^p/i.test(text))],
};

function toWallTime(parts: Parts): WallTime | undefined {
  const hour =
    parts.afternoon === undefined ? parts.hour : (parts.hour % 12) + (parts.afternoon ? 12 : 0);
  const time = new Date(0);
  time.setUTCFullYear(parts.year, parts.month - 1, parts.day);
  time.setUTCHours(hour, parts.minute, parts.second);
  // A 31st of February rolls over; it is no date.
  const holds = time.getUTCMonth() === parts.month - 1 && time.getUTCDate() === parts.day;
  return holds && hour < 24 && parts.minute < 60 ? time : undefined;
}

const emptyParts = (): Parts => ({ year: 1970, month: 1, day: 1, hour: 0, minute: 0, second: 0 });

/** A letter behind a backslash stands for itself, and stays in one piece with it. */
const lettersOf = (format: string): string[] => format.match(/\\?./g) ?? [];
const itself = (letter: string): string => letter.slice(-1);

export const writeDate = (time: WallTime, format: string): string =>
  lettersOf(format)
    .map((letter) => WRITE[letter]?.(time) ?? itself(letter))
    .join('');

export function readDate(text: string, format: string): WallTime | undefined {
  const letters = lettersOf(format);
  const pattern = letters
    .map((letter) =>
      READ[letter] ? `(${READ[letter][0]})` : itself(letter).replace(/[^\w\s]/, '\\$&'),
    )
    .join('');
  const found = new RegExp(`^${pattern}$`).exec(text.trim());
  if (!found) return undefined;
  const parts = emptyParts();
  letters
    .filter((letter) => READ[letter])
    .forEach((letter, index) => READ[letter]![1](parts, found[index + 1]!));
  return toWallTime(parts);
}

/**
 * Reads what the server and the date pickers write. A zone at the end is not followed. A bare number is no
 * date, but no reason to stumble either.
 */
export function readServerDate(text: string | number): WallTime | undefined {
  const found = /^(\d{4})-(\d{2})-(\d{2})(?:[T ](\d{2}):(\d{2})(?::(\d{2}))?)?/.exec(
    String(text).trim(),
  );
  if (!found) return undefined;
  const [year, month, day, hour, minute, second] = found.slice(1).map((part) => +(part ?? 0));
  return toWallTime({
    year: year!,
    month: month!,
    day: day!,
    hour: hour!,
    minute: minute!,
    second: second!,
  });
}

export const wallTimeOf = (date: Date): WallTime =>
  new Date(date.getTime() - date.getTimezoneOffset() * 60_000);
