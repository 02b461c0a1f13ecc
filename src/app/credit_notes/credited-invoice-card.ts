/*
 * Shows one credited amount with the invoice it went to. Opening the row leads to that invoice,
 * and deleting goes through the shared row actions to the list that was handed in. A row without
 * an invoice_id shows just its amount, and opening it does nothing. Taking credit back asks for
 * the permission to delete payments, not credit notes.
 */
import { ChangeDetectionStrategy, Component, inject, input, type Signal } from '@angular/core';
import { AuthenticationService } from '../core/authentication.service';
import { CurrencyPipe, DateTimePipe } from '../core/formats/pipes';
import { INVOICE } from '../invoices/invoice-kind';
import type { RecordList } from '../records/list/record-list';
import { RowActions } from '../records/list/row-actions';
import { Screens } from '../records/screens';
import { SwipeRow } from '../records/list/swipe-row';
import type { CreditedInvoice, CreditNote } from './credit-note';

/** Credit that went to an invoice, and can be taken back. */
@Component({
  selector: 'app-credited-invoice-card',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [CurrencyPipe, DateTimePipe, SwipeRow],
  template: `
    @let row = record();
    <app-swipe-row
      [canDelete]="session.hasPermission('payments', 'delete')"
      (open)="row.invoice_id && screens.open(row.invoice_id, undefined, true)"
      (delete)="actions.delete(list(), row)"
    >
      <div class="words">
        @if (row.invoice_id) {
          <p class="row-small">
            <bdi>{{ row.date | dateTimeFormat }}</bdi>
          </p>
          <h2 class="row-title">
            <bdi>{{ row.invoice_number }}</bdi>
          </h2>
        }
      </div>
      <bdi class="row-amount">{{ row.amount | appFormatMoney: note()() }}</bdi>
    </app-swipe-row>
  `,
})
export class CreditedInvoiceCard {
  protected readonly session = inject(AuthenticationService);
  protected readonly actions = inject(RowActions);
  /**
   * Made for invoices, since the row opens the invoice and not the credit note around it.
   */
  protected readonly screens = new Screens(INVOICE);

  readonly record = input.required<CreditedInvoice>();
  readonly list = input.required<RecordList<CreditedInvoice>>();
  /**
   * A signal within an input, hence note()() in the template: the card follows the note as it is
   * loaded again. The amount has no currency of its own and borrows the note's.
   */
  readonly note = input.required<Signal<CreditNote | undefined>>();
}
