/*
 * Shows a single project with its tabs, figures, notes and the actions on it. The id and, if there
 * is one, a record already at hand come in as inputs; `project` holds the record that the computed
 * values, the notes and several tabs read. Each tab is built once with the page, and the settings
 * of the project decide which are shown and in what order. Actions go through `project`, and
 * events about tasks and expenses make it read the record again. The hours are read separately
 * when the page starts.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { filter } from 'rxjs';
import { SharedService } from '../core/events';
import { wallTimeOf, writeDate } from '../core/formats/php-date';
import { CurrencyPipe, DateTimePipe } from '../core/formats/pipes';
import { relativeTime } from '../core/formats/relative-time';
import { AuthenticationService } from '../core/authentication.service';
import { WrittenPipe } from '../core/markup';
import { TextPipe, Texts } from '../core/texts';
import { type Id, sameId } from '../core/values';
import { creditNotesOf } from '../credit_notes/credit-notes-tab';
import { estimatesOf } from '../estimates/estimates-tab';
import { EXPENSE } from '../expenses/expense-kind';
import { expensesOf } from '../expenses/expenses-tab';
import { invoicesOf } from '../invoices/invoices-tab';
import { proposalsOf } from '../proposals/proposals-tab';
import { ActivityTab } from '../records/activity/activity-tab';
import { tryAgain } from '../records/api/requests';
import { FilesTab } from '../records/attachments/files-tab';
import { CustomFacts } from '../records/custom-fields/custom-facts';
import { Fact } from '../records/view/fact';
import type { Chosen } from '../records/fields/choice';
import { Menus } from '../records/menus';
import { OpenedRecord } from '../records/view/opened-record';
import { Overlays } from '../records/overlays';
import { Plate, type PlateButton } from '../records/view/plate';
import { RecordChoices } from '../records/fields/record-choices';
import { RecordScreen, type RecordTab, TabContent } from '../records/view/record-screen';
import { Screens } from '../records/screens';
import { StaffApiService } from '../staffs/staff-api.service';
import { subscriptionsOf } from '../subscriptions/subscriptions-tab';
import { tasksOf } from '../tasks/tasks-tab';
import { ticketsOf } from '../tickets/tickets-tab';
import { FIXED_RATE, PROJECT_HOURS, projectBillingType } from './billing';
import { discussionsOf } from './discussions-tab';
import { LoggedHours, LoggedHoursCard } from './logged-hours';
import { milestonesOf } from './milestones-tab';
import { companyOf, type Project } from './project';
import { ProjectApiService } from './project-api.service';
import { ProjectFigures } from './project-figures';
import { PROJECT } from './project-kind';
import { ProjectNotes, ProjectNotesForm } from './project-notes';
import {
  ProjectStatuses,
  STATUS_CANCELLED,
  STATUS_FINISHED,
  STATUS_IN_PROGRESS,
  STATUS_NOT_STARTED,
  STATUS_ON_HOLD,
} from './project-statuses';
import { tabOf, tabsOffered } from './project-tabs';
import { timesheetsOf } from './timesheets-tab';

/**
 * The order of the menu. Cancelled stands before finished here, unlike in ProjectStatuses, so the
 * two can't be matched by position.
 */
const MARKS = [
  ['mark_as_not_started', STATUS_NOT_STARTED],
  ['mark_as_in_progress', STATUS_IN_PROGRESS],
  ['mark_as_on_hold', STATUS_ON_HOLD],
  ['mark_as_cancelled', STATUS_CANCELLED],
  ['mark_as_finished', STATUS_FINISHED],
] as const;

/** What tells that a record is new, has changed, or gone, which the figures of a project may count. */
const COUNTED: string[] = [
  'admin:get_task',
  'admin:missed_task',
  'admin:deleted_task',
  'admin:get_expense',
  'admin:missed_expense',
  'admin:deleted_expense',
];

@Component({
  selector: 'app-view',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    ActivityTab,
    CurrencyPipe,
    CustomFacts,
    DateTimePipe,
    Fact,
    FilesTab,
    IonButton,
    IonIcon,
    LoggedHoursCard,
    Plate,
    ProjectFigures,
    ProjectNotesForm,
    RecordScreen,
    TabContent,
    TextPipe,
    WrittenPipe,
  ],
  templateUrl: './view.page.html',
  styleUrl: './view.page.css',
})
export class ViewPage {
  /**
   * Class fields are set in the order they are written. `project` below is handed this very
   * instance, so the service and both inputs have to stand above it.
   */
  protected readonly api = inject(ProjectApiService);
  private readonly menus = inject(Menus);
  private readonly overlays = inject(Overlays);
  private readonly session = inject(AuthenticationService);
  private readonly texts = inject(Texts);

  readonly id = input.required<Id>();
  readonly record = input<Project>();

  protected readonly screens = new Screens(PROJECT);
  private readonly expenseScreens = new Screens(EXPENSE);
  /** The rows of a list lack the figures. */
  protected readonly project = new OpenedRecord(PROJECT, this.api, this, ['settings', 'percent']);
  /**
   * Takes the signal and not its value. A required input throws when it is read before Angular has
   * set it, and that is the case while the fields are being initialised.
   */
  protected readonly hours = new LoggedHours(this.id);
  /**
   * Held by the page and not by the tab's component, so an unsaved text is still there when the
   * tab is drawn again.
   */
  protected readonly notes = new ProjectNotes(this.project);
  private readonly staff = new RecordChoices(inject(StaffApiService), {
    value: 'staffid',
    text: 'full_name',
  });

  /** How the server finds the records of a project. */
  private readonly within = () => ({ project_id: this.id() });
  /**
   * The scope and the name are functions for the same reason: neither the id nor the record is
   * there yet. Has to stand above `known`, where the timesheets take over this tab's list.
   */
  private readonly tasks = tasksOf(
    () => ({ rel_type: 'project', rel_id: this.id(), ...this.within() }),
    () => this.nameInFull(),
    tabOf('project_tasks'),
  );
  /**
   * The order here has no effect on the strip, as `tabs` looks each one up by its slug. A slug
   * that is turned on but missing here yields an empty array, which `flatMap` drops. The entries
   * that are only `tabOf` carry no list; their content is up to the template.
   */
  private readonly known: RecordTab[] = [
    tabOf('project_overview'),
    this.tasks,
    timesheetsOf(this.project, this.tasks, tabOf('project_timesheets')),
    milestonesOf(this.project, tabOf('project_milestones')),
    tabOf('project_files'),
    discussionsOf(this.project, tabOf('project_discussions')),
    tabOf('project_gantt'),
    proposalsOf(this.within, tabOf('project_proposals')),
    ticketsOf(this.within, tabOf('project_tickets')),
    invoicesOf(this.within, tabOf('project_invoices')),
    estimatesOf(this.within, { ...tabOf('project_estimates'), canFilter: true }),
    expensesOf(this.within, {
      ...tabOf('project_expenses'),
      add: {
        label: 'new_expense',
        feature: 'expenses',
        // Goes through the screens of expenses and not those of projects, which `screens` stands
        // for.
        open: () => this.expenseScreens.create({}),
      },
    }),
    creditNotesOf(this.within, tabOf('project_credit_notes')),
    subscriptionsOf(this.within, tabOf('project_subscriptions')),
    tabOf('project_notes'),
    tabOf('project_activity'),
  ];
  /** Those that the CRM has turned on for the project. */
  protected readonly tabs = computed(() =>
    tabsOffered(this.project.record() ?? {}).flatMap(
      (slug) => this.known.find(({ value }) => value === slug) ?? [],
    ),
  );

  protected readonly companyOf = companyOf;
  protected readonly billingType = projectBillingType;
  protected readonly status = computed(() => {
    const project = this.project.record();
    return project && ProjectStatuses.get_status_by_id(project.status);
  });
  /** How long ago the deadline of a running project has passed. */
  protected readonly overdue = computed(() => {
    // The empty object lets both values be undefined until the record is there, which ends in no
    // text at all.
    const { status, deadline } = this.project.record() ?? {};
    // Written with the year first and padded parts, dates sort as text, so the comparison below
    // needs no parsing. A deadline that is today doesn't count as passed yet.
    const today = writeDate(wallTimeOf(new Date()), 'Y-m-d');
    if (!sameId(status, STATUS_IN_PROGRESS) || !deadline || deadline >= today) return undefined;
    // English in every language, so it keeps its own direction.
    return `\u2068${relativeTime(deadline)}\u2069`;
  });
  /**
   * Pairs the amount with the label that fits the way of billing, so that both always change
   * together. The `!` relies on `sameId` being false when there is no record and thus no billing
   * type.
   */
  protected readonly rate = computed(() => {
    const project = this.project.record();
    if (sameId(project?.billing_type, FIXED_RATE)) {
      return { label: 'project_total_cost', amount: project!.project_cost } as const;
    }
    if (sameId(project?.billing_type, PROJECT_HOURS)) {
      return { label: 'project_rate_per_hour', amount: project!.project_rate_per_hour } as const;
    }
    // Other ways of billing have no amount on the project itself to show.
    return undefined;
  });

  /**
   * The choices are arrow functions, so the id and the record are read when a button is tapped,
   * not when the page is built.
   */
  protected readonly buttons: PlateButton[] = [
    {
      label: 'edit_project',
      rank: 'edit',
      choose: () => this.screens.giveWayToEditor(this.id()),
    },
    { label: 'new_task', rank: 'main', choose: () => this.addTask() },
    { label: 'status', opensMenu: true, choose: () => this.openUpdateStatus() },
    { label: 'more', opensMenu: true, choose: () => this.openMore() },
  ];

  constructor() {
    // Subscribing in the constructor gives `takeUntilDestroyed` the injection context that it
    // needs to find the page's end. Without it, a page that is gone would go on reading its
    // project.
    inject(SharedService)
      .eventObservable$.pipe(
        filter(({ event }) => COUNTED.includes(event)),
        takeUntilDestroyed(),
      )
      .subscribe(({ event }) => {
        // A function, so that it can be either called or handed over: `admin:get_task` reads the
        // project at once, while `admin:missed_task` leaves the reading to `tryAgain`.
        const showSaved = () => this.project.showSaved();
        // Why a record can't be had was told with it.
        void (event.startsWith('admin:missed_') ? tryAgain(showSaved) : showSaved());
      });
  }

  protected readonly readActivity = () => this.api.getActivity(this.id());
  protected readonly showActivity = (id: Id, status: 0 | 1) =>
    this.api.visibleToCustomerStatus(id, status);

  /**
   * The first moment at which the id can be read, as inputs are set before this hook but after the
   * constructor.
   */
  ngOnInit(): void {
    void this.hours.read();
  }

  /**
   * The sheet is loaded only when it is opened. It starts with nobody chosen, so what comes back
   * are people to add and not the whole team.
   */
  protected async addProjectMember(): Promise<void> {
    const chosen = await this.overlays.full<Chosen>(
      () => import('../records/fields/choices.sheet').then((m) => m.ChoicesSheet),
      {
        title: this.texts.of('add_assignees'),
        choices: this.staff.all,
        chosen: [],
        isMultiple: true,
        foot: 'clear_and_apply',
        lookUp: this.staff.search,
      },
    );
    const members = (chosen?.value ?? []) as Id[];
    // Closing the sheet and applying an empty choice both end here without a request.
    if (members.length) {
      await this.project.act(this.api.addProjectMember(this.id(), members), true);
    }
  }

  /** What a new task calls the project: its name alone wouldn't tell it from others. */
  private nameInFull(): string {
    // Project 7 named Refit without a customer becomes `#7 - Refit - `, since `companyOf` then
    // gives an empty text. Before the record is there the name is empty altogether.
    const project = this.project.record();
    return project ? `#${project.id} - ${project.name} - ${companyOf(project)}` : '';
  }

  /** What is added starts with the project. */
  private addTask(): void {
    // Waits for the record, because without it the new task would get an empty name for its
    // project. The `!` holds as long as `tasksOf` returns a tab that has `add`.
    if (this.project.record()) void this.tasks.add!.open(this.tasks.list);
  }

  private openUpdateStatus(): void {
    const project = this.project.record();
    if (!project) return;
    // Without this right each entry's condition is false. With it, only the present status is held
    // back, so a project on hold is offered the other four.
    const mayEdit = this.session.hasPermission('projects', 'edit');
    void this.menus.open(
      MARKS.map(([label, status]) => ({
        label,
        if: mayEdit && !sameId(project.status, status),
        // `act` gets the request for the status, so the change runs through the opened record like
        // the adding of members does.
        choose: () => this.project.act(this.api.markAs(status, this.id())),
      })),
    );
  }

  private openMore(): void {
    void this.menus.open([
      { label: 'copy_project', choose: () => this.copyProjectModalOpen() },
      { label: '_delete', isDestructive: true, choose: () => this.deleteProject() },
    ]);
  }

  /**
   * Hands the whole record to the page for copying, so it does nothing until there is one.
   */
  private async copyProjectModalOpen(): Promise<void> {
    const project = this.project.record();
    if (!project) return;
    const id = await this.overlays.full<Id>(
      () => import('./copy-project.page').then((m) => m.CopyProjectPage),
      { project },
    );
    // The id given back is opened as the next project. Closed without one, this screen stays.
    if (id) await this.screens.open(id);
  }

  private async deleteProject(): Promise<void> {
    // The way back to the lists is taken only when `delete` reports success; otherwise the project
    // stays open.
    if (await this.project.delete(this.api.deleteProject(this.id())))
      await this.screens.leaveForLists();
  }
}
