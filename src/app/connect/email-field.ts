/*
 * Shows an input for an e-mail address, bound to a form control that the parent owns, with a
 * message above it while the value is invalid. The message waits until the field was touched or
 * changed, and an empty required field gets another text than a malformed address.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { type FormControl, ReactiveFormsModule } from '@angular/forms';
import { IonInput } from '@ionic/angular/ion-input';
import { TextPipe } from '../core/texts';

/** The e-mail address that somebody signs in with, and what may be wrong with it. */
@Component({
  selector: 'app-email-field',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonInput, ReactiveFormsModule, TextPipe],
  template: `
    @if ((control().touched || control().dirty) && control().invalid) {
      <p class="field-message" role="alert">
        {{ (control().hasError('required') ? 'email_is_required' : 'email_is_invalid') | text }}
      </p>
    }
    <ion-input
      class="field"
      labelPlacement="floating"
      type="email"
      inputmode="email"
      autocomplete="username"
      autocapitalize="off"
      [formControl]="control()"
      [label]="'client_email' | text"
    />
  `,
  styles: `
    .field-message {
      margin-bottom: 6px;
    }
  `,
})
export class EmailField {
  /**
   * The parent's form keeps value and validators; this component only reads the control's state
   * and binds the input to it.
   */
  readonly control = input.required<FormControl<string>>();
}
