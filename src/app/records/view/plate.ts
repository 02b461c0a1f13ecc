import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { type TextKey, TextPipe } from '../../core/texts';
import type { Status } from '../pieces/statuses';

/** A button on a record's plate. */
export interface PlateButton {
  label?: TextKey;
  /** Words that are no text of the app's: a number, or "PDF". */
  text?: string;
  /** The one that matters most is filled, the way to the editor outlined in the theme's colour. */
  rank?: 'main' | 'edit';
  /** Of the filled one, where that isn't the theme's. */
  color?: 'default' | 'secondary' | 'danger';
  icon?: string;
  /** Only the icon shows; the label is spoken. */
  isIcon?: boolean;
  opensMenu?: boolean;
  isDisabled?: boolean;
  /** What it began goes on; a spinner takes the icon's place. */
  isBusy?: boolean;
  /** Twelfths of the plate's width: half of it, unless said otherwise. */
  width?: number;
  if?: boolean;
  choose: () => unknown;
}

/** The dark head of a record: its status, and what can be done with it. */
@Component({
  selector: 'app-plate',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonButton, IonIcon, IonSpinner, TextPipe],
  host: { class: 'plate' },
  template: `
    @if (label(); as label) {
      <div class="status">
        {{ label | text }}
        @if (status(); as status) {
          <strong [style.color]="status.color">{{ status.name | text }}</strong>
        }
      </div>
    }
    <ng-content />
    <div class="actions">
      @for (button of buttons(); track $index) {
        @if (button.if ?? true) {
          <ion-button
            expand="block"
            [class.plain]="!button.rank"
            [fill]="button.rank === 'main' ? 'solid' : 'outline'"
            [color]="button.color"
            [disabled]="!!button.isDisabled || !!button.isBusy"
            [style.--twelfths]="button.width ?? 6"
            [attr.aria-label]="button.isIcon ? (button.label! | text) : undefined"
            (click)="button.choose()"
          >
            @if (button.isBusy) {
              <ion-spinner slot="start" name="crescent" />
            } @else if (button.icon; as icon) {
              <ion-icon
                aria-hidden="true"
                [slot]="button.isIcon ? 'icon-only' : 'start'"
                [name]="icon.includes('/') ? undefined : icon"
                [src]="icon.includes('/') ? icon : undefined"
              />
            }
            @if (!button.isIcon) {
              {{ button.label ? (button.label | text) : button.text }}
            }
            @if (button.opensMenu) {
              <ion-icon slot="end" name="down" aria-hidden="true" />
            }
          </ion-button>
        }
      }
    </div>
  `,
  styles: `
    :host {
      display: block;
    }
    strong {
      color: var(--text);
    }
    .actions {
      display: flex;
      flex-wrap: wrap;
      gap: var(--gap-2);
    }
    /* Each takes its share of the row. One that needs more sends the last into the next row. */
    ion-button {
      --padding-start: 8px;
      --padding-end: 8px;
      flex: var(--twelfths) 0 calc(var(--twelfths) * 7%);
      min-width: min-content;
    }
    ion-icon[slot='icon-only'] {
      font-size: 22px;
    }
  `,
})
export class Plate {
  readonly label = input<TextKey | null>('status');
  readonly status = input<Status>();
  readonly buttons = input.required<readonly PlateButton[]>();
}
