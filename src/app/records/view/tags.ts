/*
 * Turns a record's comma-joined tags into chips on a card, and draws no card when nothing is left
 * after splitting.
 */
import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import type { Written } from '../../core/values';
import { Fact } from './fact';

/** A record's tags, as a card on it. */
@Component({
  selector: 'app-tags',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [Fact],
  template: `
    @if (each().length) {
      <div class="card facts">
        <app-fact class="whole" label="tags">
          <div class="chips">
            @for (tag of each(); track $index) {
              <span class="chip">{{ tag }}</span>
            }
          </div>
        </app-fact>
      </div>
    }
  `,
  styles: `
    :host {
      display: contents;
    }
  `,
})
export class Tags {
  /** Joined by commas, as the server keeps them. */
  readonly tags = input.required<Written>();
  /**
   * Splitting an empty text gives one empty piece, so the filter is what keeps the card away from
   * an untagged record; "a,,b" gives two chips.
   */
  protected readonly each = computed(() =>
    String(this.tags() ?? '')
      .split(',')
      .filter(Boolean),
  );
}
