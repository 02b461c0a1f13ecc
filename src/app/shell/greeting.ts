import { inject, Injectable, signal } from '@angular/core';
import { INTRO_KEY } from '../core/store-keys';
import { Preferences } from '../phone/preferences';

/**
 * Whoever opens the app for the first time is greeted at once. To build the frame, and to find the way to the first
 * screen, takes a slow phone a while; the same screen waits there, and takes over unseen.
 */
@Injectable({ providedIn: 'root' })
export class Greeting {
  private readonly preferences = inject(Preferences);
  readonly isOn = signal(false);

  async prepare(): Promise<void> {
    const isFirst = (await this.preferences.get(INTRO_KEY)) !== 'true';
    this.isOn.set(isFirst && location.pathname === '/');
  }
}
