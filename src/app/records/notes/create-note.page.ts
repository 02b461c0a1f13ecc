import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { FormControl, FormGroup, ReactiveFormsModule, Validators } from '@angular/forms';
import { IonContent } from '@ionic/angular/ion-content';
import { IonRadio } from '@ionic/angular/ion-radio';
import { IonRadioGroup } from '@ionic/angular/ion-radio-group';
import { ModalController } from '@ionic/angular/modal-controller';
import { sendAppEvent } from '../../core/events';
import { TextPipe } from '../../core/texts';
import type { Id } from '../../core/values';
import { toLineBreaks } from '../encoding';
import { text } from '../fields/controls';
import { DateField } from '../fields/date-field';
import { TextField } from '../fields/text-field';
import { SaveButton } from '../save-button';
import { Saving } from '../saving';
import { SheetHeader } from '../sheet-header';
import { type Note, NoteApiService, type NoteOwner } from './note-api.service';

@Component({
  selector: 'app-create-note',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    DateField,
    IonContent,
    IonRadio,
    IonRadioGroup,
    ReactiveFormsModule,
    SaveButton,
    SheetHeader,
    TextField,
    TextPipe,
  ],
  template: `
    <app-sheet-header />
    <ion-content>
      <form class="editor" [formGroup]="form" (ngSubmit)="save()">
        <app-text-field name="description" label="write_a_note" type="area" />
        @if (rel_type() === 'lead' && !note()) {
          @if (form.controls.contacted_indicator.value === 'yes') {
            <app-date-field
              name="custom_contact_date"
              label="lead_add_edit_datecontacted"
              type="datetime"
            />
          }
          <ion-radio-group formControlName="contacted_indicator">
            <ion-radio value="yes" labelPlacement="end" justify="start">
              {{ 'lead_add_edit_contacted_this_lead' | text }}
            </ion-radio>
            <ion-radio value="no" labelPlacement="end" justify="start">
              {{ 'lead_not_contacted' | text }}
            </ion-radio>
          </ion-radio-group>
        }
        <app-save-button [form]="form" [saving]="saving" [label]="note() ? 'update' : 'save'" />
      </form>
    </ion-content>
  `,
})
export class CreateNotePage {
  private readonly api = inject(NoteApiService);
  private readonly modals = inject(ModalController);

  readonly rel_type = input.required<NoteOwner>();
  readonly rel_id = input.required<Id>();
  readonly note = input<Note>();

  protected readonly saving = new Saving();
  protected readonly form = new FormGroup({
    description: new FormControl('', { nonNullable: true, validators: Validators.required }),
    contacted_indicator: text(),
    custom_contact_date: text(),
  });

  ngOnInit(): void {
    this.form.patchValue({ description: toLineBreaks(this.note()?.description) });
  }

  protected async save(): Promise<void> {
    const note = this.note();
    const about = { rel_type: this.rel_type(), rel_id: this.rel_id() };
    const value = { ...about, ...this.form.getRawValue() };
    const request = note ? this.api.update(note.id, value) : this.api.store(value);
    if (!(await this.saving.run(request))) return;
    sendAppEvent(note ? 'admin:note_updated' : 'admin:note_created');
    await this.modals.dismiss(true);
  }
}
