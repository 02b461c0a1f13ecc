import { fileNameOf } from './files';

it.each([
  ['quote.pdf', 'quote.pdf'],
  ['../../databases/app.db', 'app.db'],
  ['C:\\temp\\quote.pdf', 'quote.pdf'],
  ['/etc/..', 'file'],
  ['', 'file'],
])('saves %j as %j', (name, saved) => {
  expect(fileNameOf(name)).toBe(saved);
});
