/*
 * Reads the kept figures before the page opens; the key must stay the name of its stored input.
 */
import { inject } from '@angular/core';
import type { Routes } from '@angular/router';
import { DashboardApiService } from './dashboard-api.service';
import { DashboardPage } from './dashboard.page';

export default [
  {
    path: '',
    component: DashboardPage,
    resolve: { stored: () => inject(DashboardApiService).stored() },
  },
] satisfies Routes;
