/*
 * Shows one refund of a credit note with its payment method, date and amount. Editing hands the
 * row to the function in change, so the card knows nothing of the editor; deleting goes through
 * the row actions to the given list. Both depend on permissions for credit notes, as refunds have
 * none of their own here.
 */
import { ChangeDetectionStrategy, Component, inject, input, type Signal } from '@angular/core';
import { AuthenticationService } from '../core/authentication.service';
import { CapitalizeFirstLetterPipe, DateTimePipe } from '../core/formats/pipes';
import { TextPipe } from '../core/texts';
import type { RecordList } from '../records/list/record-list';
import { RowActions } from '../records/list/row-actions';
import { SwipeRow } from '../records/list/swipe-row';
import type { CreditNote, Refund } from './credit-note';

@Component({
  selector: 'app-refund-card',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [CapitalizeFirstLetterPipe, DateTimePipe, SwipeRow, TextPipe],
  template: `
    @let row = record();
    <app-swipe-row
      [isStill]="true"
      [canDelete]="session.hasPermission('credit_notes', 'delete')"
      [canEdit]="session.hasPermission('credit_notes', 'edit')"
      (edit)="change()(row)"
      (delete)="actions.delete(list(), row)"
    >
      <div class="words">
        <p class="row-small">
          {{ 'payment_method' | text }} {{ row.payment_mode_name | capitalizeFirstLetter }}
        </p>
        <h2 class="row-title">
          <bdi>#{{ row.id }}</bdi>
        </h2>
        <p class="row-line">
          {{ 'refunded_on' | text }} <bdi>{{ row.refunded_on | dateTimeFormat }}</bdi>
        </p>
      </div>
      <bdi class="row-amount">{{ note()()?.symbol }}{{ row.amount }}</bdi>
    </app-swipe-row>
  `,
  styles: `
    /* A date isn't cut. */
    .row-line {
      white-space: normal;
    }
    .row-line bdi {
      display: inline-block;
    }
  `,
})
export class RefundCard {
  /**
   * Read by the template for each swipe action, so a user without the permission isn't offered it.
   */
  protected readonly session = inject(AuthenticationService);
  protected readonly actions = inject(RowActions);

  readonly record = input.required<Refund>();
  readonly list = input.required<RecordList<Refund>>();
  /**
   * The refund carries no currency, so the symbol is read from the note's signal and put before
   * the amount as the server wrote it. While the note is undefined, the amount stands without a
   * symbol.
   */
  readonly note = input.required<Signal<CreditNote | undefined>>();
  /** Opens the refund's editor. */
  readonly change = input.required<(refund: Refund) => void>();
}
