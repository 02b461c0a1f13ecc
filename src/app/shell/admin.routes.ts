import type { Routes } from '@angular/router';
import dashboard from '../home/dashboard/dashboard.routes';

/** The signed-in area: one entry for each kind of record, under the address that the CRM's menu uses. */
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
  { path: 'customers', loadChildren: () => import('../customers/customers.routes') },
  {
    path: 'invoice_items',
    loadChildren: () => import('../invoice_items/invoice_items.routes'),
  },
  { path: 'invoices', loadChildren: () => import('../invoices/invoices.routes') },
  { path: 'staffs', loadChildren: () => import('../staffs/staffs.routes') },
] satisfies Routes;
