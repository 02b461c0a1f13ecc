import { HttpTestingController } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { firstValueFrom } from 'rxjs';
import { formatMoney } from '../core/formats/numbers';
import { bodyOf, requestProviders } from '../../testing/requests';
import { billingOf, type Expense, totalAmountWithTax } from './expense';
import { ExpenseApiService } from './expense-api.service';

it.each([
  ['100.00', '10.00', '5.00', 115],
  ['50', '0.00', null, 50],
  ['50', undefined, '', 50],
  [null, '19.00', null, 0],
  ['', '19.00', null, 0],
])('adds to %j the taxes %j and %j', (amount, taxrate, taxrate2, total) => {
  expect(totalAmountWithTax({ amount, taxrate, taxrate2 })).toBe(total);
});

it.each([
  [{ billable: '1', invoiceid: null }, 'expenses_list_unbilled'],
  [{ billable: 1 }, 'expenses_list_unbilled'],
  [{ billable: '1', invoiceid: '7', is_invoice_paid: false }, 'expenses_list_invoiced'],
  [{ billable: '1', invoiceid: '7', is_invoice_paid: '1' }, 'expense_billed'],
  [{ billable: '1', invoiceid: '7' }, undefined],
  [{ billable: '0', invoiceid: '7', is_invoice_paid: true }, undefined],
])('says of %j: %s', (expense, text) => {
  expect(billingOf(expense as Expense)).toBe(text);
});

describe('with the server', () => {
  let api: ExpenseApiService;
  beforeEach(() => {
    TestBed.configureTestingModule({ providers: requestProviders });
    api = TestBed.inject(ExpenseApiService);
  });

  it.each([
    [12.5, ['amount=12.50'], '12.50'],
    [0.125, ['amount=0.13'], '0.13'],
    ['480.00', ['amount=480.00'], '480.00'],
    [0, ['amount=0.00'], 0],
  ])('sends the amount %j as %j, and changed as %j', async (amount, stored, updated) => {
    expect(await bodyOf(api.store({ amount }))).toEqual(stored);
    expect(await bodyOf(api.update(7, { amount }))).toEqual({ amount: updated });
  });

  const EURO = { symbol: '€', decimal_separator: ',', thousand_separator: '.', placement: 'after' };

  it.each([
    [{ currency_data: { id: '2', name: 'EUR', ...EURO } }, '12,50€'],
    [{ ...EURO, currency_data: null }, '12,50€'],
    [{ ...EURO, currency_data: [] }, '12,50€'],
    [EURO, '12,50€'],
    [{}, '$12.50'],
  ])('writes the amount of an expense with %j, which keeps its name', async (format, text) => {
    const answer = firstValueFrom(api.get(7));
    TestBed.inject(HttpTestingController)
      .expectOne('/vandrix/v1/expenses/7')
      .flush({ expenseid: '7', name: 'Travel', amount: '12.50', ...format });
    const expense = await answer;
    expect(expense.name).toBe('Travel');
    expect(formatMoney(expense.amount, expense, undefined)).toBe(text);
  });
});
