import { Directive, inject } from '@angular/core';
import { type AbstractControl, NgControl } from '@angular/forms';

/**
 * To the browser, what is no number yet, such as "5-", is nothing, and it would be saved as that. A field is wrong
 * for as long as it shows it.
 */
@Directive({
  selector: 'ion-input[formControlName], ion-input[formControl], input[formControlName]',
  host: { '(input)': 'judge($event)' },
})
export class ReadableNumber {
  private readonly place = inject(NgControl, { self: true });
  private input?: HTMLInputElement;
  private readonly rule = () => (this.input?.validity.badInput ? { number: true } : null);

  private get control(): AbstractControl {
    return this.place.control!;
  }

  ngAfterViewInit(): void {
    this.control.addValidators(this.rule);
  }

  ngOnDestroy(): void {
    this.control.removeValidators(this.rule);
    if (this.control.hasError('number')) this.control.updateValueAndValidity();
  }

  /** The control itself isn't told of a "-" in an empty field: that leaves it empty. */
  protected judge({ target }: Event): void {
    this.input = target as HTMLInputElement;
    const isWrong = this.input.validity.badInput;
    if (isWrong !== this.control.hasError('number')) this.control.updateValueAndValidity();
  }
}
