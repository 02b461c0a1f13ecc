/*
 * Draws one row with the date, the credit note's number and the amount taken, and opens the credit
 * note when the row is opened. The amount is formatted by the row itself if it carries a symbol,
 * otherwise by the invoice's currency.
 */
import { ChangeDetectionStrategy, Component, input, type Signal } from '@angular/core';
import type { CurrencyFormat } from '../core/formats/numbers';
import { CurrencyPipe } from '../core/formats/pipes';
import { DateBlock } from '../records/list/date-block';
import type { RecordList } from '../records/list/record-list';
import { Screens } from '../records/screens';
import { SwipeRow } from '../records/list/swipe-row';
import type { AppliedCredit } from './credit-note';
import { CREDIT_NOTE } from './credit-note-kind';

/** Credit that an invoice has taken. It leads to the credit note that it came from. */
@Component({
  selector: 'app-applied-credit-card',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [CurrencyPipe, DateBlock, SwipeRow],
  template: `
    @let row = record();
    <app-swipe-row (open)="screens.open(row.credit_id, undefined, true)">
      <app-date-block [date]="row.date" />
      <div class="words">
        <h2 class="row-title">
          <bdi>{{ row.credit_note_number }}</bdi>
        </h2>
      </div>
      <bdi class="row-amount">
        {{ row.amount | appFormatMoney: (row.symbol ? row : invoice()()) }}
      </bdi>
    </app-swipe-row>
  `,
})
export class AppliedCreditCard {
  /**
   * Made for credit notes although the row belongs to an invoice, because `credit_id` is the id
   * that gets opened.
   */
  protected readonly screens = new Screens(CREDIT_NOTE);

  /**
   * Its `symbol` decides whether the row's own currency is used.
   */
  readonly record = input.required<AppliedCredit>();
  readonly list = input.required<RecordList<AppliedCredit>>();
  /** Whose currency counts where the credit doesn't say its own. */
  readonly invoice = input.required<Signal<CurrencyFormat | undefined>>();
}
