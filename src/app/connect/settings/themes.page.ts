/*
 * Lets the user pick a theme from a radio group of preview tiles. The stored theme is read once
 * when the page starts and kept in a signal, which marks the matching tile; a tap changes the
 * signal and then hands the theme to `Appearance`.
 */
import { ChangeDetectionStrategy, Component, inject, signal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { Appearance, type Theme } from '../../core/appearance';
import { followArrowKeys } from '../../records/pieces/arrow-keys';
import { PreviewTile } from './preview-tile';
import { SettingsHeader } from './settings-header';
import { TextPipe, type TextKey } from '../../core/texts';

/**
 * The tiles appear in this order. Each `value` has to be unique, since the template tracks the
 * tiles by it and compares it to find the chosen one.
 */
const THEMES: { value: Theme; label: TextKey }[] = [
  { value: '', label: 'default' },
  { value: 'orange', label: 'orange' },
  { value: 'purple', label: 'purple' },
  { value: 'red', label: 'red' },
  { value: 'midnight_serenity', label: 'midnight_serenity' },
];

@Component({
  selector: 'app-themes',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonContent, PreviewTile, SettingsHeader, TextPipe],
  template: `
    <app-settings-header title="themes" />
    <ion-content (keydown)="followArrowKeys($event)">
      <div class="tiles" role="radiogroup" [attr.aria-label]="'themes' | text">
        @for (theme of themes; track theme.value) {
          <button
            type="button"
            role="radio"
            [attr.aria-checked]="theme.value === defaultValue()"
            [attr.tile-theme]="theme.value || 'default'"
            (click)="toggleTheme(theme.value)"
          >
            <app-preview-tile
              [label]="theme.label | text"
              [selected]="theme.value === defaultValue()"
            />
          </button>
        }
      </div>
    </ion-content>
  `,
})
export class ThemesPage {
  /**
   * A template reaches only members of its class, so the imported function is repeated as a field.
   */
  protected readonly followArrowKeys = followArrowKeys;
  private readonly appearance = inject(Appearance);

  protected readonly themes = THEMES;
  protected readonly defaultValue = signal<Theme>('');

  async ngOnInit(): Promise<void> {
    // The tiles are drawn before the stored theme is known; setting the signal is what makes this
    // `OnPush` page draw them again.
    this.defaultValue.set(await this.appearance.storedTheme());
  }

  protected toggleTheme(value: Theme): void {
    // The mark moves at once, without waiting for what `Appearance` does with the choice.
    this.defaultValue.set(value);
    this.appearance.chooseTheme(value);
  }
}
