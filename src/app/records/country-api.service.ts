/*
 * Offers the countries and languages as lookups shared by the whole app, and finds the short name
 * of a country in a list that the caller already has.
 */
import { HttpClient } from '@angular/common/http';
import { inject, Injectable } from '@angular/core';
import { type Id, sameId } from '../core/values';
import { Lookup } from './lookup';

export interface Country {
  country_id: Id;
  short_name: string;
}

/** The CRM's countries and languages. A language is simply its name, such as "english". */
@Injectable({ providedIn: 'root' })
export class CountryApiService {
  private readonly http = inject(HttpClient);

  readonly countries = new Lookup<Country>(() => this.http.get<Country[]>('/vandrix/v1/countries'));
  readonly languages = new Lookup<string>(() =>
    this.http.get<string[]>('/vandrix/v1/common/languages'),
  );
}

/**
 * An empty text when no country has the id, which includes a list that is still empty.
 */
export const countryName = (countries: readonly Country[], id: unknown): string =>
  countries.find((country) => sameId(country.country_id, id))?.short_name ?? '';
