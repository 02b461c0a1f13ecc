/*
 * Runs one browser test for each kind of record, to see that the buttons on the page of record 3
 * act on that very record. The table of kinds decides which parts a test goes through: attaching a
 * file, creating a task, opening the editor. The first two are judged by the rows the CRM holds
 * afterwards, the third by a value planted in the record. The parts share one page, so each starts
 * where the one before has left the screen.
 */
import { expect, maren, test } from './support/test.ts';

/** What the record is called while it is edited. Most kinds have a number for that. */
const NAME = '424242';

interface Buttons {
  /** What the server calls one of the kind. */
  word: string;
  /** The editor's title, and the field that tells which record it holds: its label, and the server's name for it. */
  editor?: [title: string, label: string, field: string];
  takesFiles?: boolean;
  hasTasks?: boolean;
}

const KINDS: Record<string, Buttons> = {
  invoices: { word: 'invoice', hasTasks: true },
  estimates: {
    word: 'estimate',
    editor: ['Edit Estimate', 'Estimate Number', 'number'],
    takesFiles: true,
    hasTasks: true,
  },
  proposals: {
    word: 'proposal',
    editor: ['Edit Proposal', 'Subject', 'subject'],
    takesFiles: true,
    hasTasks: true,
  },
  credit_notes: {
    word: 'credit_note',
    editor: ['Edit Credit Note', 'Credit Note #', 'number'],
    takesFiles: true,
  },
  subscriptions: {
    word: 'subscription',
    editor: ['Edit Subscription', 'Subscription Name', 'name'],
  },
  leads: { word: 'lead', hasTasks: true },
  tickets: { word: 'ticket', hasTasks: true },
  expenses: { word: 'expense', hasTasks: true },
};

for (const [kind, { word, editor, takesFiles, hasTasks }] of Object.entries(KINDS)) {
  test(`the buttons of a record of ${kind} lead to that record`, async ({ app, page, crm }) => {
    // For estimates, a new attachment or task must carry rel_type 'estimate' and rel_id '3', a
    // string. Its other fields are not compared.
    const owner = { rel_type: word, rel_id: '3' };
    await app.remember(crm, maren);
    await app.start(`/admin/${kind}/view/3`);

    if (takesFiles) {
      await app.chooseFrom('More', 'Attach File');
      const plan = { name: 'Plan.png', mimeType: 'image/png', buffer: Buffer.from('a picture') };
      await page.locator('input[type=file]').setInputFiles(plan);
      await expect(app.row('Plan.png')).toBeVisible();
      const file = (await crm.rows('attachments')).find(({ file_name }) => file_name === plan.name);
      expect(file).toMatchObject(owner);
    }

    if (hasTasks) {
      await app.showTab('Tasks');
      await app.button('New Task').click();
      await page.getByLabel('Subject').fill('Water the plants');
      await app.button('Save').click();
      await app.button('Edit Task').waitFor();
      await app.onTop(app.button('Back')).click();
      await expect(app.row('Water the plants')).toBeVisible();
      const task = (await crm.rows('tasks')).find(({ name }) => name === 'Water the plants');
      expect(task).toMatchObject(owner);
    }

    if (editor) {
      const [title, label, field] = editor;
      // The mark is put on record 3 alone, so an editor that opened another record would not show
      // it.
      await crm.change(kind, owner.rel_id, { [field]: NAME });
      // The part before may have left the Tasks tab open, and the editor's button is looked for
      // from the first tab.
      await page.getByRole('tab').first().click();
      await app.button(title).click();
      await app.isAt(title);
      await expect(page.getByLabel(label)).toHaveValue(NAME);
    }
  });
}
