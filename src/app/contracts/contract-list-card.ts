/*
 * Draws one contract as a row of the list, with its dates, subject, customer, value and status
 * inside a row that can be swiped. What is shown comes from `record`, while the row's actions come
 * from a `RecordRow` built around this component. The status is worked out from the contract's
 * flags while drawing. The customer line prefers the client's company and takes the contract's own
 * `company` only if the first is null or undefined.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { CurrencyPipe, DateTimePipe } from '../core/formats/pipes';
import { TextPipe } from '../core/texts';
import { DateBlock } from '../records/list/date-block';
import type { RecordList } from '../records/list/record-list';
import { RecordRow } from '../records/list/record-row';
import { StatusPill } from '../records/pieces/status-pill';
import { SwipeRow } from '../records/list/swipe-row';
import type { Contract } from './contract';
import { CONTRACT } from './contract-kind';
import { contractStatus } from './contract-statuses';

@Component({
  selector: 'contract-list-card',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [CurrencyPipe, DateBlock, DateTimePipe, StatusPill, SwipeRow, TextPipe],
  template: `
    @let row = record();
    <app-swipe-row [row]="doings">
      <app-date-block [date]="row.dateadded" />
      <div class="words">
        <p class="row-small">
          {{ 'starting' | text }} <bdi>{{ row.datestart | dateTimeFormat }}</bdi>
        </p>
        <h2 class="row-title">
          <bdi>#{{ row.id }} - {{ row.subject }}</bdi>
        </h2>
        <p class="row-line" dir="auto">{{ row.client?.company ?? row.company }}</p>
      </div>
      <div class="row-end">
        <bdi class="row-amount">{{ row.contract_value | appFormatMoney: row }}</bdi>
        <app-status-pill [status]="statusOf(row)" />
      </div>
    </app-swipe-row>
  `,
})
export class ListCardComponent {
  readonly record = input.required<Contract>();
  readonly list = input.required<RecordList<Contract>>();

  protected readonly statusOf = contractStatus;
  /**
   * Gets the component instead of its values: `record` and `list` are required inputs, and reading
   * one before Angular has set it throws. They can be read only later, once the row is in use.
   */
  protected readonly doings = new RecordRow(CONTRACT, this);
}
