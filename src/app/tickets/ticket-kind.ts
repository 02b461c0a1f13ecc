/*
 * Describes tickets for the shared record code; its pages are imported within functions, as the
 * view page imports `TICKET` itself.
 */
import type { Kind } from '../records/kind';
import type { Ticket } from './ticket';

export const TICKET: Kind<Ticket> = {
  name: 'ticket',
  key: 'ticketid',
  feature: 'tickets',
  address: '/admin/tickets',
  list: () => import('./list.page').then((m) => m.ListPage),
  view: () => import('./view.page').then((m) => m.ViewPage),
  create: () => import('./create.page').then((m) => m.CreatePage),
};
