import type { Routes } from '@angular/router';

const ADDRESS = 'modules/ai_lead_manager/call-logs';

/** The assistant is an add-on of the CRM, and so far the only one with a screen of its own. */
export const CALL_LOG_ROUTES: Routes = [
  {
    path: ADDRESS,
    loadComponent: () => import('./list.page').then((m) => m.CallLogsListComponent),
  },
  { path: 'modules', pathMatch: 'full', redirectTo: ADDRESS },
  { path: 'modules/ai_lead_manager', pathMatch: 'full', redirectTo: ADDRESS },
];
