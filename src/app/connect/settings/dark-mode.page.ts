/*
 * Offers on, off and the system default as a radio group of preview tiles. The stored look is read
 * from Appearance at the start; a choice goes back to Appearance and into a local signal that
 * marks the selected tile.
 */
import { ChangeDetectionStrategy, Component, inject, signal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { Appearance, type Look } from '../../core/appearance';
import { followArrowKeys } from '../../records/pieces/arrow-keys';
import { PreviewTile } from './preview-tile';
import { SettingsHeader } from './settings-header';
import { TextPipe, type TextKey } from '../../core/texts';

const CHOICES: { value: Look; label: TextKey }[] = [
  { value: 'on', label: 'on' },
  { value: 'off', label: 'off' },
  { value: 'default', label: 'system_default_string' },
];

@Component({
  selector: 'app-dark-mode',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonContent, PreviewTile, SettingsHeader, TextPipe],
  template: `
    <app-settings-header title="dark_mode" />
    <ion-content (keydown)="followArrowKeys($event)">
      <div class="tiles" role="radiogroup" [attr.aria-label]="'dark_mode' | text">
        @for (choice of choices; track choice.value) {
          <button
            type="button"
            role="radio"
            [attr.aria-checked]="choice.value === defaultValue()"
            [class]="appearance.looksDark(choice.value) ? 'look-dark' : 'look-light'"
            (click)="toggleTheme(choice.value)"
          >
            <app-preview-tile
              [label]="choice.label | text"
              [selected]="choice.value === defaultValue()"
            />
          </button>
        }
      </div>
    </ion-content>
  `,
})
export class DarkModePage {
  /**
   * A template reaches only members of its component, so the imported function needs a field.
   */
  protected readonly followArrowKeys = followArrowKeys;
  /**
   * The template asks it about each choice, so a tile takes the look it stands for and not the one
   * in use.
   */
  protected readonly appearance = inject(Appearance);

  protected readonly choices = CHOICES;
  /**
   * Until the stored look has been read, the system default is marked.
   */
  protected readonly defaultValue = signal<Look>('default');

  async ngOnInit(): Promise<void> {
    this.defaultValue.set(await this.appearance.storedLook());
  }

  protected toggleTheme(value: Look): void {
    // Nothing is awaited here, so the mark moves to the tapped tile at once.
    this.appearance.chooseLook(value);
    this.defaultValue.set(value);
  }
}
