import { inject, Injectable, signal } from '@angular/core';
import { NavigationEnd, type PreloadingStrategy, type Route, Router } from '@angular/router';
import { first, from, type Observable, switchMap } from 'rxjs';

/** Tells when the first screen has been drawn. What nobody waits for begins then. */
@Injectable({ providedIn: 'root' })
export class FirstScreen {
  readonly stands = signal(false);
  readonly drawn = new Promise<void>((resolve) => {
    const arrived = inject(Router).events.pipe(first((event) => event instanceof NavigationEnd));
    // Laid out in the next frame, painted soon after: what begins too early still holds that up.
    arrived.subscribe(() => requestAnimationFrame(() => setTimeout(resolve, 100)));
  });

  constructor() {
    void this.drawn.then(() => this.stands.set(true));
  }
}

/** Loads the other screens in the background, once the first one stands. */
@Injectable({ providedIn: 'root' })
export class PreloadInBackground implements PreloadingStrategy {
  private readonly drawn = inject(FirstScreen).drawn;

  preload(_: Route, load: () => Observable<unknown>): Observable<unknown> {
    return from(this.drawn).pipe(switchMap(load));
  }
}
