/*
 * Lets the user write a new note on a record or change an old one; whether a note was handed in
 * decides which. The note's text goes into the form on init, and saving joins the form's values
 * with the record's kind and id. The request and the event that fits it then go to the editing
 * state, which the sheet around the form shares. A lead's new note also offers the choice about
 * contact, and its date field appears while that choice is 'yes'.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { FormGroup, ReactiveFormsModule } from '@angular/forms';
import { IonRadio } from '@ionic/angular/ion-radio';
import { IonRadioGroup } from '@ionic/angular/ion-radio-group';
import { TextPipe } from '../../core/texts';
import type { Id } from '../../core/values';
import { toLineBreaks } from '../api/encoding';
import { required, text } from '../fields/controls';
import { DateField } from '../fields/date-field';
import { TextField } from '../fields/text-field';
import { SheetEditing, SheetEditor } from '../editor/sheet-editor';
import { type Note, NoteApiService, type NoteOwner } from './note-api.service';

@Component({
  selector: 'app-create-note',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    DateField,
    IonRadio,
    IonRadioGroup,
    ReactiveFormsModule,
    SheetEditor,
    TextField,
    TextPipe,
  ],
  template: `
    <app-sheet-editor
      [formGroup]="form"
      [editing]="editing"
      [isNew]="!note()"
      [hasDates]="isAboutLead()"
      (save)="save()"
    >
      <app-text-field name="description" label="write_a_note" type="area" />
      @if (isAboutLead()) {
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
    </app-sheet-editor>
  `,
})
export class CreateNotePage {
  private readonly api = inject(NoteApiService);
  protected readonly editing = new SheetEditing();

  readonly rel_type = input.required<NoteOwner>();
  readonly rel_id = input.required<Id>();
  readonly note = input<Note>();

  protected readonly form = new FormGroup({
    description: required(''),
    contacted_indicator: text(),
    custom_contact_date: text(),
  });

  /**
   * The inputs aren't bound yet while the class is constructed, so the text is filled in here.
   * patchValue leaves the two contact controls alone and marks nothing dirty, so filling in an old
   * note doesn't by itself count as unsaved writing.
   */
  ngOnInit(): void {
    this.form.patchValue({ description: toLineBreaks(this.note()?.description) });
  }

  /** A lead's new note also tells whether somebody got in touch. */
  protected isAboutLead(): boolean {
    return this.rel_type() === 'lead' && !this.note();
  }

  protected async save(): Promise<void> {
    // Read once, so that request and event agree: a note with the id '7' gives update('7', value)
    // and 'admin:note_updated', no note gives store(value) and 'admin:note_created'.
    const note = this.note();
    const about = { rel_type: this.rel_type(), rel_id: this.rel_id() };
    const value = { ...about, ...this.form.getRawValue() };
    await this.editing.save(
      note ? this.api.update(note.id, value) : this.api.store(value),
      note ? 'admin:note_updated' : 'admin:note_created',
    );
  }
}
