/*
 * Draws one invoice as a row of a list, with its date, number, amount and status, inside a row
 * that can be swiped. The inputs decide how much is shown: isBrief takes away the due date and the
 * third line, and thirdLine chooses what that line says. The same isBrief tells the row's actions
 * that the record isn't whole.
 */
import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { CurrencyPipe, DateTimePipe } from '../core/formats/pipes';
import { TextPipe } from '../core/texts';
import { isOn } from '../core/values';
import { DateBlock } from '../records/list/date-block';
import type { RecordList } from '../records/list/record-list';
import { RecordRow } from '../records/list/record-row';
import { StatusPill } from '../records/pieces/status-pill';
import { SwipeRow } from '../records/list/swipe-row';
import { type ThirdLine, thirdLineOf } from '../sales/third-line';
import type { Invoice } from './invoice';
import { INVOICE } from './invoice-kind';
import { InvoiceStatuses } from './invoice-statuses';

@Component({
  selector: 'invoice-list-card',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [CurrencyPipe, DateBlock, DateTimePipe, StatusPill, SwipeRow, TextPipe],
  template: `
    @let row = record();
    @let dueDate = row.duedate | dateTimeFormat;
    <app-swipe-row [row]="doings">
      <app-date-block [date]="row.date" />
      <div class="words">
        @if (dueDate && !isBrief()) {
          <p class="row-small">
            {{ 'due' | text }} <bdi>{{ dueDate }}</bdi>
          </p>
        }
        <h2 class="row-title">
          <bdi>{{ row.invoice_number }}</bdi>
        </h2>
        @if (!isBrief()) {
          <p class="row-line" dir="auto">{{ about() }}</p>
        }
      </div>
      <div class="row-end">
        <bdi class="row-amount">{{ row.total | appFormatMoney: row }}</bdi>
        <app-status-pill [status]="statusOf(row.status)" />
      </div>
    </app-swipe-row>
  `,
})
export class ListCardComponent {
  readonly record = input.required<Invoice>();
  readonly list = input.required<RecordList<Invoice>>();
  readonly canChange = input(true);
  readonly thirdLine = input<ThirdLine>('company');
  /** Among the children of an invoice, whose customer and due date everybody knows. */
  readonly isBrief = input(false);

  protected readonly about = computed(() => thirdLineOf(this.record(), this.thirdLine()));

  /**
   * The function is taken off its table and called as the card's own, so it mustn't count on
   * `this` being InvoiceStatuses.
   */
  protected readonly statusOf = InvoiceStatuses.get_status_by_id;
  /**
   * Inputs have no value yet while the fields are being set up, and reading a required one so
   * early throws. That is why the card hands over itself and two functions, which read the inputs
   * when they are called.
   */
  protected readonly doings = new RecordRow(INVOICE, this, {
    canDelete: ({ deleteable }) => isOn(deleteable),
    // An invoice's children come with less than the whole record.
    isWhole: () => !this.isBrief(),
  });
}
