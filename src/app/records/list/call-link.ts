/*
 * Renders a telephone link that keeps its click from reaching the row around it. Only the bubbling
 * stops, so the browser still follows the link.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { linkTo } from '../../core/addresses';
import { afterPaint } from '../../core/first-screen';
import { TextPipe } from '../../core/texts';

/** Dials a number from within a row, without opening the row. */
@Component({
  selector: 'app-call-link',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonIcon, TextPipe],
  template: `
    <a
      [href]="linkTo('tel', number())"
      [attr.aria-label]="('call' | text) + ' ' + number()"
      (click)="$event.stopPropagation()"
    >
      @if (stands()) {
        <ion-icon src="/assets/icon/phone.svg" aria-hidden="true" />
      }
    </a>
  `,
  styles: `
    a {
      display: grid;
      place-items: center;
      width: 44px;
      height: 44px;
      margin: -8px -8px -8px 0;
      margin-inline: 0 -8px;
      color: var(--c-primary);
      font-size: 22px;
    }
  `,
})
export class CallLink {
  /**
   * Just the icon waits for this. The link measures 44 by 44 pixels from the start, so nothing
   * moves when the icon comes.
   */
  protected readonly stands = afterPaint();
  protected readonly linkTo = linkTo;
  readonly number = input.required<string>();
}
