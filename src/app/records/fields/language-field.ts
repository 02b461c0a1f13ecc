/*
 * Offers the languages that `CountryApiService` gives in a select field, with the system's default
 * before them. The list is computed, so it follows the languages and the texts it reads.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { CapitalizeFirstLetterPipe } from '../../core/formats/pipes';
import { type TextKey, Texts } from '../../core/texts';
import { CountryApiService } from '../api/country-api.service';
import { SelectField } from './select-field';

/** One of the CRM's languages, or the system's default. */
@Component({
  selector: 'app-language-field',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [SelectField],
  template: '<app-select-field [name]="name()" [label]="label()" [choices]="languages()" />',
})
export class LanguageField {
  private readonly texts = inject(Texts);
  /**
   * Used in code and not in the template, so it isn't among the `imports`.
   */
  private readonly titleCase = new CapitalizeFirstLetterPipe();
  private readonly known = inject(CountryApiService).getLanguageData();

  readonly name = input.required<string>();
  readonly label = input.required<TextKey>();

  /**
   * The default is held as the empty text. For the others only the shown text goes through the
   * pipe; the value stays as it was given.
   */
  protected readonly languages = computed(() => [
    { value: '', text: this.texts.of('system_default_string') },
    ...this.known().map((value) => ({ value, text: this.titleCase.transform(value) })),
  ]);
}
