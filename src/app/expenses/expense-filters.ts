import { inject } from '@angular/core';
import { map, type Observable } from 'rxjs';
import { CommonApiService, type ExpenseCategory, type Refusal } from '../core/common-api.service';
import { type TextKey, Texts } from '../core/texts';
import type { Choice } from '../records/fields/choice';
import { choicesFrom } from '../records/fields/choice-field';
import type { Filters } from '../records/list/filters';
import { rowsOf } from '../records/api/record-api.service';

const MONTHS: TextKey[] = [
  'January',
  'February',
  'March',
  'April',
  'May',
  'June',
  'July',
  'August',
  'September',
  'October',
  'November',
  'December',
];

/** A short list of the CRM's, to choose from. */
export const choicesIn = (lookup: Observable<ExpenseCategory[] | Refusal>): Observable<Choice[]> =>
  lookup.pipe(map((answer) => choicesFrom(rowsOf(answer), 'id', 'name')));

export const EXPENSE_FILTERS: Filters = {
  fields: [
    {
      name: 'expense',
      label: 'expense',
      chips: [
        { id: 'billable', name: 'expenses_list_billable' },
        { id: 'non-billable', name: 'expenses_list_non_billable' },
        { id: 'invoiced', name: 'expenses_list_invoiced' },
        { id: 'unbilled', name: 'expenses_list_unbilled' },
        { id: 'recurring', name: 'expenses_list_recurring' },
      ],
      none: [],
    },
    {
      name: 'expense_categories',
      label: 'expense_category',
      choices: () => choicesIn(inject(CommonApiService).expense_category()),
    },
    {
      name: 'expense_months',
      label: 'months',
      choices: () => {
        const texts = inject(Texts);
        return MONTHS.map((month, index) => ({ value: index + 1, text: texts.of(month) }));
      },
    },
    {
      name: 'paymentmode',
      label: 'payment_mode',
      choices: () => choicesIn(inject(CommonApiService).payment_mode()),
    },
  ],
};
