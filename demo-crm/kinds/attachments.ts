import { randomBytes } from 'node:crypto';
import { moment, now } from '../dates.ts';
import { type Answer, HttpFailure, Refusal } from '../http.ts';
import type { Row } from '../installation.ts';
import { accepted, type Call, demand, type Kind, ok } from '../kind.ts';
import { paper } from '../paper.ts';
import { kindCalled, relation } from '../relations.ts';
import { fileIn } from '../uploads.ts';
import { logSale } from './activity.ts';
import { numbered, recordsOf, times } from './seeds.ts';

const SALES = ['invoice', 'estimate', 'proposal', 'credit_note'];
const LIMIT = 2 * 1024 * 1024;

/** The folders of the download address: whose files lie there, and the field that finds one. */
const FOLDERS: Record<string, [owners: string[], key: string]> = {
  sales_attachment: [SALES, 'attachment_key'],
  contract_attachment: [['contract'], 'attachment_key'],
  taskattachment: [['task'], 'attachment_key'],
  project_attachment: [['project'], 'id'],
  ticket: [['ticket'], 'id'],
  lead_attachment: [['lead'], 'id'],
  expense: [['expense'], 'rel_id'],
};

const NAMES = ['Delivery note.pdf', 'Floor plan.pdf', 'Signed order.pdf', 'Größen & Maße.pdf'];

/** A file that somebody may work with, as far as they may work with the record that it belongs to. */
function attachment({ crm, staff, params }: Call, owners = SALES): Row {
  const row = crm.find('attachments', params['id']);
  if (!row || !owners.includes(row['rel_type'])) throw new Refusal('File not found');
  demand(staff, kindCalled(row['rel_type']), 'edit');
  return row;
}

const remove =
  (...owners: string[]) =>
  (call: Call) => {
    const row = attachment(call, owners);
    call.crm.remove('attachments', (other) => other === row);
    call.crm.files.delete(row['attachment_key']);
    return accepted('File deleted successfully.');
  };

function upload(call: Call): void {
  const { crm, staff } = call;
  const about = relation(call, 'type');
  if (!SALES.includes(about['rel_type'])) throw new Refusal('This is no sales document.');
  demand(staff, kindCalled(about['rel_type']), 'edit');
  const file = fileIn(call, 'file');
  if (!/^(image|application)\//.test(file.type)) {
    throw new Refusal('Files of this type are not allowed.');
  }
  if (file.bytes.length > LIMIT) throw new Refusal('The file is larger than 2 MB.');
  const attachment_key = randomBytes(16).toString('hex');
  crm.files.set(attachment_key, file);
  crm.rows('attachments').unshift({
    id: crm.nextId('attachments'),
    ...about,
    attachment_key,
    file_name: file.name,
    filetype: file.type,
    dateadded: now(),
    visible_to_customer: '0',
  });
  logSale(crm, staff, about, `attached the file <b>${file.name}</b>`);
}

function download({ crm, staff, params }: Call): Answer {
  const [owners, key] = FOLDERS[params['folder']!] ?? [[], 'id'];
  const row = crm
    .rows('attachments')
    .find((row) => owners.includes(row['rel_type']) && row[key] === params['key']);
  if (!row) throw new HttpFailure(404, 'File not found');
  demand(staff, kindCalled(row['rel_type']), 'view');
  const bytes = crm.files.get(row['attachment_key'])?.bytes ?? paper([row['file_name']]);
  return { type: row['filetype'], bytes };
}

/** The files of all records. What was there from the start is drawn when somebody asks for it. */
export const attachments: Kind = {
  offers: [],
  seed: (crm, dice) =>
    numbered(
      recordsOf(crm, SALES).flatMap((owner) =>
        times(dice.pick([0, 0, 1, 2]), () => ({
          ...owner,
          attachment_key: dice.roll().toString(36).slice(2),
          file_name: dice.pick(NAMES),
          filetype: 'application/pdf',
          dateadded: moment(-dice.between(0, 60), dice.between(8, 17)),
          visible_to_customer: dice.pick(['0', '1']),
        })),
      ),
    ),
  routes: {
    'POST v1/misc/upload_sales_file': (call) => {
      try {
        upload(call);
        return ok({ success: true, message: 'File uploaded successfully.' });
      } catch (error) {
        // The one answer that says "success" instead of "status".
        if (!(error instanceof Refusal)) throw error;
        return ok({ success: false, message: error.message });
      }
    },
    'DELETE v1/credit_notes/delete_attachment/:id': remove('invoice', 'estimate', 'credit_note'),
    'DELETE v1/proposals/delete_attachment/:id': remove('proposal'),
    'GET v1/misc/toggle_file_visibility/:id': (call) => {
      const row = attachment(call);
      return setVisible(row, row['visible_to_customer'] === '1' ? '0' : '1');
    },
    'GET v1/attachment/visible_to_customer/:id/:status': (call) =>
      setVisible(attachment(call), call.params['status']!),
    'GET v1/download/file/:folder/:key': download,
  },
};

function setVisible(row: Row, status: string): Answer {
  if (!['0', '1'].includes(status)) throw new Refusal('The status can only be 1 or 0.');
  row['visible_to_customer'] = status;
  return accepted(status === '1' ? 'The customer sees the file now.' : 'The file is hidden now.');
}
