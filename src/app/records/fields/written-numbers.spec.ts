import { readWritten } from './written-numbers';

it.each([
  ['1234,50', '1234.50'],
  ['1.234,50 €', '1234.50'],
  ['$1,234.50', '1234.50'],
  ['1 234,50', '1234.50'],
  ["1'234.50", '1234.50'],
  ['1.234.567', '1234567'],
  ['-0,125', '-0.125'],
  ['١٬٢٣٤٫٥٠', '1234.50'],
  ['۱۲٫۵', '12.5'],
  ['1.2.3', undefined],
  ['12,50,', undefined],
  ['10/12', undefined],
  ['5 hours', undefined],
])('somebody means with %s the number %s', (written, meant) => {
  expect(readWritten(written, ',')).toBe(meant);
  expect(readWritten(written, '.')).toBe(meant);
});

it('reads thousands as the CRM parts them', () => {
  expect(readWritten('1,234', ',')).toBe('1234');
  expect(readWritten('1,234', '.')).toBe('1.234');
});
