import { Injectable } from '@angular/core';
import { map, type Observable } from 'rxjs';
import type { Id } from '../core/values';
import { formOf } from '../records/api/encoding';
import { type ApiResult, RecordApiService } from '../records/api/record-api.service';
import type { Expense } from './expense';

/** An expense as its editor hands it over: whatever the form holds. */
export interface ExpenseValues {
  amount?: Id | null;
}

/** What goes along onto the invoice that is made of an expense. */
export interface InvoiceOptions {
  save_as_draft: boolean;
  include_name: boolean;
  include_note: boolean;
}

const withCents = (amount: Id | null | undefined): string => Number(amount).toFixed(2);

@Injectable({ providedIn: 'root' })
export class ExpenseApiService extends RecordApiService<Expense> {
  constructor() {
    super({
      name: 'expenses',
      sorts: [
        { key: 'category_name', name: 'expense_dt_table_heading_category' },
        { key: 'amount', name: 'expense_amount' },
        { key: 'expense_name', name: 'expense_name' },
        { key: 'file_name', name: 'expense_receipt' },
        { key: 'date', name: 'expense_dt_table_heading_date', default_order: 'desc' },
        { key: 'project_name', name: 'project' },
        { key: 'company', name: 'expense_dt_table_heading_customer' },
        { key: 'invoiceid', name: 'invoice' },
        { key: 'reference_no', name: 'reference' },
        { key: 'paymentmode', name: 'expense_dt_table_heading_payment_mode' },
      ],
    });
  }

  /** A single expense keeps its currency apart, which has an id and a name of its own. */
  override get(id: Id): Observable<Expense> {
    return super.get(id).pipe(
      map((expense) => {
        const { symbol, placement, decimal_separator, thousand_separator } =
          expense.currency_data ?? {};
        if (symbol === undefined) return expense;
        return { ...expense, symbol, placement, decimal_separator, thousand_separator };
      }),
    );
  }

  store(value: ExpenseValues): Observable<ApiResult> {
    return this.post(formOf({ ...value, amount: withCents(value.amount) }));
  }

  update(id: Id, value: ExpenseValues): Observable<ApiResult> {
    const amount = Number(value.amount) ? withCents(value.amount) : 0;
    return this.put(id, { ...value, amount });
  }

  addAttachment(id: Id, file: File): Observable<ApiResult> {
    return this.post(formOf({ file }), `/attachment/${id}`);
  }

  deleteAttachment(id: Id): Observable<ApiResult> {
    return this.ask(this.http.delete<ApiResult>(`${this.path}/attachment/${id}`));
  }

  copy(id: Id): Observable<ApiResult> {
    return this.act(`copy/${id}`);
  }

  convertToInvoice(id: Id, options: InvoiceOptions): Observable<ApiResult> {
    const { save_as_draft, include_name, include_note } = options;
    return this.act(
      `convert_to_invoice/${id}?save_as_draft=${save_as_draft}&include_name=${include_name}&include_note=${include_note}`,
    );
  }
}
