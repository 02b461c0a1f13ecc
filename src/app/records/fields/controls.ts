import { FormControl, Validators } from '@angular/forms';

/** The controls that most editors' forms are made of. What is empty in them is the empty text. */
export const text = (value = '') => new FormControl(value, { nonNullable: true });
export const required = <T = string>(value: T) =>
  new FormControl(value, { nonNullable: true, validators: Validators.required });
export const tick = () => new FormControl(false, { nonNullable: true });
