/*
 * Maps the paths of the settings area to their screens, each loaded when it is first visited. The
 * empty path leads to the list; `pathMatch: 'full'` is needed there, because an empty prefix would
 * match every other path as well.
 */
import type { Routes } from '@angular/router';

export default [
  { path: '', pathMatch: 'full', redirectTo: 'list' },
  { path: 'list', loadComponent: () => import('./list.page').then((m) => m.ListPage) },
  {
    path: 'notification',
    loadComponent: () => import('./notification.page').then((m) => m.NotificationPage),
  },
  { path: 'account', loadComponent: () => import('./account.page').then((m) => m.AccountPage) },
  {
    path: 'dark-mode',
    loadComponent: () => import('./dark-mode.page').then((m) => m.DarkModePage),
  },
  { path: 'themes', loadComponent: () => import('./themes.page').then((m) => m.ThemesPage) },
] satisfies Routes;
