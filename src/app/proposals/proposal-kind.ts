/*
 * Describes proposals to the shared record code. The list and view pages import this constant
 * themselves, so the pages are imported only on call, which avoids a circle and loads them late.
 */
import type { Kind } from '../records/kind';
import type { Proposal } from './proposal';

export const PROPOSAL = {
  name: 'proposal',
  key: 'id',
  feature: 'proposals',
  address: '/admin/proposals',
  list: () => import('./list.page').then((m) => m.ListPage),
  view: () => import('./view.page').then((m) => m.ViewPage),
  create: () => import('./create.page').then((m) => m.CreatePage),
} as const satisfies Kind<Proposal>;
