import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonMenuButton } from '@ionic/angular/ion-menu-button';
import { IonTitle } from '@ionic/angular/ion-title';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { TextPipe } from '../../core/texts';
import { ListTools } from './list-tools';
import type { RecordList } from './record-list';
import { SearchBar } from '../pieces/search-bar';

/** The head of a list screen: menu, title, tools, and what the screen puts between them and the list. */
@Component({
  selector: 'app-list-header',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    IonButtons,
    IonHeader,
    IonMenuButton,
    IonTitle,
    IonToolbar,
    ListTools,
    SearchBar,
    TextPipe,
  ],
  // What a template writes out would come up under the mouse, as the browser's own hint.
  host: { '[attr.title]': 'null' },
  template: `
    <ion-header>
      <ion-toolbar>
        <ion-buttons slot="start"
          ><ion-menu-button [attr.aria-label]="'menu' | text"
        /></ion-buttons>
        <ion-title role="heading" aria-level="1">
          <span>{{ title() }}</span>
        </ion-title>
        <ion-buttons slot="end"><app-list-tools [list]="list()" /></ion-buttons>
      </ion-toolbar>
      <ng-content />
      @if (list().isSearching()) {
        <app-search-bar (searched)="list().searchFor($event)" />
      }
    </ion-header>
  `,
})
export class ListHeader<T extends object> {
  readonly title = input.required<string>();
  readonly list = input.required<RecordList<T>>();
}
