import { computed, inject, type Signal } from '@angular/core';
import { map } from 'rxjs';
import { CommonApiService } from '../core/common-api.service';
import { offered } from '../records/api/answers';
import { type Choice, withOwn } from '../records/fields/choice';
import { choicesFrom } from '../records/fields/choice-field';
import { rowsOf } from '../records/api/record-api.service';

/** The ways to pay. The one that a record already has is among them, whatever the CRM offers by now. */
export function paymentModes(own: () => Partial<Choice> = () => ({})): Signal<readonly Choice[]> {
  const modes = offered(
    inject(CommonApiService)
      .payment_mode()
      .pipe(map((answer) => choicesFrom(rowsOf(answer), 'id', 'name'))),
  );
  return computed(() => {
    const { value, text } = own();
    return withOwn(modes(), value, text);
  });
}
