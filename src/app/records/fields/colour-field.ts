/*
 * The label wraps the colour input, so a tap anywhere on it opens the browser's picker. What is
 * picked goes into the form's control, and `Field` passes it on to the text and the `filled`
 * class. While the value is empty, the input is only transparent, not removed, so it still takes
 * the tap.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { ReactiveFormsModule } from '@angular/forms';
import { Field, field, formAround } from './field';
import { FieldLabel } from './field-label';

/** A colour, picked in the phone's own way. The phone would show black where none has been picked. */
@Component({
  selector: 'app-colour-field',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [FieldLabel, ReactiveFormsModule],
  hostDirectives: [field],
  viewProviders: formAround,
  template: `
    <label class="field-button" [class.filled]="field.value()">
      <span class="label"><app-field-label /></span>
      <span class="value" dir="ltr">{{ field.value() }}</span>
      <input type="color" [formControlName]="field.name()" />
    </label>
  `,
  styles: `
    label {
      display: flex;
      flex-direction: column;
      justify-content: center;
    }
    input {
      position: absolute;
      inset-block: 0;
      inset-inline-end: 12px;
      width: 1.75rem;
      height: 1.75rem;
      margin: auto;
      padding: 0;
      border: 0;
      background: none;
    }
    label:not(.filled) input {
      opacity: 0;
    }
  `,
})
export class ColourField {
  /**
   * The directive from `hostDirectives`, on this same element: it holds the name that the template
   * binds.
   */
  protected readonly field = inject(Field);
}
