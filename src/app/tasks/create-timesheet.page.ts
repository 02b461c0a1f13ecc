/*
 * Books new time on a task, or changes time already booked when `timesheet` is given. It works for
 * a given task or for a project, whose tasks are then read and offered. The chosen task decides
 * which people are offered, on the way from `value` and `tasks` to `staffs`. Time is entered as
 * start and end or as a duration; `isTimeDuration` decides which fields are shown and required and
 * what `save` blanks.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input, signal } from '@angular/core';
import { FormGroup, ReactiveFormsModule, Validators } from '@angular/forms';
import { TextPipe } from '../core/texts';
import { type Id, sameId } from '../core/values';
import { answerTo, Overdue } from '../records/api/answers';
import { toLineBreaks } from '../records/api/encoding';
import { withOwn } from '../records/fields/choice';
import { ChoiceField, choicesFrom } from '../records/fields/choice-field';
import { required, text, valuesIn } from '../records/fields/controls';
import { DateField } from '../records/fields/date-field';
import { fillDates } from '../records/fields/fill-dates';
import { TextField } from '../records/fields/text-field';
import { SheetEditing, SheetEditor } from '../records/editor/sheet-editor';
import type { Task, Timesheet } from './task';
import { TaskApiService } from './task-api.service';

/** Books time that somebody has spent on a task: from when to when, or how much. */
@Component({
  selector: 'app-create-timesheet',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [ChoiceField, DateField, ReactiveFormsModule, SheetEditor, TextField, TextPipe],
  template: `
    <app-sheet-editor
      [formGroup]="form"
      [editing]="editing"
      [isNew]="!timesheet()"
      [hasDates]="true"
      (save)="save()"
    >
      @if (isTimeDuration()) {
        <app-text-field name="timesheet_duration" label="project_timesheet_time_spend" />
      } @else {
        <app-date-field name="start_time" label="project_timesheet_start_time" type="datetime" />
        <app-date-field name="end_time" label="project_timesheet_end_time" type="datetime" />
      }
      @if (!timesheet()) {
        <button type="button" class="link" (click)="changeTimeIntoDuration()">
          {{ 'enter_time_duration_instead' | text }}
        </button>
      }
      @if (project_id()) {
        <app-choice-field
          name="timesheet_task_id"
          label="task"
          [choices]="offeredTasks()"
          (chosen)="taskSelect()"
        />
      }
      <app-choice-field
        name="timesheet_staff_id"
        label="project_timesheet_user"
        [choices]="staffs()"
      />
      <app-text-field name="note" label="note" type="area" />
    </app-sheet-editor>
  `,
  styles: `
    .link {
      align-self: flex-start;
      min-height: 44px;
      padding: 0;
      border: 0;
      background: none;
      font: inherit;
      font-weight: 600;
    }
  `,
})
export class CreateTimesheetPage {
  private readonly api = inject(TaskApiService);
  protected readonly editing = new SheetEditing();

  readonly task = input<Task>();
  /** Of the project on which the time is booked; there the task is chosen. */
  readonly project_id = input<Id>();
  /**
   * Its presence makes this a change of booked time: the switch to a duration isn't shown, and
   * `save` updates instead of storing.
   */
  readonly timesheet = input<Timesheet>();

  /** The fields in the order in which the server reads them. */
  protected readonly form = new FormGroup({
    timesheet_duration: text(),
    start_time: required(''),
    end_time: required(''),
    timesheet_staff_id: required<Id>(''),
    timesheet_task_id: required<Id>(''),
    note: text(),
  });
  /**
   * Has to agree with the validators in `form`: at first start and end are shown and required, and
   * the duration is neither.
   */
  protected readonly isTimeDuration = signal(false);

  private readonly ofProject = signal<readonly Task[]>([]);
  /**
   * Puts the given task in front unless the project's list has it already, so it can be chosen
   * before the list has come. With task 5, a list of 3 and 4 becomes 5, 3, 4, while a list of 4
   * and 5 stays as it is.
   */
  private readonly tasks = computed(() => {
    const [task, listed] = [this.task(), this.ofProject()];
    return task && !listed.some(({ id }) => sameId(id, task.id)) ? [task, ...listed] : listed;
  });
  protected readonly offeredTasks = computed(() => choicesFrom(this.tasks(), 'id', 'name'));

  private readonly value = valuesIn(this.form);
  /** Time is booked for those who work on the task. */
  protected readonly staffs = computed(() => {
    // Read through `value`, because `computed` doesn't track a form control that is read directly;
    // the people would stay those of the task chosen before.
    const { timesheet_task_id } = this.value();
    const chosen = this.tasks().find(({ id }) => sameId(id, timesheet_task_id));
    const assigned = choicesFrom(chosen?.assignees || [], 'assigneeid', 'full_name', 'email');
    // Whose time it was may have left the task since.
    return withOwn(assigned, this.timesheet()?.staff_id, this.timesheet()?.full_name);
  });

  /**
   * `timesheet()` is read inside the callback, since inputs aren't bound yet while the constructor
   * runs. Booked time brings its own start and end; for new time both begin at `now`.
   */
  constructor() {
    fillDates(
      this.form,
      (now) => {
        const { start_time, end_time } = this.timesheet() ?? { start_time: now, end_time: now };
        return { start_time, end_time };
      },
      'datetime',
    );
  }

  /**
   * Gets a way to read the tasks again, and `readTasks` reports to it what came back.
   */
  private readonly overdue = new Overdue(() => this.readTasks(), true);

  /**
   * The inputs are bound by now. `patchValue` fills just these three fields and leaves the dates
   * and the duration alone, where `setValue` would demand a value for every control.
   */
  ngOnInit(): void {
    const timesheet = this.timesheet();
    this.form.patchValue({
      timesheet_task_id: this.task()?.id ?? '',
      timesheet_staff_id: timesheet?.staff_id ?? '',
      note: toLineBreaks(timesheet?.note),
    });
    // Without a project the template has no field for the task, so there is no list to read.
    if (this.project_id()) void this.readTasks();
  }

  private async readTasks(): Promise<void> {
    const filters = { rel_type: 'project', rel_id: this.project_id() };
    const tasks = await answerTo(this.api.search({ filters }));
    void this.overdue.note(tasks);
    // No answer becomes an empty list, which leaves `tasks` with just the given task, if there is
    // one.
    this.ofProject.set(tasks ?? []);
  }

  /** Whoever was chosen for another task may have no part in this one. */
  protected taskSelect(): void {
    const { timesheet_staff_id } = this.form.controls;
    // Counts on the form already holding the new task, from which `staffs()` is computed. Somebody
    // who works on both tasks stays chosen; anybody else is cleared, and the required field has to
    // be filled again.
    const worksOnIt = this.staffs().some(({ value }) => sameId(value, timesheet_staff_id.value));
    if (!worksOnIt) timesheet_staff_id.reset();
  }

  /** What isn't asked for travels along as it is. */
  protected changeTimeIntoDuration(): void {
    // Flipped first, because the split into asked and other fields below goes by the new mode.
    this.isTimeDuration.update((isDuration) => !isDuration);
    const { timesheet_duration, start_time, end_time } = this.form.controls;
    // Changing to a duration makes `timesheet_duration` the asked field and both times the others;
    // changing back swaps the two groups.
    const [asked, others] = this.isTimeDuration()
      ? [[timesheet_duration], [start_time, end_time]]
      : [[start_time, end_time], [timesheet_duration]];
    for (const control of asked) control.setValidators(Validators.required);
    for (const control of others) control.clearValidators();
    // Angular doesn't check a control again when its validators are set or cleared. Without this
    // step, empty fields that are now hidden would keep the form invalid, and those newly asked
    // for would pass while empty.
    for (const control of [...asked, ...others]) control.updateValueAndValidity();
  }

  protected async save(): Promise<void> {
    const [timesheet, project_id] = [this.timesheet(), this.project_id()];
    // Without a project id the spread adds nothing, so the value has no `project_id` key at all.
    const value = { ...this.form.getRawValue(), ...(project_id && { project_id }) };
    // The server would take a duration that was given up for the times that have replaced it.
    if (!this.isTimeDuration()) value.timesheet_duration = '';
    // The request and the text key beside it hang on the same condition and have to be changed
    // together.
    await this.editing.save(
      timesheet ? this.api.update_time(timesheet.id, value) : this.api.store_time(value),
      timesheet ? 'admin:timesheet_updated' : 'admin:timesheet_created',
    );
  }
}
