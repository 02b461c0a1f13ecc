/*
 * Draws one slide for each entry of slides and a row of bullets that tells which one is in view.
 * The browser does the swiping through scroll snapping; the code merely listens. Each scroll event
 * runs follow, which turns the position into an index and puts it into current, and the bullet of
 * that index is widened. Nothing flows the other way: setting current wouldn't move the slides.
 */
import { ChangeDetectionStrategy, Component, input, signal } from '@angular/core';
import { type TextKey, TextPipe } from '../../core/texts';
import type { StatusShare } from './dashboard';

interface Slide {
  /**
   * Also identifies the slide in both loops of the template, so no two slides may share a title.
   */
  title: TextKey;
  shares: StatusShare[];
}

/** The server names the colours of its statuses; a draft has none of its own. */
const FILLS: Record<string, string> = {
  info: 'var(--dot-info)',
  success: 'var(--c-success)',
  warning: 'var(--c-warning)',
  danger: 'var(--c-danger)',
};

/** Slides to be swiped through, each with a bar for every status that a document can have. */
@Component({
  selector: 'app-status-slides',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [TextPipe],
  host: { class: 'card' },
  template: `
    <div class="slides" tabindex="0" (scroll)="follow($event)">
      @for (slide of slides(); track slide.title) {
        <section>
          <h2 class="heading">{{ slide.title | text }}</h2>
          @for (share of slide.shares; track $index) {
            <p>
              <span>{{ share.total }} {{ share.status }}</span>
              <span class="percent">{{ share.percent }}%</span>
            </p>
            <div class="bar">
              <div
                [style.width.%]="share.percent_decimal * 100"
                [style.background]="fillOf(share)"
              ></div>
            </div>
          }
        </section>
      }
    </div>
    <div class="bullets" aria-hidden="true">
      @for (slide of slides(); track slide.title) {
        <i [class.current]="$index === current()"></i>
      }
    </div>
  `,
  styles: `
    :host {
      display: block;
      overflow: hidden;
      padding-bottom: var(--gap-4);
    }
    /* Slides go from left to right in every language; their texts don't. */
    .slides {
      display: flex;
      direction: ltr;
      overflow-x: auto;
      scroll-snap-type: x mandatory;
      scrollbar-width: none;
    }
    section {
      flex: none;
      box-sizing: border-box;
      width: 100%;
      padding: var(--gap-4);
      scroll-snap-align: start;
      scroll-snap-stop: always;
    }
    :host-context([dir='rtl']) section {
      direction: rtl;
    }
    p {
      display: flex;
      justify-content: space-between;
      margin: var(--gap-3) 0 6px;
      font-size: 0.8125rem;
      line-height: 1.125rem;
    }
    .percent {
      color: var(--muted);
      font-variant-numeric: tabular-nums;
    }
    .bar,
    .bar div {
      height: 4px;
      border-radius: 2px;
    }
    .bar {
      background: var(--seg);
    }
    .bar div {
      transition: width 300ms;
    }
    .bullets {
      display: flex;
      justify-content: center;
      gap: 6px;
      direction: ltr;
    }
    i {
      width: 8px;
      height: 8px;
      border-radius: 4px;
      background: var(--line);
      transition: width 200ms;
    }
    .current {
      width: 20px;
      background: var(--c-primary);
    }
  `,
})
export class StatusSlides {
  readonly slides = input.required<Slide[]>();

  protected readonly current = signal(0);
  /**
   * A name that FILLS doesn't know gets the grey: danger becomes var(--c-danger), while an empty
   * or new name becomes #acacac.
   */
  protected readonly fillOf = ({ color }: StatusShare) => FILLS[color] ?? '#acacac';

  /**
   * Every slide is as wide as the box, so position divided by width gives the index, and rounding
   * switches the bullet halfway. With a width of 360, a position of 170 gives 0.47 and thus 0, and
   * 200 gives 0.56 and thus 1. This relies on the box being laid out from left to right: in a
   * right-to-left box scrollLeft would run below zero.
   */
  protected follow({ target }: Event): void {
    const { scrollLeft, clientWidth } = target as HTMLElement;
    this.current.set(Math.round(scrollLeft / clientWidth));
  }
}
