/*
 * Keeps an upload in two places that have to stay in step: the file itself in the installation's
 * map under a random key, and a row in `attachments` that carries this key and names the record.
 * Attaching writes both, detaching removes both, and the routes for either ask for the right to
 * edit first.
 */
import { randomBytes } from 'node:crypto';
import { now } from './dates.ts';
import { Refusal } from './http.ts';
import type { Installation, Row } from './installation.ts';
import { accepted, type Call, demand, type Files, named, type Routes } from './kind.ts';
import { pageOn } from './answers.ts';
import { aboutRow, kindCalled, wordFor } from './relations.ts';
import { filesIn, type StoredFile } from './uploads.ts';

const LIMIT = 2 * 1024 * 1024;

/** Keeps files with a record. One that is refused keeps all of them out. */
export function attach({ crm, staff }: Call, about: Row, files: StoredFile[]): void {
  if (!files.length) throw new Refusal('No file was received.');
  for (const { type, bytes } of files) {
    if (!/^(image|application|text)\//.test(type) || type === 'text/html') {
      throw new Refusal('Files of this type are not allowed.');
    }
    // Exactly 2,097,152 bytes still pass.
    if (bytes.length > LIMIT) throw new Refusal('The file is larger than 2 MB.');
  }
  // A loop of its own, because nothing would take back the files already stored if a later one
  // were refused.
  for (const file of files) {
    const attachment_key = randomBytes(16).toString('hex');
    crm.files.set(attachment_key, file);
    crm.rows('attachments').unshift({
      id: crm.nextId('attachments'),
      ...about,
      attachment_key,
      file_name: file.name,
      filetype: file.type,
      dateadded: now(),
      staffid: staff['staffid'],
      visible_to_customer: '0',
    });
  }
}

/** A file that somebody may work with, as far as they may work with the record that it belongs to. */
export function fileOf(kinds: string[], call: Call): Row {
  const { crm, staff, params } = call;
  const row = crm.find('attachments', params['id']);
  const kind = row && kindCalled(row['rel_type']);
  if (!row || !kinds.includes(kind!)) throw new Refusal('File not found');
  demand(staff, crm.kinds[kind!]!.feature, 'edit');
  // Called for what it throws: a Refusal when the record is gone, a 403 when this person may not
  // see it.
  named(kind!, call, row['rel_id']);
  return row;
}

export function detach({ crm }: Call, row: Row): void {
  // Compares by identity, so the row has to be the stored one, as `fileOf` returns it. With a
  // copy, the file would go and its row would stay.
  crm.remove('attachments', (other) => other === row);
  crm.files.delete(row['attachment_key']);
}

/** Makes ready to list the files of a kind's records. */
export function filesFor(crm: Installation, kind: string): (row: Row) => Row[] {
  const word = wordFor(kind);
  const key = crm.keyOf(kind);
  // Grouped once, so that a long list doesn't search the table again for each record. Files
  // attached later are missing from the function returned here.
  const files = Map.groupBy(crm.rows('attachments'), ({ rel_type, rel_id }) =>
    rel_type === word ? rel_id : '',
  );
  return (row) => files.get(row[key]) ?? [];
}

export const fileRoutes = (kind: string, { path }: Files): Routes =>
  path
    ? {
        [`GET ${path}/:id`]: (call) => pageOn(call, 'attachments', wordFor(kind)),
        [`POST ${path}/:id`]: (call) => {
          demand(call.staff, call.crm.kinds[kind]!.feature, 'edit');
          attach(call, aboutRow(call.crm, kind, named(kind, call)), filesIn(call));
          return accepted('File uploaded successfully.');
        },
        // Here `:id` is the attachment's, while for the upload it is the record's. A file of
        // another kind counts as not found.
        [`DELETE ${path}/:id`]: (call) => {
          detach(call, fileOf([kind], call));
          return accepted('File deleted successfully.');
        },
      }
    : {};
