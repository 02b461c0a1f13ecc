import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { ModalController } from '@ionic/angular/modal-controller';
import { NavController } from '@ionic/angular/nav-controller';
import { AnimationService } from '../core/animation.service';
import { AuthenticationService } from '../core/authentication.service';
import { CurrencyPipe, DateTimePipe } from '../core/formats/pipes';
import { TextPipe } from '../core/texts';
import { isOn } from '../core/values';
import { DateBlock } from '../records/date-block';
import type { RecordList } from '../records/record-list';
import { RowActions } from '../records/row-actions';
import { SwipeRow } from '../records/swipe-row';
import type { Invoice } from './invoice';
import { InvoicesHelper } from './invoices-helper';
import { editInvoice, openInvoice } from './open-invoice';

@Component({
  selector: 'invoice-list-card',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [CurrencyPipe, DateBlock, DateTimePipe, SwipeRow, TextPipe],
  template: `
    @let row = record();
    @let dueDate = row.duedate | dateTimeFormat;
    <app-swipe-row
      [canDelete]="page() !== 'child_invoices' && isOn(row.deleteable)"
      [canEdit]="page() !== 'child_invoices' && session.hasPermission('invoices', 'edit')"
      (open)="view()"
      (edit)="edit()"
      (delete)="actions.delete(list(), row)"
    >
      <app-date-block [date]="row.date" />
      <div class="words">
        @if (dueDate && page() !== 'invoice') {
          <p class="row-small">
            {{ 'due' | text }} <bdi>{{ dueDate }}</bdi>
          </p>
        }
        <h2 class="row-title">
          <bdi>{{ row.invoice_number }}</bdi>
        </h2>
        @if (page() !== 'invoice') {
          <p class="row-line" dir="auto">
            {{ type() === 'customer' ? row.project_name : row.company }}
          </p>
        }
      </div>
      <div class="row-end">
        <bdi class="row-amount">{{ row.total | appFormatMoney: row }}</bdi>
        <span [class]="helper.get_invoice_status_label(row.status)">
          {{ helper.format_invoice_status(row.status) | text }}
        </span>
      </div>
    </app-swipe-row>
  `,
})
export class ListCardComponent {
  private readonly navigation = inject(NavController);
  private readonly modals = inject(ModalController);
  private readonly animations = inject(AnimationService);
  protected readonly session = inject(AuthenticationService);
  protected readonly actions = inject(RowActions);
  protected readonly helper = inject(InvoicesHelper);
  protected readonly isOn = isOn;

  readonly record = input.required<Invoice>();
  readonly list = input.required<RecordList<Invoice>>();
  /** Inside another record: the invoice opens over it. */
  readonly isModal = input(false);
  /** Among a customer's own invoices, the project says more than the customer's name. */
  readonly type = input<'customer'>();
  /** Whose children these are: a recurring invoice's, or a subscription's. */
  readonly page = input<'invoice' | 'child_invoices'>();

  protected view(): void {
    const invoice = this.record();
    if (this.isModal()) {
      // An invoice's children come with less than the whole record.
      const given = this.page() === 'invoice' ? undefined : invoice;
      void openInvoice(this.modals, this.animations, invoice.id, given);
    } else {
      void this.navigation.navigateForward(`/admin/invoices/view/${invoice.id}`, {
        state: invoice,
      });
    }
  }

  protected edit(): void {
    const { id } = this.record();
    if (this.isModal()) void editInvoice(this.modals, this.animations, { invoiceId: id });
    else void this.navigation.navigateForward(`/admin/invoices/edit/${id}`);
  }
}
