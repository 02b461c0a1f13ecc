/*
 * Pins down which spellings `readWritten` turns into a plain number, and which it refuses with
 * undefined.
 */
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
  ['72.50 USD', '72.50'],
  ['CHF 1’234.50', '1234.50'],
  ['-$ 5', '-5'],
  ['19 %', '19'],
  ['−12,5', '-12.5'],
  ['1.2.3', undefined],
  ['12,50,', undefined],
  ['10/12', undefined],
  ['5 hours', undefined],
  ['12 to 15', undefined],
  ['10\n200', undefined],
  ['12.50 100', undefined],
  ['INV-12', undefined],
])('somebody means with %s the number %s', (written, meant) => {
  // The CRM's decimal sign must not matter for these rows. Even '-0,125' is clear, because no
  // group of thousands begins with 0.
  expect(readWritten(written, ',')).toBe(meant);
  expect(readWritten(written, '.')).toBe(meant);
});

it("takes a single sign for the CRM's decimal sign, or else it parts thousands", () => {
  expect(readWritten('1,234', '.')).toBe('1234');
  expect(readWritten('1,234', ',')).toBe('1.234');
});
