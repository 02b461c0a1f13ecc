import type { Routes } from '@angular/router';
import { CUSTOMER } from '../customers/customer-kind';
import dashboard from '../home/dashboard/dashboard.routes';
import { ITEM } from '../invoice_items/item-kind';
import { INVOICE } from '../invoices/invoice-kind';
import { routesOf } from '../records/kind';
import { STAFF } from '../staffs/staff-kind';
import { SUBSCRIPTION } from '../subscriptions/subscription-kind';

/** The signed-in area. A kind of record lies under the address that the CRM's menu uses. */
export default [
  { path: '', pathMatch: 'full', redirectTo: 'dashboard' },
  // The first screen of most starts: its code comes along.
  { path: 'dashboard', children: dashboard },
  {
    path: 'notifications',
    loadComponent: () =>
      import('../home/notifications/notifications.page').then((m) => m.NotificationsPage),
  },
  {
    path: 'dynamic-list/:module/:endpoint',
    loadComponent: () => import('../records/add-ons/list.component').then((m) => m.ListComponent),
  },
  ...routesOf(CUSTOMER),
  ...routesOf(INVOICE),
  ...routesOf(ITEM),
  ...routesOf(STAFF),
  ...routesOf(SUBSCRIPTION),
] satisfies Routes;
