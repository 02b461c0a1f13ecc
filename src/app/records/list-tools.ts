/*
 * Offers the tools of a list as a row of buttons, all working on the `RecordList` that the parent
 * hands in. Searching is switched on the list itself, and a changed order makes it reload. Filters
 * are left to the parent, which gets an event and reports back through an input whether they are
 * in force.
 */
import { ChangeDetectionStrategy, Component, computed, input, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { TextPipe } from '../core/texts';
import type { RecordList } from './record-list';
import { SortingComponent } from './sorting.component';

/** The buttons that search, filter and sort a list. Each is lit while it is in use. */
@Component({
  selector: 'app-list-tools',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonButton, IonIcon, SortingComponent, TextPipe],
  template: `
    <ion-button
      [color]="list().isSearching() ? 'default' : 'dark'"
      [attr.aria-label]="'kb_search' | text"
      [attr.aria-pressed]="list().isSearching()"
      (click)="list().toggleSearch()"
    >
      <ion-icon slot="icon-only" src="/assets/icon/search.svg" />
    </ion-button>
    @if (isFiltered() !== undefined) {
      <ion-button
        [color]="isFiltered() ? 'default' : 'dark'"
        [attr.aria-label]="'filters' | text"
        (click)="openFilters.emit()"
      >
        <ion-icon slot="icon-only" src="/assets/icon/funnel.svg" />
      </ion-button>
    }
    @if (sortable(); as api) {
      <tav-sorting [apiService]="api" (ionChange)="list().reload(false)" />
    }
  `,
  styles: `
    :host {
      display: contents;
    }
  `,
})
export class ListTools<T extends object> {
  readonly list = input.required<RecordList<T>>();
  /** Whether filters are in force; left out, the list has none. */
  readonly isFiltered = input<boolean>();
  readonly openFilters = output();

  protected readonly sortable = computed(() => {
    const { sorts, sort } = this.list().api;
    // Sorting needs both the orders to offer and the current one. An empty `sorts` or a missing
    // `sort` gives undefined, and the template then leaves the control out.
    return sorts?.length && sort ? { sorts, sort } : undefined;
  });
}
