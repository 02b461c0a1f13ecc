/*
 * Describes customers to the shared record code: userid is their key, and a page's code loads only
 * when its function is called.
 */
import type { Kind } from '../records/kind';
import type { Customer } from './customer';

export const CUSTOMER: Kind<Customer> = {
  name: 'customer',
  key: 'userid',
  listedOnly: ['name'],
  feature: 'customers',
  address: '/admin/customers',
  list: () => import('./list.page').then((m) => m.ListPage),
  view: () => import('./view.page').then((m) => m.ViewPage),
  create: () => import('./create.page').then((m) => m.CreatePage),
};
