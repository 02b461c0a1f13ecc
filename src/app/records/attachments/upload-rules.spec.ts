/*
 * Calls complaintAbout with plain objects that have just the fields it reads: first without words
 * for several files, then with them.
 */
import { complaintAbout } from './upload-rules';

const file = (type: string, size = 1, name = 'a') => ({ name, type, size });
const WRONG_TYPE = "You can't upload files of this type";
const TOO_LARGE = 'File size must be less than or equal to 2MB.';

// The limit is 2 * 1024 * 1024 = 2,097,152 bytes and still passes itself. Types are checked for
// all files, but sizes only for the first one here.
it.each([
  ['a picture', [file('image/heic')], undefined],
  ['a PDF', [file('application/pdf')], undefined],
  ['a video', [file('video/mp4')], WRONG_TYPE],
  ['a file of unknown type', [file('')], WRONG_TYPE],
  ['a picture and a text', [file('image/png'), file('text/plain')], WRONG_TYPE],
  ['2 MB', [file('image/png', 2_097_152)], undefined],
  ['a byte more', [file('image/png', 2_097_153)], TOO_LARGE],
  [
    'a large one behind the one that is taken',
    [file('image/png'), file('image/png', 1e9)],
    undefined,
  ],
])('judges %s', (_, files, complaint) => {
  expect(complaintAbout(files)).toBe(complaint);
});

it('names those that are too large, where all are taken', () => {
  const files = [
    file('image/png', 3e6, 'a'),
    file('image/png', 1, 'b'),
    file('image/png', 3e6, 'c'),
  ];
  // Both files of 3,000,000 bytes are named in their order, and b with its one byte is left out.
  expect(complaintAbout(files, (names) => `Too large: ${names}`)).toBe('Too large: a, c');
});
