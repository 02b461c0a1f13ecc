import { ChangeDetectionStrategy, Component, input, model } from '@angular/core';
import { type TextKey, TextPipe } from '../../core/texts';
import { followArrowKeys } from './arrow-keys';

export interface Tab {
  value: string;
  label: TextKey;
  isDisabled?: boolean;
  /** Something on it has to be put right. */
  isWrong?: boolean;
}

/**
 * One scrolling line of tabs, or with `isSegment` two halves of a box. The tabulator key comes to the open tab
 * and goes on to what it shows; arrow keys lead to the others.
 */
@Component({
  selector: 'app-tab-strip',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [TextPipe],
  host: {
    role: 'tablist',
    '[class.segment]': 'isSegment()',
    '(keydown)': 'followArrowKeys($event)',
  },
  template: `
    <div class="sideways">
      @for (tab of tabs(); track tab.value) {
        <button
          #button
          type="button"
          role="tab"
          [attr.aria-selected]="tab.value === selected()"
          [attr.tabindex]="tab.value === selected() ? 0 : -1"
          [attr.aria-invalid]="tab.isWrong || null"
          [disabled]="tab.isDisabled"
          (click)="choose(tab.value, button)"
        >
          {{ tab.label | text }}
        </button>
      }
    </div>
  `,
  styleUrl: './tab-strip.css',
})
export class TabStrip {
  readonly tabs = input.required<readonly Tab[]>();
  readonly selected = model.required<string>();
  readonly isSegment = input(false);
  protected readonly followArrowKeys = followArrowKeys;

  protected choose(value: string, button: HTMLElement): void {
    // A tab begins at its top, however far somebody has read in the one before.
    const content = button.closest('.ion-page')?.querySelector('ion-content');
    if (value !== this.selected()) void content?.scrollToTop();
    this.selected.set(value);
    button.scrollIntoView({ behavior: 'smooth', inline: 'center', block: 'nearest' });
  }
}
