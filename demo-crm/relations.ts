import { isEmpty } from './fields.ts';
import { Refusal } from './http.ts';
import type { Installation, Row } from './installation.ts';
import { type Call, named } from './kind.ts';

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

/** What a note, a reminder or a file is sent for: a record that the sender may see. */
export function relation(call: Call, typeField = 'rel_type'): Row {
  const { [typeField]: rel_type, rel_id } = call.body.values;
  return relationTo(call, rel_type, rel_id);
}

export function relationTo(call: Call, type: unknown, id: unknown): Row {
  const [rel_type, rel_id] = [String(type), String(id)];
  if (!call.crm.find(rel_type, rel_id)) {
    throw new Refusal(`There is no ${rel_type} number ${rel_id}.`);
  }
  named(kindCalled(rel_type), call, rel_id);
  return { rel_type, rel_id };
}

export const isAbout =
  (rel_type: unknown, rel_id: unknown) =>
  (row: Row): boolean =>
    row['rel_type'] === rel_type && row['rel_id'] === rel_id;

/** Fields that hold the ids of other records, with the kinds of these. Who refers to none, refers to "0". */
export function checkReferences(crm: Installation, row: Row, fields: Record<string, string>): void {
  for (const [field, kind] of Object.entries(fields)) {
    const id = row[field];
    if (isEmpty(id) || id === '0') row[field] = '0';
    else if (!crm.find(kind, id)) throw new Refusal(`There is no ${field} number ${id}.`);
  }
}

/** A customer may be billed for another one's project. */
export function checkProject(crm: Installation, project_id: unknown): void {
  if (Number(project_id) && !crm.find('projects', project_id)) {
    throw new Refusal(`There is no project number ${project_id}.`);
  }
}
