/*
 * Leads the empty path to the item list and loads the pages lazily, with one form page for both
 * creating and editing.
 */
import type { Routes } from '@angular/router';

export default [
  { path: '', pathMatch: 'full', redirectTo: 'list' },
  { path: 'list', loadComponent: () => import('./list.page').then((m) => m.ListPage) },
  { path: 'create', loadComponent: () => import('./create.page').then((m) => m.CreatePage) },
  { path: 'edit/:id', loadComponent: () => import('./create.page').then((m) => m.CreatePage) },
] satisfies Routes;
