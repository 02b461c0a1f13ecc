import { effect, inject } from '@angular/core';
import type { FormGroup } from '@angular/forms';
import { type DateType, DateTimePipe } from '../../core/formats/pipes';
import { fillUntouched } from './controls';

/**
 * The dates that a form begins with, written as the CRM does. How that is may become known only after midnight, or
 * change: a new record keeps the day on which it was begun.
 */
export function fillDates(
  form: FormGroup,
  datesOf: (now: Date) => Record<string, string | Date | null | undefined>,
  type?: DateType,
): void {
  const [dates, begun] = [inject(DateTimePipe), new Date()];
  effect(() => {
    const texts = Object.entries(datesOf(begun)).map(([name, date]) => [
      name,
      dates.transform(date, type),
    ]);
    fillUntouched(form, Object.fromEntries(texts));
  });
}
