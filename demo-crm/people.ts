import type { Installation, Row } from './installation.ts';
import { pictureOf } from './uploads.ts';

export const fullName = ({ firstname, lastname }: Row): string =>
  `${firstname ?? ''} ${lastname ?? ''}`.trim();

/** What a record is called, whatever its kind. The name on a ticket is that of whoever wrote it. */
export const titleOf = (row: Row): string =>
  String(
    row['subject'] ??
      row['name'] ??
      row['company'] ??
      row['expense_name'] ??
      row['invoice_number'] ??
      row['estimate_number'] ??
      row['credit_note_number'] ??
      `#${row['id']}`,
  );

/** What a name looks like in an address; nothing when it isn't written in Latin letters. */
export const inAddress = (name: string): string =>
  name
    .toLowerCase()
    .replace(/[ßøłıæ]/g, (letter) => ({ ß: 'ss', ø: 'o', ł: 'l', ı: 'i', æ: 'ae' })[letter]!)
    .normalize('NFD')
    .replace(/\p{M}|['’.]/gu, '')
    .replace(/[^a-z0-9]+/g, '-')
    .replace(/^-|-$/g, '');

export const photoOf = (crm: Installation, { staffid, profile_image }: Row): string =>
  pictureOf(crm, 'staff', staffid, profile_image);

/** Who wrote something, or is meant by it. */
export function signature(crm: Installation, staffid: unknown): Row {
  const person = crm.find('staffs', staffid);
  if (!person) return { firstname: '', lastname: '', full_name: '', profile_url: '' };
  const { firstname, lastname } = person;
  return { firstname, lastname, full_name: fullName(person), profile_url: photoOf(crm, person) };
}
