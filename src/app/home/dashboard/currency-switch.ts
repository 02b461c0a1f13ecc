import { ChangeDetectionStrategy, Component, computed, inject, input, output } from '@angular/core';
import { ActionSheetController } from '@ionic/angular/action-sheet-controller';
import { IonIcon } from '@ionic/angular/ion-icon';
import { AuthenticationService } from '../../core/authentication.service';
import { Texts } from '../../core/texts';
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
  private readonly sheets = inject(ActionSheetController);
  private readonly session = inject(AuthenticationService);
  private readonly texts = inject(Texts);

  readonly currencies = input.required<Currency[]>();
  readonly current = input<Pick<Currency, 'name' | 'symbol'>>();
  readonly chosen = output<Currency>();

  protected readonly selectedCurrency = computed(() => {
    const current = this.current();
    return current ? nameOf(current) : 'USD';
  });

  protected async changeCurrency(): Promise<void> {
    const owner = this.session.BASE_URL;
    const sheet = await this.sheets.create({
      mode: 'ios',
      buttons: [
        ...this.currencies().map((currency) => ({
          text: nameOf(currency),
          role: nameOf(currency) === this.selectedCurrency() ? 'selected' : undefined,
          data: currency,
        })),
        { text: this.texts.of('cancel'), role: 'cancel', icon: 'close-outline' },
      ],
    });
    await sheet.present();
    const { data } = await sheet.onDidDismiss<Currency>();
    // Another installation, which counts its currencies anew, may have become the active one.
    if (data && owner === this.session.BASE_URL) this.chosen.emit(data);
  }
}
