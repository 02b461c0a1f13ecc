/*
 * Ties invoices to their key, feature and route, and imports each page only when its function is
 * called.
 */
import type { Kind } from '../records/kind';
import type { Invoice } from './invoice';

export const INVOICE = {
  name: 'invoice',
  key: 'id',
  feature: 'invoices',
  address: '/admin/invoices',
  list: () => import('./list.page').then((m) => m.ListPage),
  view: () => import('./view.page').then((m) => m.ViewPage),
  create: () => import('./create.page').then((m) => m.CreatePage),
} as const satisfies Kind<Invoice>;
