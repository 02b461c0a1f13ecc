/*
 * Draws one radio button for each choice and ties the group to the control that `name` picks from
 * the form around it. A tap reaches that control through `formControlName`, not through
 * `Field.choose`. Without a title there is neither a heading nor an aria-label.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { ReactiveFormsModule } from '@angular/forms';
import { IonRadio } from '@ionic/angular/ion-radio';
import { IonRadioGroup } from '@ionic/angular/ion-radio-group';
import { type Choice, isSameChoice } from './choice';
import { Field, field, formAround } from './field';

/** A few choices under each other, of which one is always on. */
@Component({
  selector: 'app-radio-field',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonRadio, IonRadioGroup, ReactiveFormsModule],
  hostDirectives: [field],
  viewProviders: formAround,
  template: `
    @if (field.title(); as title) {
      <h2 class="heading">{{ title }}</h2>
    }
    <ion-radio-group
      [formControlName]="field.name()"
      [compareWith]="isSame"
      [attr.aria-label]="field.title() || null"
    >
      @for (choice of choices(); track choice.value) {
        <ion-radio labelPlacement="end" justify="start" [value]="choice.value">
          {{ choice.text }}
        </ion-radio>
      }
    </ion-radio-group>
  `,
})
export class RadioField {
  protected readonly field = inject(Field);
  /**
   * Ionic calls it to find the button that matches the control's value; otherwise the two would
   * have to be strictly equal.
   */
  protected readonly isSame = isSameChoice;
  /**
   * No two may share a `value`: the loop tracks the buttons by it.
   */
  readonly choices = input.required<readonly Choice[]>();
}
