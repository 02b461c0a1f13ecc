import { Refusal } from './http.ts';
import type { Installation, Row } from './installation.ts';
import type { Call } from './kind.ts';

/** Records refer to others by a word of their own: "invoice", "staff" or "contracts". */
export const kindCalled = (word: string): string => (word.endsWith('s') ? word : `${word}s`);

/** The word by which others refer to a kind. Contracts alone go by their whole name. */
export const wordFor = (kind: string): string =>
  kind === 'contracts' ? kind : kind.replace(/s$/, '');

/** How notes, files and the like refer to a record. */
export const aboutRow = (crm: Installation, kind: string, row: Row): Row => ({
  rel_type: wordFor(kind),
  rel_id: row[crm.keyOf(kind)],
});

/** What a note, a reminder or a file is sent for. */
export function relation({ crm, body }: Call, typeField = 'rel_type'): Row {
  const rel_type = String(body.values[typeField]);
  const rel_id = String(body.values['rel_id']);
  if (!crm.find(rel_type, rel_id)) throw new Refusal(`There is no ${rel_type} number ${rel_id}.`);
  return { rel_type, rel_id };
}

export const isAbout =
  (rel_type: unknown, rel_id: unknown) =>
  (row: Row): boolean =>
    row['rel_type'] === rel_type && row['rel_id'] === rel_id;
