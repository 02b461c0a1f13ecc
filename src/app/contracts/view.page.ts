/*
 * Shows one contract with its tabs, and buttons to edit it, get its PDF or open a menu of further
 * actions. The opened contract is held by one `OpenedRecord`, shared by the comments, notes and
 * templates tabs, the menu and the actions. Signature changes, copying and deleting pass their
 * request to that object, while `Screens` does the moving to an editor or back to the lists. The
 * user's permissions and the contract's two signing flags decide what the menu offers.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { TavAlertService } from '../core/alert.service';
import { AuthenticationService } from '../core/authentication.service';
import { CurrencyPipe, DateTimePipe } from '../core/formats/pipes';
import { WrittenPipe } from '../core/markup';
import { TextPipe } from '../core/texts';
import { type Id, isOn } from '../core/values';
import { FilesTab } from '../records/attachments/files-tab';
import { commentsOf } from '../records/comments/comments-tab';
import { CustomFacts } from '../records/custom-fields/custom-facts';
import { CustomerPage } from '../records/view/customer-page';
import { Fact } from '../records/view/fact';
import { Menus } from '../records/menus';
import { notesOf } from '../records/notes/notes-tab';
import { OpenedRecord } from '../records/view/opened-record';
import { Pdf } from '../records/view/pdf';
import { Plate, type PlateButton } from '../records/view/plate';
import { RecordScreen, type RecordTab, TabContent } from '../records/view/record-screen';
import { Screens } from '../records/screens';
import { StatusPill } from '../records/pieces/status-pill';
import { templatesOf } from '../records/templates/templates-tab';
import { tasksOf } from '../tasks/tasks-tab';
import type { Contract } from './contract';
import { ContractApiService } from './contract-api.service';
import { CONTRACT } from './contract-kind';
import { contractStatus } from './contract-statuses';

@Component({
  selector: 'app-view',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    CurrencyPipe,
    CustomFacts,
    DateTimePipe,
    Fact,
    FilesTab,
    Plate,
    RecordScreen,
    StatusPill,
    TabContent,
    TextPipe,
    WrittenPipe,
  ],
  templateUrl: './view.page.html',
  styles: `
    .status {
      align-items: center;
    }
    .description {
      padding: var(--gap-4);
    }
    .plain {
      white-space: pre-line;
    }
  `,
})
export class ViewPage {
  protected readonly api = inject(ContractApiService);
  private readonly alerts = inject(TavAlertService);
  private readonly customerPage = inject(CustomerPage);
  private readonly menus = inject(Menus);
  private readonly pdf = inject(Pdf);
  private readonly session = inject(AuthenticationService);

  readonly id = input.required<Id>();
  readonly record = input<Contract>();

  protected readonly screens = new Screens(CONTRACT);
  /**
   * Comes after `api` and before `tabs`, since fields are set up in order and the tabs take this
   * object at once. It gets the component itself, because `id` has no value yet at this point.
   */
  protected readonly contract = new OpenedRecord(CONTRACT, this.api, this, ['hash']);
  /**
   * Whatever depends on the contract is passed as a function: the required `id` throws if it is
   * read while the fields are being set up.
   */
  protected readonly tabs: RecordTab[] = [
    { value: 'contract', label: 'contract' },
    { value: 'files', label: 'contract_attachments' },
    commentsOf(
      this.contract,
      this.api,
      {
        idName: 'contract_id',
        feature: 'comments',
        // Asked anew at each call, so the answer follows the session's present permissions.
        canDelete: () => this.session.hasPermission('comments', 'delete'),
        canEdit: () => this.session.hasPermission('comments', 'edit'),
      },
      { label: 'contract_comments' },
    ),
    tasksOf(
      () => ({ rel_type: 'contracts', rel_id: this.id(), contract_id: this.id() }),
      () => this.contract.record()?.contract_number,
    ),
    notesOf(this.contract, 'contracts'),
    templatesOf(this.contract, 'contracts', (id) => this.api.deleteTemplate(id)),
  ];

  protected readonly statusOf = contractStatus;
  /** What was written in this app is plain text, whose lines would run together as markup. */
  protected readonly hasMarkup = (text: string) => /<[a-z]/i.test(text);
  /**
   * A contract that has not arrived and one without a type both give undefined.
   */
  protected readonly type = computed(
    () => (this.contract.record()?.contract_type || undefined)?.name,
  );

  protected readonly buttons: PlateButton[] = [
    {
      label: 'edit_contract',
      rank: 'edit',
      width: 7,
      choose: () => this.screens.giveWayToEditor(this.id()),
    },
    {
      text: 'PDF',
      icon: '/assets/icon/pdf.svg',
      opensMenu: true,
      width: 5,
      // The request is made when the button is chosen, so the current id goes into both the call
      // and the file name: 12 gives `contract_12.pdf`.
      choose: () => this.pdf.offer(this.api.getPDF(this.id()), `contract_${this.id()}.pdf`),
    },
    { label: 'more', opensMenu: true, width: 12, choose: () => this.openMore() },
  ];

  private openMore(): void {
    // As long as no contract is there, the button does nothing. Otherwise the menu is built from
    // the contract as it is now, and built again each time it is opened.
    const contract = this.contract.record();
    if (!contract) return;
    const id = this.id();
    const mayEdit = this.session.hasPermission('contracts', 'edit');
    // At most one of the three signature items shows. With neither flag on it is marking, with
    // only the mark on it is unmarking, with only the signature on it is clearing. With both on,
    // or without the right to edit, there is none.
    const [isMarked, isSigned] = [isOn(contract.marked_as_signed), isOn(contract.signed)];
    void this.menus.open([
      {
        label: 'view_contract',
        if: !!contract.hash,
        // The `!` relies on the condition above, which offers this item only if there is a hash.
        choose: () => this.customerPage.open('contract', id, contract.hash!),
      },
      {
        label: 'mark_as_signed',
        if: mayEdit && !isMarked && !isSigned,
        choose: () => this.contract.act(this.api.markAsSigned(id)),
      },
      {
        label: 'unmark_as_signed',
        if: mayEdit && isMarked && !isSigned,
        choose: () => this.contract.act(this.api.unMarkAsSigned(id)),
      },
      {
        label: 'clear_signature',
        if: mayEdit && !isMarked && isSigned,
        choose: () => this.contract.act(this.api.clearSignature(id)),
      },
      {
        label: 'copy',
        if: this.session.hasPermission('contracts', 'create'),
        choose: () => this.copyContract(),
      },
      { label: '_delete', isDestructive: true, choose: () => this.deleteContract() },
    ]);
  }

  /** The copy opens in its editor. */
  private async copyContract(): Promise<void> {
    // The answer's `insert_id` is the id of the copy, so the editor opens on the copy and not on
    // the contract shown here.
    await this.contract.act(this.api.copy(this.id()), true, ({ insert_id }) =>
      this.screens.giveWayToEditor(insert_id!),
    );
  }

  private async deleteContract(): Promise<void> {
    // Nothing is sent before the user has agreed; a refusal ends it here.
    if (!(await this.alerts.deleteAlertMessage())) return;
    // The page is left only if the deletion reports success. Otherwise the user stays with the
    // contract.
    if (await this.contract.delete(this.api.delete(this.id()))) await this.screens.leaveForLists();
  }
}
