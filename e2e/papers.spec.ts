/*
 * Downloads the third document of each kind as a PDF, checks its file name and heading, and, where
 * there is a customer's page, expects the same heading as that page's title.
 */
import { text } from 'node:stream/consumers';
import { expect, maren, test } from './support/test.ts';

/** Each with the head of its third one on paper, and the way to the customer's page, if it has one. */
const DOCUMENTS: [word: string, head: string, toCustomerPage?: string][] = [
  ['estimate', 'ESTIMATE EST-000003', 'View estimate'],
  ['proposal', 'PROPOSAL PRO-000003', 'View Proposal as Customer'],
  ['credit_note', 'CREDIT NOTE CN-000003'],
];

for (const [word, head, toCustomerPage] of DOCUMENTS) {
  test(`${word}s are shown as the customer gets them`, async ({ app, page, crm }) => {
    await app.remember(crm, maren);
    await app.start(`/admin/${word}s/view/3`);
    await expect(app.status).toBeVisible();
    // Listening starts before the click, because a download that begins at once would otherwise be
    // missed; the popup below is awaited in the same way.
    const downloading = page.waitForEvent('download');
    await app.chooseFrom('PDF', 'View PDF');
    const file = await downloading;
    expect(file.suggestedFilename()).toBe(`${word}_3.pdf`);
    expect(await text(await file.createReadStream())).toContain(head);

    if (!toCustomerPage) return;
    const opening = page.waitForEvent('popup');
    await app.chooseFrom('More', toCustomerPage);
    await expect(await opening).toHaveTitle(head);
  });
}
