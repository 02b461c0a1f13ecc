/*
 * A sheet that writes a reminder for a record, or edits one when a reminder is passed in. The
 * inputs decide which: they set the title, fill the form as the page starts, and are read again on
 * saving to choose between storing and updating. The record's type and id are not form fields, so
 * they join the form's values only at that last step. SheetEditing then carries out the request.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { FormControl, FormGroup, ReactiveFormsModule } from '@angular/forms';
import { Texts } from '../../core/texts';
import { type Id, isOn } from '../../core/values';
import { offered } from '../api/answers';
import { toLineBreaks } from '../api/encoding';
import { ChoiceField } from '../fields/choice-field';
import { required } from '../fields/controls';
import { DateField } from '../fields/date-field';
import { fillDates } from '../fields/fill-dates';
import { TextField } from '../fields/text-field';
import { TickField } from '../fields/tick-field';
import { SheetEditing, SheetEditor } from '../editor/sheet-editor';
import { StaffChoices } from '../fields/staff-choices.service';
import { type Reminder, ReminderApiService, type ReminderOwner } from './reminder-api.service';

@Component({
  selector: 'app-create-reminder',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [ChoiceField, DateField, ReactiveFormsModule, SheetEditor, TextField, TickField],
  template: `
    <app-sheet-editor
      [formGroup]="form"
      [editing]="editing"
      [title]="title()"
      [isNew]="!reminder()"
      [hasDates]="true"
      (save)="save()"
    >
      <app-date-field name="date" label="set_reminder_date" type="datetime" [height]="450" />
      <app-choice-field name="staff" label="reminder_set_to" [choices]="staffs()" />
      <app-text-field name="description" label="reminder_description" type="area" />
      <app-tick-field name="notify_by_email" label="reminder_notify_me_by_email" />
    </app-sheet-editor>
  `,
})
export class CreateReminderPage {
  private readonly api = inject(ReminderApiService);
  private readonly texts = inject(Texts);
  protected readonly editing = new SheetEditing();

  readonly rel_type = input.required<ReminderOwner>();
  readonly rel_id = input.required<Id>();
  readonly reminder = input<Reminder>();

  protected readonly title = computed(() =>
    this.texts.of('set_reminder', { record: this.texts.of(this.rel_type()) }),
  );
  protected readonly staffs = offered(inject(StaffChoices).all());
  protected readonly form = new FormGroup({
    date: required(''),
    staff: required<Id>(''),
    description: required(''),
    notify_by_email: new FormControl<boolean | 0>(0, { nonNullable: true }),
  });

  constructor() {
    // The reminder's own date wins; a new reminder, or one whose date is empty, gets the current
    // time.
    fillDates(this.form, (now) => ({ date: this.reminder()?.date || now }), 'datetime');
  }

  /**
   * Inputs are bound by now, which they aren't yet in the constructor. The date is left out here
   * because fillDates supplies it.
   */
  ngOnInit(): void {
    const reminder = this.reminder();
    if (!reminder) return;
    // A reminder that doesn't notify by email gets 0, the value the control starts with, rather
    // than false.
    this.form.patchValue({
      staff: reminder.staff,
      description: toLineBreaks(reminder.description),
      notify_by_email: isOn(reminder.notify_by_email) || 0,
    });
  }

  protected async save(): Promise<void> {
    const reminder = this.reminder();
    const about = { rel_type: this.rel_type(), rel_id: this.rel_id() };
    const value = { ...about, ...this.form.getRawValue() };
    // HttpClient sends nothing until it is subscribed to, so building the request here doesn't yet
    // start it. The request and the event name must be chosen by the same test.
    await this.editing.save(
      reminder ? this.api.update(reminder.id, value) : this.api.store(value),
      reminder ? 'admin:reminder_updated' : 'admin:reminder_created',
    );
  }
}
