/*
 * Draws one payment as a swipeable row, with its transaction id, invoice number, company, amount
 * and mode. Opening and deleting go through RecordRow, and a deletion that went through is passed
 * on to the payment's invoice.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { CurrencyPipe } from '../core/formats/pipes';
import { TextPipe } from '../core/texts';
import { InvoiceApiService } from '../invoices/invoice-api.service';
import { DateBlock } from '../records/list/date-block';
import type { RecordList } from '../records/list/record-list';
import { RecordRow } from '../records/list/record-row';
import { SwipeRow } from '../records/list/swipe-row';
import type { Payment } from './payment';
import { PAYMENT } from './payment-kind';

@Component({
  selector: 'app-payment-list-card',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [CurrencyPipe, DateBlock, SwipeRow, TextPipe],
  template: `
    @let row = record();
    <app-swipe-row [canDelete]="doings.canDelete()" (open)="doings.open()" (delete)="delete()">
      <app-date-block [date]="row.daterecorded" />
      <div class="words">
        @if (transaction(); as id) {
          <p class="row-small">
            <bdi>
              <b>{{ 'trans_id' | text }}</b>
              {{ id }}
            </bdi>
          </p>
        }
        <h2 class="row-title">
          <bdi>#{{ row.id }} - {{ row.invoice_number }}</bdi>
        </h2>
        <p class="row-line" dir="auto">{{ row.company }}</p>
      </div>
      <div class="row-end">
        <bdi class="row-amount">{{ row.amount | appFormatMoney: row.currency }}</bdi>
        @if (row.payment_mode_name; as mode) {
          <span class="list_status">{{ mode }}</span>
        }
      </div>
    </app-swipe-row>
  `,
})
export class ListCardComponent {
  readonly record = input.required<Payment>();
  readonly list = input.required<RecordList<Payment>>();

  private readonly invoices = inject(InvoiceApiService);
  /**
   * Inputs aren't set yet while fields are initialised, and reading a required one this early
   * throws. RecordRow therefore gets the component itself, not the values.
   */
  protected readonly doings = new RecordRow(PAYMENT, this);

  /** Banks write long ones, of which the beginning tells enough. */
  protected readonly transaction = computed(() => {
    const id = this.record().transactionid ?? '';
    return id.length > 14 ? `${id.slice(0, 13)}..` : id;
  });

  /** Without the money its invoice is due again. */
  protected async delete(): Promise<void> {
    // Read before the wait, so that it still belongs to the payment being deleted, whatever the
    // input holds afterwards. If the deletion doesn't go through, the invoice isn't followed.
    const { invoiceid } = this.record();
    if (await this.doings.delete()) await this.invoices.follow(invoiceid);
  }
}
