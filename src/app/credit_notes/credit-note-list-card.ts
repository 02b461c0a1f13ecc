/*
 * Draws one credit note as a swipeable row of a list: date, remaining credit, number, customer,
 * total and status. The customer's name comes from company, or from the nested client where
 * company is null or undefined. Both amounts are formatted with the row itself, which carries its
 * own currency format.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { CurrencyPipe } from '../core/formats/pipes';
import { TextPipe } from '../core/texts';
import { DateBlock } from '../records/list/date-block';
import type { RecordList } from '../records/list/record-list';
import { RecordRow } from '../records/list/record-row';
import { StatusPill } from '../records/pieces/status-pill';
import { SwipeRow } from '../records/list/swipe-row';
import type { CreditNote } from './credit-note';
import { CREDIT_NOTE } from './credit-note-kind';
import { CreditNoteStatuses } from './credit-note-statuses';

@Component({
  selector: 'app-credit-note-list-card',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [CurrencyPipe, DateBlock, StatusPill, SwipeRow, TextPipe],
  template: `
    @let row = record();
    <app-swipe-row [row]="doings">
      <app-date-block [date]="row.date" />
      <div class="words">
        <p class="row-small">
          {{ 'remaining' | text }} <bdi>{{ row.remaining_credits | appFormatMoney: row }}</bdi>
        </p>
        <h2 class="row-title">
          <bdi>{{ row.credit_note_number }}</bdi>
        </h2>
        <p class="row-line" dir="auto">{{ row.company ?? row.client?.company }}</p>
      </div>
      <div class="row-end">
        <bdi class="row-amount">{{ row.total | appFormatMoney: row }}</bdi>
        <app-status-pill [status]="statusOf(row.status)" />
      </div>
    </app-swipe-row>
  `,
})
export class ListCardComponent {
  readonly record = input.required<CreditNote>();
  readonly list = input.required<RecordList<CreditNote>>();

  /**
   * Taken off its table and called from the template as a method of this component, so it has to
   * work without the table as its `this`.
   */
  protected readonly statusOf = CreditNoteStatuses.get_status_by_id;
  /**
   * Gets the component and not its values: required inputs can't be read yet while the fields are
   * being built.
   */
  protected readonly doings = new RecordRow(CREDIT_NOTE, this);
}
