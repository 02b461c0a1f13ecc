/*
 * Answers requests for small reference lists straight from the installation's rows. Two helpers
 * build the handlers from the name of a list: all sends it whole, one picks a row by the id in the
 * path.
 */
import { Refusal } from './http.ts';
import { type Call, ok, type Routes } from './kind.ts';

const all =
  (kind: string) =>
  ({ crm }: Call) =>
    ok(crm.rows(kind));

const one =
  (kind: string) =>
  ({ crm, params }: Call) => {
    const row = crm.find(kind, params['id']);
    // An unknown id is refused, whereas an empty list is a good answer.
    if (!row) throw new Refusal('No data were found');
    return ok(row);
  };

/** Short lists that go out whole. */
export const listRoutes: Routes = {
  'GET v1/countries': all('countries'),
  'GET v1/countries/:id': one('countries'),
  'GET v1/currencies': all('currencies'),
  'GET v1/currencies/:id': one('currencies'),
  'GET v1/customer_groups': all('customer_groups'),
  'GET v1/tickets/departments': all('departments'),
  'GET v1/common/payment_mode': all('payment_modes'),
  'GET v1/common/tax_data': all('taxes'),
  'GET v1/items/get_groups': all('item_groups'),
  'GET v1/common/expense_category': all('expense_categories'),
  'GET v1/common/languages': ({ crm }) => ok(crm.rows('languages').map(({ name }) => name)),
};
