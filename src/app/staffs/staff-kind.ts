/*
 * Describes staff to the shared record code; the pages are imported on demand, so naming them here
 * doesn't load them.
 */
import type { Kind } from '../records/kind';
import type { StaffMember } from './staff';

export const STAFF: Kind<StaffMember> = {
  name: 'staff',
  key: 'staffid',
  feature: 'staff',
  address: '/admin/staffs',
  list: () => import('./list.page').then((m) => m.ListPage),
  view: () => import('./view.page').then((m) => m.ViewPage),
  create: () => import('./create.page').then((m) => m.CreatePage),
};
