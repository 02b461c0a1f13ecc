/*
 * Puts together the form and the editor for a credit note and leaves the work on them to the
 * shared document editor. The form group is bound to the same component that receives the editor,
 * so the fields in the template find their controls by name, and both sides work on one set of
 * values. What is special to credit notes is passed in as options: the kind, the API service, the
 * catalogue and the text for a missing item.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { FormGroup, ReactiveFormsModule } from '@angular/forms';
import type { Id } from '../core/values';
import type { KnownCustomer } from '../customers/customer-choice';
import { customFieldsOf, text } from '../records/fields/controls';
import { DateField } from '../records/fields/date-field';
import { SelectField } from '../records/fields/select-field';
import { TextField } from '../records/fields/text-field';
import { asCredited, Catalogue } from '../sales/catalogue';
import { DocumentEditor } from '../sales/document-editor';
import { DocumentEditorComponent } from '../sales/document-editor.component';
import { DiscountTypeField } from '../sales/discount-type-field';
import {
  currencyControl,
  discountControl,
  firstControls,
  lastControls,
  untouchedTick,
} from '../sales/document-form';
import { CreditNoteApiService } from './credit-note-api.service';
import { CREDIT_NOTE } from './credit-note-kind';

/** The fields in the order in which the server reads them. */
const creditNoteForm = () =>
  new FormGroup({
    ...firstControls(),
    currency: currencyControl(),
    discount_type: discountControl(),
    reference_no: text(),
    adminnote: text(),
    ...lastControls('credit_note'),
    include_shipping: untouchedTick(),
    show_shipping_on_credit_note: untouchedTick(),
    custom_fields: customFieldsOf('credit_note'),
  });

/** Writes a credit note, or changes one. */
@Component({
  selector: 'app-create',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    DateField,
    DiscountTypeField,
    DocumentEditorComponent,
    ReactiveFormsModule,
    SelectField,
    TextField,
  ],
  template: `
    <app-document-editor
      fresh="new_credit_note"
      changed="edit_credit_note"
      details="credit_note_details"
      numberLabel="credit_note_number"
      shipping="show_shipping_on_credit_note"
      [formGroup]="form"
      [editor]="editor"
      [hasUnit]="false"
    >
      <app-date-field name="date" label="credit_note_date" />
      <app-select-field name="currency" label="currency" [choices]="editor.currencies()" />
      <div class="pair">
        <app-discount-type-field />
        <app-text-field name="reference_no" label="reference_no" />
      </div>
      <app-text-field name="adminnote" label="credit_note_admin_note" type="area" />
    </app-document-editor>
  `,
})
export class CreatePage {
  /**
   * Handed to the editor as a signal, not as a value: inputs aren't set yet while the fields of
   * the class are initialised, so reading it there would give undefined.
   */
  readonly id = input<Id>();
  readonly client = input<KnownCustomer>();

  /**
   * Has to stand above `editor`, which takes `this.form` when it is created; fields are
   * initialised from top to bottom. The function builds a new group for this page, so no values
   * are shared with another one.
   */
  protected readonly form = creditNoteForm();
  /**
   * Created in a field initialiser because `inject` works only in an injection context; moved into
   * a later handler, it would throw.
   */
  protected readonly editor = new DocumentEditor({
    kind: CREDIT_NOTE,
    api: inject(CreditNoteApiService),
    form: this.form,
    id: this.id,
    client: this.client,
    catalogue: new Catalogue(asCredited, { active: '1' }),
    missing: 'credit_note_item_is_required',
  });
}
