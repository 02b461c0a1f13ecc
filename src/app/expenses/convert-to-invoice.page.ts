/*
 * Asks in a sheet how an expense is to be billed: as an invoice or as a draft, and with or without
 * its note and name. Saving turns the form into the options of a request, which `SheetEditing`
 * then runs. The form keeps the way as a number, while the request needs a yes or no.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { FormControl, FormGroup, ReactiveFormsModule } from '@angular/forms';
import { TextPipe, Texts } from '../core/texts';
import type { Id } from '../core/values';
import { tick } from '../records/fields/controls';
import { RadioField } from '../records/fields/radio-field';
import { TickField } from '../records/fields/tick-field';
import { SheetEditing, SheetEditor } from '../records/editor/sheet-editor';
import { ExpenseApiService } from './expense-api.service';

/**
 * These two numbers only tell the radio choices apart within this page; they aren't what gets
 * sent.
 */
const CONVERT = 1;
const CONVERT_AND_SAVE_AS_DRAFT = 2;

/** Has the CRM bill the customer for an expense. It closes with the id of the new invoice. */
@Component({
  selector: 'app-convert-to-invoice',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [RadioField, ReactiveFormsModule, SheetEditor, TextPipe, TickField],
  template: `
    <app-sheet-editor
      label="confirm"
      [isFull]="true"
      [formGroup]="form"
      [editing]="editing"
      [title]="'convert_to_invoice' | text"
      (save)="convertToInvoice()"
    >
      <app-radio-field name="save_as_draft" [choices]="ways" />
      <p class="running">
        {{ 'expense_include_additional_data_on_convert' | text }}<br />
        <strong>{{ 'expense_add_edit_description' | text }} +</strong>
      </p>
      <div>
        <app-tick-field name="include_note" label="expense_of_note" />
        <app-tick-field name="include_name" label="expense_of_name" />
      </div>
    </app-sheet-editor>
  `,
})
export class ConvertToInvoicePage {
  private readonly api = inject(ExpenseApiService);
  private readonly texts = inject(Texts);
  protected readonly editing = new SheetEditing();

  readonly expense_id = input.required<Id>();

  /**
   * The names are those of the fields in the template, and those of the two ticks are also sent as
   * they are. A new control added here would therefore go out with the request.
   */
  protected readonly form = new FormGroup({
    save_as_draft: new FormControl(CONVERT, { nonNullable: true }),
    include_note: tick(),
    include_name: tick(),
  });
  protected readonly ways = [
    { value: CONVERT, text: this.texts.of('convert') },
    { value: CONVERT_AND_SAVE_AS_DRAFT, text: this.texts.of('convert_and_save_as_draft') },
  ];

  protected async convertToInvoice(): Promise<void> {
    // Takes the radio's number out, so that only the ticks are spread into the options unchanged.
    const { save_as_draft, ...included } = this.form.getRawValue();
    // Choosing 2 with just the note ticked gives `save_as_draft: true`, `include_note: true` and
    // `include_name: false`. The comparison is strict, so the choices must keep numeric values.
    const options = { save_as_draft: save_as_draft === CONVERT_AND_SAVE_AS_DRAFT, ...included };
    const request = this.api.convertToInvoice(this.expense_id(), options);
    // The last argument picks the new invoice's id out of the answer, as the result for whoever
    // opened the sheet.
    await this.editing.save(request, undefined, ({ insert_id }) => insert_id);
  }
}
