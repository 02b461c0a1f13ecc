import { inject, Injectable, type Signal, signal } from '@angular/core';
import { NavigationEnd, type PreloadingStrategy, type Route, Router } from '@angular/router';
import { first, from, lastValueFrom, type Observable } from 'rxjs';

/**
 * Settles once what the screen holds now is painted: the kit shows a page one frame after it was laid out.
 * What nobody sees yet can wait until then.
 */
export const painted = () =>
  new Promise<void>((resolve) =>
    requestAnimationFrame(() => requestAnimationFrame(() => setTimeout(resolve))),
  );

/** For what may follow a frame later, so that the rest of its screen stands sooner. */
export function afterPaint(): Signal<boolean> {
  const isPainted = signal(false);
  void painted().then(() => isPainted.set(true));
  return isPainted.asReadonly();
}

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

/**
 * Loads the other screens in the background, one after the other, while there is nothing else to do. The lists
 * come first, and at once: whoever opens the menu taps one of them next, and they share most of their code.
 */
@Injectable({ providedIn: 'root' })
export class PreloadInBackground implements PreloadingStrategy {
  private readonly drawn = inject(FirstScreen).drawn;
  private lists: Promise<unknown> = this.drawn;
  private others: Promise<unknown> = this.lists
    .then(() => later(HEAD_START))
    .then(() => this.lists);

  preload({ path, loadChildren }: Route, load: () => Observable<unknown>): Observable<unknown> {
    const fetch = () => lastValueFrom(load(), { defaultValue: 0 });
    // An area is through only when its screens are: in the queue, they would wait behind it for ever.
    if (loadChildren) return from(this.drawn.then(fetch).catch(() => undefined));
    return from(this.enqueue(fetch, path === 'list' ? 'lists' : 'others'));
  }

  /** One that fails is asked for again when somebody opens it. */
  enqueue(load: () => Promise<unknown>, queue: 'lists' | 'others' = 'others'): Promise<unknown> {
    const loaded = this[queue].then(atLeisure).then(load);
    return (this[queue] = loaded.catch(() => undefined));
  }
}

export const later = (time: number) => new Promise<void>((resolve) => setTimeout(resolve, time));

/** Some phones can't tell when they are at leisure; a pause lets others go first. */
export const atLeisure = () =>
  'requestIdleCallback' in globalThis
    ? new Promise((resolve) => requestIdleCallback(resolve))
    : later(50);
