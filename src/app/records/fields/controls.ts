import { computed, type Signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import {
  type AbstractControl,
  FormControl,
  FormGroup,
  type ValidatorFn,
  Validators,
} from '@angular/forms';
import { distinctUntilChanged } from 'rxjs';
import type { Id } from '../../core/values';

/** The controls that most editors' forms are made of. What is empty in them is the empty text. */
export const text = (value = '') => new FormControl(value, { nonNullable: true });
export const required = <T = string>(value: T) =>
  new FormControl(value, { nonNullable: true, validators: Validators.required });
/** An e-mail address. The framework knows no letters beyond A to Z, which some have: "info@müller.example". */
export const isAddress: ValidatorFn = ({ value }) =>
  Validators.email(new FormControl(String(value ?? '').replace(/[\p{L}\p{M}]/gu, 'x')));
export const email = () =>
  new FormControl('', { nonNullable: true, validators: [Validators.required, isAddress] });
export const tick = (isOn = false) => new FormControl(isOn, { nonNullable: true });
export const id = () => new FormControl<Id>('', { nonNullable: true });
/** Number fields give a number, or null when they are emptied; what was stored comes as text. */
export const amount = (value: number | string | null = null) =>
  new FormControl<number | string | null>(value);

/** Room for what administrators have added to a kind, by the CRM's name for it; `<app-custom-fields>` fills it. */
export const customFieldsOf = <K extends string>(fieldto: K) =>
  new FormGroup({ [fieldto]: new FormGroup({}) } as Record<K, FormGroup>);

/** For a whole form: nothing is written in a currency that isn't known yet. A locked field by itself counts for nothing. */
export const knowsCurrency: ValidatorFn = (form) =>
  form.get('currency')?.value ? null : { currency: true };

/** While something is wrong that stands beside a form and is saved with it, so is the form. */
export function tieTo(
  form: Pick<AbstractControl, 'addValidators' | 'updateValueAndValidity'>,
  part: AbstractControl,
): void {
  form.addValidators(() => (part.invalid ? { beside: true } : null));
  part.statusChanges.pipe(distinctUntilChanged()).subscribe(() => form.updateValueAndValidity());
}

/** All that stands in a form, locked fields too, for templates to follow: `form.value` goes stale in them. */
export function valuesIn<V>(
  form: Pick<FormGroup, 'valueChanges'> & { getRawValue(): V },
): Signal<V> {
  const changes = toSignal(form.valueChanges);
  return computed(() => {
    changes();
    return form.getRawValue();
  });
}

/** E-mail fields don't show the blanks that came with an address from an old list, but would refuse it for them. */
export function trimAddresses(form: FormGroup): void {
  for (const control of Object.values(form.controls)) {
    const value: unknown = control.value;
    if (control.hasValidator(isAddress) && typeof value === 'string') {
      control.setValue(value.trim());
    }
  }
}

/** Fills what the user hasn't written yet: settings may arrive while they type. */
export function fillUntouched(form: FormGroup, values: Record<string, unknown>): void {
  for (const [name, value] of Object.entries(values)) {
    const control = form.get(name);
    if (control?.pristine && value !== undefined && value !== null) control.setValue(value);
  }
}
