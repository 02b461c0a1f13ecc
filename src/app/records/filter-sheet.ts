/*
 * Draws a header with a back arrow and a reset button, the projected filters, and a footer button
 * that shows the results. It holds no filter values: resetting and applying are only reported to
 * the parent, which owns the filters. Going back is the one action that the sheet carries out
 * itself, by dismissing the modal it stands in.
 */
import { ChangeDetectionStrategy, Component, inject, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonTitle } from '@ionic/angular/ion-title';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { ModalController } from '@ionic/angular/modal-controller';
import { TextPipe } from '../core/texts';

/** The frame around the filters of a list. Its back arrow leaves the list as it was. */
@Component({
  selector: 'app-filter-sheet',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    IonButton,
    IonButtons,
    IonContent,
    IonFooter,
    IonHeader,
    IonIcon,
    IonTitle,
    IonToolbar,
    TextPipe,
  ],
  template: `
    <ion-header>
      <ion-toolbar>
        <ion-buttons slot="start">
          <ion-button color="dark" [attr.aria-label]="'back' | text" (click)="back()">
            <ion-icon
              class="forward"
              slot="icon-only"
              src="/assets/icon/left.svg"
              aria-hidden="true"
            />
          </ion-button>
        </ion-buttons>
        <ion-title>{{ 'filters' | text }}</ion-title>
        <ion-buttons slot="end">
          <ion-button color="primary" (click)="cleared.emit()">{{ 'reset' | text }}</ion-button>
        </ion-buttons>
      </ion-toolbar>
    </ion-header>
    <ion-content><ng-content /></ion-content>
    <ion-footer>
      <ion-toolbar class="foot">
        <ion-button color="primary" expand="block" (click)="applied.emit()">
          {{ 'show_results' | text }}
        </ion-button>
      </ion-toolbar>
    </ion-footer>
  `,
  styles: `
    :host {
      display: contents;
    }
  `,
})
export class FilterSheet {
  private readonly modals = inject(ModalController);
  /**
   * The sheet stays open after this, so the user can go on choosing.
   */
  readonly cleared = output();
  /**
   * The listener has to close the sheet as well, since emitting doesn't dismiss it.
   */
  readonly applied = output();

  protected back(): void {
    // No data goes along, so whoever waits for the dismissal can tell it from an applied choice.
    // Without an id, this closes the topmost modal.
    void this.modals.dismiss();
  }
}
