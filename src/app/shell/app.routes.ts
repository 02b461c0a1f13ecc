/*
 * Maps the top-level addresses to their pages and decides through canMatch who gets to them. A
 * guard that refuses a match lets the router go on to the entries below.
 */
import type { Routes } from '@angular/router';
import { IntroPage } from '../connect/intro.page';
import {
  AuthGuard,
  AutoLoginGuard,
  BaseUrlGuard,
  guardedBy,
  IntroGuard,
  signedInArea,
  startAddress,
  startsNowhere,
  textsLoaded,
} from './guards';

/**
 * The order counts: the "**" entry would match any address, so it has to stay last.
 */
export const routes: Routes = [
  { path: '', pathMatch: 'full', redirectTo: startAddress },
  {
    path: 'login',
    canMatch: guardedBy(IntroGuard, BaseUrlGuard, AutoLoginGuard),
    loadComponent: () => import('../connect/login.page').then((m) => m.LoginPage),
  },
  {
    path: 'register',
    loadComponent: () => import('../connect/register.page').then((m) => m.RegisterPage),
  },
  {
    path: 'admin',
    canMatch: guardedBy(AuthGuard),
    loadChildren: signedInArea,
  },
  {
    path: 'base-url',
    canMatch: guardedBy(IntroGuard),
    loadComponent: () => import('../connect/base-url.page').then((m) => m.BaseUrlPage),
  },
  {
    path: 'settings',
    canMatch: [textsLoaded],
    // Needs no "then", unlike the pages: the router takes the default export of a module by
    // itself.
    loadChildren: () => import('../connect/settings/settings.routes'),
  },
  {
    path: 'chat',
    canMatch: [textsLoaded],
    loadComponent: () => import('../home/chat/chat.page').then((m) => m.ChatPage),
  },
  { path: 'intro', component: IntroPage },
  {
    path: 'forgot-password',
    canMatch: [textsLoaded],
    loadComponent: () =>
      import('../connect/forgot-password.page').then((m) => m.ForgotPasswordPage),
  },
  { path: '**', canMatch: [startsNowhere], children: [] },
];
