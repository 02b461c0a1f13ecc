import { ChangeDetectionStrategy, Component, inject, signal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { TranslatePipe } from '@ngx-translate/core';
import { Appearance, type Theme } from '../../core/appearance';
import type { TextKey } from '../../core/text-key';
import { PreviewTile } from './preview-tile';
import { SettingsHeader } from './settings-header';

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
  imports: [IonContent, PreviewTile, SettingsHeader, TranslatePipe],
  template: `
    <app-settings-header title="themes" />
    <ion-content>
      <div class="tiles" role="radiogroup" [attr.aria-label]="'themes' | translate">
        @for (theme of themes; track theme.value) {
          <button
            type="button"
            role="radio"
            [attr.aria-checked]="theme.value === defaultValue()"
            [attr.tile-theme]="theme.value || 'default'"
            (click)="toggleTheme(theme.value)"
          >
            <app-preview-tile
              [label]="theme.label | translate"
              [selected]="theme.value === defaultValue()"
            />
          </button>
        }
      </div>
    </ion-content>
  `,
})
export class ThemesPage {
  private readonly appearance = inject(Appearance);

  protected readonly themes = THEMES;
  protected readonly defaultValue = signal<Theme>('');

  async ngOnInit(): Promise<void> {
    this.defaultValue.set(await this.appearance.storedTheme());
  }

  protected toggleTheme(value: Theme): void {
    this.defaultValue.set(value);
    this.appearance.chooseTheme(value);
  }
}
