/*
 * Describes contracts to the shared record code: their names, their address and how to load their
 * pages. The pages import this constant themselves, so the imports inside functions also keep the
 * modules from needing each other at start.
 */
import type { Kind } from '../records/kind';
import type { Contract } from './contract';

export const CONTRACT: Kind<Contract> = {
  name: 'contract',
  key: 'id',
  feature: 'contracts',
  address: '/admin/contracts',
  list: () => import('./list.page').then((m) => m.ListPage),
  view: () => import('./view.page').then((m) => m.ViewPage),
  create: () => import('./create.page').then((m) => m.CreatePage),
};
