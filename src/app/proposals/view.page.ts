/*
 * Shows one proposal with its tabs, its buttons and the menus behind them. OpenedRecord holds the
 * proposal in a signal, and the status, project name, country and buttons are computed from it, so
 * writing to that signal brings them all up to date. A conversion goes from the button to a menu,
 * then asks for the latest proposal, opens the editor of the new document and writes the new id
 * back into the signal. Once an estimate or an invoice exists, the page offers neither converting
 * nor marking any more.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { tap } from 'rxjs';
import { TavAlertService } from '../core/alert.service';
import { AuthenticationService } from '../core/authentication.service';
import { DateTimePipe } from '../core/formats/pipes';
import { type TextKey, TextPipe, Texts } from '../core/texts';
import { TavToastService } from '../core/toast.service';
import { type Id, sameId } from '../core/values';
import { ESTIMATE } from '../estimates/estimate-kind';
import { INVOICE } from '../invoices/invoice-kind';
import { Attachments } from '../records/attachments/attachments';
import { commentsOf } from '../records/comments/comments-tab';
import { CountryApiService, countryName } from '../records/api/country-api.service';
import { CustomFacts } from '../records/custom-fields/custom-facts';
import { omit } from '../records/api/encoding';
import { Fact } from '../records/view/fact';
import { Menus } from '../records/menus';
import { notesOf } from '../records/notes/notes-tab';
import { OpenedRecord } from '../records/view/opened-record';
import { Plate, type PlateButton } from '../records/view/plate';
import { RecordScreen, type RecordTab, TabContent } from '../records/view/record-screen';
import type { ApiResult } from '../records/api/record-api.service';
import { remindersOf } from '../records/reminders/reminders-tab';
import { isAccepted } from '../records/api/requests';
import { Screens } from '../records/screens';
import { Tags } from '../records/view/tags';
import { templatesOf } from '../records/templates/templates-tab';
import type { DocumentStart } from '../sales/document-editor';
import { DocumentRecord } from '../sales/document-record';
import type { DocumentValues } from '../sales/line';
import { tasksOf } from '../tasks/tasks-tab';
import { isRunning, type Proposal } from './proposal';
import { ProposalApiService } from './proposal-api.service';
import { PROPOSAL } from './proposal-kind';
import {
  ProposalStatuses,
  STATUS_ACCEPTED,
  STATUS_DECLINED,
  STATUS_DRAFT,
  STATUS_OPEN,
  STATUS_REVISED,
  STATUS_SENT,
} from './proposal-statuses';

/**
 * The order here is the order of the entries in the menu.
 */
const MARKS: [status: number, label: TextKey][] = [
  [STATUS_DRAFT, 'mark_as_draft'],
  [STATUS_SENT, 'mark_as_sent'],
  [STATUS_OPEN, 'mark_as_open'],
  [STATUS_REVISED, 'mark_as_revised'],
  [STATUS_DECLINED, 'mark_as_declined'],
  [STATUS_ACCEPTED, 'mark_as_accepted'],
];

/** What a proposal can become. */
const OUTCOMES = ['estimate', 'invoice'] as const;
/**
 * Another outcome needs an entry in the outcomes of the page, an id and a formatted id on the
 * proposal, and a permission named by its plural.
 */
type Outcome = (typeof OUTCOMES)[number];

/**
 * Ids may be numbers or texts, so 12 and '12' both count as made, while 0, '0', null and a missing
 * id do not. A proposal that is not there yet has become nothing.
 */
const hasBecome = (proposal: Proposal | undefined, outcome: Outcome): boolean =>
  !!Number(proposal?.[`${outcome}_id`]);

@Component({
  selector: 'app-view',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    Attachments,
    CustomFacts,
    DateTimePipe,
    Fact,
    Plate,
    RecordScreen,
    TabContent,
    Tags,
    TextPipe,
  ],
  templateUrl: './view.page.html',
  styles: `
    .project {
      margin: 0;
      padding: var(--gap-4);
      line-height: 1.375rem;
    }
    strong {
      display: block;
      color: var(--c-primary);
      font-weight: 600;
    }
  `,
})
export class ViewPage {
  private readonly api = inject(ProposalApiService);
  private readonly alerts = inject(TavAlertService);
  private readonly menus = inject(Menus);
  private readonly session = inject(AuthenticationService);
  private readonly texts = inject(Texts);
  private readonly toasts = inject(TavToastService);

  readonly id = input.required<Id>();
  /**
   * May be missing, unlike the id. The methods below read the signal of the opened record instead
   * of this input.
   */
  readonly record = input<Proposal>();

  protected readonly screens = new Screens(PROPOSAL);
  private readonly outcomes = {
    estimate: {
      screens: new Screens(ESTIMATE),
      title: 'proposal_convert_to_estimate',
      refusal: 'convert_lead_to_create_estimate',
      // An arrow function keeps the component as its this, which matters because convertTo takes
      // it out of the object and calls it alone. The id is read at that call.
      convert: (value: DocumentValues) => this.api.convertToEstimate(this.id(), value),
    },
    invoice: {
      screens: new Screens(INVOICE),
      title: 'convert_to_invoice',
      refusal: 'convert_lead_to_create_invoice',
      convert: (value: DocumentValues) => this.api.convertToInvoice(this.id(), value),
    },
  } as const;
  /**
   * Has to stand above document and tabs, which use it in their own initialisers; fields are set
   * from top to bottom.
   */
  protected readonly proposal = new OpenedRecord(PROPOSAL, this.api, this, [
    'hash',
    'items',
    'client',
    'attachments',
  ]);
  protected readonly document = new DocumentRecord(PROPOSAL, this.api, this.proposal, this.screens);

  /**
   * The tasks tab gets functions instead of values, because the id can't be read during
   * initialisation and the proposal's number is known only once the record is there.
   */
  protected readonly tabs: RecordTab[] = [
    { value: 'proposal', label: 'proposal' },
    commentsOf(this.proposal, this.api, {
      idName: 'proposalid',
      feature: 'comments',
      canDelete: () => this.session.hasPermission('comments', 'delete'),
      canEdit: () => this.session.hasPermission('comments', 'edit'),
    }),
    remindersOf(this.proposal, 'proposal'),
    tasksOf(
      () => ({ rel_type: 'proposal', rel_id: this.id(), proposal_id: this.id() }),
      () => this.proposal.record()?.proposal_number,
    ),
    notesOf(this.proposal, 'proposal'),
    templatesOf(this.proposal, 'proposals'),
  ];

  protected readonly status = computed(() => {
    const proposal = this.proposal.record();
    return proposal && ProposalStatuses.get_status_by_id(proposal.status);
  });
  /**
   * Only a customer's proposal shows a project; for a lead this is undefined even if project data
   * came along. The empty object stands in while there is no record.
   */
  protected readonly projectName = computed(() => {
    const { rel_type, project_data } = this.proposal.record() ?? {};
    return rel_type === 'customer' ? project_data?.name : undefined;
  });
  private readonly countries = inject(CountryApiService).getCountriesData();
  /**
   * Depends on both signals, so the name turns up whichever of the countries and the proposal
   * arrives last.
   */
  protected readonly country = computed(() =>
    countryName(this.countries(), this.proposal.record()?.country),
  );

  /**
   * The widths add up to 12: 7 for editing and 5 for the PDF, then 5 for the menu beside a 7, be
   * it the one document made or the convert button. With both documents made, the menu takes 12
   * and they take 6 each. While the proposal is still missing, nothing counts as made, so whoever
   * may create either kind already sees the convert button, but disabled.
   */
  protected readonly buttons = computed<PlateButton[]>(() => {
    const proposal = this.proposal.record();
    const made = OUTCOMES.filter((kind) => hasBecome(proposal, kind));
    const mayConvert = !made.length && OUTCOMES.some((kind) => this.mayCreate(kind));
    return [
      {
        label: 'edit_proposal',
        rank: 'edit',
        width: 7,
        choose: () => this.screens.giveWayToEditor(this.id()),
      },
      this.document.pdfButton(5),
      {
        label: 'more',
        opensMenu: true,
        width: mayConvert || made.length === 1 ? 5 : 12,
        choose: () => this.openMore(),
      },
      ...made.map((kind) => {
        // Null becomes undefined here. With a number the button shows it as plain text; without
        // one it falls back to the label of the kind.
        const number = proposal?.[`formated_${kind}_id`] ?? undefined;
        return {
          label: number ? undefined : kind,
          text: number,
          width: made.length === 1 ? 7 : 6,
          // The assertions hold because a kind gets into made only if the proposal is there and
          // has a nonzero id for it.
          choose: () => this.outcomes[kind].screens.open(proposal![`${kind}_id`]!),
        };
      }),
      {
        label: 'proposal_convert',
        rank: 'main',
        opensMenu: true,
        width: 7,
        if: mayConvert,
        isDisabled: !proposal,
        choose: () => this.openConvertTo(),
      },
    ];
  });

  /**
   * The permissions go by plural names: 'estimate' asks for 'estimates'.
   */
  private mayCreate(kind: Outcome): boolean {
    return this.session.hasPermission(`${kind}s`, 'create');
  }

  /**
   * The button appears if either kind may be created, so each entry checks its own permission
   * again.
   */
  private openConvertTo(): void {
    void this.menus.open(
      OUTCOMES.map((kind) => ({
        label: kind,
        if: this.mayCreate(kind),
        choose: () => this.convertTo(kind),
      })),
    );
  }

  /** The editor of the new document makes it. What became of the proposal shows here, also when it can't be read. */
  private async convertTo(kind: Outcome): Promise<void> {
    const { screens, title, refusal, convert } = this.outcomes[kind];
    const proposal = await this.proposal.latest();
    // Looks at both outcomes again, since the proposal may have been converted after the buttons
    // were computed. One made document of either kind rules out both.
    if (!proposal || OUTCOMES.some((outcome) => hasBecome(proposal, outcome))) return;
    if (proposal.rel_type === 'lead') return this.toasts.show(this.texts.of(refusal), 'danger');
    const take = (answer: ApiResult) => {
      if (!isAccepted(answer)) return;
      // For an estimate with the insert_id 31 this is { estimate_id: 31 }. With it in the record,
      // hasBecome turns true, the convert button goes and one that opens the estimate takes its
      // place.
      const outcome = { [`${kind}_id`]: answer.insert_id };
      this.proposal.record.update((now) => now && { ...now, ...outcome });
    };
    const start: DocumentStart = {
      // Its project stays behind: the new document's is for the user to choose.
      source: omit(proposal, 'project_data'),
      title,
      store: (value) => {
        const removed_items = (proposal.items ?? []).flatMap(({ id }) => id ?? []);
        // tap passes the answer on unchanged, so the editor still gets it after take has noted the
        // new id.
        return convert({ ...value, removed_items }).pipe(tap(take));
      },
    };
    if (await screens.create({ start })) await this.proposal.showSaved();
  }

  private openMore(): void {
    const proposal = this.proposal.record();
    if (!proposal) return;
    const id = this.id();
    // Marking needs the right to edit and ends with the first document made. The entry for the
    // present status is left out as well, compared by sameId because the server may send '4' where
    // the table holds 4.
    const mayMark =
      !OUTCOMES.some((kind) => hasBecome(proposal, kind)) &&
      this.session.hasPermission('proposals', 'edit');
    void this.menus.open([
      { label: 'view_proposal_as_customer', choose: () => this.document.showAsCustomer() },
      {
        label: 'send_expiry_reminder',
        if: isRunning(proposal),
        choose: () => this.proposal.act(this.api.sendExpirationReminder(id), true),
      },
      { label: 'attach_file', choose: () => this.document.attachFiles() },
      {
        label: 'copy',
        if: this.session.hasPermission('proposals', 'create'),
        choose: () => this.document.copy(),
      },
      ...MARKS.map(([status, label]) => ({
        label,
        if: mayMark && !sameId(proposal.status, status),
        choose: () => this.proposal.act(this.api.markAs(status, id)),
      })),
      { label: '_delete', isDestructive: true, choose: () => this.delete() },
    ]);
  }

  /**
   * Sends nothing until the user has confirmed, and leaves the screen only if the deletion worked,
   * so a refused one keeps the proposal open.
   */
  private async delete(): Promise<void> {
    if (!(await this.alerts.deleteAlertMessage())) return;
    if (await this.proposal.delete(this.api.delete(this.id()))) await this.screens.leaveForLists();
  }
}
