/*
 * Fills the shared document frame with the fields of a document that bills a customer. The editor
 * passed in owns the form, the lines and the saving; this component keeps no state and places
 * fields into the frame's slots. Plain content from a parent lands after the number, while content
 * marked above-lines is projected on under the same mark, because the frame picks its slots by
 * attribute. The shipping fields and their tick exist only while include_shipping is on.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { ReactiveFormsModule } from '@angular/forms';
import { type TextKey, TextPipe } from '../core/texts';
import { CustomerFields } from '../customers/customer-fields';
import { TextField } from '../records/fields/text-field';
import { TickField } from '../records/fields/tick-field';
import { AddressFields } from './address-fields';
import { type AnyDocumentEditor, DocumentFrame } from './document-frame';

/** The editor of a document that bills a customer. Between number and lines stand the document's own fields. */
@Component({
  selector: 'app-document-editor',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    AddressFields,
    CustomerFields,
    DocumentFrame,
    ReactiveFormsModule,
    TextField,
    TextPipe,
    TickField,
  ],
  host: { class: 'ion-page' },
  template: `
    @let editor = this.editor();
    <app-document-frame
      [formGroup]="editor.form"
      [editor]="editor"
      [fresh]="editor.startTitle() ?? fresh()"
      [changed]="changed()"
      [details]="details()"
      [hasUnit]="hasUnit()"
    >
      <app-customer-fields [choice]="editor.customer!" />
      <app-text-field
        name="number"
        [label]="numberLabel()"
        [prefix]="editor.prefix"
        [isDigits]="true"
      />
      <ng-content />
      <ng-content select="[above-lines]" ngProjectAs="[above-lines]" />
      <ng-container ngProjectAs="[below-totals]">
        <app-text-field name="clientnote" label="invoice_add_edit_client_note" type="area" />
        <app-text-field name="terms" label="terms_and_conditions" type="area" />
      </ng-container>
      <ng-container ngProjectAs="[second-half]">
        <h2 class="heading">{{ 'billing_address' | text }}</h2>
        <app-address-fields kind="billing" />
        <h2 class="heading">{{ 'shipping_address' | text }}</h2>
        <app-tick-field name="include_shipping" label="shipping_address" />
        @if (editor.value().include_shipping) {
          <app-tick-field [name]="shipping()" [label]="shipping()" />
          <app-address-fields kind="shipping" />
        }
      </ng-container>
    </app-document-frame>
  `,
})
export class DocumentEditorComponent {
  /**
   * Its form needs a clientid control: DocumentEditor makes a customer choice only for such a
   * form, and the template takes that choice as given.
   */
  readonly editor = input.required<AnyDocumentEditor>();
  /**
   * Gives way to the editor's startTitle, so a document made from another record bears the title
   * that its start names.
   */
  readonly fresh = input.required<TextKey>();
  readonly changed = input.required<TextKey>();
  readonly details = input.required<TextKey>();
  readonly numberLabel = input.required<TextKey>();
  /** The tick for whether the customer sees where the goods go. Its text has its name. */
  readonly shipping = input.required<TextKey>();
  readonly hasUnit = input(true);
}
