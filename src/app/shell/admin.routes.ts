/*
 * Puts together the child routes of the signed-in area as one flat list. The kinds of record
 * contribute theirs through routesOf, spread in beside a few that are written out. The router
 * takes the first route that matches, so an earlier entry wins over a later one with the same
 * path.
 */
import type { Routes } from '@angular/router';
import { CONTRACT } from '../contracts/contract-kind';
import { CREDIT_NOTE } from '../credit_notes/credit-note-kind';
import { CUSTOMER } from '../customers/customer-kind';
import { ESTIMATE } from '../estimates/estimate-kind';
import { EXPENSE } from '../expenses/expense-kind';
import dashboard from '../home/dashboard/dashboard.routes';
import { ITEM } from '../invoice_items/item-kind';
import { INVOICE } from '../invoices/invoice-kind';
import { PROJECT } from '../projects/project-kind';
import { CALL_LOG_ROUTES } from '../leads/call-logs/call-log-routes';
import { LEAD } from '../leads/lead-kind';
import { PAYMENT } from '../payments/payment-kind';
import { PROPOSAL } from '../proposals/proposal-kind';
import { routesOf } from '../records/kind';
import { STAFF } from '../staffs/staff-kind';
import { TASK } from '../tasks/task-kind';
import { SUBSCRIPTION } from '../subscriptions/subscription-kind';
import { TICKET } from '../tickets/ticket-kind';

/** The signed-in area. A kind of record lies under the address that the CRM's menu uses. */
export default [
  { path: '', pathMatch: 'full', redirectTo: 'dashboard' },
  // The first screen of most starts: its code comes along.
  { path: 'dashboard', children: dashboard },
  {
    path: 'notifications',
    // The import is a function, so the page's code is fetched when the route is loaded and not
    // together with this list.
    loadComponent: () =>
      import('../home/notifications/notifications.page').then((m) => m.NotificationsPage),
  },
  {
    path: 'dynamic-list/:module/:endpoint',
    // One page serves whatever two segments follow: dynamic-list/a/b gives "a" as module and "b"
    // as endpoint.
    loadComponent: () => import('../estimates/add-on-list.page').then((m) => m.ListComponent),
  },
  ...routesOf(CONTRACT),
  ...routesOf(CREDIT_NOTE),
  ...routesOf(CUSTOMER),
  ...routesOf(ESTIMATE),
  ...routesOf(EXPENSE),
  ...routesOf(INVOICE),
  ...routesOf(ITEM),
  ...routesOf(PROJECT),
  ...routesOf(LEAD),
  ...CALL_LOG_ROUTES,
  ...routesOf(PAYMENT),
  ...routesOf(PROPOSAL),
  ...routesOf(STAFF),
  ...routesOf(TASK),
  ...routesOf(SUBSCRIPTION),
  ...routesOf(TICKET),
] satisfies Routes;
