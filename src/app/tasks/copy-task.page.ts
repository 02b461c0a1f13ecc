/*
 * Asks in a sheet which parts of a task to copy and which status the copy gets, then sends the
 * request. The fields in the template find their controls in `form` by name, and the values go to
 * the API under the same names, so a name has to change in all these places together. `editing`
 * links the sheet with the saving.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { FormControl, FormGroup, ReactiveFormsModule } from '@angular/forms';
import { Texts } from '../core/texts';
import type { Id } from '../core/values';
import { tick } from '../records/fields/controls';
import { RadioField } from '../records/fields/radio-field';
import { TickField } from '../records/fields/tick-field';
import { SheetEditing, SheetEditor } from '../records/editor/sheet-editor';
import { choicesOf } from '../records/pieces/statuses';
import { TaskApiService } from './task-api.service';
import { STATUS_AWAITING_FEEDBACK, TaskStatuses } from './task-statuses';

/** Asks what a copy takes along from its task. It closes with the id of the copy. */
@Component({
  selector: 'app-copy-task',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [RadioField, ReactiveFormsModule, SheetEditor, TickField],
  template: `
    <app-sheet-editor
      [formGroup]="form"
      [editing]="editing"
      label="confirm"
      (save)="duplicatedTask()"
    >
      <app-tick-field name="copy_task_assignees" label="task_single_assignees" />
      <app-tick-field name="copy_task_followers" label="task_single_followers" />
      <app-tick-field name="copy_task_checklist_items" label="task_checklist_items" />
      <app-tick-field name="copy_task_attachments" label="task_view_attachments" />
      <app-radio-field name="copy_task_status" label="status" [choices]="statuses" />
    </app-sheet-editor>
  `,
})
export class CopyTaskPage {
  private readonly api = inject(TaskApiService);
  protected readonly editing = new SheetEditing();

  /**
   * Reading a required input while the fields are being set up would throw, so the id is read when
   * saving.
   */
  readonly task_id = input.required<Id>();

  /**
   * `nonNullable` keeps null out of the status and makes a reset go back to the initial status
   * instead of null.
   */
  protected readonly form = new FormGroup({
    copy_task_assignees: tick(),
    copy_task_followers: tick(),
    copy_task_checklist_items: tick(),
    copy_task_attachments: tick(),
    copy_task_status: new FormControl<Id>(STATUS_AWAITING_FEEDBACK, { nonNullable: true }),
  });
  protected readonly statuses = choicesOf(TaskStatuses.get_statuses(), inject(Texts));

  protected async duplicatedTask(): Promise<void> {
    // The source task is no field of the form; its id joins the form's values here as `copy_from`.
    const value = { ...this.form.getRawValue(), copy_from: this.task_id() };
    const request = this.api.duplicatedTask(value);
    // The last argument picks the copy's id out of the answer, so that whoever opened the sheet
    // can go on with it.
    await this.editing.save(request, undefined, ({ insert_id }) => insert_id);
  }
}
