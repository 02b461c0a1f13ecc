/*
 * Turns a server date into a small tile with the day above the month. Everything shown derives
 * from the one input, so a new date redraws the tile.
 */
import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { readServerDate, writeDate } from '../../core/formats/php-date';

/** The day and the month that a row card begins with. */
@Component({
  selector: 'app-date-block',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @if (day(); as day) {
      <strong>{{ day.number }}</strong>
      {{ day.month }}
    }
  `,
  styles: `
    :host {
      display: flex;
      flex: none;
      flex-direction: column;
      align-items: center;
      justify-content: center;
      width: 2.75rem;
      height: 3rem;
      border-radius: var(--radius-field);
      background: color-mix(in srgb, var(--c-primary) 10%, transparent);
      color: var(--text-2);
      font-size: 0.6875rem;
      line-height: 0.875rem;
      font-weight: 600;
    }
    strong {
      color: var(--c-primary);
      font-size: 1.25rem;
      line-height: 1.5rem;
      font-variant-numeric: tabular-nums;
    }
  `,
})
export class DateBlock {
  readonly date = input.required<string | null | undefined>();

  /**
   * Null and undefined are read as an empty text. Where no date comes out of it, the tile stays
   * empty but keeps its fixed size, so the rows of a list still line up.
   */
  protected readonly day = computed(() => {
    const date = readServerDate(this.date() ?? '');
    return date && { number: writeDate(date, 'd'), month: writeDate(date, 'M') };
  });
}
