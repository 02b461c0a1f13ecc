/*
 * Draws tabs as buttons and keeps the chosen value in a model that the parent can bind both ways.
 * It shows no content of its own: the parent does that by `selected`.
 */
import { ChangeDetectionStrategy, Component, input, model } from '@angular/core';
import { type TextKey, TextPipe } from '../core/texts';

/**
 * `value` has to be unique within a strip, as the loop tracks by it and the selected tab is found
 * by it.
 */
export interface Tab {
  value: string;
  label: TextKey;
  isDisabled?: boolean;
}

/** One scrolling line of tabs, or with `isSegment` two halves of a box. */
@Component({
  selector: 'app-tab-strip',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [TextPipe],
  host: { role: 'tablist', class: 'sideways', '[class.segment]': 'isSegment()' },
  template: `
    @for (tab of tabs(); track tab.value) {
      <button
        #button
        type="button"
        role="tab"
        [attr.aria-selected]="tab.value === selected()"
        [disabled]="tab.isDisabled"
        (click)="choose(tab.value, button)"
      >
        {{ tab.label | text }}
      </button>
    }
  `,
  styleUrl: './tab-strip.css',
})
export class TabStrip {
  readonly tabs = input.required<readonly Tab[]>();
  readonly selected = model.required<string>();
  readonly isSegment = input(false);

  protected choose(value: string, button: HTMLElement): void {
    this.selected.set(value);
    // Centring brings the neighbours of a tab at the edge into reach, and `nearest` avoids
    // needless vertical scrolling.
    button.scrollIntoView({ behavior: 'smooth', inline: 'center', block: 'nearest' });
  }
}
