import { FormControl, type FormGroup } from '@angular/forms';
import type { Id } from '../core/values';
import { text } from '../records/fields/controls';

export const billingAddress = () => ({
  billing_street: text(),
  billing_city: text(),
  billing_state: text(),
  billing_zip: text(),
  billing_country: new FormControl<Id>('', { nonNullable: true }),
});

export const shippingAddress = () => ({
  shipping_street: text(),
  shipping_city: text(),
  shipping_state: text(),
  shipping_zip: text(),
  shipping_country: new FormControl<Id>('', { nonNullable: true }),
});

/** Fills what the user hasn't written yet: settings may arrive while they type. */
export function fillUntouched(form: FormGroup, values: Record<string, unknown>): void {
  for (const [name, value] of Object.entries(values)) {
    const control = form.get(name);
    if (control?.pristine && value !== undefined) control.setValue(value);
  }
}
