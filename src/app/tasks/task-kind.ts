/*
 * Describes tasks to the shared record code: their names, their address and their pages, each
 * loaded on demand.
 */
import type { Kind } from '../records/kind';
import type { Task } from './task';

export const TASK: Kind<Task> = {
  name: 'task',
  key: 'id',
  feature: 'tasks',
  address: '/admin/tasks',
  // The list and create pages import TASK themselves; loading them on call avoids a circle of
  // static imports.
  list: () => import('./list.page').then((m) => m.ListPage),
  view: () => import('./view.page').then((m) => m.ViewPage),
  create: () => import('./create.page').then((m) => m.CreatePage),
};
