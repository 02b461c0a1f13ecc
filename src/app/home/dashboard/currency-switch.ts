/*
 * Offers the given currencies in a menu and fetches the invoice totals in the one that is picked.
 * A tap runs changeCurrency, whose menu items call choose; that asks the invoice service and emits
 * the new totals through changed. No choice is kept here: the button goes on showing current until
 * the parent passes the emitted currency back in. The loading flag is a two-way model, so the
 * parent sees it change around the request.
 */
import {
  ChangeDetectionStrategy,
  Component,
  computed,
  DestroyRef,
  inject,
  input,
  model,
  output,
} from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { InvoiceApiService } from '../../invoices/invoice-api.service';
import { answerTo } from '../../records/api/answers';
import { Menus } from '../../records/menus';
import { Requests } from '../../records/api/requests';
import type { Currency, InvoiceStats } from './dashboard';

const nameOf = ({ symbol, name }: Pick<Currency, 'name' | 'symbol'>) => `${symbol} ${name}`;

/** Tells in which currency customers owe what is shown, and asks for it in another one. */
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
  private readonly invoices = inject(InvoiceApiService);
  private readonly requests = inject(Requests);
  private readonly menus = inject(Menus);
  private readonly place = inject(DestroyRef);

  readonly currencies = input.required<Currency[]>();
  readonly current = input<Pick<Currency, 'name' | 'symbol'>>();
  readonly isLoading = model.required<boolean>();
  readonly changed = output<InvoiceStats>();

  /**
   * Without a current currency the button reads USD. That has no space in it, as every name built
   * by nameOf has, so no menu item is marked as chosen then.
   */
  protected readonly selectedCurrency = computed(() => {
    const current = this.current();
    return current ? nameOf(current) : 'USD';
  });

  /**
   * The current currency comes without an id, so the mark goes by symbol and name together.
   */
  protected changeCurrency(): void {
    void this.menus.open(
      this.currencies().map((currency) => ({
        text: nameOf(currency),
        isChosen: nameOf(currency) === this.selectedCurrency(),
        choose: () => this.choose(currency),
      })),
    );
  }

  private async choose(currency: Currency): Promise<void> {
    this.isLoading.set(true);
    const request = this.invoices.getInvoicesTotal({ currency: currency.id, init_total: true });
    const answer = await answerTo(request);
    // Another installation has other currencies.
    if (this.place.destroyed) return;
    this.isLoading.set(false);
    const total = answer?.invoices?.invoice_stats;
    // The picked currency replaces the one in the answer, so that the label matches the menu. An
    // answer without totals is told as a refusal, and an undefined one ends here in silence.
    if (total) this.changed.emit({ ...total, currency });
    else if (answer !== undefined) this.requests.tell({ message: answer?.message });
  }
}
