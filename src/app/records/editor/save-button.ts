import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { FormGroup } from '@angular/forms';
import { IonButton } from '@ionic/angular/ion-button';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { map, startWith, switchMap } from 'rxjs';
import { type TextKey, TextPipe } from '../../core/texts';
import type { Saving } from './saving';

/** The button that ends an editor. It waits for a valid form, and for a save that runs. */
@Component({
  selector: 'app-save-button',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonButton, IonSpinner, TextPipe],
  template: `
    <ion-button
      expand="block"
      type="submit"
      [disabled]="!isValid() || !isReady() || saving().isRunning()"
    >
      @if (saving().isRunning() && !isElsewhere()) {
        <ion-spinner slot="start" name="crescent" />
      }
      {{ label() | text }}
    </ion-button>
  `,
  styles: `
    /* It may come up under the finger that has opened the editor. A second tap there saves nothing. */
    :host {
      display: block;
      animation: come-up 700ms;
    }
    @keyframes come-up {
      from,
      to {
        pointer-events: none;
      }
    }
  `,
})
export class SaveButton {
  readonly form = input.required<FormGroup>();
  readonly saving = input.required<Saving>();
  readonly label = input.required<TextKey>();
  /** Another button has begun the save that runs. */
  readonly isElsewhere = input(false);
  /** False while the record that is edited has not arrived. */
  readonly isReady = input(true);

  protected readonly isValid = toSignal(
    toObservable(this.form).pipe(
      switchMap((form) =>
        form.events.pipe(
          startWith(undefined),
          map(() => form.valid),
        ),
      ),
    ),
  );
}
