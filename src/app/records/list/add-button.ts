/*
 * Pins a round add button to the lower end corner, in the fixed slot of the `ion-content` around
 * it, so it doesn't scroll with the rows. It has no output of its own: a click bubbles up to the
 * host element, where the parent listens.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { IonFab } from '@ionic/angular/ion-fab';
import { IonFabButton } from '@ionic/angular/ion-fab-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { type TextKey, TextPipe } from '../../core/texts';

/** The floating button that adds something to a list. */
@Component({
  selector: 'app-add-button',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonFab, IonFabButton, IonIcon, TextPipe],
  host: { slot: 'fixed' },
  template: `
    <ion-fab vertical="bottom" horizontal="end">
      <ion-fab-button [attr.aria-label]="label() | text"
        ><ion-icon name="add" aria-hidden="true"
      /></ion-fab-button>
    </ion-fab>
  `,
  styles: `
    :host {
      inset-block-end: 0;
      inset-inline-end: 0;
      z-index: 10;
      margin: 0 var(--notch-right) var(--ion-safe-area-bottom, 0px) var(--notch-left);
      padding: 16px;
    }
    ion-fab {
      position: static;
    }
  `,
})
export class AddButton {
  /**
   * The icon is hidden from screen readers, so this text is the button's only name.
   */
  readonly label = input.required<TextKey>();
}
