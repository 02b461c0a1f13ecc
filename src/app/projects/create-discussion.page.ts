/*
 * Shows a sheet that writes a discussion of a project or changes one. Whether a row was given
 * decides everything: the sheet's isNew, the values the form starts with, the call to the server
 * and the message after it.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { FormControl, FormGroup, ReactiveFormsModule } from '@angular/forms';
import { type Id, isOn } from '../core/values';
import { toLineBreaks } from '../records/api/encoding';
import { id, required, text } from '../records/fields/controls';
import { TextField } from '../records/fields/text-field';
import { TickField } from '../records/fields/tick-field';
import { SheetEditing, SheetEditor } from '../records/editor/sheet-editor';
import type { Discussion } from './discussion';
import { ProjectApiService } from './project-api.service';

@Component({
  selector: 'app-create-discussion',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [ReactiveFormsModule, SheetEditor, TextField, TickField],
  template: `
    <app-sheet-editor [formGroup]="form" [editing]="editing" [isNew]="!row()" (save)="save()">
      <app-text-field name="subject" label="project_discussion_subject" />
      <app-text-field name="description" label="project_discussion_description" type="area" />
      <app-tick-field name="show_to_customer" label="project_discussion_show_to_customer" />
    </app-sheet-editor>
  `,
})
export class CreateDiscussionPage {
  private readonly api = inject(ProjectApiService);
  protected readonly editing = new SheetEditing();

  readonly project_id = input.required<Id>();
  /** The discussion to change; none for a new one. */
  readonly row = input<Discussion>();

  /**
   * project_id has no field in the template; it is here so that it is sent along. show_to_customer
   * starts as a number, as the server has it, and its type also allows the boolean of a tapped
   * box.
   */
  protected readonly form = new FormGroup({
    subject: required(''),
    project_id: id(),
    description: text(),
    show_to_customer: new FormControl<boolean | number>(0, { nonNullable: true }),
  });

  ngOnInit(): void {
    const discussion = this.row();
    // Runs for new discussions too: without a row, the subject becomes an empty text. The flag is
    // turned into 0 or 1, because a stored "0" is a text and would count as true.
    this.form.patchValue({
      project_id: this.project_id(),
      subject: discussion?.subject ?? '',
      description: toLineBreaks(discussion?.description),
      show_to_customer: Number(isOn(discussion?.show_to_customer)),
    });
  }

  protected async save(): Promise<void> {
    const discussion = this.row();
    const value = this.form.getRawValue();
    // Both choices hang on the same row, so the message fits the call that was made.
    await this.editing.save(
      discussion
        ? this.api.updateDiscussion(discussion.id, value)
        : this.api.storeDiscussion(value),
      discussion ? 'admin:discussion_updated' : 'admin:discussion_created',
    );
  }
}
