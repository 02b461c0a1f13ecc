import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { IonBackButton } from '@ionic/angular/ion-back-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonTitle } from '@ionic/angular/ion-title';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { type TextKey, TextPipe } from '../../core/texts';

/** The header of the screens behind the settings menu. */
@Component({
  selector: 'app-settings-header',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonBackButton, IonButtons, IonHeader, IonTitle, IonToolbar, TextPipe],
  // What a template writes out would come up under the mouse, as the browser's own hint.
  host: { '[attr.title]': 'null' },
  template: `
    <ion-header>
      <ion-toolbar>
        <ion-buttons slot="start"><ion-back-button defaultHref="/settings/list" /></ion-buttons>
        <ion-title role="heading" aria-level="1">
          <span>{{ title() | text }}</span>
        </ion-title>
      </ion-toolbar>
    </ion-header>
  `,
})
export class SettingsHeader {
  readonly title = input.required<TextKey>();
}
