/*
 * Draws one estimate as a row in a list, with its dates, number, total and status, and a note once
 * it has been invoiced. The list page and the estimates tab both use it and pass in the record and
 * its list. What the third line says depends on `thirdLine`, and the row's actions come from a
 * `RecordRow` built around the card itself.
 */
import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { CurrencyPipe, DateTimePipe } from '../core/formats/pipes';
import { TextPipe } from '../core/texts';
import { DateBlock } from '../records/list/date-block';
import type { RecordList } from '../records/list/record-list';
import { RecordRow } from '../records/list/record-row';
import { StatusPill } from '../records/pieces/status-pill';
import { SwipeRow } from '../records/list/swipe-row';
import { type ThirdLine, thirdLineOf } from '../sales/third-line';
import { type Estimate, isInvoiced } from './estimate';
import { ESTIMATE } from './estimate-kind';
import { EstimateStatuses } from './estimate-statuses';

@Component({
  selector: 'app-estimate-list-card',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [CurrencyPipe, DateBlock, DateTimePipe, StatusPill, SwipeRow, TextPipe],
  template: `
    @let row = record();
    <app-swipe-row [row]="doings">
      <app-date-block [date]="row.date" />
      <div class="words">
        <p class="row-small">
          {{ 'expiry' | text }} <bdi>{{ row.expirydate | dateTimeFormat }}</bdi>
        </p>
        <h2 class="row-title">
          <bdi>{{ row.estimate_number }}</bdi>
        </h2>
        <p class="row-line" dir="auto">{{ about() }}</p>
      </div>
      <div class="row-end">
        @if (isInvoiced(row)) {
          <span class="small invoiced">{{ 'estimate_invoiced' | text }}</span>
        }
        <bdi class="row-amount">{{ row.total | appFormatMoney: row }}</bdi>
        <app-status-pill [status]="statusOf(row.status)" />
      </div>
    </app-swipe-row>
  `,
  styles: `
    .invoiced {
      color: var(--c-success-ink);
    }
  `,
})
export class ListCardComponent {
  readonly record = input.required<Estimate>();
  readonly list = input.required<RecordList<Estimate>>();
  readonly thirdLine = input<ThirdLine>('company');
  /**
   * Worked out again when the record or the chosen kind of line changes; a list that sets nothing
   * gets the company.
   */
  protected readonly about = computed(() => thirdLineOf(this.record(), this.thirdLine()));

  protected readonly isInvoiced = isInvoiced;
  /**
   * The template calls this as a member of the card, so the function must not count on `this`
   * being the status table.
   */
  protected readonly statusOf = EstimateStatuses.get_status_by_id;
  /**
   * Gets the card rather than its values, because required inputs can't be read yet while the
   * fields are being set up. `canDelete` answers false for every estimate.
   */
  protected readonly doings = new RecordRow(ESTIMATE, this, { canDelete: () => false });
}
