import type { Row } from '../demo-crm/installation.ts';
import { expect, maren, test } from './support/test.ts';

/** An invoice's draft shows no number. */
const DRAFT_INVOICE = '6';

interface Case {
  kind: string;
  /** The title of the record's screen. */
  screen: string;
  what: string;
  is: (document: Row) => unknown;
}

/** Each has lines with a text of several lines. */
const CASES: Case[] = [
  {
    kind: 'invoices',
    screen: 'View Invoice',
    what: 'an invoice with a discount',
    is: ({ discount_type, status }) => discount_type && status !== DRAFT_INVOICE,
  },
  {
    kind: 'estimates',
    screen: 'View estimate',
    what: 'an estimate with a discount',
    is: ({ discount_type }) => discount_type,
  },
  {
    kind: 'credit_notes',
    screen: 'View Credit Note',
    what: 'a credit note for a project',
    is: ({ applied, adminnote, project_id }) => applied.length && adminnote && project_id,
  },
  {
    kind: 'proposals',
    screen: 'View Proposal',
    what: 'a proposal for a project',
    is: ({ project_id }) => project_id,
  },
  {
    kind: 'proposals',
    screen: 'View Proposal',
    what: 'a proposal to a lead',
    is: ({ rel_type, discount_type }) => rel_type === 'lead' && discount_type,
  },
];

/** What a save may not change. Lines are always sent as new ones, and empty fields along with the others. */
const contentOf = ({ items, custom_fields, ...rest }: Row) => ({
  ...rest,
  project_id: rest['project_id'] || null,
  custom_fields: Object.entries(custom_fields).filter(([, value]) => value),
  items: (items as Row[]).map((line) => ({ ...line, id: undefined })),
});

for (const { kind, screen, what, is } of CASES) {
  test(`${what} stays as it is when it is only opened and saved`, async ({ app, crm }) => {
    await crm.writeGermanDates();
    await app.remember(crm, maren);
    const before = (await crm.rows(kind)).find(
      (row) => is(row) && JSON.stringify(row['items']).includes('<br'),
    )!;
    await app.start(`/admin/${kind}/edit/${before['id']}`);
    await app.button('Update').click();
    await app.isAt(screen);
    const after = (await crm.rows(kind)).find(({ id }) => id === before['id'])!;
    expect(contentOf(after)).toEqual(contentOf(before));
  });
}
