/*
 * Keeps the files of records in one list and serves uploading, hiding, deleting and downloading
 * them. A kind counts as a sales document by the folder that its files go to, and the sales routes
 * look for a file among those kinds. Uploading finds the record first, then checks the kind and
 * the right, stores the files and writes to the record's log. Downloads work for the folder of any
 * kind.
 */
import { log } from '../activity.ts';
import { escaped } from '../fields.ts';
import { attach, detach, fileOf } from '../files.ts';
import { HttpFailure, Refusal } from '../http.ts';
import type { Installation, Row } from '../installation.ts';
import { accepted, type Call, demand, type Kind, named, ok, switchIn } from '../kind.ts';
import { paper } from '../paper.ts';
import { anybody, since, talkedOf, times } from '../past/seeds.ts';
import { kindCalled, relation } from '../relations.ts';
import { filesIn } from '../uploads.ts';

/** Sales documents upload, show and delete their files at one place. */
const salesDocuments = ({ kinds }: Installation): string[] =>
  Object.keys(kinds).filter((name) => kinds[name]!.files?.folder === 'sales_attachment');

const salesFile = (call: Call) => fileOf(salesDocuments(call.crm), call);

/** Proposals delete their files themselves. Those of all other documents go through the credit notes. */
const remove = (isMeant: (kind: string) => boolean) => (call: Call) => {
  // The filter narrows the kinds before the file is looked up, so the route for credit notes does
  // not reach the files of proposals, nor the other way round.
  detach(call, fileOf(salesDocuments(call.crm).filter(isMeant), call));
  return accepted('File deleted successfully.');
};

function setVisible(row: Row, status: '0' | '1') {
  row['visible_to_customer'] = status;
  return accepted(status === '1' ? 'The customer sees the file now.' : 'The file is hidden now.');
}

/**
 * Nothing is read or stored before the kind and the right are settled. The kind has to come first,
 * because the right to edit is asked for the feature of that kind.
 */
function upload(call: Call): void {
  const { crm, staff } = call;
  const about = relation(call, 'type');
  const kind = kindCalled(about['rel_type']);
  if (!salesDocuments(crm).includes(kind)) throw new Refusal('This is no sales document.');
  demand(staff, crm.kinds[kind]!.feature, 'edit');
  const files = filesIn(call);
  attach(call, about, files);
  // The log entry is markup, so a file name must be escaped or its own characters would be taken
  // for tags.
  const names = files.map(({ name }) => escaped(name)).join(', ');
  log(call, kind, crm.find(kind, about['rel_id'])!, `attached the file <b>${names}</b>`);
}

function download(call: Call) {
  const { crm, params } = call;
  const { folder, key } = params;
  // Each kind names the field that its download key is compared with: for contracts that is
  // attachment_key. The key in the path is text, hence the String. A row whose kind is not known
  // is passed over.
  const row = crm.rows('attachments').find((row) => {
    const files = crm.kinds[kindCalled(row['rel_type'])]?.files;
    return files?.folder === folder && String(row[files!.key]) === key;
  });
  if (!row) throw new HttpFailure(404, 'File not found');
  named(kindCalled(row['rel_type']), call, row['rel_id']);
  const bytes = crm.files.get(row['attachment_key'])?.bytes ?? paper([row['file_name']]);
  return { type: row['filetype'], bytes };
}

/** The files of all records. What was there from the start is drawn when somebody asks for it. */
export const attachments: Kind = {
  offers: [],
  seed: (crm) =>
    talkedOf(crm, 'files', (names, dice, record) =>
      times(dice.pick([0, 0, 1, 2]), () => ({
        attachment_key: dice.roll().toString(36).slice(2),
        file_name: dice.pick(names),
        filetype: 'application/pdf',
        dateadded: since(record, dice),
        staffid: anybody(dice),
        visible_to_customer: dice.pick(['0', '1']),
      })),
    ),
  routes: {
    'POST v1/misc/upload_sales_file': (call) => {
      // A refusal from any step of the upload ends in the same form of answer. Other errors are
      // thrown on, so that a real failure does not pass for a refused file.
      try {
        upload(call);
        return ok({ success: true, message: 'File uploaded successfully.' });
      } catch (error) {
        // The one answer that says "success" instead of "status".
        if (!(error instanceof Refusal)) throw error;
        return ok({ success: false, message: error.message });
      }
    },
    'DELETE v1/credit_notes/delete_attachment/:id': remove((kind) => kind !== 'proposals'),
    'DELETE v1/proposals/delete_attachment/:id': remove((kind) => kind === 'proposals'),
    'GET v1/misc/toggle_file_visibility/:id': (call) => {
      // Whatever is not '1' counts as hidden and becomes visible.
      const row = salesFile(call);
      return setVisible(row, row['visible_to_customer'] === '1' ? '0' : '1');
    },
    'GET v1/attachment/visible_to_customer/:id/:status': (call) =>
      setVisible(salesFile(call), switchIn(call)),
    'GET v1/download/file/:folder/:key': download,
  },
};
