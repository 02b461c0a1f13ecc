/*
 * Ties the leads' name, key and address to their three pages, each of which is loaded when its
 * function is first called.
 */
import type { Kind } from '../records/kind';
import type { Lead } from './lead';

export const LEAD: Kind<Lead> = {
  name: 'lead',
  key: 'id',
  feature: 'leads',
  address: '/admin/leads',
  list: () => import('./list.page').then((m) => m.ListPage),
  view: () => import('./view.page').then((m) => m.ViewPage),
  create: () => import('./create.page').then((m) => m.CreatePage),
};
