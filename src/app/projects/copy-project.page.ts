/*
 * Shows a sheet in which somebody chooses what a copied project takes over, and asks the server
 * for the copy. The form starts with its boxes ticked; ngOnInit then adds the name, status and
 * customer of the project given as input, and fillDates adds today as the first day. Saving sends
 * the whole form with the id of the original, and the sheet hands back the id the server gave the
 * copy.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { FormControl, FormGroup, ReactiveFormsModule } from '@angular/forms';
import { TextPipe, Texts } from '../core/texts';
import type { Id } from '../core/values';
import { CustomerApiService } from '../customers/customer-api.service';
import { ChoiceField } from '../records/fields/choice-field';
import { required, text, tick, valuesIn } from '../records/fields/controls';
import { DateField } from '../records/fields/date-field';
import { fillDates } from '../records/fields/fill-dates';
import { RadioField } from '../records/fields/radio-field';
import { TextField } from '../records/fields/text-field';
import { TickField } from '../records/fields/tick-field';
import { RecordChoices } from '../records/fields/record-choices';
import { SheetEditing, SheetEditor } from '../records/editor/sheet-editor';
import { choicesOf } from '../records/pieces/statuses';
import { customerOf, type Project } from './project';
import { ProjectApiService } from './project-api.service';
import { ProjectStatuses, STATUS_IN_PROGRESS } from './project-statuses';

/** Makes a new project of another one's parts. It closes with the id of the copy. */
@Component({
  selector: 'app-copy-project',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    ChoiceField,
    DateField,
    RadioField,
    ReactiveFormsModule,
    SheetEditor,
    TextField,
    TextPipe,
    TickField,
  ],
  template: `
    <app-sheet-editor
      label="copy_project"
      [isFull]="true"
      [formGroup]="form"
      [editing]="editing"
      [title]="'copy_project' | text"
      [hasDates]="true"
      (save)="copyProject()"
    >
      <app-tick-field name="tasks" label="task" />
      @if (value().tasks) {
        <div class="parts">
          <app-tick-field
            name="tasks_include_checklist_items"
            label="copy_project_task_include_check_list_items"
          />
          <app-tick-field
            name="task_include_assignees"
            label="copy_project_task_include_assignees"
          />
          <app-tick-field
            name="task_include_followers"
            label="copy_project_task_include_followers"
          />
        </div>
      }
      <app-tick-field name="milestones" label="project_milestones" />
      <app-tick-field name="members" label="project_members" />
      <app-radio-field
        name="copy_project_task_status"
        label="copy_project_tasks_status"
        [choices]="statuses"
      />
      <app-text-field name="name" label="project_name" />
      <app-choice-field
        name="clientid_copy_project"
        label="customer"
        [choices]="customers.all()"
        [lookUp]="customers.search"
      />
      <app-date-field name="start_date" label="project_start_date" />
      <app-date-field name="deadline" label="project_deadline" />
    </app-sheet-editor>
  `,
  styles: `
    .parts {
      padding-inline-start: var(--gap-6);
    }
  `,
})
export class CopyProjectPage {
  private readonly api = inject(ProjectApiService);
  protected readonly editing = new SheetEditing();

  /**
   * The original. Being required, it can't be read before Angular has set it, which is why the
   * form gets its values in ngOnInit and not here.
   */
  readonly project = input.required<Project>();

  /**
   * The control names are the keys that go to the server, and the template's fields find their
   * controls by the same names. Renaming one means changing both places and the request.
   */
  protected readonly form = new FormGroup({
    tasks: tick(true),
    tasks_include_checklist_items: tick(true),
    task_include_assignees: tick(true),
    task_include_followers: tick(true),
    milestones: tick(true),
    members: tick(true),
    copy_project_task_status: new FormControl<Id>(STATUS_IN_PROGRESS, { nonNullable: true }),
    name: required(''),
    clientid_copy_project: required<Id>(''),
    start_date: required(''),
    deadline: text(),
  });
  /**
   * The template reads this to hide the three boxes about tasks while "tasks" is unticked. Hiding
   * them doesn't change their controls.
   */
  protected readonly value = valuesIn(this.form);

  /** The server takes a status of projects for the copied tasks. */
  protected readonly statuses = choicesOf(ProjectStatuses.get_statuses(), inject(Texts));
  protected readonly customers = new RecordChoices(inject(CustomerApiService), {
    value: 'userid',
    text: 'company',
    filters: { active: '1' },
    // Gives the customer the original already has, so the field can show a name for the id set in
    // ngOnInit. It is a function because the required input has no value yet while the fields are
    // being set up.
    stored: () => customerOf(this.project()),
  });

  /**
   * Only the start date gets a value. The deadline of the original isn't taken over, since a copy
   * starts anew.
   */
  constructor() {
    fillDates(this.form, (today) => ({ start_date: today }));
  }

  ngOnInit(): void {
    const { name, status, clientid } = this.project();
    // A status "4" becomes the number 4, while a missing or zero one falls back to
    // STATUS_IN_PROGRESS. A clientid of "0" means no customer and becomes an empty text; as "0" it
    // would look like a choice.
    this.form.patchValue({
      name,
      copy_project_task_status: Number(status) || STATUS_IN_PROGRESS,
      clientid_copy_project: Number(clientid) ? clientid : '',
    });
  }

  protected async copyProject(): Promise<void> {
    // The raw value also holds the boxes hidden under "tasks", so they are sent as they were last
    // set.
    const request = this.api.copy(this.project().id, this.form.getRawValue());
    // No message key is given here. The last argument picks insert_id from the answer as the
    // result of the sheet.
    await this.editing.save(request, undefined, ({ insert_id }) => insert_id);
  }
}
