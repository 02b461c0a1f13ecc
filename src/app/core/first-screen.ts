import { inject, Injectable, signal } from '@angular/core';
import { NavigationEnd, type PreloadingStrategy, type Route, Router } from '@angular/router';
import { first, from, lastValueFrom, type Observable } from 'rxjs';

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

/** Until the user has looked around, other screens would only take the phone's time from what they tap. */
const HEAD_START = 2500;

/** Loads the other screens in the background, one after the other, while there is nothing else to do. */
@Injectable({ providedIn: 'root' })
export class PreloadInBackground implements PreloadingStrategy {
  private last: Promise<unknown> = inject(FirstScreen).drawn.then(() => later(HEAD_START));

  preload(_: Route, load: () => Observable<unknown>): Observable<unknown> {
    const loaded = this.last.then(atLeisure).then(() => lastValueFrom(load(), { defaultValue: 0 }));
    // One that fails is asked for again when somebody opens it.
    this.last = loaded.catch(() => undefined);
    return from(this.last);
  }
}

const later = (time: number) => new Promise<void>((resolve) => setTimeout(resolve, time));

/** Some phones can't tell when they are at leisure; a pause lets others go first. */
const atLeisure = () =>
  'requestIdleCallback' in globalThis
    ? new Promise((resolve) => requestIdleCallback(resolve))
    : later(50);
