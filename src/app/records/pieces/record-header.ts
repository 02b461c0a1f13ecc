import { ChangeDetectionStrategy, Component, computed, input, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonTitle } from '@ionic/angular/ion-title';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { TextPipe } from '../../core/texts';
import { ListTools } from '../list/list-tools';
import type { RecordList } from '../list/record-list';
import { SearchBar } from './search-bar';

/**
 * The head of whatever is left by a way back: records, editors, filters, choices. Beside the title stand
 * the tools of the open list tab, or the buttons in its tags.
 */
@Component({
  selector: 'app-record-header',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    IonButton,
    IonButtons,
    IonHeader,
    IonIcon,
    IonTitle,
    IonToolbar,
    ListTools,
    SearchBar,
    TextPipe,
  ],
  template: `
    <ion-header>
      <ion-toolbar>
        <ion-buttons slot="start">
          <ion-button color="dark" [attr.aria-label]="'back' | text" (click)="back.emit()">
            <ion-icon
              class="forward"
              slot="icon-only"
              src="/assets/icon/left.svg"
              aria-hidden="true"
            />
          </ion-button>
        </ion-buttons>
        <ion-title role="heading" aria-level="1">
          <span>{{ title() }}</span>
        </ion-title>
        @if (list(); as list) {
          <ion-buttons slot="end">
            <app-list-tools [list]="list" />
          </ion-buttons>
        }
        <ng-content select="ion-buttons" />
      </ion-toolbar>
      <ng-content />
      @for (list of searchedList(); track list) {
        <app-search-bar [text]="list.search()" (searched)="list.searchFor($event)" />
      }
    </ion-header>
  `,
})
export class RecordHeader<T extends object> {
  readonly title = input.required<string>();
  readonly list = input<RecordList<T>>();
  readonly back = output();
  /** One or none, in a list so that no other tab's list is searched for what somebody has just typed. */
  protected readonly searchedList = computed(() => {
    const list = this.list();
    return list?.isSearching() ? [list] : [];
  });
}
