/*
 * Checks that saved names lose folders, leading dots and forbidden signs, and are never empty.
 */
import { fileNameOf } from './files';

it.each([
  ['quote.pdf', 'quote.pdf'],
  ['../../databases/app.db', 'app.db'],
  ['C:\\temp\\quote.pdf', 'quote.pdf'],
  ['/etc/..', 'file'],
  ['', 'file'],
  [`a'b"c #1 %20: why?.pdf`, `a'b_c #1 %20_ why_.pdf`],
])('saves %j as %j', (name, saved) => {
  expect(fileNameOf(name)).toBe(saved);
});
