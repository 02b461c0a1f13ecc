import { FormControl, type FormGroup, Validators } from '@angular/forms';
import type { Id } from '../../core/values';

/** The controls that most editors' forms are made of. What is empty in them is the empty text. */
export const text = (value = '') => new FormControl(value, { nonNullable: true });
export const required = <T = string>(value: T) =>
  new FormControl(value, { nonNullable: true, validators: Validators.required });
export const email = () =>
  new FormControl('', { nonNullable: true, validators: [Validators.required, Validators.email] });
export const tick = () => new FormControl(false, { nonNullable: true });
export const id = () => new FormControl<Id>('', { nonNullable: true });
/** Number fields give a number, or null when they are emptied; what was stored comes as text. */
export const amount = (value: number | string | null = null) =>
  new FormControl<number | string | null>(value);

/** Fills what the user hasn't written yet: settings may arrive while they type. */
export function fillUntouched(form: FormGroup, values: Record<string, unknown>): void {
  for (const [name, value] of Object.entries(values)) {
    const control = form.get(name);
    if (control?.pristine && value !== undefined && value !== null) control.setValue(value);
  }
}
