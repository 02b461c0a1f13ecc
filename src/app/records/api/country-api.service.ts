/*
 * Offers the server's countries and languages as signals, and turns countries into choices for a
 * form. Both lists come through a `Lookup`, which is given a function that makes the request
 * rather than the request itself. Readers call the service's methods and follow the signal they
 * get.
 */
import { HttpClient } from '@angular/common/http';
import { computed, inject, Injectable, type Signal } from '@angular/core';
import { type Id, sameId } from '../../core/values';
import type { Choice } from '../fields/choice';
import { Lookup } from './lookup';

export interface Country {
  country_id: Id;
  short_name: string;
}

/** The CRM's countries and languages. A language is simply its name, such as "english". */
@Injectable({ providedIn: 'root' })
export class CountryApiService {
  private readonly http = inject(HttpClient);

  private readonly countries = new Lookup<Country>(() =>
    this.http.get<Country[]>('/vandrix/v1/countries'),
  );
  private readonly languages = new Lookup<string>(() =>
    this.http.get<string[]>('/vandrix/v1/common/languages'),
  );

  getCountriesData(): Signal<readonly Country[]> {
    return this.countries.use();
  }

  getLanguageData(): Signal<readonly string[]> {
    return this.languages.use();
  }
}

/**
 * Gives the empty text for an id that isn't in the list, and so for every id while the list is
 * empty.
 */
export const countryName = (countries: readonly Country[], id: unknown): string =>
  countries.find((country) => sameId(country.country_id, id))?.short_name ?? '';

/** The countries to choose from, as soon as they have arrived. */
export function countryChoices(): Signal<readonly Choice[]> {
  // Needs an injection context, such as a field's initial value or a constructor. The choices are
  // worked out again when the countries change.
  const countries = inject(CountryApiService).getCountriesData();
  return computed(() =>
    countries().map(({ country_id, short_name }) => ({ value: country_id, text: short_name })),
  );
}
