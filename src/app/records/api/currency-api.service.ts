import { HttpClient } from '@angular/common/http';
import { effect, inject, Injectable, type Signal } from '@angular/core';
import type { FormControl, FormGroup } from '@angular/forms';
import type { CurrencyFormat } from '../../core/formats/numbers';
import { type Flag, type Id, isOn, sameId } from '../../core/values';
import type { Choice } from '../fields/choice';
import { valuesIn } from '../fields/controls';
import { Lookup } from './lookup';

export interface Currency extends CurrencyFormat {
  id: Id;
  name: string;
  symbol: string;
  isdefault?: Flag;
}

export const currencyChoices = (currencies: readonly Currency[]): Choice[] =>
  currencies.map(({ id, name, symbol }) => ({ value: id, text: `${name} ${symbol}` }));

/** What a customer is billed in: a currency of their own, or the company's, once that is known. */
export const billedIn = (own: Id | undefined, currencies: readonly Currency[]): Id | undefined =>
  own && !sameId(own, 0) ? own : currencies.find(({ isdefault }) => isOn(isdefault))?.id;

/**
 * Has a form that names no currency name the company's own: of a new record, of a customer who was picked before
 * that was known, and of an old record that never had one, where nobody could choose it.
 */
export function fillCurrency(
  form: FormGroup & { controls: { currency: FormControl<Id | null> } },
  currencies: Signal<readonly Currency[]>,
): void {
  const value = valuesIn(form);
  effect(() => {
    const currency = billedIn(undefined, currencies());
    if (currency && !value()['currency']) form.patchValue({ currency });
  });
}

@Injectable({ providedIn: 'root' })
export class CurrencyApiService {
  private readonly http = inject(HttpClient);

  private readonly currencies = new Lookup<Currency>(() =>
    this.http.get<Currency[]>('/vandrix/v1/currencies'),
  );

  getCurrenciesData(): Signal<readonly Currency[]> {
    return this.currencies.use();
  }
}
