import { NO_DATES } from './formats/php-date';
import { readReferences } from './markup';

const isPlace = (name: string | undefined): boolean => /^\d+$/.test(name ?? '');

/**
 * Many a name was made ready for a web page before it was stored: "Smith &amp; Sons". It would show like that, and
 * have another "amp;" after each save. Markup stays as it is, and so does what would become some.
 */
export function readText(text: string): string {
  if (!/&#?\w+;/.test(text) || text.includes('<')) return text;
  return readReferences(text.replace(/&(?=(lt|gt|#0*6[02]|#x0*3[ce])\b)/gi, '&amp;'));
}

/** What is answered with yes or no. Anything else is false where PHP has found nothing: no rows, or no text. */
const YES_OR_NO = /^(status|success|admin|show|(is|can)_.*)$/;

/**
 * An answer as it is meant, in all its depth. PHP writes a list that has lost one of its entries as an object,
 * with their places for names: here it is a list again. And no date is none.
 */
export function asMeant(answer: unknown): unknown {
  if (typeof answer === 'string') return NO_DATES.includes(answer) ? null : readText(answer);
  if (typeof answer !== 'object' || answer === null) return answer;
  const members = answer as Record<string, unknown>;
  const names = Object.keys(members);
  for (const name of names) {
    const isNothing = members[name] === false && !YES_OR_NO.test(name);
    members[name] = isNothing ? null : asMeant(members[name]);
  }
  // Names that are numbers come before all others.
  return !Array.isArray(answer) && isPlace(names.at(-1)) ? Object.values(members) : answer;
}
