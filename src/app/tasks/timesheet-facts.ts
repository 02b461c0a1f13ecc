/*
 * Draws one timesheet's row: a heading with start and end, and the hours beside them. It only
 * shows its two inputs, and the heading comes from outside because the row serves more than one
 * kind of list. The host has `display: contents`, so both blocks of the template are laid out as
 * if they stood directly in the surrounding box.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { TextPipe } from '../core/texts';
import type { Timesheet } from './task';

/** What a timesheet's row tells, on a task and on a project. */
@Component({
  selector: 'app-timesheet-facts',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [TextPipe],
  template: `
    @let row = timesheet();
    <div class="words">
      <h2 class="row-title">{{ heading() }}</h2>
      <p class="row-small">
        {{ 'timesheet_start_time' | text }}: <bdi>{{ row.start_time }}</bdi>
      </p>
      <p class="row-small">
        {{ 'timesheet_end_time' | text }}: <bdi>{{ row.end_time }}</bdi>
      </p>
    </div>
    <div class="row-end">
      <span class="small">{{ 'timesheet_time_spend' | text }}:</span>
      <strong class="row-amount">
        <bdi>{{ row.time_h }}</bdi> {{ 'hours_short' | text }}
      </strong>
    </div>
  `,
  styles: `
    :host {
      display: contents;
    }
    .row-small {
      font-size: 0.75rem;
      line-height: 1rem;
    }
    bdi {
      color: var(--text-2);
    }
    .row-amount,
    .row-amount bdi {
      color: var(--c-primary);
    }
  `,
})
export class TimesheetFacts {
  /**
   * A start or end that is null prints as nothing, and its label stays.
   */
  readonly timesheet = input.required<Timesheet>();
  /** Whose time it was, or what for. */
  readonly heading = input.required<string>();
}
