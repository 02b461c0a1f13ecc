/*
 * Maps the customer addresses to pages whose code is fetched when first needed. The empty path
 * matches in full, as it would otherwise be a prefix of every address. Creating and editing share
 * one page, told apart by the id.
 */
import type { Routes } from '@angular/router';

export default [
  { path: '', pathMatch: 'full', redirectTo: 'list' },
  { path: 'list', loadComponent: () => import('./list.page').then((m) => m.ListPage) },
  { path: 'view/:id', loadComponent: () => import('./view.page').then((m) => m.ViewPage) },
  { path: 'create', loadComponent: () => import('./create.page').then((m) => m.CreatePage) },
  { path: 'edit/:id', loadComponent: () => import('./create.page').then((m) => m.CreatePage) },
  { path: 'filters', loadComponent: () => import('./filters.page').then((m) => m.FiltersPage) },
  {
    path: 'create-contact',
    loadComponent: () => import('./create-contact.page').then((m) => m.CreateContactPage),
  },
  { path: 'sorting', loadComponent: () => import('./sorting.page').then((m) => m.SortingPage) },
] satisfies Routes;
