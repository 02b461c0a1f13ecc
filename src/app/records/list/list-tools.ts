/*
 * Gives a list its search, filter and sort controls and keeps no state of its own: whether a
 * button is lit is read from the list that is handed in. A tap goes back to that list, which
 * decides what to ask the server. Sorting works on the list's `api` instead, so the list is
 * reloaded afterwards, without its old rows.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { TextPipe } from '../../core/texts';
import { Overlays } from '../overlays';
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
      (click)="list().openSearch()"
    >
      <ion-icon slot="icon-only" src="/assets/icon/search.svg" aria-hidden="true" />
    </ion-button>
    @if (list().choices) {
      <ion-button
        [color]="list().isFiltered() ? 'default' : 'dark'"
        [attr.aria-label]="'filters' | text"
        (click)="openFilters()"
      >
        <ion-icon slot="icon-only" src="/assets/icon/funnel.svg" aria-hidden="true" />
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
  private readonly overlays = inject(Overlays);
  readonly list = input.required<RecordList<T>>();

  /**
   * A row source may come without sorts or without a current sort; unless it has both, no sort
   * control is drawn.
   */
  protected readonly sortable = computed(() => {
    const { sorts, sort } = this.list().api;
    return sorts?.length && sort ? { sorts, sort } : undefined;
  });

  protected async openFilters(): Promise<void> {
    const list = this.list();
    const { fields, foot, sent } = list.choices!;
    const inputs = { fields, foot, appliedFilters: list.filters() };
    const chosen = await this.overlays.full<object>(
      () => import('./filters.page').then((m) => m.FiltersPage),
      inputs,
    );
    // A sheet that gives nothing back leaves the list as it is. What `sent` returns is also what
    // the list keeps, so the sheet gets that form back as `appliedFilters` the next time.
    if (chosen) await list.filterBy(sent?.(chosen) ?? chosen);
  }
}
