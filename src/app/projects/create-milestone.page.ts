/*
 * Shows a sheet that writes a milestone of a project or changes one. Its values come in two ways:
 * fillDates sets the dates, ngOnInit the rest. The CRM's version decides whether there is a first
 * day; where there is none, the control is disabled and so drops out of both validation and the
 * values sent. A given row turns the sheet from creating to updating.
 */
import { ChangeDetectionStrategy, Component, effect, inject, input } from '@angular/core';
import { FormControl, FormGroup, ReactiveFormsModule } from '@angular/forms';
import { SettingsHelper } from '../core/settings-helper';
import { type Id, isOn } from '../core/values';
import { toLineBreaks } from '../records/api/encoding';
import { id, required, text } from '../records/fields/controls';
import { DateField } from '../records/fields/date-field';
import { fillDates } from '../records/fields/fill-dates';
import { TextField } from '../records/fields/text-field';
import { TickField } from '../records/fields/tick-field';
import { SheetEditing, SheetEditor } from '../records/editor/sheet-editor';
import type { Milestone } from './milestone';
import { MilestoneApiService } from './milestone-api.service';

@Component({
  selector: 'app-create-milestone',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [DateField, ReactiveFormsModule, SheetEditor, TextField, TickField],
  template: `
    <app-sheet-editor
      [formGroup]="form"
      [editing]="editing"
      [isNew]="!row()"
      [hasDates]="true"
      (save)="save()"
    >
      <app-text-field name="name" label="milestone_name" />
      <div [class.pair]="hasStart()">
        @if (hasStart()) {
          <app-date-field name="start_date" label="milestone_start_date" />
        }
        <app-date-field name="due_date" label="task_duedate" />
      </div>
      <app-text-field name="description" label="milestone_description" type="area" />
      <app-tick-field
        name="description_visible_to_customer"
        label="description_visible_to_customer"
      />
      <app-text-field name="milestone_order" label="project_milestone_order" />
    </app-sheet-editor>
  `,
})
export class CreateMilestonePage {
  private readonly api = inject(MilestoneApiService);
  private readonly settings = inject(SettingsHelper);
  protected readonly editing = new SheetEditing();

  readonly project_id = input.required<Id>();
  /** The milestone to change; none for a new one. */
  readonly row = input<Milestone>();

  /**
   * start_date is required like due_date, which holds only while the control is enabled.
   * project_id has no field of its own and is filled from the input.
   */
  protected readonly form = new FormGroup({
    name: required(''),
    start_date: required(''),
    due_date: required(''),
    description: text(),
    description_visible_to_customer: new FormControl<boolean | number>(0, { nonNullable: true }),
    milestone_order: text(),
    project_id: id(),
  });
  /** CRMs before this version know no first day. */
  protected readonly hasStart = () => this.settings.reaches(294);

  constructor() {
    // The version may still be on its way.
    effect(() => {
      // A disabled control isn't validated and is missing from the form's value. Without this, an
      // older CRM's users could be held up by a required date they can't see, and the request
      // would name a field that CRM doesn't know.
      const { start_date } = this.form.controls;
      if (this.hasStart()) start_date.enable();
      else start_date.disable();
    });
    fillDates(this.form, (today) => {
      // A stored milestone keeps its own two dates; a new one starts and ends today until somebody
      // changes that.
      const { start_date, due_date } = this.row() ?? { start_date: today, due_date: today };
      return { start_date, due_date };
    });
  }

  ngOnInit(): void {
    const milestone = this.row();
    // The dates are left out on purpose, as fillDates in the constructor provides them. An order
    // of 0 stays "0", since ?? replaces only null and undefined; a missing one becomes an empty
    // text.
    this.form.patchValue({
      project_id: this.project_id(),
      name: milestone?.name ?? '',
      description: toLineBreaks(milestone?.description),
      description_visible_to_customer: Number(isOn(milestone?.description_visible_to_customer)),
      milestone_order: String(milestone?.milestone_order ?? ''),
    });
  }

  protected async save(): Promise<void> {
    const milestone = this.row();
    // This has to be value and not getRawValue(), which would include start_date even while it is
    // disabled.
    const { value } = this.form;
    await this.editing.save(
      milestone ? this.api.update(milestone.id, value) : this.api.store(value),
      milestone ? 'admin:milestone_updated' : 'admin:milestone_created',
    );
  }
}
