/*
 * Keeps the body's dark class and app-theme attribute in step with the stored choices and, for the
 * look 'default', with the system's setting. Every change of look ends in applyLook, which sets
 * isDark and the class together. A choice shows at once, and its storing isn't waited for.
 */
import { inject, Injectable, signal } from '@angular/core';
import { Preferences } from '../phone/preferences';
import { sendAppEvent } from './events';
import { DARK_MODE_KEY, THEME_KEY } from './store-keys';

export type Look = 'on' | 'off' | 'default';
export type Theme = '' | 'orange' | 'purple' | 'red' | 'midnight_serenity';

/**
 * Whatever else is stored, or null for nothing, counts as 'default'.
 */
const asLook = (stored: string | null): Look =>
  stored === 'on' || stored === 'off' ? stored : 'default';

/** Some people get dizzy from what slides and turns. */
export const wantsLessMotion = () => matchMedia('(prefers-reduced-motion: reduce)').matches;

/** The dark or light look and the colour theme, marked on the body for the stylesheet. */
@Injectable({ providedIn: 'root' })
export class Appearance {
  private readonly preferences = inject(Preferences);
  private readonly system = window.matchMedia('(prefers-color-scheme: dark)');

  readonly systemIsDark = signal(this.system.matches);
  /** For what the stylesheet doesn't reach, such as charts. */
  readonly isDark = signal(document.body.classList.contains('dark'));

  constructor() {
    this.system.addEventListener('change', ({ matches }) => {
      // Has to come before the look is applied, because looksDark reads it for 'default'. A stored
      // 'on' or 'off' outweighs it, and the look stays.
      this.systemIsDark.set(matches);
      void this.applyStoredLook();
    });
  }

  looksDark(look: Look): boolean {
    return look === 'default' ? this.systemIsDark() : look === 'on';
  }

  async storedLook(): Promise<Look> {
    return asLook(await this.preferences.get(DARK_MODE_KEY));
  }

  async storedTheme(): Promise<Theme> {
    return ((await this.preferences.get(THEME_KEY)) ?? '') as Theme;
  }

  async applyStored(): Promise<void> {
    await this.applyStoredLook();
    document.body.setAttribute('app-theme', await this.storedTheme());
  }

  chooseLook(look: Look): void {
    this.applyLook(look);
    void this.preferences.set(DARK_MODE_KEY, look);
  }

  chooseTheme(theme: Theme): void {
    document.body.setAttribute('app-theme', theme);
    void this.preferences.set(THEME_KEY, theme);
    // Sent after the attribute is set, so whoever listens finds the new theme on the body, though
    // it may not be stored yet.
    sendAppEvent('app:theme_changed');
  }

  private async applyStoredLook(): Promise<void> {
    this.applyLook(await this.storedLook());
  }

  private applyLook(look: Look): void {
    this.isDark.set(this.looksDark(look));
    document.body.classList.toggle('dark', this.isDark());
  }
}
