/*
 * Draws a chip for each choice and keeps the form's value as an array of the chosen values. The
 * component holds no selection of its own: a tap hands a new array to the field, and the chips are
 * drawn again from the field's value. While the choices are undefined, four grey shapes hold their
 * place.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonSkeletonText } from '@ionic/angular/ion-skeleton-text';
import { type Choice, isSameChoice } from './choice';
import { Field, field, formAround } from './field';

/** A few choices in one line, each to be turned on and off. The form holds those that are on, in their order. */
@Component({
  selector: 'app-chips-field',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonButton, IonSkeletonText],
  hostDirectives: [field],
  viewProviders: formAround,
  template: `
    <h2 class="heading">{{ field.title() }}</h2>
    <div role="group" class="pills" [attr.aria-label]="field.title()">
      @for (choice of choices(); track choice.value) {
        @let isOn = isChosen(choice);
        <ion-button
          [color]="isOn ? 'default' : 'medium'"
          [fill]="isOn ? 'solid' : 'outline'"
          [attr.aria-pressed]="isOn"
          (click)="toggle(choice)"
        >
          {{ choice.text }}
        </ion-button>
      }
      @if (!choices()) {
        @for (place of [1, 2, 3, 4]; track place) {
          <ion-skeleton-text animated />
        }
      }
    </div>
  `,
  host: { class: 'card' },
  styles: `
    :host {
      display: block;
      padding: var(--gap-4) 0 var(--gap-2);
    }
    h2 {
      padding: 0 var(--gap-4) 4px;
    }
    ion-skeleton-text {
      flex: none;
      width: 92px;
      height: 36px;
      margin: 4px 0;
      border-radius: 18px;
    }
  `,
})
export class ChipsField {
  protected readonly field = inject(Field);
  /** Nothing while they are on their way. */
  readonly choices = input.required<readonly Choice[] | undefined>();

  /**
   * A value that is no array, such as null in an empty form, counts as nothing chosen.
   */
  private readonly chosen = computed(() => {
    const value = this.field.value();
    return Array.isArray(value) ? (value as unknown[]) : [];
  });

  protected isChosen({ value }: Choice): boolean {
    // Compared by isSameChoice, as in toggle(), so that a chip shown as on is also the one a tap
    // takes out.
    return this.chosen().some((other) => isSameChoice(other, value));
  }

  protected toggle(choice: Choice): void {
    // Values that have no chip among the choices stay in the list too.
    const others = this.chosen().filter((other) => !isSameChoice(other, choice.value));
    // With [3, 5] held, a tap on 5 gives [3] and a tap on 7 gives [3, 5, 7]: the order is that of
    // turning on, not that of the chips. The held array is left unchanged.
    this.field.choose(this.isChosen(choice) ? others : [...others, choice.value]);
  }
}
