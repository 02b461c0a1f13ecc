/*
 * Opens a stored document in its editor, saves it untouched, and checks that the CRM holds the
 * same content as before. For each entry of CASES, the first record that has the wanted features
 * is used, such as a discount together with a long text, so that one save puts several fields to
 * the test. Both states pass through contentOf, which evens out the differences that a save is
 * allowed to make.
 */
import type { Row } from '../demo-crm/installation.ts';
import { expect, maren, test } from './support/test.ts';

const DRAFT_INVOICE = '6';

interface Case {
  kind: string;
  /** Where it is edited, if not under the name of its kind. */
  address?: string;
  /** The title of the screen that a save leads to. */
  screen: string;
  what: string;
  is: (record: Row) => unknown;
}

/**
 * Searches the lines as one JSON string, so a line break written as HTML counts in whichever field
 * it stands.
 */
const hasLongText = ({ items }: Row) => JSON.stringify(items).includes('<br');

const CASES: Case[] = [
  {
    kind: 'invoices',
    screen: 'View Invoice',
    what: 'an invoice with a discount',
    is: (row) => row['discount_type'] && row['status'] !== DRAFT_INVOICE && hasLongText(row),
  },
  {
    kind: 'invoices',
    screen: 'View Invoice',
    what: 'an invoice that comes again every other week',
    // Cycles of '0' become the number 0 and rule the row out, which the string itself would not.
    is: ({ recurring, cycles }) => recurring === 'custom' && Number(cycles),
  },
  {
    kind: 'invoices',
    screen: 'View Invoice',
    what: 'a draft that nobody will be reminded of',
    is: ({ status, cancel_overdue_reminders }) =>
      status === DRAFT_INVOICE && cancel_overdue_reminders === '1',
  },
  {
    kind: 'estimates',
    screen: 'View estimate',
    what: 'an estimate with a discount',
    is: (row) => row['discount_type'] && hasLongText(row),
  },
  {
    kind: 'credit_notes',
    screen: 'View Credit Note',
    what: 'a credit note for a project',
    is: (row) => row['applied'].length && row['adminnote'] && row['project_id'] && hasLongText(row),
  },
  {
    kind: 'proposals',
    screen: 'View Proposal',
    what: 'a proposal for a project',
    is: (row) => row['project_id'] && hasLongText(row),
  },
  {
    kind: 'proposals',
    screen: 'View Proposal',
    what: 'a proposal to a lead',
    is: (row) => row['rel_type'] === 'lead' && row['discount_type'] && hasLongText(row),
  },
  {
    kind: 'payments',
    screen: 'View Payment',
    what: 'a payment with a note',
    is: ({ note, transactionid }) => note && transactionid,
  },
  {
    kind: 'items',
    address: 'invoice_items',
    screen: 'Items',
    what: 'an item with two taxes',
    is: ({ tax2, long_description, custom_fields }) =>
      tax2 && long_description && custom_fields['18'],
  },
];

/** What a save may not change. Lines are always sent as new ones, and empty fields along with the others. */
const contentOf = ({ items = [], custom_fields = {}, ...rest }: Row) => ({
  ...rest,
  project_id: rest['project_id'] || null,
  custom_fields: Object.entries(custom_fields).filter(([, value]) => value),
  items: (items as Row[]).map((line) => ({ ...line, id: undefined })),
});

for (const { kind, address = kind, screen, what, is } of CASES) {
  test(`${what} stays as it is when it is only opened and saved`, async ({ app, crm }) => {
    await crm.writeGermanDates();
    await app.remember(crm, maren);
    const before = (await crm.rows(kind)).find(is)!;
    await app.start(`/admin/${address}/edit/${before['id']}`);
    await app.button('Update').click();
    // Reaching this screen tells that the save is through. Rows read any earlier could still be
    // the old ones, and would match themselves.
    await app.isAt(screen);
    // Looked up by id and not by the condition of the case, so that the record is found even if
    // the save has altered a field that the condition asks for.
    const after = (await crm.rows(kind)).find(({ id }) => id === before['id'])!;
    expect(contentOf(after)).toEqual(contentOf(before));
  });
}
