import { createHash } from 'node:crypto';
import { type DateType, readDate } from './dates.ts';
import { Refusal } from './http.ts';
import type { Installation } from './installation.ts';
import { Decimal } from './money.ts';

/** How a field of a record is kept, and what it takes. */
export type FieldType =
  | 'text'
  /** Goes out with "<br />" before its line breaks, as PHP writes them. */
  | 'lines'
  | 'email'
  | 'password'
  | 'decimal'
  | 'flag'
  | 'ids'
  | DateType;

export const labelOf = (field: string): string => field.replaceAll('_', ' ');

export const isEmpty = (value: unknown): boolean =>
  value === undefined || value === null || String(value).trim() === '';

export const isTicked = (value: unknown): boolean => ['true', 'on', '1'].includes(String(value));

export const hashed = (password: unknown): string =>
  `$5$${createHash('sha256').update(String(password)).digest('base64url')}`;

export const lineBreaks = (text: unknown): unknown =>
  typeof text === 'string' ? text.replace(/\r\n|\n|\r/g, '<br />$&') : text;

/** A text as it stands in markup. */
export const escaped = (text: unknown): string =>
  String(text).replaceAll('&', '&amp;').replaceAll('<', '&lt;').replaceAll('>', '&gt;');

export function checkAddress(sent: unknown, name: string): void {
  if (!/^[^\s@]+@[^\s@]+$/.test(String(sent))) {
    throw new Refusal(`The ${labelOf(name)} field must contain a valid email address.`);
  }
}

/** What a field of a new record holds before anybody fills it in. */
export function blank(type: FieldType): unknown {
  if (type === 'flag') return '0';
  if (type === 'decimal') return '0.00';
  if (type === 'ids') return [];
  return type === 'date' || type === 'datetime' ? null : '';
}

/** Texts are kept to the letter: what the app gets wrong has to show. */
export function readField(
  crm: Installation,
  type: FieldType,
  sent: unknown,
  name: string,
): unknown {
  switch (type) {
    case 'date':
    case 'datetime':
      return readDate(crm, sent, type);
    case 'flag':
      return isTicked(sent) ? '1' : '0';
    case 'ids':
      return [sent]
        .flat()
        .filter((id) => !isEmpty(id))
        .map(String);
    case 'decimal':
      return Decimal.of(sent).toString();
    case 'email':
      if (!isEmpty(sent)) checkAddress(sent, name);
      return sent;
    case 'password':
      return hashed(sent);
    default:
      return sent === null ? null : String(sent);
  }
}
