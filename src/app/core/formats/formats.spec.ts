import { TestBed } from '@angular/core/testing';
import { BehaviorSubject } from 'rxjs';
import { type CrmSettings, SettingsHelper } from '../settings-helper';
import { type CurrencyFormat, formatMoney, formatNumber } from './numbers';
import { CapitalizeFirstLetterPipe, DateTimePipe } from './pipes';
import { readDate, writeDate } from './php-date';

const EURO: CurrencyFormat = {
  symbol: '€',
  decimal_separator: ',',
  thousand_separator: '.',
  placement: 'after',
};

describe('amounts', () => {
  // The rows sit on edges. 1.005 is held as slightly less, so it rounds down, while 0.125 is an
  // exact half and goes up. Text that isn't wholly a number counts as 0. A record without a symbol
  // falls back to the default currency altogether, so its own decimal comma is ignored. The
  // separator `$&` must come out literally, not as a replacement pattern.
  it.each([
    [1234.5, undefined, '$1,234.50'],
    [-1234.567, undefined, '-$1,234.57'],
    [-1234.567, EURO, '-1.234,57€'],
    ['100.50', undefined, '$100.50'],
    [1.005, undefined, '$1.00'],
    [0.125, undefined, '$0.13'],
    [-0.001, undefined, '-$0.00'],
    [1234567.891, undefined, '$1,234,567.89'],
    ['', undefined, '$0.00'],
    ['12abc', undefined, '$0.00'],
    [null, undefined, '$0.00'],
    [5, { decimal_separator: ',' }, '$5.00'],
    [1.5, { symbol: 'kr', decimal_separator: '', thousand_separator: '' }, 'kr1.50'],
    [1234, { symbol: 'X', thousand_separator: '$&' }, 'X1$&234.00'],
  ])('shows %s in %o as %s', (amount, currency, shown) => {
    expect(formatMoney(amount, currency, undefined)).toBe(shown);
  });

  it('leaves out empty decimals when the CRM says so, in a number or in a text', () => {
    for (const remove_decimals_on_zero of [1, '1']) {
      expect(formatMoney(100, undefined, { remove_decimals_on_zero })).toBe('$100');
      expect(formatMoney('100.00', undefined, { remove_decimals_on_zero })).toBe('$100');
      // 100 * 4.35 gives 434.99999999999994, which still has to count as a whole amount.
      expect(formatMoney(100 * 4.35, undefined, { remove_decimals_on_zero })).toBe('$435');
      expect(formatMoney(100.5, undefined, { remove_decimals_on_zero })).toBe('$100.50');
    }
  });

  // Plain numbers are stricter than amounts: the flag has to be the number 1, and text that can't
  // be read, such as "10,5", is handed back instead of becoming 0.
  it.each([
    ['10.00', 1, '10'],
    ['10.00', '1', '10.00'],
    [10.5, 1, '10.50'],
    ['10,5', 1, '10,5'],
    [undefined, 1, ''],
  ])('shows the plain number %s, with decimals removed: %o, as %s', (value, flag, shown) => {
    expect(formatNumber(value, { remove_decimals_on_zero: flag })).toBe(shown);
  });
});

describe('dates', () => {
  // Made once for the whole block and never reset, so a test that depends on settings has to set
  // them itself.
  const settings = new BehaviorSubject<CrmSettings | null>(null);
  let dates: DateTimePipe;

  beforeEach(() => {
    const helper = { formats: () => settings.value };
    TestBed.configureTestingModule({ providers: [{ provide: SettingsHelper, useValue: helper }] });
    dates = TestBed.inject(DateTimePipe);
  });

  // Only the part of `dateformat` before the bar is used.
  const use = (dateformat: string, time_format: string | number) =>
    settings.next({ localization: { dateformat, time_format } });

  it('writes the CRM format and leads back to the picker', () => {
    use('d/m/Y|%d/%m/%Y', '24');
    expect(dates.transform('2024-05-01 14:30:00', 'datetime')).toBe('01/05/2024 14:30');
    expect(dates.transform('01/05/2024', 'date', 'parseDate')).toBe('2024-05-01');
    use('d/m/Y|%d/%m/%Y', 24);
    expect(dates.transform('2024-05-01 14:30:00', 'datetime')).toBe('01/05/2024 14:30');
    use('d/m/Y|%d/%m/%Y', '12');
    expect(dates.transform('2024-05-01 00:05:00', 'datetime')).toBe('01/05/2024 12:05 AM');
    expect(dates.transform('01/05/2024 2:30 PM', 'datetime', 'parseDate')).toBe('2024-05-01T14:30');
    // Twelve at night is the hour that goes wrong easily: 12 % 12 + 0 gives 00, not 12.
    expect(dates.transform('01/05/2024 12:05 AM', 'datetime', 'parseDate')).toBe(
      '2024-05-01T00:05',
    );
  });

  it('shows nothing for no date, and the server form before settings arrive', () => {
    settings.next(null);
    for (const none of ['', null, undefined, 0 as never, '0000-00-00', '0000-00-00 00:00:00']) {
      expect(dates.transform(none)).toBe('');
    }
    expect(dates.transform('2024-05-01')).toBe('2024-05-01');
  });

  // The 31st of February would roll over into March and is refused; the other two don't have the
  // shape of a server date at all.
  it.each(['2026-02-31 10:00:00', 'next week', 20260231])('leaves %s as it came', (text) => {
    use('d.m.Y|%d.%m.%Y', '24');
    expect(dates.transform(text as string, 'datetime')).toBe(String(text));
  });

  it.each([
    ['Y-m-d', '2026-02-22'],
    ['d.m.Y', '22.02.2026'],
    ['m-d-Y', '02-22-2026'],
    ['j M Y', '22 Feb 2026'],
    ['F jS, Y', 'February 22nd, 2026'],
    ['j \\d\\e F \\d\\e Y', '22 de February de 2026'],
    ['d/m/y', '22/02/26'],
    ['D, d M Y H:i', 'Sun, 22 Feb 2026 13:00'],
    ['Y/n/j g:i A', '2026/2/22 1:00 PM'],
  ])('writes %s as %s, and reads it back', (format, written) => {
    // The hour is set only for formats that write one. Elsewhere reading back yields midnight, and
    // the comparison below would fail.
    const date = new Date(Date.UTC(2026, 1, 22, format.includes('i') ? 13 : 0));
    expect(writeDate(date, format)).toBe(written);
    expect(readDate(written, format)).toEqual(date);
  });

  it('counts the days of a month as English does', () => {
    const days = [1, 2, 3, 4, 11, 12, 13, 21, 23, 30];
    const written = days.map((day) => writeDate(new Date(Date.UTC(2026, 0, day)), 'jS'));
    expect(written.join(' ')).toBe('1st 2nd 3rd 4th 11th 12th 13th 21st 23rd 30th');
  });

  it.each([
    ['Tokyo', -540, '2026-03-01T15:30:00Z', '2026-03-02'],
    ['New York', 300, '2026-03-01T03:30:00Z', '2026-02-28'],
  ])('takes the day of the phone for today, in %s', (_, offset, now, today) => {
    settings.next(null);
    const date = new Date(now);
    // Replaced on this one object, so that the result doesn't hang on the zone of the machine. For
    // Tokyo, 15:30 UTC plus 540 minutes is 00:30 on the next day.
    date.getTimezoneOffset = () => offset;
    expect(dates.transform(date)).toBe(today);
  });

  // Both texts fit their pattern; it is the check for rolled-over days and months that turns them
  // away.
  it('takes no day that does not exist', () => {
    expect(readDate('31/02/2026', 'd/m/Y')).toBeUndefined();
    expect(readDate('2026-13-01', 'Y-m-d')).toBeUndefined();
  });
});

it('capitalises words between single blanks and keeps the spacing', () => {
  const pipe = new CapitalizeFirstLetterPipe();
  // Two blanks in a row leave an empty word between them, which has to survive so that both blanks
  // return.
  expect(pipe.transform('HELLO  wORLD')).toBe('Hello  World');
  expect(pipe.transform('credit_note')).toBe('Credit_note');
  expect(pipe.transform(2026)).toBe('2026');
});
