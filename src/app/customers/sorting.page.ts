/*
 * Offers an ascending and a descending entry for each way to sort and closes the modal with the
 * one picked. The opener supplies the ways and its present sorting, whose entry is coloured.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonItem } from '@ionic/angular/ion-item';
import { ModalController } from '@ionic/angular/modal-controller';
import { TextPipe } from '../core/texts';
import type { Sort } from '../records/record-api.service';
import { SheetHeader } from '../records/sheet-header';

/** Sorts for an opener that names the ways itself: the choice goes into the object that it handed over. */
@Component({
  selector: 'app-sorting',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonContent, IonIcon, IonItem, SheetHeader, TextPipe],
  template: `
    <app-sheet-header />
    <ion-content>
      @for (option of sorts(); track option.key) {
        @for (order of orders; track order) {
          <ion-item
            button
            [detail]="false"
            [color]="isApplied(option.key, order) ? 'light' : undefined"
            (click)="applySorting(option.key, order)"
          >
            <ion-icon slot="start" color="default" src="/assets/icon/sort.svg" />
            {{ (order === 'asc' ? 'ascending_by' : 'descending_by') | text }} {{ option.name }}
          </ion-item>
        }
      }
    </ion-content>
  `,
})
export class SortingPage {
  private readonly modals = inject(ModalController);

  readonly sorts = input<{ key: string; name: string }[]>();
  readonly appliedSorting = input<Sort>();
  protected readonly orders: Sort['order'][] = ['asc', 'desc'];

  protected isApplied(key: string, order: string): boolean {
    const applied = this.appliedSorting();
    // With no sorting applied the first comparison is undefined against a key, which is false, so
    // applied.order is never read from undefined.
    return applied?.sort_by === key && applied.order === order;
  }

  protected applySorting(sort_by: string, order: Sort['order']): void {
    // Picking company descending turns { sort_by: 'name', order: 'asc' } into { sort_by:
    // 'company', order: 'desc' } in the opener's own object. If the opener gave none, a new object
    // is made, and the modal's result is then the only way to get at the choice.
    void this.modals.dismiss(Object.assign(this.appliedSorting() ?? {}, { sort_by, order }));
  }
}
