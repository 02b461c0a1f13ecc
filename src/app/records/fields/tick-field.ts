import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { IonCheckbox } from '@ionic/angular/ion-checkbox';
import { IonToggle } from '@ionic/angular/ion-toggle';
import { Field, field, formAround } from './field';

/**
 * A tick box or a switch. It shows whatever counts as true, and keeps that value until somebody taps it:
 * some start with an id or a name, which the server wants back.
 */
@Component({
  selector: 'app-tick-field',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonCheckbox, IonToggle],
  hostDirectives: [field],
  viewProviders: formAround,
  template: `
    @if (isSwitch()) {
      <ion-toggle
        mode="ios"
        [disabled]="field.isDisabled()"
        [checked]="!!field.value()"
        (ionChange)="set($event.detail.checked)"
      >
        {{ field.title() }}
      </ion-toggle>
    } @else {
      <ion-checkbox
        labelPlacement="end"
        justify="start"
        [disabled]="field.isDisabled()"
        [checked]="!!field.value()"
        (ionChange)="set($event.detail.checked)"
      >
        {{ field.title() }}
      </ion-checkbox>
    }
  `,
  styles: `
    ion-checkbox,
    ion-toggle {
      width: 100%;
      min-height: 44px;
      display: flex;
      align-items: center;
    }
  `,
})
export class TickField {
  protected readonly field = inject(Field);
  readonly isSwitch = input(false);
  /** What a ticked box holds; some keep the text of their option. */
  readonly ticked = input<unknown>(true);

  protected set(isTicked: boolean): void {
    this.field.choose(isTicked && this.ticked());
  }
}
