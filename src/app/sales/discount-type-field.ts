import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { Texts } from '../core/texts';
import type { Choice } from '../records/fields/choice';
import { formAround } from '../records/fields/field';
import { SelectField } from '../records/fields/select-field';

/** What a discount is taken from. */
@Component({
  selector: 'app-discount-type-field',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [SelectField],
  viewProviders: formAround,
  // A discount without it leads the user here.
  host: { class: 'discount-type' },
  template: `<app-select-field name="discount_type" label="discount_type" [choices]="types" />`,
  // As high as a field beside it.
  styles: `
    app-select-field {
      display: block;
      height: 100%;
    }
  `,
})
export class DiscountTypeField {
  private readonly texts = inject(Texts);
  protected readonly types: Choice[] = [
    { value: '', text: this.texts.of('no_discount') },
    { value: 'before_tax', text: this.texts.of('discount_type_before_tax') },
    { value: 'after_tax', text: this.texts.of('discount_type_after_tax') },
  ];
}
