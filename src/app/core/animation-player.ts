import { Injectable, type Provider } from '@angular/core';
import { AnimationLoader, provideLottieOptions } from 'ngx-lottie';
import { filter, map } from 'rxjs';

/**
 * A veil may have lifted before the player comes. What began to play then, nothing would ever stop: it would go on
 * out of sight until the app ends, and keep the whole screen that it belonged to.
 */
@Injectable()
class TimelyLoader extends AnimationLoader {
  override loadAnimation(options: Parameters<AnimationLoader['loadAnimation']>[0]) {
    return this.player$.pipe(
      filter(() => options.container.isConnected),
      map((player) => this.createAnimationItem(player, options)),
    );
  }
}

/** What plays the app's animations. It is loaded when the first one is shown. */
export const provideAnimationPlayer = (
  player = () => import('lottie-web/build/player/esm/lottie_light.min.js'),
): Provider[] => [
  provideLottieOptions({ player }),
  { provide: AnimationLoader, useClass: TimelyLoader },
];
