/*
 * Offers a button that opens a sheet with the service's ways to sort and its current one. The pair
 * chosen there is written into the service's `sort` signal, which also recolours the button, and
 * is then emitted to the parent.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { TextPipe } from '../../core/texts';
import { LARGE_SHEET, Overlays } from '../overlays';
import type { RecordApiService, Sort } from '../api/record-api.service';

export type Sortable = Pick<RecordApiService<object>, 'sorts' | 'sort'>;

/** The button in a list's header that opens its ways to sort. It is lit while another than the first holds. */
@Component({
  selector: 'tav-sorting',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonButton, IonIcon, TextPipe],
  template: `
    <ion-button
      [color]="isSorted() ? 'default' : 'dark'"
      [attr.aria-label]="'sort' | text"
      (click)="choose()"
    >
      <ion-icon slot="icon-only" src="/assets/icon/sort.svg" aria-hidden="true" />
    </ion-button>
  `,
  styles: `
    :host {
      display: contents;
    }
  `,
})
export class SortingComponent {
  private readonly overlays = inject(Overlays);

  readonly apiService = input.required<Sortable>();
  readonly ionChange = output<Sort>();

  /**
   * An option in its own default order counts as unsorted. With `name` defaulting to `asc`, `name`
   * and `desc` match no option, so the button is lit.
   */
  protected readonly isSorted = computed(() => {
    const { sorts, sort } = this.apiService();
    const { sort_by, order } = sort();
    return !sorts.some((option) => option.key === sort_by && option.default_order === order);
  });

  protected async choose(): Promise<void> {
    const { sorts, sort } = this.apiService();
    const chosen = await this.overlays.sheet<Sort>(
      () => import('./sorting.sheet').then((m) => m.SortingSheet),
      { sorts, sort: sort() },
      { ...LARGE_SHEET, at: 0.5 },
    );
    // Closed without a choice: the sort stays and nobody is told.
    if (!chosen) return;
    // Set before the event, so that a listener reading the service finds the new sort.
    sort.set(chosen);
    this.ionChange.emit(chosen);
  }
}
