import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { FormControl, FormGroup, ReactiveFormsModule } from '@angular/forms';
import { IonContent } from '@ionic/angular/ion-content';
import { IonModalToken } from '@ionic/angular/ion-modal-token';
import { catchError, of } from 'rxjs';
import { sendAppEvent } from '../../core/events';
import { CapitalizeFirstLetterPipe, DateTimePipe } from '../../core/formats/pipes';
import { Texts } from '../../core/texts';
import type { Id } from '../../core/values';
import { toLineBreaks } from '../encoding';
import { ChoiceField } from '../fields/choice-field';
import { required } from '../fields/controls';
import { DateField, fieldDate } from '../fields/date-field';
import { TextField } from '../fields/text-field';
import { TickField } from '../fields/tick-field';
import { SaveButton } from '../save-button';
import { Saving } from '../saving';
import { SheetHeader } from '../sheet-header';
import { StaffChoices } from '../staff-choices.service';
import { type Reminder, ReminderApiService, type ReminderOwner } from './reminder-api.service';

@Component({
  selector: 'app-create-reminder',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    ChoiceField,
    DateField,
    IonContent,
    ReactiveFormsModule,
    SaveButton,
    SheetHeader,
    TextField,
    TickField,
  ],
  template: `
    <app-sheet-header [title]="title()" />
    <ion-content>
      <form class="editor" [formGroup]="form" (ngSubmit)="save()">
        <app-date-field name="date" label="set_reminder_date" type="datetime" [height]="450" />
        <app-choice-field name="staff" label="reminder_set_to" [choices]="staffs()" />
        <app-text-field name="description" label="reminder_description" type="area" />
        <app-tick-field name="notify_by_email" label="reminder_notify_me_by_email" />
        <app-save-button [form]="form" [saving]="saving" [label]="reminder() ? 'update' : 'save'" />
      </form>
    </ion-content>
  `,
})
export class CreateReminderPage {
  private readonly api = inject(ReminderApiService);
  private readonly sheet = inject(IonModalToken);
  private readonly dates = inject(DateTimePipe);
  private readonly texts = inject(Texts);
  private readonly titleCase = new CapitalizeFirstLetterPipe();

  readonly rel_type = input.required<ReminderOwner>();
  readonly rel_id = input.required<Id>();
  readonly reminder = input<Reminder>();

  protected readonly title = computed(() => {
    const kind = this.titleCase.transform(this.rel_type().replace('_', ' '));
    return `${this.texts.of('set')} ${kind} ${this.texts.of('reminder')}`;
  });
  protected readonly staffs = toSignal(
    inject(StaffChoices)
      .all()
      .pipe(catchError(() => of([]))),
    { initialValue: [] },
  );

  protected readonly saving = new Saving();
  protected readonly form = new FormGroup({
    date: required(this.dates.transform(new Date(), 'datetime') ?? ''),
    staff: required<Id>(''),
    description: required(''),
    notify_by_email: new FormControl<boolean | 0>(0, { nonNullable: true }),
  });

  ngOnInit(): void {
    const reminder = this.reminder();
    if (!reminder) return;
    this.form.patchValue({
      date: fieldDate(this.dates, reminder.date, 'datetime'),
      staff: reminder.staff,
      description: toLineBreaks(reminder.description),
    });
  }

  protected async save(): Promise<void> {
    const reminder = this.reminder();
    const about = { rel_type: this.rel_type(), rel_id: this.rel_id() };
    const value = { ...about, ...this.form.getRawValue() };
    const request = reminder ? this.api.update(reminder.id, value) : this.api.store(value);
    if (!(await this.saving.run(request))) return;
    sendAppEvent(reminder ? 'admin:reminder_updated' : 'admin:reminder_created');
    await this.sheet.dismiss(true);
  }
}
