/*
 * Draws a card from its inputs: a ring with a picture in its middle, a line of figures and a
 * translated label. The ring's path is declared to be 100 long and is drawn as one dash of that
 * length, so a percentage serves directly as a length. The template shifts the dash by 100 less
 * the share, and the style sheet animates that shift.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { Appearance } from '../../core/appearance';
import { afterPaint } from '../../core/first-screen';
import { type TextKey, TextPipe } from '../../core/texts';

/** How many of a kind are in a certain state, beside a ring that shows their share. */
@Component({
  selector: 'app-ring-card',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [TextPipe],
  host: { class: 'card' },
  template: `
    <svg viewBox="-57 -57 114 114" aria-hidden="true">
      <circle class="disc" r="54" />
      <circle
        class="arc"
        r="54"
        pathLength="100"
        [style.stroke-dashoffset]="100 - Number(percent() ?? 0)"
      />
      <image
        x="-24"
        y="-24"
        width="48"
        height="48"
        [attr.href]="
          stands() ? '/assets/icon/' + picture() + (isDark() ? '-dark.svg' : '.svg') : null
        "
      />
    </svg>
    <span class="count" dir="auto">
      <strong>{{ count() ?? 0 }}</strong>&ngsp;<span>{{ of() }} {{ total() ?? 0 }}</span>
    </span>
    <span class="label">{{ label() | text }}</span>
  `,
  styles: `
    :host {
      display: grid;
      grid-template-columns: 48px 1fr;
      align-content: start;
      align-items: center;
      gap: 10px var(--gap-3);
      padding: var(--gap-3);
    }
    svg {
      width: 48px;
      height: 48px;
    }
    .disc {
      fill: var(--c-primary);
      opacity: 0.2;
    }
    .arc {
      fill: none;
      stroke: var(--c-primary);
      stroke-dasharray: 100;
      stroke-width: 5;
      transform: rotate(-90deg);
      transition: stroke-dashoffset 800ms;
      animation: fill 800ms;
    }
    @keyframes fill {
      from {
        stroke-dashoffset: 100;
      }
    }
    .count {
      justify-self: start;
      color: var(--muted);
      font-size: 0.8125rem;
      font-variant-numeric: tabular-nums;
    }
    .count span {
      white-space: nowrap;
    }
    strong {
      color: var(--text);
      font-size: 1.25rem;
      line-height: 1.5rem;
    }
    .label {
      grid-column: 1 / -1;
      color: var(--text-2);
      font-size: 0.8125rem;
      line-height: 1.125rem;
      font-weight: 500;
    }
  `,
})
export class RingCard {
  /**
   * The template reads it as a signal, so a card in view changes its picture along with the
   * appearance.
   */
  protected readonly isDark = inject(Appearance).isDark;
  /**
   * A template can't reach this global by itself; it has to be a member for percent to be
   * converted there.
   */
  protected readonly Number = Number;
  /** The picture follows its figure, which needn't wait for it. */
  protected readonly stands = afterPaint();

  /**
   * A bare name without folder or ending: bell would load /assets/icon/bell.svg, or bell-dark.svg
   * when dark, so both files must exist.
   */
  readonly picture = input.required<string>();
  readonly label = input.required<TextKey>();
  readonly count = input<number>();
  readonly total = input<number>();
  /**
   * Text is converted: '25' gives an offset of 75, which leaves a quarter of the ring drawn. Left
   * out, it counts as 0 and the ring stays empty.
   */
  readonly percent = input<number | string>();
  readonly of = input('of');
}
