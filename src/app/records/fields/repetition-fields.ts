import { ChangeDetectionStrategy, Component, effect, inject, input } from '@angular/core';
import { Validators } from '@angular/forms';
import { IonCheckbox } from '@ionic/angular/ion-checkbox';
import { type TextKey, TextPipe } from '../../core/texts';
import type { Choice } from './choice';
import { Field, field, formAround } from './field';
import { SelectField } from './select-field';
import { TextField } from './text-field';

const COUNT = [Validators.required, Validators.min(1)];

/**
 * What goes with "Repeat every …": a number and a unit of one's own, and how many times in all. The field of
 * that is locked while there is no end.
 */
@Component({
  selector: 'app-repetition-fields',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonCheckbox, SelectField, TextField, TextPipe],
  hostDirectives: [field],
  viewProviders: formAround,
  template: `
    @if (every() === 'custom') {
      <div class="pair">
        <app-text-field
          name="repeat_every_custom"
          type="number"
          caption=" "
          [spoken]="'expense_repeat_every' | text"
        />
        <app-select-field name="repeat_type_custom" [label]="unitLabel()" [choices]="units()" />
      </div>
    }
    @if (every()) {
      <div class="pair">
        <app-text-field type="number" label="recurring_total_cycles" [name]="field.name()" />
        <ion-checkbox
          labelPlacement="end"
          justify="start"
          [checked]="field.isDisabled()"
          (ionChange)="unlimitedCycleChange($event.detail.checked)"
        >
          {{ endless() | text }}
        </ion-checkbox>
      </div>
    }
  `,
  styles: `
    :host {
      display: contents;
    }
    ion-checkbox {
      align-self: center;
    }
  `,
})
export class RepetitionFields {
  protected readonly field = inject(Field);
  /** What the field holds that says how often: nothing, "custom", or a choice that says it all. */
  readonly every = input.required<unknown>();
  readonly units = input.required<Choice[]>();
  readonly unitLabel = input<TextKey>('select_option');
  readonly endless = input<TextKey>('unlimited_cycles');

  constructor() {
    effect(() => {
      const isCustom = this.every() === 'custom';
      const form = this.field.control.parent;
      const count = form?.get('repeat_every_custom');
      // What repeats every 0 days would never stop coming.
      if (isCustom) count?.addValidators(COUNT);
      else count?.removeValidators(COUNT);
      count?.updateValueAndValidity();
      // A number alone says nothing.
      const unit = form?.get('repeat_type_custom');
      if (isCustom && !unit?.value) unit?.setValue('day');
    });
  }

  protected unlimitedCycleChange(isEndless: boolean): void {
    if (isEndless) this.field.control.reset({ value: 0, disabled: true });
    else this.field.control.enable();
    this.field.control.markAsDirty();
  }
}
