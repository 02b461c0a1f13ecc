import { ChangeDetectionStrategy, Component } from '@angular/core';
import { LottieComponent } from 'ngx-lottie';
import { TextPipe } from '../../core/texts';

/** Nothing was found: the first frame of its animation, as a still picture. Its words are only spoken. */
@Component({
  selector: 'app-empty',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [LottieComponent, TextPipe],
  template: `
    <ng-lottie role="img" [attr.aria-label]="'no_data_yet' | text" [options]="picture" />
  `,
  styles: `
    :host {
      display: grid;
      justify-content: center;
      padding: 32px var(--gap-4);
    }
    ng-lottie {
      width: min(80vw, 280px);
    }
  `,
})
export class EmptyComponent {
  protected readonly picture = { path: '/assets/empty.json', autoplay: false, loop: false };
}
