import { inject, Injectable, signal } from '@angular/core';
import { toObservable } from '@angular/core/rxjs-interop';
import { NavigationEnd, type PreloadingStrategy, type Route, Router } from '@angular/router';
import { first, type Observable, switchMap } from 'rxjs';

/** Tells when the first screen has been drawn. What nobody waits for begins then. */
@Injectable({ providedIn: 'root' })
export class FirstScreen {
  readonly stands = signal(false);

  constructor() {
    const arrived = inject(Router).events.pipe(first((event) => event instanceof NavigationEnd));
    // The page is laid out in the frame after the navigation, and painted before the one after that.
    arrived.subscribe(() =>
      requestAnimationFrame(() => requestAnimationFrame(() => this.stands.set(true))),
    );
  }
}

/** Loads the other screens in the background, once the first one stands. */
@Injectable({ providedIn: 'root' })
export class PreloadInBackground implements PreloadingStrategy {
  private readonly begin = toObservable(inject(FirstScreen).stands).pipe(first(Boolean));

  preload(_: Route, load: () => Observable<unknown>): Observable<unknown> {
    return this.begin.pipe(switchMap(load));
  }
}
