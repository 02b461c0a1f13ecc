import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { CommonHelper } from '../core/common-helper';
import { sendAppEvent } from '../core/events';
import { CurrencyPipe, DateTimePipe } from '../core/formats/pipes';
import { WrittenPipe } from '../core/markup';
import { TextPipe } from '../core/texts';
import { type Id, isOn, sameId } from '../core/values';
import { INVOICE } from '../invoices/invoice-kind';
import { DownloadApiService } from '../records/attachments/download-api.service';
import { CustomFacts } from '../records/custom-fields/custom-facts';
import { EmptyComponent } from '../records/pieces/empty.component';
import { Fact } from '../records/view/fact';
import { OpenedRecord } from '../records/view/opened-record';
import { Overlays } from '../records/overlays';
import { Plate, type PlateButton } from '../records/view/plate';
import { RecordScreen, type RecordTab, TabContent } from '../records/view/record-screen';
import { remindersOf } from '../records/reminders/reminders-tab';
import { Screens } from '../records/screens';
import { tasksOf } from '../tasks/tasks-tab';
import { type Expense, totalAmountWithTax } from './expense';
import { ExpenseApiService } from './expense-api.service';
import { EXPENSE } from './expense-kind';

const canBeBilled = ({ billable, invoiceid }: Expense): boolean =>
  isOn(billable) && invoiceid === null;

@Component({
  selector: 'app-view',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    CurrencyPipe,
    CustomFacts,
    DateTimePipe,
    EmptyComponent,
    Fact,
    IonButton,
    IonIcon,
    Plate,
    RecordScreen,
    TabContent,
    TextPipe,
    WrittenPipe,
  ],
  templateUrl: './view.page.html',
  styleUrl: './view.page.css',
})
export class ViewPage {
  private readonly api = inject(ExpenseApiService);
  private readonly overlays = inject(Overlays);
  private readonly downloads = inject(DownloadApiService);
  protected readonly pictures = inject(CommonHelper);

  readonly id = input.required<Id>();
  readonly record = input<Expense>();

  protected readonly screens = new Screens(EXPENSE);
  private readonly invoiceScreens = new Screens(INVOICE);
  protected readonly expense = new OpenedRecord(EXPENSE, this.api, this);

  protected readonly tabs: RecordTab[] = [
    { value: 'expense', label: 'expense' },
    {
      value: 'child_expense',
      label: 'child_expenses',
      if: () => !sameId(this.expense.record()?.repeat_every, 0),
    },
    tasksOf(
      () => ({ rel_type: 'expense', rel_id: this.id() }),
      () => this.nameInFull(),
    ),
    remindersOf(this.expense, 'expense'),
  ];

  protected readonly totalAmountWithTax = totalAmountWithTax;
  protected readonly taxText = (rate?: Id | null, name?: string | null): string =>
    rate ? `${rate}%${name ? `(${name})` : ''}` : '-';
  protected readonly isRepeating = computed(() => {
    const { recurring, recurring_from } = this.expense.record() ?? {};
    return Number(recurring) > 0 || !!recurring_from;
  });

  protected readonly buttons = computed<PlateButton[]>(() => {
    const expense = this.expense.record();
    return [
      {
        label: 'expense_edit',
        rank: 'edit',
        width: 7,
        choose: () => this.screens.giveWayToEditor(this.id()),
      },
      { label: 'expense_copy', width: 5, choose: () => this.copyExpense() },
      {
        label: 'expense_convert_to_invoice',
        rank: 'main',
        width: 12,
        if: !!expense && canBeBilled(expense),
        choose: () => this.convertToInvoice(),
      },
    ];
  });

  protected downloadAttachment({ expenseid, attachment, filetype }: Expense): void {
    void this.downloads.open('expense', expenseid, { file_name: attachment!, filetype });
  }

  private nameInFull(): string {
    const { name = '', expense_name } = this.expense.record() ?? {};
    return expense_name ? `${name} (${expense_name})` : name;
  }

  /** The copy opens in its editor. */
  private async copyExpense(): Promise<void> {
    await this.expense.act(this.api.copy(this.id()), true, ({ insert_id }) =>
      this.screens.giveWayToEditor(insert_id!),
    );
  }

  private async convertToInvoice(): Promise<void> {
    const expense = await this.expense.latest();
    if (!expense || !canBeBilled(expense)) return;
    const invoiceid = await this.overlays.full<Id>(
      () => import('./convert-to-invoice.page').then((m) => m.ConvertToInvoicePage),
      { expense_id: this.id() },
    );
    if (!invoiceid) return;
    // Where it can't be read anew, it would be offered for billing once more.
    this.expense.record.update((expense) => expense && { ...expense, invoiceid });
    void this.expense.showSaved();
    sendAppEvent('admin:invoice_created');
    await this.invoiceScreens.edit(invoiceid);
  }
}
