import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { linkTo } from '../../core/addresses';
import { WrittenPipe } from '../../core/markup';
import { type TextKey, TextPipe } from '../../core/texts';

/** A small grey label over its value, on a record's card. Phone, mail and web addresses can be tapped. */
@Component({
  selector: 'app-fact',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [TextPipe, WrittenPipe],
  host: { '[class.whole]': 'hasLongWord() || undefined' },
  template: `
    <p class="label">
      @if (label(); as label) {
        {{ label | text }}
      } @else {
        {{ caption() }}
      }
    </p>
    <div class="value">
      @if (link(); as link) {
        <a [href]="link" dir="ltr" target="_blank" rel="noopener">{{ value() }}</a>
      } @else if (markup(); as markup) {
        <bdi [innerHTML]="markup | written"></bdi>
      } @else {
        <bdi>{{ value() }}</bdi>
      }
      <ng-content />
    </div>
  `,
})
export class Fact {
  readonly label = input<TextKey>();
  readonly caption = input('');
  readonly value = input<string | number | null>();
  /** A value that the server stores with its line breaks as markup. */
  readonly markup = input<string | null>();
  readonly is = input<'phone' | 'email' | 'website'>();

  /** What can't be broken takes a whole row instead of half of one. */
  protected readonly hasLongWord = computed(() => /\S{20}/.test(String(this.value() ?? '')));

  protected readonly link = computed(() => {
    const value = String(this.value() ?? '').trim();
    if (!value) return undefined;
    switch (this.is()) {
      case 'phone':
        return linkTo('tel', value);
      case 'email':
        return linkTo('mailto', value);
      case 'website':
        return /^https?:\/\//i.test(value) ? value : `https://${value}`;
      default:
        return undefined;
    }
  });
}
