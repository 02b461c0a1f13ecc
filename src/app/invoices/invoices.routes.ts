/*
 * Maps addresses to the invoice screens, each fetched only when its route is first opened.
 * CreatePage serves both create and edit/:id, and only the latter brings an id.
 */
import type { Routes } from '@angular/router';
import { INVOICE_STATUSES } from '../records/statuses';

export default [
  { path: '', pathMatch: 'full', redirectTo: 'list' },
  { path: 'list', loadComponent: () => import('./list.page').then((m) => m.ListPage) },
  { path: 'view/:id', loadComponent: () => import('./view.page').then((m) => m.ViewPage) },
  { path: 'create', loadComponent: () => import('./create.page').then((m) => m.CreatePage) },
  { path: 'edit/:id', loadComponent: () => import('./create.page').then((m) => m.CreatePage) },
  {
    path: 'filters',
    data: { statuses: INVOICE_STATUSES },
    // This screen is shared with sales, so the route's data tells it which statuses belong to
    // invoices.
    loadComponent: () => import('../sales/filters.page').then((m) => m.FiltersPage),
  },
  {
    path: 'create-payment',
    loadComponent: () => import('./create-payment.page').then((m) => m.CreatePaymentPage),
  },
  {
    path: 'invoice-send-to-client',
    loadComponent: () =>
      import('./invoice-send-to-client.page').then((m) => m.InvoiceSendToClientPage),
  },
] satisfies Routes;
