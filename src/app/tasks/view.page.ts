/*
 * Shows one task with its tabs, and buttons to time, edit, copy or delete it and to change its
 * status or priority. One `OpenedRecord` holds the task: the computed signals read it, and the
 * tabs for timesheets, comments and reminders are built on it. Changes of status, priority and
 * timer are handed as requests to `task.act`. The timer's request also writes its result into the
 * record once the server has accepted it.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input, signal } from '@angular/core';
import { tap } from 'rxjs';
import { TavAlertService } from '../core/alert.service';
import { AuthenticationService } from '../core/authentication.service';
import { DateTimePipe } from '../core/formats/pipes';
import { TextPipe, Texts } from '../core/texts';
import { type Id, isOn, sameId } from '../core/values';
import { offered } from '../records/api/answers';
import { commentsOf } from '../records/comments/comments-tab';
import { CustomFacts } from '../records/custom-fields/custom-facts';
import { Fact } from '../records/view/fact';
import { Menus } from '../records/menus';
import { OpenedRecord } from '../records/view/opened-record';
import { Overlays, TALL_SHEET } from '../records/overlays';
import { Plate, type PlateButton } from '../records/view/plate';
import { RecordScreen, type RecordTab, TabContent } from '../records/view/record-screen';
import { remindersOf } from '../records/reminders/reminders-tab';
import { isAccepted } from '../records/api/requests';
import { Screens } from '../records/screens';
import { StaffChoices } from '../records/fields/staff-choices.service';
import { Tags } from '../records/view/tags';
import { Checklist } from './checklist';
import type { UnsentTexts } from './checklist-item';
import { type Task, timerOf } from './task';
import { TaskApiService } from './task-api.service';
import { TaskFiles } from './task-files';
import { TASK } from './task-kind';
import { TaskPeople } from './task-people';
import { priorityOf, STATUS_COMPLETE, TASK_PRIORITIES, TaskStatuses } from './task-statuses';
import { timesheetsOf } from './timesheets-tab';

@Component({
  selector: 'app-view',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    Checklist,
    CustomFacts,
    DateTimePipe,
    Fact,
    Plate,
    RecordScreen,
    TabContent,
    Tags,
    TaskFiles,
    TaskPeople,
    TextPipe,
  ],
  templateUrl: './view.page.html',
  styleUrl: './view.page.css',
})
export class ViewPage {
  private readonly api = inject(TaskApiService);
  private readonly session = inject(AuthenticationService);
  private readonly alerts = inject(TavAlertService);
  private readonly menus = inject(Menus);
  private readonly overlays = inject(Overlays);
  private readonly texts = inject(Texts);
  protected readonly isOn = isOn;

  readonly id = input.required<Id>();
  readonly record = input<Task>();

  protected readonly screens = new Screens(TASK);
  /**
   * Stands below `api` and above `tabs`, because fields are set from top to bottom and each needs
   * the one before.
   */
  protected readonly task = new OpenedRecord(TASK, this.api, this, [
    'checklist_items',
    'timesheets',
  ]);
  /**
   * `timesheetsOf` calls `inject`, which works while the page is being built but not later in a
   * handler.
   */
  protected readonly tabs: RecordTab[] = [
    { value: 'task_info', label: 'task_info' },
    timesheetsOf(this.task),
    { value: 'checklist', label: 'task_checklist_items' },
    { value: 'task_files', label: 'media_files' },
    commentsOf(
      this.task,
      this.api,
      {
        idName: 'taskid',
        feature: 'comments',
        // A function, so the permission is looked up when it is asked for and not when the tabs
        // are made.
        canDelete: () => this.session.hasPermission('comments', 'delete'),
        canEdit: () => this.session.hasPermission('comments', 'edit'),
        isPlain: true,
      },
      { label: 'task_view_comments' },
    ),
    remindersOf(this.task, 'task', { label: 'estimate_reminders' }),
  ];

  protected readonly status = computed(() =>
    TaskStatuses.get_status_by_id(this.task.record()?.status),
  );
  protected readonly priority = computed(() => priorityOf(this.task.record()?.priority));
  /** Anything but 0 says so. */
  protected readonly isBilled = computed(() => !!Number(this.task.record()?.billed));

  protected readonly staff = offered(inject(StaffChoices).all());

  protected readonly unsentTexts: UnsentTexts = signal(new Map());

  /**
   * True while a request to start or stop the timer is under way; the timer's button shows it as
   * busy.
   */
  private readonly isTiming = signal(false);
  /** What the time went into, kept from its first letter until the timer is stopped. */
  protected readonly note = signal('');
  protected readonly buttons = computed<PlateButton[]>(() => [
    { label: 'edit_task', rank: 'edit', choose: () => this.screens.giveWayToEditor(this.id()) },
    this.timerButton(),
    { label: 'task_status', opensMenu: true, width: 4, choose: () => this.openUpdateStatus() },
    {
      label: 'task_single_priority',
      opensMenu: true,
      width: 4,
      choose: () => this.openUpdatePriority(),
    },
    { label: 'more', opensMenu: true, width: 4, choose: () => this.openMore() },
  ]);

  private timerButton(): PlateButton {
    const task = this.task.record();
    const timer = timerOf(task);
    // Starting takes somebody who is assigned and a task that isn't complete: with status 5 it is
    // refused even to them.
    const mayTime = isOn(task?.current_user_is_assigned) && !sameId(task?.status, STATUS_COMPLETE);
    return {
      label: timer ? 'task_stop_timer' : 'task_start_timer',
      icon: '/assets/icon/timer.svg',
      rank: 'main',
      color: timer ? 'danger' : mayTime ? 'default' : 'secondary',
      isBusy: this.isTiming(),
      // A timer is stopped by its id, which comes with the task. It runs until then, whoever may start one by now.
      isDisabled: timer ? !timer.id : !mayTime,
      // The `!` relies on `isDisabled` above, which locks the button for a timer without an id.
      choose: () => (timer ? this.showNoteAlert(timer.id!) : this.timerTask()),
    };
  }

  /**
   * Starts a timer when called without arguments, and stops the one whose id is given. The id
   * alone tells the two apart.
   */
  private async timerTask(timer_id: Id = '', note = ''): Promise<void> {
    const request = this.api.timerTask(this.id(), timer_id, note).pipe(
      tap((answer) => {
        if (!isAccepted(answer)) return;
        // Emptied only after the server has accepted, so a stop that was refused keeps its note
        // for the next try.
        this.note.set('');
        // Until the task has been read anew, nobody knows the id of the timer that runs.
        const is_timer_started = !timer_id && {};
        // After a start, `!timer_id` is true and the value becomes `{}`: `timerOf` takes that for
        // a running timer, and the button offers to stop but stays locked for want of an id. After
        // stopping timer 7 the value is false, which means that none runs.
        this.task.record.update((task) => task && { ...task, is_timer_started });
      }),
    );
    this.isTiming.set(true);
    await this.task.act(request);
    this.isTiming.set(false);
  }

  /** A timer stops with a word on what the time went into. */
  private async showNoteAlert(timer_id: Id): Promise<void> {
    // The handler of the save button gives false for an empty note, and an Ionic alert stays open
    // on that.
    const answer = await this.alerts.ask({
      header: this.texts.of('note'),
      backdropDismiss: false,
      inputs: [
        {
          name: 'note',
          type: 'textarea',
          value: this.note(),
          attributes: {
            // Written with each input and not on saving, so a cancelled note is there again when
            // the prompt next opens.
            onInput: ({ target }: Event) => this.note.set((target as HTMLTextAreaElement).value),
          },
          placeholder: this.texts.of('timer_note_placeholder'),
        },
      ],
      buttons: [
        { text: this.texts.of('cancel'), role: 'cancel' },
        { text: this.texts.of('save'), role: 'save', handler: ({ note }) => !!note },
      ],
    });
    // Any other way out of the prompt leaves the timer running.
    if (answer?.role === 'save') await this.timerTask(timer_id, this.note());
  }

  private openUpdateStatus(): void {
    // The status that the task has already is left out of the menu.
    const others = TaskStatuses.get_statuses().filter(({ id }) => id !== this.status().id);
    void this.menus.open(
      others.map(({ id, name }) => ({
        text: `${this.texts.of('mark_as')} ${this.texts.of(name)}`,
        choose: () => this.task.act(this.api.markAsStatus(id, this.id())),
      })),
    );
  }

  private openUpdatePriority(): void {
    // `priorityOf` turns a '2' from the server into the list's own entry with the number 2, so the
    // strict comparison holds. An unknown priority has the id 0, and all four are offered.
    const others = TASK_PRIORITIES.filter(({ id }) => id !== this.priority().id);
    void this.menus.open(
      others.map(({ id, name }) => ({
        label: name,
        choose: () => this.task.act(this.api.markAsPriority(id, this.id())),
      })),
    );
  }

  private openMore(): void {
    void this.menus.open([
      { label: 'copy_task', choose: () => this.openCopyModal() },
      { label: 'delete_task', isDestructive: true, choose: () => this.deleteTask() },
    ]);
  }

  private async openCopyModal(): Promise<void> {
    // The page for copying is loaded only when it is asked for. Without an id from its sheet, this
    // task stays open.
    const id = await this.overlays.sheet<Id>(
      () => import('./copy-task.page').then((m) => m.CopyTaskPage),
      { task_id: this.id() },
      TALL_SHEET,
    );
    if (id) await this.screens.open(id);
  }

  private async deleteTask(): Promise<void> {
    // The screen is left only if the deletion succeeded; otherwise the task stays in view.
    if (await this.task.delete(this.api.delete(this.id()))) await this.screens.leaveForLists();
  }
}
