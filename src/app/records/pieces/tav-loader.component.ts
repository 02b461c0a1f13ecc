import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { type AnimationOptions, LottieComponent } from 'ngx-lottie';
import { wantsLessMotion } from '../../core/appearance';
import { TextPipe } from '../../core/texts';

const THEMES = ['default', 'orange', 'purple', 'red', 'midnight_serenity'];

/** Covers a busy screen, so that nothing under it can be used. */
@Component({
  selector: 'app-tav-loader',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [LottieComponent, TextPipe],
  // Clear of the scrolling part: the veil lies over what is in sight.
  host: { slot: 'fixed' },
  template: `
    @if (isLoading()) {
      <div class="veil" role="status" [attr.aria-label]="'loading' | text">
        @if (animation) {
          <ng-lottie [options]="animation" />
        }
      </div>
    }
  `,
  styles: `
    :host {
      inset: 0;
      z-index: 1000;
      pointer-events: none;
    }
    .veil {
      display: grid;
      place-items: center;
      height: 100%;
      background: var(--veil);
      pointer-events: auto;
    }
    ng-lottie {
      width: 80%;
      max-width: 320px;
    }
  `,
})
export class TavLoaderComponent {
  readonly isLoading = input(true);

  /** The theme of the moment the screen opened. */
  protected readonly animation = animationOf(document.body.getAttribute('app-theme'));
}

function animationOf(theme: string | null): AnimationOptions | undefined {
  const name = theme === '' || theme === 'null' ? 'default' : theme;
  if (!name || !THEMES.includes(name)) return undefined;
  return { path: `/assets/${name}-loader.json`, autoplay: !wantsLessMotion() };
}
