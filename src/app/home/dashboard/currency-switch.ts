import { ChangeDetectionStrategy, Component, computed, inject, input, output } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { Menus } from '../../records/menus';
import type { Currency } from './dashboard';

const nameOf = ({ symbol, name }: Pick<Currency, 'name' | 'symbol'>) => `${symbol} ${name}`;

/** Tells in which currency amounts are shown, and offers the others. */
@Component({
  selector: 'app-currency-switch',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonIcon],
  template: `
    <button type="button" (click)="changeCurrency()">
      <span dir="ltr">{{ selectedCurrency() }}</span>
      <ion-icon name="down" aria-hidden="true" />
    </button>
  `,
  styles: `
    button {
      display: flex;
      align-items: center;
      gap: var(--gap-2);
      min-height: 44px;
      padding: 0;
      border: 0;
      background: none;
      color: var(--text-2);
      font: inherit;
      font-size: 0.9375rem;
      font-weight: 600;
    }
  `,
})
export class CurrencySwitch {
  private readonly menus = inject(Menus);

  readonly currencies = input.required<Currency[]>();
  readonly current = input<Pick<Currency, 'name' | 'symbol'>>();
  readonly chosen = output<Currency>();

  protected readonly selectedCurrency = computed(() => {
    const current = this.current();
    return current ? nameOf(current) : 'USD';
  });

  protected changeCurrency(): void {
    void this.menus.open(
      this.currencies().map((currency) => ({
        text: nameOf(currency),
        isChosen: nameOf(currency) === this.selectedCurrency(),
        choose: () => this.chosen.emit(currency),
      })),
    );
  }
}
