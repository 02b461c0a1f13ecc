/*
 * Ties credit notes to their routes, permissions and pages; the pages sit behind dynamic imports,
 * so each loads when its function is called.
 */
import type { Kind } from '../records/kind';
import type { CreditNote } from './credit-note';

export const CREDIT_NOTE = {
  name: 'credit_note',
  key: 'id',
  feature: 'credit_notes',
  address: '/admin/credit_notes',
  list: () => import('./list.page').then((m) => m.ListPage),
  view: () => import('./view.page').then((m) => m.ViewPage),
  create: () => import('./create.page').then((m) => m.CreatePage),
} as const satisfies Kind<CreditNote>;
