import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { Field } from './field';

/** What a field is called, with a star while it must be filled. */
@Component({
  selector: 'app-field-label',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `@if (field.isRequired() || field.isStarred()) {
      <b class="star">* </b>
    }
    {{ field.title() }}`,
})
export class FieldLabel {
  protected readonly field = inject(Field);
}
