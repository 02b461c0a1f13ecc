import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { LottieComponent } from 'ngx-lottie';

/** Covers a busy screen, so that nothing under it can be used. */
@Component({
  selector: 'app-tav-loader',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [LottieComponent, TranslatePipe],
  template: `
    @if (isLoading()) {
      <div class="veil" role="status" [attr.aria-label]="'loading' | translate">
        <ng-lottie [options]="animation" />
      </div>
    }
  `,
  styles: `
    .veil {
      position: absolute;
      inset: 0;
      z-index: 1000;
      display: grid;
      place-items: center;
      background: var(--veil);
    }
    ng-lottie {
      width: 80%;
      max-width: 320px;
    }
  `,
})
export class TavLoaderComponent {
  readonly isLoading = input(false);

  /** The theme of the moment the screen opened. */
  protected readonly animation = {
    path: `/assets/${document.body.getAttribute('app-theme') || 'default'}-loader.json`,
  };
}
