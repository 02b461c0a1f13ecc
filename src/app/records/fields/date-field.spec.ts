/*
 * Runs stored dates through `fieldDate` and compares the text that comes out. Empty and all-zero
 * dates give empty text; what is no real date, such as 31 February, stays as it was.
 */
import { TestBed } from '@angular/core/testing';
import { DateTimePipe } from '../../core/formats/pipes';
import { SettingsHelper } from '../../core/settings-helper';
import { fieldDate } from './date-field';

it.each([
  ['2026-03-04 15:05:00', '04.03.2026 15:05'],
  ['0000-00-00 00:00:00', ''],
  ['', ''],
  ['2026-02-31 10:00:00', '2026-02-31 10:00:00'],
  ['next week', 'next week'],
])('holds the stored date %j as %j', (stored, held) => {
  // Day first, 24 hours: "15:05:00" becomes "15:05".
  const localization = { dateformat: 'd.m.Y|%d.%m.%Y', time_format: '24' };
  TestBed.configureTestingModule({
    providers: [{ provide: SettingsHelper, useValue: { current: () => ({ localization }) } }],
  });
  expect(fieldDate(TestBed.inject(DateTimePipe), stored, 'datetime')).toBe(held);
});
