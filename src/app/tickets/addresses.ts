/*
 * Checks a form field that holds several e-mail addresses, putting each through the rule for a
 * single one.
 */
import { type AbstractControl, FormControl, type ValidationErrors } from '@angular/forms';
import { isAddress } from '../records/fields/controls';

/** Several e-mail addresses, with commas between them. */
export function emails({ value }: AbstractControl<string | null>): ValidationErrors | null {
  if (!value) return null;
  // A part that is empty after trimming fails, so a comma at the end is an error.
  const isEmail = (address: string) =>
    !!address.trim() && !isAddress(new FormControl(address.trim()));
  return value.split(',').every(isEmail) ? null : { email: true };
}
