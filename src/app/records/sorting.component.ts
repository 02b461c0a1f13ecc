/*
 * Lets the user pick how a list is sorted. The parent hands in the list's service; the button
 * reads its options and current sort, opens the sheet with both, and writes the choice back into
 * the service's own `sort` signal before it tells the parent. The signal is shared, so the
 * button's colour follows it.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { ModalController } from '@ionic/angular/modal-controller';
import { TextPipe } from '../core/texts';
import type { RecordApiService, Sort } from './record-api.service';
import { openSheet } from './sheets';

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
      <ion-icon slot="icon-only" src="/assets/icon/sort.svg" />
    </ion-button>
  `,
})
export class SortingComponent {
  private readonly modals = inject(ModalController);

  readonly apiService = input.required<Sortable>();
  readonly ionChange = output<Sort>();

  /**
   * False while some option has the current key and also the current order as its `default_order`.
   * The same key in the other order makes it true.
   */
  protected readonly isSorted = computed(() => {
    const { sorts, sort } = this.apiService();
    const { sort_by, order } = sort();
    return !sorts.some((option) => option.key === sort_by && option.default_order === order);
  });

  protected async choose(): Promise<void> {
    const { sorts, sort } = this.apiService();
    // Loaded on the first tap, so the list doesn't have to wait for the sheet's code.
    const { SortingSheet } = await import('./sorting.sheet');
    const chosen = await openSheet<Sort>(
      this.modals,
      { component: SortingSheet, componentProps: { sorts, sort: sort() } },
      { stops: [0, 0.25, 0.5, 0.75, 1], at: 0.5 },
    );
    if (!chosen) return;
    // Set before the event, so a listener that reads `sort` finds the new choice.
    sort.set(chosen);
    this.ionChange.emit(chosen);
  }
}
