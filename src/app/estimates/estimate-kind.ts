/*
 * Describes estimates to the shared record code; each page sits behind a dynamic import, so it
 * loads when its function is called.
 */
import type { Kind } from '../records/kind';
import type { Estimate } from './estimate';

export const ESTIMATE = {
  name: 'estimate',
  key: 'id',
  feature: 'estimates',
  address: '/admin/estimates',
  list: () => import('./list.page').then((m) => m.ListPage),
  view: () => import('./view.page').then((m) => m.ViewPage),
  create: () => import('./create.page').then((m) => m.CreatePage),
} as const satisfies Kind<Estimate>;
