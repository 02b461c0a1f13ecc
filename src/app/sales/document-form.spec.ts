/*
 * Checks that storedValues makes plain text of stored notes: a break tag leaves one line break,
 * the word null leaves nothing.
 */
import type { DateTimePipe } from '../core/formats/pipes';
import { storedValues } from './document-form';

it('shows no word that nobody wrote to whoever edits a document', () => {
  const dates = { transform: String } as unknown as DateTimePipe;
  const document = { clientnote: 'Thank you,<br />\nsee you', terms: 'null' };
  expect(storedValues(document, dates)).toMatchObject({
    clientnote: 'Thank you,\nsee you',
    terms: '',
  });
});
