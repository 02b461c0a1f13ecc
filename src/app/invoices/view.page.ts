import {
  ChangeDetectionStrategy,
  Component,
  computed,
  inject,
  Injector,
  input,
  runInInjectionContext,
  signal,
  viewChild,
} from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonRefresher } from '@ionic/angular/ion-refresher';
import { IonRefresherContent } from '@ionic/angular/ion-refresher-content';
import { ModalController } from '@ionic/angular/modal-controller';
import { NavController } from '@ionic/angular/nav-controller';
import { firstValueFrom, type Observable } from 'rxjs';
import { AnimationService } from '../core/animation.service';
import { AuthenticationService } from '../core/authentication.service';
import { sendAppEvent } from '../core/events';
import { type TextKey, TextPipe, Texts } from '../core/texts';
import { type Id, sameId } from '../core/values';
import { WebBrowser } from '../phone/web-browser';
import { type ActivityEntry, ActivityListCard } from '../records/activity/activity-list-card';
import { attachFile } from '../records/attachments/attach-file';
import type { Attachment } from '../records/attachments/attach-file-api.service';
import { Attachments } from '../records/attachments/attachments';
import { EmptyComponent } from '../records/empty.component';
import { type ListTab, ListTabComponent } from '../records/list-tab';
import { type MenuEntry, Menus } from '../records/menus';
import { NotesTab } from '../records/notes/notes-tab';
import { givenRecord, OpenedRecord } from '../records/opened-record';
import type { ApiResult } from '../records/record-api.service';
import { RecordHeader } from '../records/record-header';
import { RemindersTab } from '../records/reminders/reminders-tab';
import { Saving } from '../records/saving';
import { type Tab, TabStrip } from '../records/tab-strip';
import { TavLoaderComponent } from '../records/tav-loader.component';
import { DocumentNotes } from '../sales/document-notes';
import { DocumentPdf } from '../sales/document-pdf';
import { type Invoice, STATUS_CANCELLED, STATUS_PAID, STATUS_PARTIALLY } from './invoice';
import { InvoiceApiService } from './invoice-api.service';
import { InvoiceNotices } from './invoice-notices';
import { InvoicePreviewComponent } from './invoice-preview';
import { invoiceTabs } from './invoice-tabs';
import { InvoicesHelper } from './invoices-helper';
import { editInvoice, recordPayment, sendInvoice } from './open-invoice';

@Component({
  selector: 'app-view',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    ActivityListCard,
    Attachments,
    DocumentNotes,
    EmptyComponent,
    InvoiceNotices,
    InvoicePreviewComponent,
    IonButton,
    IonContent,
    IonIcon,
    IonRefresher,
    IonRefresherContent,
    ListTabComponent,
    NotesTab,
    RecordHeader,
    RemindersTab,
    TabStrip,
    TavLoaderComponent,
    TextPipe,
  ],
  templateUrl: './view.page.html',
  styleUrl: './view.page.css',
})
export class ViewPage {
  private readonly api = inject(InvoiceApiService);
  private readonly pdf = inject(DocumentPdf);
  private readonly menus = inject(Menus);
  private readonly texts = inject(Texts);
  private readonly browser = inject(WebBrowser);
  private readonly modals = inject(ModalController);
  private readonly animations = inject(AnimationService);
  private readonly navigation = inject(NavController);
  private readonly injector = inject(Injector);
  private readonly copying = new Saving();
  private readonly given = givenRecord<Invoice>();
  protected readonly session = inject(AuthenticationService);
  protected readonly helper = inject(InvoicesHelper);

  /** The invoice to show: from the address, or from whoever opens the screen as a modal. */
  readonly id = input<string>();
  readonly invoiceId = input<Id>();
  readonly invoiceInfo = input<Invoice>();
  readonly type = input<'modal' | undefined>();

  protected readonly invoice_id = computed(() => this.id() ?? this.invoiceId() ?? '');
  protected readonly invoice = new OpenedRecord(this.api, 'invoice');
  protected readonly activities = signal<ActivityEntry[]>([]);
  protected readonly canBePaid = computed(() => {
    const record = this.invoice.record();
    return !!record && !sameId(record.status, STATUS_PAID);
  });

  protected readonly selectedTab = signal('invoice');
  protected listTabs: ListTab[] = [];
  private readonly reminders = viewChild(RemindersTab);
  protected readonly tabs = computed<Tab[]>(() => {
    const [payments, children] = this.listTabs;
    return [
      { value: 'invoice', label: 'invoice' },
      ...(this.hasPayments() ? [payments!] : []),
      children!,
      { value: 'activity_log', label: 'invoice_view_activity_tooltip' },
      { value: 'reminders', label: 'reminders' },
      { value: 'notes', label: 'notes' },
    ];
  });
  /** What the tools in the header work on. */
  protected readonly list = computed(() =>
    this.selectedTab() === 'payments' ? this.listTabs[0]!.list : this.reminders()?.list,
  );

  ngOnInit(): void {
    this.listTabs = runInInjectionContext(this.injector, () =>
      invoiceTabs(this.invoice_id(), this.invoice),
    );
    void this.invoice.open(this.invoice_id(), this.given ?? this.invoiceInfo());
    void this.listTabs[0]!.list.reload(true);
  }

  ionViewWillEnter(): void {
    this.invoice.enter();
    void this.loadActivities();
  }

  /** After a change, which leaves its trace in the log, too. */
  protected async reload(): Promise<void> {
    void this.loadActivities();
    await this.invoice.load();
  }

  protected takeFiles(attachments: Attachment[]): void {
    this.invoice.record.update((invoice) => invoice && { ...invoice, attachments });
  }

  protected async edit(id: Id): Promise<void> {
    if (this.type() !== 'modal') {
      await this.navigation.navigateForward(`/admin/invoices/edit/${id}`);
      return;
    }
    await this.modals.dismiss();
    await editInvoice(this.modals, this.animations, { invoiceId: id });
  }

  protected openPdf(): void {
    const id = this.invoice_id();
    this.pdf.offer(this.api.getPDF(id), `invoice_${id}.pdf`);
  }

  protected async send(): Promise<void> {
    const invoice = this.invoice.record();
    if (invoice && (await sendInvoice(this.modals, invoice))) await this.reload();
  }

  protected async pay(): Promise<void> {
    const invoice = this.invoice.record();
    if (!invoice || !(await recordPayment(this.modals, invoice))) return;
    void this.listTabs[0]!.list.reload(true);
    await this.reload();
  }

  protected openMore(): void {
    const invoice = this.invoice.record();
    if (!invoice) return;
    const { id, sent, hash } = invoice;
    const status = Number(invoice.status);
    const mayCancel = this.session.hasPermission('invoices', ['edit', 'create']);
    const entry = (key: TextKey, choose: () => unknown): MenuEntry => ({
      text: this.texts.of(key),
      choose,
    });
    void this.menus.open([
      entry('view_invoice_as_customer_tooltip', () =>
        this.browser.open(`${this.session.BASE_URL}/invoice/${id}/${hash}`),
      ),
      entry('invoice_attach_file', () => this.attach()),
      entry('invoice_copy', () => this.copy()),
      sameId(sent, 0) &&
        entry('invoice_mark_as_sent', () => this.mark(this.api.markAs('sent', id))),
      mayCancel &&
        ![STATUS_CANCELLED, STATUS_PAID, STATUS_PARTIALLY].includes(status) &&
        entry('mark_as_cancelled', () => this.mark(this.api.markAs('cancelled', id))),
      mayCancel &&
        status === STATUS_CANCELLED &&
        entry('unmark_as_cancelled', () => this.mark(this.api.unmarkAs('cancelled', id))),
    ]);
  }

  protected back(): void {
    if (this.type() === 'modal') void this.modals.dismiss(false, 'dismiss');
    else void this.navigation.navigateBack('/admin/invoices/list');
  }

  private async attach(): Promise<void> {
    const about = { rel_type: 'invoice', rel_id: this.invoice_id() } as const;
    if (await attachFile(this.modals, about)) await this.reload();
  }

  private async copy(): Promise<void> {
    const answer = await this.copying.run(this.api.copy(this.invoice_id()));
    if (!answer) return;
    sendAppEvent('admin:invoice_updated');
    await this.edit(answer.insert_id!);
  }

  private async mark(request: Observable<ApiResult>): Promise<void> {
    const answer = await firstValueFrom(request).catch(() => undefined);
    if (answer?.status) await this.reload();
  }

  /** An invoice that is cancelled has none to show. */
  private hasPayments(): boolean {
    const { list } = this.listTabs[0]!;
    const isSearched = list.isLoading() && this.selectedTab() === 'payments';
    const isCancelled = sameId(this.invoice.record()?.status, STATUS_CANCELLED);
    return !isCancelled && (list.rows().length > 0 || isSearched);
  }

  private async loadActivities(): Promise<void> {
    const request = this.api.getInvoiceActivity(this.invoice_id());
    const activities = await firstValueFrom(request).catch(() => undefined);
    if (activities) this.activities.set(activities);
  }
}
