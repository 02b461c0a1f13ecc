/*
 * Offers the currencies as one shared lookup, and has two helpers that work on a list already
 * read: one makes choices for a select field, the other settles which currency applies.
 */
import { HttpClient } from '@angular/common/http';
import { inject, Injectable } from '@angular/core';
import type { CurrencyFormat } from '../core/formats/numbers';
import { type Flag, type Id, isOn, sameId } from '../core/values';
import type { Choice } from './fields/choice';
import { Lookup } from './lookup';

export interface Currency extends CurrencyFormat {
  id: Id;
  name: string;
  symbol: string;
  /**
   * The first currency that has this on is what billedIn falls back to; while none has, its result
   * is undefined.
   */
  isdefault?: Flag;
}

/**
 * A currency with id 2, name "EUR" and symbol "€" becomes { value: 2, text: 'EUR €' }.
 */
export const currencyChoices = (currencies: readonly Currency[]): Choice[] =>
  currencies.map(({ id, name, symbol }) => ({ value: id, text: `${name} ${symbol}` }));

/** What a customer is billed in: a currency of their own, or the company's, once that is known. */
export const billedIn = (own: Id | undefined, currencies: readonly Currency[]): Id | undefined =>
  own && !sameId(own, 0) ? own : currencies.find(({ isdefault }) => isOn(isdefault))?.id;

@Injectable({ providedIn: 'root' })
export class CurrencyApiService {
  private readonly http = inject(HttpClient);

  readonly currencies = new Lookup<Currency>(() =>
    this.http.get<Currency[]>('/vandrix/v1/currencies'),
  );
}
