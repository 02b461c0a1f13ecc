/*
 * Draws a card for each option with one button per direction, and marks the button that matches
 * the current sort. A tap closes the modal and hands the chosen key and direction to whoever
 * opened it. The sheet changes no sort itself; applying the choice is left to the opener.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { ModalController } from '@ionic/angular/modal-controller';
import { TextPipe } from '../../core/texts';
import type { Sort, SortOption } from '../api/record-api.service';
import { SheetHeader } from '../pieces/sheet-header';

/** Every way to sort a list, up and down. It closes with the chosen one. */
@Component({
  selector: 'app-sorting-sheet',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonContent, IonIcon, SheetHeader, TextPipe],
  template: `
    <app-sheet-header />
    <ion-content>
      @for (option of sorts(); track option.key) {
        <div class="card">
          @for (order of orders; track order) {
            <button
              type="button"
              [class.chosen]="isChosen(option.key, order)"
              [attr.aria-pressed]="isChosen(option.key, order)"
              (click)="choose(option.key, order)"
            >
              <ion-icon
                src="/assets/icon/sort.svg"
                [class.turned]="order === 'desc'"
                aria-hidden="true"
              />
              <span>
                {{ (order === 'asc' ? 'ascending_by' : 'descending_by') | text }}
                {{ option.name | text }}
              </span>
              @if (isChosen(option.key, order)) {
                <ion-icon name="check" aria-hidden="true" />
              }
            </button>
          }
        </div>
      }
    </ion-content>
  `,
  styles: `
    ion-content {
      --padding-bottom: var(--gap-6);
    }
    .card {
      margin: 0 var(--gap-4) var(--gap-3);
      overflow: hidden;
    }
    button {
      display: flex;
      align-items: center;
      gap: var(--gap-3);
      width: 100%;
      min-height: 48px;
      padding: 0 var(--gap-4);
      border: 0;
      background: none;
      color: inherit;
      font: inherit;
      text-align: start;
    }
    button + button {
      border-top: 1px solid var(--line);
    }
    span {
      flex: 1;
      overflow-wrap: anywhere;
    }
    ion-icon {
      flex: none;
      font-size: 20px;
    }
    .turned {
      transform: rotate(180deg) scaleX(-1);
    }
    .chosen {
      background: color-mix(in srgb, var(--c-default) 30%, transparent);
      font-weight: 600;
    }
  `,
})
export class SortingSheet {
  private readonly modals = inject(ModalController);

  /**
   * The template tracks cards by `key`, so keys have to be unique within the list.
   */
  readonly sorts = input.required<SortOption[]>();
  readonly sort = input.required<Sort>();
  /**
   * The buttons of a card stand in this order, ascending first; the template turns the icon for
   * `desc`.
   */
  protected readonly orders: Sort['order'][] = ['asc', 'desc'];

  /**
   * Key and direction must both match: with `name` and `desc` as the current sort, the ascending
   * button of `name` stays unmarked, as do both buttons of another key.
   */
  protected isChosen(key: string, order: string): boolean {
    return this.sort().sort_by === key && this.sort().order === order;
  }

  /**
   * The button already marked can be tapped too, and closes the sheet with the same pair.
   */
  protected choose(sort_by: string, order: Sort['order']): void {
    // `satisfies` checks the shape here, where the opener's expected type is out of the compiler's
    // sight.
    void this.modals.dismiss({ sort_by, order } satisfies Sort);
  }
}
