/*
 * Describes subscriptions to the shared record screens. The pages come by dynamic import, so they
 * can import this constant without a static cycle.
 */
import type { Kind } from '../records/kind';
import type { Subscription } from './subscription';

export const SUBSCRIPTION: Kind<Subscription> = {
  name: 'subscription',
  key: 'id',
  feature: 'subscriptions',
  address: '/admin/subscriptions',
  list: () => import('./list.page').then((m) => m.ListPage),
  view: () => import('./view.page').then((m) => m.ViewPage),
  create: () => import('./create.page').then((m) => m.CreatePage),
};
