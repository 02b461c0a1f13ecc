import type { Routes } from '@angular/router';

/** The signed-in area: one entry for each kind of record, under the address that the CRM's menu uses. */
export default [
  { path: '', pathMatch: 'full', redirectTo: 'dashboard' },
  {
    path: 'dashboard',
    loadComponent: () => import('../home/dashboard/dashboard.page').then((m) => m.DashboardPage),
  },
  { path: 'staffs', loadChildren: () => import('../staffs/staffs.routes') },
] satisfies Routes;
