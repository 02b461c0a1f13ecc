import {
  type AbstractControl,
  FormControl,
  type ValidationErrors,
  Validators,
} from '@angular/forms';

/** Several e-mail addresses, with commas between them. */
export function emails({ value }: AbstractControl<string | null>): ValidationErrors | null {
  if (!value) return null;
  const isEmail = (address: string) =>
    !!address.trim() && !Validators.email(new FormControl(address.trim()));
  return value.split(',').every(isEmail) ? null : { email: true };
}
