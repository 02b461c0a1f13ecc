/*
 * Shows one credit note with its totals, tabs and actions. The opened record in `note` is the
 * shared state: status, totals, buttons and the rows of two tabs derive from it, so they change
 * together once it is loaded again. Applying credit and refunding first wait for the latest note,
 * then open an overlay, and show the result only if that closes with true. The fields build on
 * each other, so `note` has to come before the document, the reminders and the tabs.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { AuthenticationService } from '../core/authentication.service';
import { DateTimePipe } from '../core/formats/pipes';
import { TextPipe, Texts } from '../core/texts';
import { type Id, sameId } from '../core/values';
import { Attachments } from '../records/attachments/attachments';
import type { FileCalls } from '../records/attachments/attach-file-api.service';
import { CustomFacts } from '../records/custom-fields/custom-facts';
import { Fact } from '../records/view/fact';
import type { ListTab } from '../records/view/list-tab';
import { Menus } from '../records/menus';
import { OpenedRecord } from '../records/view/opened-record';
import { Overlays } from '../records/overlays';
import { Plate, type PlateButton } from '../records/view/plate';
import { RecordScreen, type RecordTab, TabContent } from '../records/view/record-screen';
import { remindersOf } from '../records/reminders/reminders-tab';
import { rowsWithin } from '../records/view/rows-within';
import { Screens } from '../records/screens';
import { DocumentNotes } from '../sales/document-notes';
import { DocumentRecord } from '../sales/document-record';
import { DocumentTotals, taxLabel, type TotalsRow } from '../sales/document-totals';
import { LinesTable } from '../sales/lines-table';
import type { CreditNote, Refund } from './credit-note';
import { CreditNoteApiService } from './credit-note-api.service';
import { CREDIT_NOTE } from './credit-note-kind';
import {
  CreditNoteStatuses,
  STATUS_CLOSED,
  STATUS_OPEN,
  STATUS_VOID,
} from './credit-note-statuses';
import { CreditedInvoiceCard } from './credited-invoice-card';
import { RefundCard } from './refund-card';

@Component({
  selector: 'app-view',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    Attachments,
    CustomFacts,
    DateTimePipe,
    DocumentNotes,
    DocumentTotals,
    Fact,
    LinesTable,
    Plate,
    RecordScreen,
    TabContent,
    TextPipe,
  ],
  templateUrl: './view.page.html',
})
export class ViewPage {
  private readonly api = inject(CreditNoteApiService);
  private readonly session = inject(AuthenticationService);
  private readonly menus = inject(Menus);
  private readonly overlays = inject(Overlays);
  private readonly texts = inject(Texts);

  readonly id = input.required<Id>();
  readonly record = input<CreditNote>();

  protected readonly screens = new Screens(CREDIT_NOTE);
  /**
   * The names are parts of the credit note that this page works with, such as the refunds and
   * applied credits behind two of the tabs.
   */
  protected readonly note = new OpenedRecord(CREDIT_NOTE, this.api, this, [
    'items',
    'client',
    'applied_credits',
    'refunds',
    'remaining_credits',
    'formatted_remaining_credits',
  ]);
  protected readonly document = new DocumentRecord(
    CREDIT_NOTE,
    this.api,
    this.note,
    this.screens,
    'download_pdf',
  );
  /** Customers see none of these files. */
  protected readonly fileCalls: FileCalls = {
    ...this.document.fileCalls,
    toggle: undefined,
    offersApps: true,
  };

  /**
   * Kept in a field of its own, as applyToInvoice() also has to reach its list.
   */
  private readonly reminders = remindersOf(this.note, 'credit_note');
  protected readonly tabs: RecordTab[] = [
    { value: 'credit_note', label: 'credit_note' },
    this.creditedInvoices(),
    this.refunds(),
    this.reminders,
  ];

  /**
   * Before a record is there this is NaN, which equals no status, so nothing that needs an open
   * note is offered.
   */
  private readonly status = computed(() => Number(this.note.record()?.status));
  protected readonly shownStatus = computed(() => {
    const note = this.note.record();
    return note && CreditNoteStatuses.get_status_by_id(note.status);
  });
  /**
   * Adds up the refunds, whose amounts are text. One that can't be read as a number counts as 0,
   * or the whole sum would be NaN.
   */
  private readonly refunded = computed(() =>
    (this.note.record()?.refunds ?? []).reduce((sum, { amount }) => sum + (Number(amount) || 0), 0),
  );

  protected readonly taxes = computed<TotalsRow[]>(() =>
    (this.note.record()?.taxes ?? []).map(({ taxname, formatted_taxrate, total_tax }) => ({
      label: taxLabel(taxname, formatted_taxrate),
      amount: total_tax,
    })),
  );
  /**
   * What was taken from the total, then what remains. With credits_used '0.00' and one refund of
   * 40.00, there is a row for the refund and one for the rest.
   */
  protected readonly rest = computed<TotalsRow[]>(() => {
    const { credits_used, remaining_credits } = this.note.record() ?? {};
    const taken = [
      { label: `${this.texts.of('credits_used')}:`, amount: credits_used, sign: '-' },
      { label: `${this.texts.of('refund')}:`, amount: this.refunded(), sign: '-' },
    ];
    // Number() makes 0 of '0.00' and of null, and NaN of undefined, so the filter drops all of
    // them. The remaining credit is shown even when it is zero.
    return [
      ...taken.filter(({ amount }) => Number(amount)),
      {
        label: `${this.texts.of('credit_note_remaining_credits')}:`,
        amount: remaining_credits,
        isSum: true,
      },
    ];
  });

  /**
   * The widths of the first two buttons add up to 12: each takes 6 if both are there, and one
   * alone takes the whole row.
   */
  protected readonly buttons = computed<PlateButton[]>(() => {
    const isOpen = this.status() === STATUS_OPEN;
    const mayEdit = this.mayEdit();
    return [
      {
        label: 'edit_credit_note',
        rank: 'edit',
        if: mayEdit,
        width: isOpen ? 6 : 12,
        choose: () => this.screens.giveWayToEditor(this.id()),
      },
      {
        label: 'apply_to_invoice',
        rank: 'main',
        if: isOpen,
        width: mayEdit ? 6 : 12,
        choose: () => this.applyToInvoice(),
      },
      this.document.pdfButton(),
      { label: 'more', opensMenu: true, choose: () => this.openMore() },
    ];
  });

  private mayEdit(): boolean {
    return this.session.hasPermission('credit_notes', 'edit');
  }

  private async applyToInvoice(): Promise<void> {
    const credit_note = await this.note.latest();
    // Checked again after the wait, since the button was offered for the note as it was before.
    if (!credit_note || this.status() !== STATUS_OPEN) return;
    const isApplied = await this.overlays.full<true>(
      () => import('./apply-to-invoice.page').then((m) => m.ApplyToInvoicePage),
      { credit_note },
    );
    if (!isApplied) return;
    // Not awaited, so the reminders don't hold up the note.
    void this.reminders.list.showSaved();
    await this.note.showSaved();
  }

  /** What else the credit went to by now says how much a refund can be. */
  private async addEditRefund(row?: Refund): Promise<void> {
    const credit_note = await this.note.latest();
    // The row on screen may be out of date, so the refund is looked up by its id in the note just
    // fetched.
    const refund = row && credit_note?.refunds?.find(({ id }) => sameId(id, row.id));
    // A refund that is gone by now ends it here; going on would open the editor for a new one. An
    // existing refund can be corrected in any status, but a new one needs an open note.
    if (!credit_note || (row ? !refund : this.status() !== STATUS_OPEN)) return;
    const isSaved = await this.overlays.full<true>(
      () => import('./refund.page').then((m) => m.RefundPage),
      { credit_note, refund },
    );
    // A sheet that is closed without saving leaves the note as it is.
    if (isSaved) await this.note.showSaved();
  }

  private openMore(): void {
    const note = this.note.record();
    if (!note) return;
    const status = this.status();
    const mayEdit = this.mayEdit();
    // Nothing was applied or paid back. Only such a note can be made void; credits_used of null or
    // '0.00' both count as nothing.
    const isWhole = !Number(note.credits_used) && !this.refunded();
    // Returns a function, so the request is made when the entry is chosen and not while the menu
    // is put together.
    const markAs = (mark: number) => () => this.note.act(this.api.markAs(mark, this.id()));
    void this.menus.open([
      {
        label: 'refund',
        if: status === STATUS_OPEN && mayEdit,
        choose: () => this.addEditRefund(),
      },
      { label: 'attach_file', choose: () => this.document.attachFiles() },
      {
        label: 'credit_note_status_void',
        if: status !== STATUS_CLOSED && status !== STATUS_VOID && isWhole && mayEdit,
        choose: markAs(STATUS_VOID),
      },
      {
        label: 'credit_note_status_open',
        if: status === STATUS_VOID && mayEdit,
        choose: markAs(STATUS_OPEN),
      },
      {
        label: '_delete',
        isDestructive: true,
        if: this.session.hasPermission('credit_notes', 'delete'),
        choose: () => this.deleteCreditNote(),
      },
    ]);
  }

  private async deleteCreditNote(): Promise<void> {
    // The page is left only if the deletion went through; otherwise the note stays open.
    if (await this.note.delete(this.api.delete(this.id()))) await this.screens.leaveForLists();
  }

  /**
   * Called while the fields are being set up, so it may use only those declared above the tabs.
   */
  private creditedInvoices(): ListTab {
    const list = rowsWithin(this.note, 'applied_credits', {
      key: 'id',
      isCounted: true,
      api: {
        // The list knows only the id of the applied credit, but the server is also told the
        // invoice, which is looked up in the note. The assertions hold as long as the record still
        // has the row that is being deleted.
        delete: (applied) => {
          const credits = this.note.record()!.applied_credits!;
          const { invoice_id } = credits.find(({ id }) => sameId(id, applied))!;
          return this.api.deleteCreditedInvoice(applied, this.id(), invoice_id);
        },
      },
    });
    // The card gets the signal of the note, not its present value, and so sees later changes.
    return {
      value: 'payments',
      label: 'invoices_credited',
      list,
      card: CreditedInvoiceCard,
      settings: { note: this.note.record },
      // The rows are part of the note, so loading them means loading the note.
      source: () => this.note.load(),
      end: () => this.note.load(),
      isPlain: true,
    };
  }

  private refunds(): ListTab {
    return {
      value: 'refunds',
      label: 'refunds',
      list: rowsWithin(this.note, 'refunds', {
        key: 'id',
        isCounted: true,
        api: { delete: (refund) => this.api.deleteRefund(refund, this.id()) },
      }),
      card: RefundCard,
      settings: {
        note: this.note.record,
        // Passes the row on, which makes addEditRefund() correct it; the menu calls it without one
        // for a new refund.
        change: (refund: Refund) => void this.addEditRefund(refund),
      },
      source: () => this.note.load(),
      end: () => this.note.load(),
      isPlain: true,
    };
  }
}
