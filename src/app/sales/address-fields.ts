import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { ReactiveFormsModule } from '@angular/forms';
import type { TextKey } from '../core/texts';
import { countryChoices } from '../records/country-api.service';
import { ChoiceField } from '../records/fields/choice-field';
import { formAround } from '../records/fields/field';
import { TextField } from '../records/fields/text-field';

const LABELS: Record<'billing' | 'shipping', Record<string, TextKey>> = {
  billing: {
    street: 'billing_street',
    city: 'billing_city',
    state: 'billing_state',
    zip: 'billing_zip',
    country: 'billing_country',
  },
  shipping: {
    street: 'shipping_street',
    city: 'shipping_city',
    state: 'shipping_state',
    zip: 'shipping_zip',
    country: 'shipping_country',
  },
};

/** The five fields of a billing or a shipping address, named `billing_street` and so on in the form. */
@Component({
  selector: 'app-address-fields',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [ChoiceField, ReactiveFormsModule, TextField],
  viewProviders: formAround,
  template: `
    @let labels = this.labels();
    <app-text-field [name]="kind() + '_street'" [label]="labels['street']" type="area" />
    <div class="pair">
      <app-text-field [name]="kind() + '_city'" [label]="labels['city']" />
      <app-text-field [name]="kind() + '_state'" [label]="labels['state']" />
    </div>
    <app-text-field [name]="kind() + '_zip'" [label]="labels['zip']" />
    <app-choice-field
      [name]="kind() + '_country'"
      [label]="labels['country']"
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
  protected readonly labels = computed(() => LABELS[this.kind()]);

  protected readonly countries = countryChoices();
}
