import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { ReactiveFormsModule } from '@angular/forms';
import { countryChoices } from '../records/api/country-api.service';
import { ChoiceField } from '../records/fields/choice-field';
import { formAround } from '../records/fields/field';
import { TextField } from '../records/fields/text-field';

type Part = 'street' | 'city' | 'state' | 'zip' | 'country';

/** The five fields of a billing or a shipping address, named `billing_street` and so on in the form. */
@Component({
  selector: 'app-address-fields',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [ChoiceField, ReactiveFormsModule, TextField],
  viewProviders: formAround,
  template: `
    <app-text-field [name]="named('street')" [label]="named('street')" type="area" />
    <div class="pair">
      <app-text-field [name]="named('city')" [label]="named('city')" />
      <app-text-field [name]="named('state')" [label]="named('state')" />
    </div>
    <app-text-field [name]="named('zip')" [label]="named('zip')" />
    <app-choice-field
      [name]="named('country')"
      [label]="named('country')"
      [choices]="countries()"
    />
  `,
  styles: `
    :host {
      display: contents;
    }
  `,
})
export class AddressFields {
  readonly kind = input.required<'billing' | 'shipping'>();
  protected readonly countries = countryChoices();

  /** A field of the form, and its text, which goes by the same name. */
  protected named(part: Part) {
    return `${this.kind()}_${part}` as const;
  }
}
