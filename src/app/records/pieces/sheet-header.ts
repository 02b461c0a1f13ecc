/*
 * Draws the toolbar of a modal and closes that modal itself, so the content around it needs no
 * handler for the button; what stands between its tags lands in the same toolbar.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonTitle } from '@ionic/angular/ion-title';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { ModalController } from '@ionic/angular/modal-controller';
import { TextPipe } from '../../core/texts';

/** The head of a sheet: "Close", which leaves without a result, and a title if there is one. */
@Component({
  selector: 'app-sheet-header',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonButton, IonButtons, IonHeader, IonTitle, IonToolbar, TextPipe],
  template: `
    <ion-header class="sheet">
      <ion-toolbar>
        <ion-buttons slot="start">
          <ion-button color="primary" (click)="close()">{{ 'close' | text }}</ion-button>
        </ion-buttons>
        @if (title(); as title) {
          <ion-title role="heading" aria-level="1">
            <span>{{ title }}</span>
          </ion-title>
        }
        <ng-content />
      </ion-toolbar>
    </ion-header>
  `,
})
export class SheetHeader {
  private readonly modals = inject(ModalController);
  /**
   * An empty title is falsy in the template, so no heading element is made for it.
   */
  readonly title = input('');

  protected close(): void {
    // Neither data nor a role is passed, so code that awaits the dismissal finds undefined data.
    void this.modals.dismiss();
  }
}
