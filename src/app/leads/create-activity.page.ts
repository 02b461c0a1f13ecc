/*
 * Shows a sheet with a single text area and posts what was typed there, with the lead's id,
 * through LeadApiService. The lead's screen opens it, hands in the id and waits for its result
 * before it shows the log with the new entry.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { FormGroup, ReactiveFormsModule } from '@angular/forms';
import type { Id } from '../core/values';
import { required } from '../records/fields/controls';
import { TextField } from '../records/fields/text-field';
import { SheetEditing, SheetEditor } from '../records/editor/sheet-editor';
import { LeadApiService } from './lead-api.service';

/** Writes an entry into the log of a lead. */
@Component({
  selector: 'app-create-activity',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [ReactiveFormsModule, SheetEditor, TextField],
  template: `
    <app-sheet-editor [formGroup]="form" [editing]="editing" (save)="createActivity()">
      <app-text-field name="activity" label="entry_activity" type="area" />
    </app-sheet-editor>
  `,
})
export class CreateActivityPage {
  private readonly api = inject(LeadApiService);
  protected readonly editing = new SheetEditing();
  readonly lead_id = input.required<Id>();
  protected readonly form = new FormGroup({ activity: required('') });

  protected createActivity(): void {
    // The input is called lead_id but the request wants leadid, so the id changes its name here.
    // It isn't a control of the form and has to be added by hand.
    const entry = { leadid: this.lead_id(), ...this.form.getRawValue() };
    void this.editing.save(this.api.addActivity(entry));
  }
}
