/*
 * Draws the page around a document editor: a header with two tabs, one form whose halves they
 * switch between, and the buttons that save. The frame keeps only the chosen half; the values,
 * lines, currency and saving state are read from the editor, whose signals refresh the view. Both
 * halves stay in the page and one is hidden, so a change of tab destroys no field. Submitting the
 * form runs a plain save, while the draft button, drawn only as long as there is no id, calls the
 * same method with true. The form is inert while the editing is busy, which keeps clicks and keys
 * from its fields.
 */
import { ChangeDetectionStrategy, Component, input, signal } from '@angular/core';
import { ReactiveFormsModule } from '@angular/forms';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonRadio } from '@ionic/angular/ion-radio';
import { IonRadioGroup } from '@ionic/angular/ion-radio-group';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { type TextKey, TextPipe } from '../core/texts';
import { CustomFieldsComponent } from '../records/custom-fields/custom-fields.component';
import { EditorTabs } from '../records/editor/editor-tabs';
import { endField } from '../records/fields/end-field';
import { RecordHeader } from '../records/pieces/record-header';
import { SaveButton } from '../records/editor/save-button';
import { TavLoaderComponent } from '../records/pieces/tav-loader.component';
import type { DocumentEditor } from './document-editor';
import { LinesEditor } from './lines-editor';
import type { QuantityKind } from './line-fields';
import { TotalsCard } from './totals-card';

// The frame draws any document; what each form holds is its editor's business.
// eslint-disable-next-line @typescript-eslint/no-explicit-any
export type AnyDocumentEditor = DocumentEditor<any, any, any>;

/**
 * What the editors of all sales documents look like: two halves, the second with the addresses; custom
 * fields, lines and figures below the document's own fields.
 */
@Component({
  selector: 'app-document-frame',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    CustomFieldsComponent,
    EditorTabs,
    IonButton,
    IonContent,
    IonRadio,
    IonRadioGroup,
    IonSpinner,
    LinesEditor,
    ReactiveFormsModule,
    RecordHeader,
    SaveButton,
    TavLoaderComponent,
    TextPipe,
    TotalsCard,
  ],
  // The kit slides pages in: it has to take this for the page itself.
  host: { class: 'ion-page' },
  template: `
    @let editor = this.editor();
    @let editing = editor.editing;
    <app-record-header
      [title]="(editing.id() ? changed() : fresh()) | text"
      (back)="editing.screens.back()"
    >
      <app-editor-tabs
        [form]="editor.form"
        [tabs]="[
          { value: 'details', label: details() },
          { value: 'address', label: addresses() },
        ]"
        [(selected)]="half"
      />
    </app-record-header>
    <ion-content>
      <form
        [formGroup]="editor.form"
        [inert]="editing.isBusy()"
        (keydown.enter)="endField($event)"
        (ngSubmit)="editor.save()"
      >
        <div class="editor" [hidden]="half() !== 'details'">
          <ng-content />
          <app-custom-fields [form]="editor.form" [type]="editor.name" [typeid]="editing.id()" />
          <app-lines-editor
            [document]="editor.lines"
            [catalogue]="editor.catalogue"
            [taxes]="editor.taxes()"
            [quantity]="quantity()"
            [hasUnit]="hasUnit()"
          >
            <ng-content select="[above-lines]" />
            <div>
              <p class="small">{{ 'show_quantity_as' | text }}</p>
              <ion-radio-group class="in-line" formControlName="show_quantity_as">
                <ion-radio value="1" labelPlacement="end">{{ 'quantity_as_qty' | text }}</ion-radio>
                <ion-radio value="2" labelPlacement="end">
                  {{ 'quantity_as_hours' | text }}
                </ion-radio>
                <ion-radio value="3" labelPlacement="end">
                  {{ 'quantity_as_qty_or_hours' | text }}
                </ion-radio>
              </ion-radio-group>
            </div>
          </app-lines-editor>
          <app-totals-card
            [document]="editor.lines"
            [form]="editor.form"
            [currency]="editor.currency()"
          />
          <ng-content select="[below-totals]" />
        </div>
        <div class="editor" [hidden]="half() !== 'address'">
          <ng-content select="[second-half]" />
        </div>
        <div class="editor">
          @if (!editing.id()) {
            <ion-button
              expand="block"
              fill="outline"
              [disabled]="!editor.form.valid || !editing.isReady() || editing.saving.isRunning()"
              (click)="editor.save(true)"
            >
              @if (editor.isDrafting()) {
                <ion-spinner slot="start" name="crescent" />
              }
              {{ 'save_as_draft' | text }}
            </ion-button>
          }
          <app-save-button
            [form]="editor.form"
            [saving]="editing.saving"
            [isElsewhere]="editor.isDrafting()"
            [label]="editing.id() ? 'update' : 'save'"
            [isReady]="editing.isReady()"
          />
        </div>
      </form>
      <app-tav-loader [isLoading]="editing.isLoading()" />
    </ion-content>
  `,
})
export class DocumentFrame {
  /**
   * Everything in the template hangs on this one object. Its editing.id() decides between a new
   * and a stored document: the title, the label of the save button and whether a draft can be
   * saved. As the type leaves the form open, the compiler does not check that the controls named
   * here exist; the form has to bring show_quantity_as itself.
   */
  readonly editor = input.required<AnyDocumentEditor>();
  /** The titles of a new document's editor and of a stored one's. */
  readonly fresh = input.required<TextKey>();
  readonly changed = input.required<TextKey>();
  /** What the two halves are called. */
  readonly details = input.required<TextKey>();
  /**
   * The label of the second tab. DocumentEditorComponent passes none, so its documents use this
   * default.
   */
  readonly addresses = input<TextKey>('billing_shipping');
  /**
   * Goes on to the lines editor unchanged; nothing else in the frame depends on it.
   */
  readonly hasUnit = input(true);
  /**
   * Bound both ways to the tabs and compared as text with 'details' and 'address'. A new tab value
   * needs a half of its own in the template, since a value that matches neither hides both halves
   * and leaves just the buttons.
   */
  protected readonly half = signal('details');
  /**
   * A template reaches only members of its class, so the imported function is held here. It gets
   * each Enter key press that bubbles up to the form.
   */
  protected readonly endField = endField;

  /**
   * Ties the radio buttons to the lines: a choice is written to the control, comes back through
   * the editor's value signal and reaches the lines editor from here. The radio values are texts,
   * which is why storedValues turns a stored 2 into '2' and a missing one into '1'; a number would
   * match no button.
   */
  protected quantity(): QuantityKind {
    return this.editor().value().show_quantity_as;
  }
}
