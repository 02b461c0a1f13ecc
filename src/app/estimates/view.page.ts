/*
 * Shows one estimate with its tabs, and offers what can be done with it: edit, mark, copy, bill,
 * or make a project of it. `OpenedRecord` holds the estimate, and the status, buttons and menus
 * are derived from what it holds. The two conversions read the estimate anew before they go on,
 * since the one on the screen may be out of date. After billing, the held record is changed in
 * place, so the buttons follow without another read.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { AuthenticationService } from '../core/authentication.service';
import { sendAppEvent } from '../core/events';
import { DateTimePipe } from '../core/formats/pipes';
import { SettingsHelper } from '../core/settings-helper';
import { type TextKey, TextPipe } from '../core/texts';
import type { Id } from '../core/values';
import { INVOICE } from '../invoices/invoice-kind';
import { PROJECT } from '../projects/project-kind';
import { ActivityTab } from '../records/activity/activity-tab';
import { Attachments } from '../records/attachments/attachments';
import { CustomFacts } from '../records/custom-fields/custom-facts';
import { Fact } from '../records/view/fact';
import { Menus } from '../records/menus';
import { notesOf } from '../records/notes/notes-tab';
import { OpenedRecord } from '../records/view/opened-record';
import { Plate, type PlateButton } from '../records/view/plate';
import { RecordScreen, type RecordTab, TabContent } from '../records/view/record-screen';
import { remindersOf } from '../records/reminders/reminders-tab';
import { Screens } from '../records/screens';
import { Tags } from '../records/view/tags';
import { DocumentNotes } from '../sales/document-notes';
import { DocumentRecord } from '../sales/document-record';
import { DocumentTotals } from '../sales/document-totals';
import { LinesTable } from '../sales/lines-table';
import { tasksOf } from '../tasks/tasks-tab';
import { type Estimate, isInvoiced } from './estimate';
import { EstimateApiService } from './estimate-api.service';
import { ESTIMATE } from './estimate-kind';
import {
  EstimateStatuses,
  STATUS_ACCEPTED,
  STATUS_DECLINED,
  STATUS_DRAFT,
  STATUS_EXPIRED,
  STATUS_SENT,
} from './estimate-statuses';

/**
 * The menu offers these in this order, which isn't that of their ids. They are numbers, so a
 * status from the server has to go through `Number` before it is compared.
 */
const MARKS: [status: number, label: TextKey][] = [
  [STATUS_DRAFT, 'mark_as_draft'],
  [STATUS_SENT, 'mark_as_sent'],
  [STATUS_EXPIRED, 'mark_as_expired'],
  [STATUS_DECLINED, 'mark_as_declined'],
  [STATUS_ACCEPTED, 'mark_as_accepted'],
];

/** The first version of the CRM that makes projects of estimates. */
const MAKES_PROJECTS = 291;

/**
 * Tells "no project" from "not known": 0 or "0" gives true, while a missing or null `project_id`
 * gives false, as does 8. Conversion to a project is thus only offered where the server has said
 * that there is none.
 */
const belongsToNoProject = ({ project_id = null }: Estimate): boolean =>
  project_id !== null && Number(project_id) === 0;

@Component({
  selector: 'app-view',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    ActivityTab,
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
    Tags,
    TextPipe,
  ],
  templateUrl: './view.page.html',
})
export class ViewPage {
  private readonly api = inject(EstimateApiService);
  private readonly session = inject(AuthenticationService);
  private readonly settings = inject(SettingsHelper);
  private readonly menus = inject(Menus);

  readonly id = input.required<Id>();
  readonly record = input<Estimate>();

  protected readonly screens = new Screens(ESTIMATE);
  private readonly invoiceScreens = new Screens(INVOICE);
  private readonly projectScreens = new Screens(PROJECT);
  /**
   * `document` below is built from this, the service and `screens`, so those fields have to stay
   * above it.
   */
  protected readonly estimate = new OpenedRecord(ESTIMATE, this.api, this, [
    'hash',
    'items',
    'client',
    'attachments',
  ]);
  protected readonly document = new DocumentRecord(ESTIMATE, this.api, this.estimate, this.screens);
  /**
   * An arrow function, so that it can be handed on without losing `this`, and the id is read only
   * when the activity is asked for.
   */
  protected readonly readActivity = () => this.api.getActivity(this.id());

  /**
   * The tasks tab gets functions rather than values: the required `id` can't be read during
   * construction, and the estimate's number is only known once it has been loaded.
   */
  protected readonly tabs: RecordTab[] = [
    { value: 'estimate', label: 'estimate' },
    tasksOf(
      () => ({ rel_type: 'estimate', rel_id: this.id() }),
      () => this.estimate.record()?.estimate_number,
    ),
    { value: 'activity_log', label: 'estimate_view_activity_tooltip' },
    remindersOf(this.estimate, 'estimate', { label: 'estimate_reminders' }),
    notesOf(this.estimate, 'estimate'),
  ];

  /**
   * Stays undefined until there is an estimate to look up.
   */
  protected readonly status = computed(() => {
    const estimate = this.estimate.record();
    return estimate && EstimateStatuses.get_status_by_id(estimate.status);
  });

  /**
   * `isBilled` and `mayBill` are never both true, so at most one of the last two buttons is there.
   * With one of them the widths are 7, the 5 given to the PDF button, 5 and 7, which makes 24;
   * with neither, "more" grows to 12 and the sum is 24 again. Before the estimate has arrived it
   * counts as not billed, so whoever may create invoices sees the create button, but disabled.
   */
  protected readonly buttons = computed<PlateButton[]>(() => {
    const estimate = this.estimate.record();
    const isBilled = !!estimate && isInvoiced(estimate);
    const mayBill = !isBilled && this.session.hasPermission('invoices', 'create');
    return [
      {
        label: 'edit_estimate_tooltip',
        rank: 'edit',
        width: 7,
        choose: () => this.screens.giveWayToEditor(this.id()),
      },
      this.document.pdfButton(5),
      {
        label: 'more',
        opensMenu: true,
        width: isBilled || mayBill ? 5 : 12,
        choose: () => this.openMore(),
      },
      {
        label: estimate?.invoice_number ? undefined : 'invoice',
        text: estimate?.invoice_number,
        width: 7,
        if: isBilled,
        // The assertions hold because `isBilled` needs both a loaded estimate and an invoice id
        // other than 0.
        choose: () => this.invoiceScreens.open(estimate!.invoiceid!),
      },
      {
        label: '_create',
        rank: 'main',
        opensMenu: true,
        width: 7,
        if: mayBill,
        isDisabled: !estimate,
        choose: () => this.openConvertTo(),
      },
    ];
  });

  private openConvertTo(): void {
    void this.menus.open([
      { label: 'create_invoice_and_save_as_draft', choose: () => this.convertToInvoice(true) },
      { label: 'create_invoice', choose: () => this.convertToInvoice(false) },
    ]);
  }

  /**
   * Somebody else may have billed the estimate while the menu was open, so the latest state
   * decides. Without this second check, one estimate could be billed twice. It also stops when no
   * estimate comes back.
   */
  private async convertToInvoice(isDraft: boolean): Promise<void> {
    const estimate = await this.estimate.latest();
    if (!estimate || isInvoiced(estimate)) return;
    // The callback takes the id of the new invoice from the answer. With an `insert_id` of 57,
    // `invoiceid` becomes 57, `isInvoiced` turns true, and the invoice button takes the place of
    // the create button. A number isn't filled in here, so that button carries the general label
    // until the record has one. The record changes before the invoice editor opens.
    await this.estimate.act(this.api.toInvoice(this.id(), isDraft), true, ({ insert_id }) => {
      // Where it could not be read anew, it would be offered for billing once more.
      this.estimate.record.update((estimate) => estimate && { ...estimate, invoiceid: insert_id });
      sendAppEvent('admin:invoice_created');
      return this.invoiceScreens.edit(insert_id!);
    });
  }

  /**
   * Does nothing until the estimate is there, as the conditions of the entries depend on it.
   */
  private openMore(): void {
    const estimate = this.estimate.record();
    if (!estimate) return;
    // An estimate with an invoice can't be marked any more. Otherwise the status it already has is
    // the one left out: for "2", `mark_as_sent` is missing and the other four are offered.
    const mayMark = !isInvoiced(estimate) && this.session.hasPermission('estimates', 'edit');
    void this.menus.open([
      { label: 'view_estimate', choose: () => this.document.showAsCustomer() },
      { label: 'attach_file', choose: () => this.document.attachFiles() },
      {
        label: 'estimate_convert_to_project',
        if:
          this.settings.reaches(MAKES_PROJECTS) &&
          this.session.hasPermission('projects', 'create') &&
          belongsToNoProject(estimate),
        choose: () => this.convertToProject(),
      },
      {
        label: 'copy_estimate',
        if: this.session.hasPermission('estimates', 'create'),
        choose: () => this.document.copy(),
      },
      ...MARKS.map(([status, label]) => ({
        label,
        if: mayMark && Number(estimate.status) !== status,
        choose: () => this.estimate.act(this.api.markAs(status, this.id())),
      })),
    ]);
  }

  /** Its lines become the tasks of the new project. */
  private async convertToProject(): Promise<void> {
    // The same second look as before billing: a project may have been given to the estimate since
    // the menu was opened.
    const estimate = await this.estimate.latest();
    if (!estimate || !belongsToNoProject(estimate)) return;
    // The estimate goes along to the project editor. Only a truthy result brings the saved state
    // onto the screen; if the editor is left without one, nothing changes here.
    if (await this.projectScreens.create({ estimate })) await this.estimate.showSaved();
  }
}
