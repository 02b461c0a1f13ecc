import { HttpClient } from '@angular/common/http';
import { inject, Injectable } from '@angular/core';
import type { CurrencyFormat } from '../core/formats/numbers';
import type { Flag, Id } from '../core/values';
import { Lookup } from './lookup';

export interface Currency extends CurrencyFormat {
  id: Id;
  name: string;
  symbol: string;
  isdefault?: Flag;
}

@Injectable({ providedIn: 'root' })
export class CurrencyApiService {
  private readonly http = inject(HttpClient);

  readonly currencies = new Lookup<Currency>(() =>
    this.http.get<Currency[]>('/vandrix/v1/currencies'),
  );
}
