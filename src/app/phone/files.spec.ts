import { fileNameOf, pathIn } from './files';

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

it('finds a file whose name has signs that addresses encode', () => {
  const uri = 'file:///documents/Offer%20%231%20%26%202%2C%205%25.pdf';
  expect(pathIn(uri)).toBe('/documents/Offer #1 & 2, 5%.pdf');
});
