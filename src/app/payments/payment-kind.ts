/*
 * Describes payments to the shared record code. Pages load on demand, which also lets them import
 * PAYMENT without a static cycle.
 */
import type { Kind } from '../records/kind';
import type { Payment } from './payment';

export const PAYMENT = {
  name: 'payment',
  key: 'id',
  feature: 'payments',
  address: '/admin/payments',
  list: () => import('./list.page').then((m) => m.ListPage),
  view: () => import('./view.page').then((m) => m.ViewPage),
  create: () => import('./create.page').then((m) => m.CreatePage),
} as const satisfies Kind<Payment>;
