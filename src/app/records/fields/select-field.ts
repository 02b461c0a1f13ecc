/*
 * Binds an `ion-select` straight to the control that `field.name()` names in the surrounding form,
 * so what the user confirms lands in the form without a handler in this class. The `Field` host
 * directive supplies name and title, while the parent hands in the choices.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { ReactiveFormsModule } from '@angular/forms';
import { IonSelect } from '@ionic/angular/ion-select';
import { IonSelectOption } from '@ionic/angular/ion-select-option';
import { TextPipe } from '../../core/texts';
import { type Choice, isSameChoice } from './choice';
import { Field, field, formAround } from './field';
import { FieldLabel } from './field-label';

/** A short list of choices, opened as an alert with OK and Cancel. */
@Component({
  selector: 'app-select-field',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [FieldLabel, IonSelect, IonSelectOption, ReactiveFormsModule, TextPipe],
  hostDirectives: [field],
  viewProviders: formAround,
  template: `
    <ion-select
      class="field"
      labelPlacement="floating"
      toggleIcon="down"
      [formControlName]="field.name()"
      [multiple]="isMultiple()"
      [compareWith]="isSame"
      [okText]="'ok' | text"
      [cancelText]="'cancel' | text"
      [interfaceOptions]="{ header: field.title(), mode: 'ios' }"
    >
      <app-field-label slot="label" />
      @for (choice of choices(); track choice.value) {
        <ion-select-option [value]="choice.value">{{ choice.text }}</ion-select-option>
      }
    </ion-select>
  `,
})
export class SelectField {
  protected readonly field = inject(Field);
  /** Ids arrive as numbers here and as texts there. */
  protected readonly isSame = isSameChoice;
  /**
   * The template tracks options by `value`, so each value should occur once in the list.
   */
  readonly choices = input.required<readonly Choice[]>();
  /**
   * When true, the control holds an array of values instead of a single one.
   */
  readonly isMultiple = input(false);
}
