/*
 * Draws one lead as a row of the list: its date, who it is, where it came from and a coloured pill
 * for its state. The row's swipe actions come from RecordRow, the pill's words and colours from
 * pillOf. Both start from the record input, so a new record redraws the row.
 */
import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { DateBlock } from '../records/list/date-block';
import type { RecordList } from '../records/list/record-list';
import { RecordRow } from '../records/list/record-row';
import { SwipeRow } from '../records/list/swipe-row';
import type { Lead } from './lead';
import { LEAD } from './lead-kind';
import { pillOf } from './lead-status';

@Component({
  selector: 'app-lead-list-card',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [DateBlock, SwipeRow],
  template: `
    @let row = record();
    @let pill = this.pill();
    <app-swipe-row [row]="doings">
      <app-date-block [date]="row.dateadded" />
      <div class="words">
        <p class="row-small" dir="ltr">{{ row.email }}</p>
        <h2 class="row-title">{{ row.name }}</h2>
        <p class="row-line" dir="auto">{{ row.company }}</p>
      </div>
      <div class="row-end">
        <span class="source">{{ row.source_name }}</span>
        <span
          class="list_status {{ pill.ink }}"
          [style.background-color]="pill.ground"
          [style.border-color]="pill.border"
        >
          {{ pill.text }}
        </span>
      </div>
    </app-swipe-row>
  `,
  styles: `
    .row-small {
      width: fit-content;
      max-width: 100%;
    }
    .source {
      max-width: 100%;
      font-size: 1rem;
      line-height: 1.25rem;
      font-weight: 600;
      overflow-wrap: anywhere;
    }
    .list_status {
      border: 1px solid transparent;
      background: none;
      color: inherit;
    }
    .black {
      color: #000;
    }
    .white {
      color: #fff;
      text-shadow: 0 0 2px rgba(0, 0, 0, 0.7);
    }
  `,
})
export class ListCardComponent {
  readonly record = input.required<Lead>();
  /**
   * The template doesn't use it. It is here for RecordRow, which gets the whole card.
   */
  readonly list = input.required<RecordList<Lead>>();
  /**
   * Takes the card itself rather than its values, since required inputs have none yet while fields
   * are initialised.
   */
  protected readonly doings = new RecordRow(LEAD, this);
  /**
   * The ink follows the status colour even for a lost lead: with the status colour #ff6f00 the
   * brightness is about 141, at least 128, so 'Lost' is written in black.
   */
  protected readonly pill = computed(() => pillOf(this.record()));
}
