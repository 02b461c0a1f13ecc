import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { CapitalizeFirstLetterPipe, CurrencyPipe } from '../core/formats/pipes';
import { TextPipe } from '../core/texts';
import { isOn } from '../core/values';
import { DateBlock } from '../records/list/date-block';
import type { RecordList } from '../records/list/record-list';
import { RecordRow } from '../records/list/record-row';
import { SwipeRow } from '../records/list/swipe-row';
import { billingOf, type Expense, totalAmountWithTax } from './expense';
import { EXPENSE } from './expense-kind';

@Component({
  selector: 'app-expense-list-card',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [CapitalizeFirstLetterPipe, CurrencyPipe, DateBlock, SwipeRow, TextPipe],
  template: `
    @let row = record();
    <app-swipe-row [row]="doings">
      <app-date-block [date]="row.date" />
      <div class="words">
        @if (row.payment_mode_name; as mode) {
          <p class="row-small">
            {{ 'payment_method' | text }}: <bdi>{{ mode | capitalizeFirstLetter }}</bdi>
          </p>
        }
        <h2 class="row-title">
          <bdi>{{ row.expense_name }}</bdi>
        </h2>
        <p class="row-line" dir="auto">{{ row.category_name }}</p>
      </div>
      <div class="row-end">
        <bdi class="row-amount">{{ total() | appFormatMoney: row }}</bdi>
        @if (isOn(row.recurring)) {
          <span class="list_status">{{ 'expenses_list_recurring' | text }}</span>
        }
        @if (billing(); as state) {
          <span class="small" [class.open]="!row.invoiceid">{{ state | text }}</span>
        }
      </div>
    </app-swipe-row>
  `,
  styles: `
    .list_status {
      background: var(--c-secondary);
    }
    .row-end .small {
      color: var(--c-success-ink);
    }
    .row-end .open {
      color: var(--c-danger-ink);
    }
  `,
})
export class ListCardComponent {
  readonly record = input.required<Expense>();
  readonly list = input.required<RecordList<Expense>>();

  protected readonly isOn = isOn;
  protected readonly doings = new RecordRow(EXPENSE, this);
  protected readonly total = computed(() => totalAmountWithTax(this.record()));
  protected readonly billing = computed(() => billingOf(this.record()));
}
