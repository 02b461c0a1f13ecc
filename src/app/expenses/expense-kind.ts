import type { Kind } from '../records/kind';
import type { Expense } from './expense';

export const EXPENSE: Kind<Expense> = {
  name: 'expense',
  key: 'expenseid',
  feature: 'expenses',
  address: '/admin/expenses',
  list: () => import('./list.page').then((m) => m.ListPage),
  view: () => import('./view.page').then((m) => m.ViewPage),
  create: () => import('./create.page').then((m) => m.CreatePage),
};
