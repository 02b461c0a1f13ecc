/*
 * Describes projects to the record screens, with pages that load only when their function is
 * called.
 */
import type { Kind } from '../records/kind';
import type { Project } from './project';

export const PROJECT: Kind<Project> = {
  name: 'project',
  key: 'id',
  feature: 'projects',
  address: '/admin/projects',
  // The list page imports this constant itself, so a static import here would close a circle.
  list: () => import('./list.page').then((m) => m.ListPage),
  view: () => import('./view.page').then((m) => m.ViewPage),
  create: () => import('./create.page').then((m) => m.CreatePage),
};
