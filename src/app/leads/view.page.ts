/*
 * One lead's screen, with its tabs, buttons, menu and attachments. The lead lives in an
 * OpenedRecord, and country, mark, colleague and buttons are computed from it, so they follow
 * whenever it changes. Which tabs there are comes from LeadTabsService; this page adds the lists
 * for those it knows. Changes go through the OpenedRecord or, for activities and conversion,
 * through a sheet whose result decides whether anything is shown anew.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input, signal } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { of, startWith, switchMap, tap } from 'rxjs';
import { AuthenticationService } from '../core/authentication.service';
import { CurrencyPipe } from '../core/formats/pipes';
import { relativeTime } from '../core/formats/relative-time';
import { TextPipe } from '../core/texts';
import { type Id, isOn } from '../core/values';
import { CUSTOMER } from '../customers/customer-kind';
import { PROPOSAL } from '../proposals/proposal-kind';
import { proposalsOf } from '../proposals/proposals-tab';
import { ActivityTab } from '../records/activity/activity-tab';
import { AddButton } from '../records/list/add-button';
import { untilAnswered } from '../records/api/answers';
import { Attachments } from '../records/attachments/attachments';
import { DropZone } from '../records/attachments/drop-zone';
import { followedBy } from '../records/attachments/followed';
import { CountryApiService, countryName } from '../records/api/country-api.service';
import { CustomFacts } from '../records/custom-fields/custom-facts';
import { Fact } from '../records/view/fact';
import type { ListTab } from '../records/view/list-tab';
import { Menus } from '../records/menus';
import { notesOf } from '../records/notes/notes-tab';
import { OpenedRecord } from '../records/view/opened-record';
import { Overlays } from '../records/overlays';
import { Plate, type PlateButton } from '../records/view/plate';
import { RecordScreen, type RecordTab, TabContent } from '../records/view/record-screen';
import { remindersOf } from '../records/reminders/reminders-tab';
import { tryAgain } from '../records/api/requests';
import { Screens } from '../records/screens';
import { StatusPill } from '../records/pieces/status-pill';
import { DANGER, type Status, WARNING } from '../records/pieces/statuses';
import { Tags } from '../records/view/tags';
import type { StaffMember } from '../staffs/staff';
import { StaffApiService } from '../staffs/staff-api.service';
import { tasksOf } from '../tasks/tasks-tab';
import type { Lead } from './lead';
import { LeadApiService } from './lead-api.service';
import { LEAD } from './lead-kind';
import { LeadTabsService } from './lead-tabs.service';

const JUNK: Status = { id: 'junk', name: 'lead_junk', color: WARNING };
const LOST: Status = { id: 'lost', name: 'lead_lost', color: DANGER };

@Component({
  selector: 'app-view',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    ActivityTab,
    AddButton,
    Attachments,
    CurrencyPipe,
    CustomFacts,
    DropZone,
    Fact,
    Plate,
    RecordScreen,
    StatusPill,
    TabContent,
    Tags,
    TextPipe,
  ],
  host: { '(ionViewWillEnter)': 'followColleagues()' },
  templateUrl: './view.page.html',
  styles: `
    .head {
      margin-bottom: var(--gap-3);
    }
    .head h2 {
      margin: 0;
      font-size: 1.375rem;
      line-height: 1.75rem;
      font-weight: 700;
    }
    .head app-status-pill {
      flex: none;
    }
    app-add-button {
      position: fixed;
    }
  `,
})
export class ViewPage {
  private readonly api = inject(LeadApiService);
  private readonly session = inject(AuthenticationService);
  private readonly menus = inject(Menus);
  private readonly overlays = inject(Overlays);

  readonly id = input.required<Id>();
  /**
   * May be missing. The id alone is enough to open the page.
   */
  readonly record = input<Lead>();

  protected readonly screens = new Screens(LEAD);
  private readonly customerScreens = new Screens(CUSTOMER);
  private readonly proposalScreens = new Screens(PROPOSAL);
  /**
   * Gets the page itself, with its id and record inputs. It has to stand above the fields that use
   * it while they are initialised, such as the reminders, the notes and the colleague.
   */
  protected readonly lead = new OpenedRecord(LEAD, this.api, this, [
    'clientid',
    'customfields',
    'attachments',
  ]);

  /** The tabs that are lists; the others stand in the screen's tags, or are drawn by who registered them. */
  private readonly lists: readonly ListTab[] = [
    proposalsOf(() => ({ rel_type: 'lead', rel_id: this.id() }), {
      add: {
        label: 'new_proposal',
        feature: 'proposals',
        open: (list) => this.proposalScreens.create({ lead: this.lead.recentOrShown(list) }),
      },
    }),
    tasksOf(
      () => ({ rel_type: 'lead', rel_id: this.id() }),
      () => {
        // Needs a lead that has been read: without one, this line throws. The result is the name
        // followed by the email, or the name alone when there is no email.
        const { name, email } = this.lead.record()!;
        return email ? `${name} - ${email}` : name;
      },
    ),
    remindersOf(this.lead, 'lead'),
    notesOf(this.lead, 'lead'),
  ];
  private readonly registered = inject(LeadTabsService).getTabs;
  /**
   * Matches each registered tab with a list by its id. Where there is none, the spread of
   * undefined adds nothing. What was registered comes after the list's own values and wins, and a
   * tab's own inputs come after leadId, so they could replace it.
   */
  protected readonly tabs = computed<RecordTab[]>(() =>
    this.registered().map(({ id, label, component, inputs }) => ({
      ...this.lists.find(({ value }) => value === id),
      value: id,
      label,
      component,
      inputs: { leadId: String(this.id()), ...inputs },
    })),
  );

  private readonly countries = inject(CountryApiService).getCountriesData();
  protected readonly country = computed(() =>
    countryName(this.countries(), this.lead.record()?.country),
  );
  protected readonly staff = this.assignedStaff();
  /**
   * Before the lead is there, the empty object stands in for it, so neither flag is on and there
   * is no mark.
   */
  protected readonly mark = computed(() => {
    const { junk, lost } = this.lead.record() ?? {};
    if (isOn(junk)) return JUNK;
    return isOn(lost) ? LOST : undefined;
  });
  protected readonly sinceThen = (date: string | null | undefined) => relativeTime(date ?? '');

  /** Known before the lead is read anew, which may fail: nobody is to make a second customer then. */
  private readonly isConverted = signal(false);
  /**
   * A missing clientid becomes null as well, so the checks below have to ask for null only.
   */
  private readonly clientid = computed(() => this.lead.record()?.clientid ?? null);
  /**
   * The widths fill rows of 12. Beside one of the two main buttons, the edit button takes 5 and
   * the other 7; alone, it takes all 12. That also happens right after a conversion, while the
   * lead still has no clientid but isConverted is set.
   */
  protected readonly buttons = computed<PlateButton[]>(() => {
    const lead = this.lead.record();
    const clientid = this.clientid();
    const mayConvert = !!lead && clientid === null && !this.isConverted();
    return [
      {
        label: 'edit_lead',
        rank: 'edit',
        width: mayConvert || clientid !== null ? 5 : 12,
        choose: () => this.screens.giveWayToEditor(this.id()),
      },
      {
        label: 'lead_convert_to_client',
        rank: 'main',
        width: 7,
        if: mayConvert,
        choose: () => this.convertToCustomer(),
      },
      {
        label: 'view_customer',
        rank: 'main',
        width: 7,
        if: clientid !== null,
        // The button is there only with a clientid, which is what the exclamation mark relies on.
        choose: () => this.customerScreens.open(clientid!),
      },
      { label: 'more', opensMenu: true, width: 12, choose: () => this.openMore() },
    ];
  });

  protected readonly files = signal<readonly File[]>([]);
  /**
   * Remembers the File objects, not their names. The same file picked again is a new object and is
   * sent again. Being weak, the set doesn't keep files in memory once they are gone from the list.
   */
  private readonly sent = new WeakSet<File>();
  /**
   * Without the permission, delete is undefined, so there is no call to offer.
   */
  protected readonly fileCalls = computed(() =>
    followedBy(this.lead, {
      folder: 'lead_attachment',
      key: 'id',
      delete: this.session.hasPermission('attachments', 'delete')
        ? ({ id }) => this.api.deleteAttachment(id)
        : undefined,
    }),
  );
  protected readonly readActivity = () => this.api.getLeadActivity(this.id());

  /** Whoever comes back from another page finds in the tabs what was added meanwhile. */
  protected followColleagues(): void {
    // Lists that nobody has opened yet are passed over. Each of the others is read by itself,
    // without waiting for the rest, so a slow one holds up none of them.
    for (const { list } of this.lists) if (list.isRead()) void tryAgain(() => list.readAnew());
  }

  /**
   * Each file is sent once. One that got no answer may have arrived, so it doesn't go along with the next ones, and
   * stays in sight for whoever wants to pick it again.
   */
  protected async upload(): Promise<void> {
    // The files are marked before the request starts. If A and B are on their way and C is picked,
    // the next call takes only C.
    const files = this.files().filter((file) => !this.sent.has(file));
    for (const file of files) this.sent.add(file);
    // Removes just the files of this request, so those picked meanwhile stay. It runs when an
    // answer comes; after an error the files remain in the list, though marked as sent.
    const clear = () => this.files.update((held) => held.filter((file) => !files.includes(file)));
    const request = this.api.storeAttachments(this.id(), files).pipe(tap(clear));
    await this.lead.actBeside(request, true);
  }

  protected async addActivity(log: ActivityTab): Promise<void> {
    const isAdded = await this.overlays.sheet<true>(
      () => import('./create-activity.page').then((m) => m.CreateActivityPage),
      { lead_id: this.id() },
    );
    // Closed without saving, the sheet gives nothing and the log is left as it is.
    if (isAdded) await log.showSaved();
  }

  private async convertToCustomer(): Promise<void> {
    // Waits for the latest lead first, and only then looks at clientid, as a colleague may have
    // converted the lead meanwhile. Without a lead there is nothing to fill the sheet with, so it
    // doesn't open.
    const lead = await this.lead.latest();
    if (!lead || this.clientid() !== null) return;
    const isConverted = await this.overlays.full<true>(
      () => import('./convert-to-customer.page').then((m) => m.ConvertToCustomerPage),
      { leadid: this.id(), lead },
    );
    if (!isConverted) return;
    // Has to come before the wait below, so that the button is gone while the lead is still being
    // read.
    this.isConverted.set(true);
    await this.lead.showSaved();
  }

  private openMore(): void {
    const lead = this.lead.record();
    // The entries depend on the lead's flags, so there is no menu until it has been read.
    if (!lead) return;
    const [isLost, isJunk] = [isOn(lead.lost), isOn(lead.junk)];
    const id = this.id();
    // Only prepares the calls; nothing is sent until an entry is chosen. A status of 1 sets the
    // mark and 0 removes it.
    const mark = (status: 0 | 1) => ({
      lost: () => this.lead.act(this.api.markAsLost(status, id)),
      junk: () => this.lead.act(this.api.markAsJunk(status, id)),
    });
    // A lead with either mark can't be given another: a lost one offers to take that mark off, and
    // only then can it be marked as junk. If both are on, both can be taken off.
    void this.menus.open([
      { label: 'lead_unmark_as_lost', if: isLost, choose: mark(0).lost },
      { label: 'lead_unmark_as_junk', if: isJunk, choose: mark(0).junk },
      { label: 'lead_mark_as_lost', if: !isLost && !isJunk, choose: mark(1).lost },
      { label: 'lead_mark_as_junk', if: !isLost && !isJunk, choose: mark(1).junk },
      {
        label: 'lead_edit_delete_tooltip',
        isDestructive: true,
        choose: () => this.deleteLead(),
      },
    ]);
  }

  private async deleteLead(): Promise<void> {
    // Leaves the page only when the deletion went through; otherwise the lead stays open.
    if (await this.lead.delete(this.api.delete(this.id()))) await this.screens.leaveForLists();
  }

  /**
   * Has to be called while the fields are initialised, because inject, toObservable and toSignal
   * need an injection context.
   */
  private assignedStaff() {
    const api = inject(StaffApiService);
    const answered = untilAnswered<StaffMember>();
    // '3' becomes 3, while null becomes 0 and a missing value NaN. The last two both count as
    // nobody. A computed value tells its readers only about changes, so reading the same lead
    // again doesn't ask for the colleague again.
    const assigned = computed(() => Number(this.lead.record()?.assigned));
    // When the assigned colleague changes, switchMap drops an answer still on its way for the one
    // before. Starting with undefined takes the old name away until the new one is there.
    return toSignal(
      toObservable(assigned).pipe(
        switchMap((staffid) =>
          staffid ? api.get(staffid, true).pipe(answered, startWith(undefined)) : of(undefined),
        ),
      ),
    );
  }
}
