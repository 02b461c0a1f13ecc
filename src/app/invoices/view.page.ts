/*
 * Shows one invoice with its tabs, its buttons and a menu of further actions. An OpenedRecord
 * holds the invoice, and the status, the buttons and several tabs are derived from it, so they
 * follow when it changes. Payments live in a list of their own, which is read at the start and
 * again after a payment. Mailing and paying first ask for the latest invoice, then open a sheet,
 * and refresh the screen only if the sheet reports success.
 */
import {
  ChangeDetectionStrategy,
  Component,
  computed,
  inject,
  input,
  linkedSignal,
} from '@angular/core';
import { AuthenticationService } from '../core/authentication.service';
import { TextPipe } from '../core/texts';
import { type Id, sameId } from '../core/values';
import { AppliedCreditCard } from '../credit_notes/applied-credit-card';
import { followDues } from '../payments/follow-dues';
import type { Payment } from '../payments/payment';
import { PaymentApiService } from '../payments/payment-api.service';
import { PAYMENT } from '../payments/payment-kind';
import { ListCardComponent as PaymentCard } from '../payments/payment-list-card';
import { ActivityTab } from '../records/activity/activity-tab';
import { Attachments } from '../records/attachments/attachments';
import type { ListTab } from '../records/view/list-tab';
import { Menus } from '../records/menus';
import { notesOf } from '../records/notes/notes-tab';
import { OpenedRecord } from '../records/view/opened-record';
import { Overlays } from '../records/overlays';
import { Plate, type PlateButton } from '../records/view/plate';
import { RecordList } from '../records/list/record-list';
import { RecordScreen, type RecordTab, TabContent } from '../records/view/record-screen';
import { remindersOf } from '../records/reminders/reminders-tab';
import { inOneAnswer, rowsWithin } from '../records/view/rows-within';
import { Screens } from '../records/screens';
import { DocumentNotes } from '../sales/document-notes';
import { DocumentRecord } from '../sales/document-record';
import { tasksOf } from '../tasks/tasks-tab';
import type { Invoice } from './invoice';
import { InvoiceApiService } from './invoice-api.service';
import { INVOICE } from './invoice-kind';
import { ListCardComponent } from './invoice-list-card';
import { InvoiceNotices } from './invoice-notices';
import { InvoicePreviewComponent } from './invoice-preview';
import {
  InvoiceStatuses,
  STATUS_CANCELLED,
  STATUS_PAID,
  STATUS_PARTIALLY,
} from './invoice-statuses';

@Component({
  selector: 'app-view',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    ActivityTab,
    Attachments,
    DocumentNotes,
    InvoiceNotices,
    InvoicePreviewComponent,
    Plate,
    RecordScreen,
    TabContent,
    TextPipe,
  ],
  templateUrl: './view.page.html',
})
export class ViewPage {
  private readonly api = inject(InvoiceApiService);
  private readonly session = inject(AuthenticationService);
  private readonly menus = inject(Menus);
  private readonly overlays = inject(Overlays);

  /**
   * A required input can't be read while the fields are being set up, so the fields below reach it
   * only inside functions that run later.
   */
  readonly id = input.required<Id>();
  readonly record = input<Invoice>();

  protected readonly screens = new Screens(INVOICE);
  protected readonly invoice = new OpenedRecord(INVOICE, this.api, this, ['items']);
  /**
   * Needs the opened invoice and the screens, so both fields must stay above this one.
   */
  protected readonly document = new DocumentRecord(INVOICE, this.api, this.invoice, this.screens);
  protected readonly readActivity = () => this.api.getInvoiceActivity(this.id());

  /**
   * Must come before tabs, which includes it. It has a field of its own because ngOnInit and
   * createPayment reload its list directly.
   */
  private readonly payments = this.paymentsTab();
  protected readonly tabs: RecordTab[] = [
    { value: 'invoice', label: 'invoice' },
    this.payments,
    {
      value: 'applied_credit_notes',
      label: 'applied_credits',
      list: rowsWithin(this.invoice, 'applied_credits', { key: 'id' }),
      card: AppliedCreditCard,
      settings: { invoice: this.invoice.record },
      // The applied credits are part of the invoice, so this tab is refreshed by reading the
      // invoice itself.
      source: () => this.invoice.load(),
      isPlain: true,
    },
    {
      value: 'child_invoice',
      label: 'child_invoices',
      list: rowsWithin(this.invoice, 'invoice_recurring_invoices', {
        kind: INVOICE,
        api: { delete: (child) => this.api.delete(child) },
        // Matches only invoices whose is_recurring_from is the id of the open one, so an unrelated
        // invoice isn't taken for a child.
        takesIn: ({ is_recurring_from }) => sameId(is_recurring_from, this.id()),
      }),
      card: ListCardComponent,
      settings: { isBrief: true },
      source: () => this.invoice.load(),
      isPlain: true,
    },
    tasksOf(
      () => ({ rel_type: 'invoice', rel_id: this.id() }),
      () => this.invoice.record()?.invoice_number,
    ),
    { value: 'activity_log', label: 'invoice_view_activity_tooltip' },
    remindersOf(this.invoice, 'invoice'),
    notesOf(this.invoice, 'invoice'),
  ];

  /**
   * Made a number so that it can be compared strictly with the status constants. Until the invoice
   * is there it is NaN, which equals none of them, so the payment button has to check for a
   * missing record by itself.
   */
  private readonly status = computed(() => Number(this.invoice.record()?.status));
  protected readonly shownStatus = computed(() => {
    const invoice = this.invoice.record();
    return invoice && InvoiceStatuses.get_status_by_id(invoice.status);
  });
  /**
   * The widths are meant to add up to twelve in a row: 5, 4 and 3 for the first three buttons,
   * then 5 and 7. Without the payment button, the one for more takes all 12.
   */
  protected readonly buttons = computed<PlateButton[]>(() => [
    {
      label: 'edit_invoice_tooltip',
      rank: 'edit',
      width: 5,
      choose: () => this.screens.giveWayToEditor(this.id()),
    },
    this.document.pdfButton(4),
    {
      label: 'invoice_send_to_client_modal_heading',
      icon: 'mail',
      isIcon: true,
      width: 3,
      choose: () => this.invoiceSendToClient(),
    },
    {
      label: 'more',
      opensMenu: true,
      width: this.mayTakeMoney() ? 5 : 12,
      choose: () => this.openMore(),
    },
    {
      label: 'payment',
      icon: 'add-circle',
      rank: 'main',
      width: 7,
      if: this.mayTakeMoney(),
      isDisabled: !this.invoice.record() || this.status() === STATUS_PAID,
      choose: () => this.createPayment(),
    },
  ]);

  /**
   * Asked for the payment button and for the width of its neighbour, so that the two agree.
   */
  private mayTakeMoney(): boolean {
    return this.session.hasPermission('payments', 'create');
  }

  /** The server has written into the mail what is due, which a payment may have changed since. */
  private async invoiceSendToClient(): Promise<void> {
    const invoice = await this.invoice.latest();
    if (!invoice) return;
    const isSent = await this.overlays.full<true>(
      () => import('./invoice-send-to-client.page').then((m) => m.InvoiceSendToClientPage),
      { invoice },
    );
    // A sheet that is closed without sending doesn't answer true, and the invoice then stays as it
    // is.
    if (isSent) await this.invoice.showSaved();
  }

  private async createPayment(): Promise<void> {
    const invoice = await this.invoice.latest();
    // The button was enabled by what was known at the tap. After the wait the status is asked
    // again, so that no payment sheet opens for an invoice that is known to be paid by now.
    if (!invoice || this.status() === STATUS_PAID) return;
    const isPaid = await this.overlays.full<true>(
      () => import('./create-payment.page').then((m) => m.CreatePaymentPage),
      { invoice },
    );
    if (!isPaid) return;
    // Not waited for, so the payments and the invoice are refreshed side by side. The invoice
    // needs it too, since a payment can change its status.
    void this.payments.list.showSaved();
    await this.invoice.showSaved();
  }

  private openMore(): void {
    const invoice = this.invoice.record();
    if (!invoice) return;
    const id = this.id();
    // Taken once as the menu opens: the conditions below are judged by this moment's status and
    // don't change while the menu is shown.
    const status = this.status();
    const mayCancel = this.session.hasPermission('invoices', ['edit', 'create']);
    void this.menus.open([
      {
        label: 'view_invoice_as_customer_tooltip',
        choose: () => this.document.showAsCustomer(),
      },
      { label: 'invoice_attach_file', choose: () => this.document.attachFiles() },
      { label: 'invoice_copy', choose: () => this.document.copy() },
      {
        label: 'invoice_mark_as_sent',
        if: sameId(invoice.sent, 0),
        choose: () => this.invoice.act(this.api.markAs('sent', id)),
      },
      {
        label: 'mark_as_cancelled',
        if: mayCancel && ![STATUS_CANCELLED, STATUS_PAID, STATUS_PARTIALLY].includes(status),
        // Left out once money has come in, wholly or in part, and when the invoice is cancelled
        // already. The next entry demands the cancelled status, so the two are never offered
        // together.
        choose: () => this.invoice.act(this.api.markAs('cancelled', id)),
      },
      {
        label: 'unmark_as_cancelled',
        if: mayCancel && status === STATUS_CANCELLED,
        choose: () => this.invoice.act(this.api.unmarkAs('cancelled', id)),
      },
    ]);
  }

  /** There as soon as something was paid, and never on a cancelled invoice. */
  private paymentsTab(): ListTab {
    // Calling inject is allowed here only because a field initialiser runs this method while the
    // page is being constructed. Called later, from a handler for instance, it would throw.
    const api = inject(PaymentApiService);
    // Passes on the sorting and deleting of the payment API but replaces its search with one that
    // is always narrowed to this invoice.
    const list = new RecordList<Payment>({
      api: {
        sorts: api.sorts,
        sort: api.sort,
        ...inOneAnswer(({ search }) => api.search({ search, filters: { invoice_id: this.id() } })),
        delete: (payment) => api.delete(payment),
      },
      kind: PAYMENT,
      // Says no to each payment offered, so new ones come into the rows by reading the list again,
      // as createPayment does.
      takesIn: () => false,
      isTab: true,
    });
    followDues(list);
    // Rows that are searched, or that could not be read anew, don't tell whether anything was paid.
    const isBegun = linkedSignal<{ count: number; isTold: boolean }, boolean>({
      // The count is to be believed only when the rows have been read and no search text narrows
      // them.
      source: () => ({ count: list.rows().length, isTold: list.isRead() && !list.search() }),
      // A linked signal because the answer may depend on the one before. Three payments searched
      // down to none give count 0 and isTold false, so the earlier true stays and the tab remains.
      // If the last payment is deleted, count is 0 and isTold true, and the tab goes. Before the
      // first reading there is no earlier value, which gives false.
      computation: ({ count, isTold }, before) => count > 0 || (!isTold && !!before?.value),
    });
    return {
      value: 'payments',
      label: 'payments',
      list,
      card: PaymentCard,
      // The invoice goes first, and the payments are read only once that has succeeded.
      source: () => this.invoice.load().then(() => list.reload(true)),
      if: () => this.status() !== STATUS_CANCELLED && isBegun(),
    };
  }

  ngOnInit(): void {
    // The tab stays hidden until payments are known, so nobody could open it to have them read.
    // That is why the list is read here, where the id has been set.
    void this.payments.list.reload(true);
  }
}
