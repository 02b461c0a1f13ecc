/*
 * Brings the formatting functions into templates and gives them the CRM's settings. The pipes for
 * money, numbers and dates ask the settings helper anew on each call and leave the layout to plain
 * functions, so they hold no state of their own. The date pipe can be injected as well, and works
 * in both directions with one and the same format. Capitalising needs no settings, and so that
 * pipe stays pure.
 */
import { inject, Injectable, Pipe, type PipeTransform } from '@angular/core';
import { SettingsHelper } from '../settings-helper';
import { sameId, type Written } from '../values';
import { type CurrencyFormat, formatMoney, formatNumber } from './numbers';
import { NO_DATES, readDate, readServerDate, wallTimeOf, writeDate } from './php-date';

/** Impure, like the other formats, so that what is on screen follows settings that arrive late. */
@Pipe({ name: 'appFormatMoney', pure: false })
export class CurrencyPipe implements PipeTransform {
  private readonly settings = inject(SettingsHelper);

  transform(amount: unknown, record?: CurrencyFormat | null): string {
    return formatMoney(amount, record, this.settings.formats()?.sales);
  }
}

@Pipe({ name: 'appFormatNumber', pure: false })
export class NumberFormatPipe implements PipeTransform {
  private readonly settings = inject(SettingsHelper);

  transform(value: unknown): string {
    return formatNumber(value, this.settings.formats()?.sales);
  }
}

export type DateType = 'date' | 'time' | 'datetime';
type DateValue = string | Date | null | undefined;

const PICKER_FORMATS = { date: 'Y-m-d', time: 'H:i' };

/** Shows a date in the CRM's format; with "parseDate" it leads back to what a date picker reads. */
@Injectable({ providedIn: 'root' })
@Pipe({ name: 'dateTimeFormat', pure: false })
export class DateTimePipe implements PipeTransform {
  private readonly settings = inject(SettingsHelper);

  /**
   * Without a mode the result is text for certain; whoever names one has to reckon with undefined.
   */
  transform(value: DateValue, type?: DateType): string;
  transform(value: DateValue, type: DateType, mode: 'formatDate' | 'parseDate'): string | undefined;
  transform(
    value: DateValue,
    type: DateType = 'date',
    mode: 'formatDate' | 'parseDate' = 'formatDate',
  ): string | undefined {
    // No date gives empty text in both directions, whereas text that can't be parsed gives
    // undefined further down.
    if (!value || NO_DATES.includes(value)) return '';
    if (mode === 'formatDate') {
      const time = value instanceof Date ? wallTimeOf(value) : readServerDate(value);
      // What can't be read stays as it came.
      return time ? writeDate(time, this.formatOf(type)) : String(value);
    }
    // The whole text has to fit the format: a date without a time is not accepted as "datetime".
    // With d/m/Y and twelve hours, "01/05/2024 2:30 PM" becomes "2024-05-01T14:30".
    const time = value instanceof Date ? wallTimeOf(value) : readDate(value, this.formatOf(type));
    if (!time) return undefined;
    if (type !== 'datetime') return writeDate(time, PICKER_FORMATS[type]);
    return `${writeDate(time, PICKER_FORMATS.date)}T${writeDate(time, PICKER_FORMATS.time)}`;
  }

  /**
   * Serves writing and reading alike, so that what was shown can be read back. "d/m/Y|%d/%m/%Y"
   * yields d/m/Y. Before settings arrive the clock has 24 hours; after that, anything but 24 means
   * 12.
   */
  private formatOf(type: DateType): string {
    const localization = this.settings.formats()?.localization;
    const date = localization?.dateformat?.split('|')[0] || 'Y-m-d';
    const time = !localization || sameId(localization.time_format, 24) ? 'H:i' : 'g:i A';
    return { date, time, datetime: `${date} ${time}` }[type];
  }
}

@Pipe({ name: 'capitalizeFirstLetter' })
export class CapitalizeFirstLetterPipe implements PipeTransform {
  transform(value: Written): string {
    return String(value ?? '')
      .split(' ')
      .map((word) => {
        // Taking a word apart this way goes by whole characters, not halves of a surrogate pair,
        // and an empty word stays empty.
        const [first = '', ...rest] = word;
        return first.toUpperCase() + rest.join('').toLowerCase();
      })
      .join(' ');
  }
}
