import { sameId } from '../core/values';
import type { Tab } from '../records/pieces/tab-strip';
import type { Project } from './project';

/** What a project can show, in the order of its strip. The CRM turns each of them on or off by its slug. */
export const PROJECT_TABS = [
  { value: 'project_overview', label: 'project_overview' },
  { value: 'project_tasks', label: 'tasks' },
  { value: 'project_timesheets', label: 'project_timesheets' },
  { value: 'project_milestones', label: 'project_milestones' },
  { value: 'project_files', label: 'project_files' },
  { value: 'project_discussions', label: 'project_discussions' },
  { value: 'project_gantt', label: 'project_gant' },
  { value: 'project_tickets', label: 'project_tickets' },
  { value: 'project_contracts', label: 'contracts' },
  { value: 'project_proposals', label: 'proposals' },
  { value: 'project_invoices', label: 'invoices' },
  { value: 'project_estimates', label: 'estimates' },
  { value: 'project_expenses', label: 'expenses' },
  { value: 'project_credit_notes', label: 'credit_notes' },
  { value: 'project_subscriptions', label: 'subscriptions' },
  { value: 'project_notes', label: 'notes' },
  { value: 'project_activity', label: 'project_activity' },
] as const satisfies Tab[];

export type ProjectTab = (typeof PROJECT_TABS)[number]['value'];

export const tabOf = (slug: ProjectTab) => PROJECT_TABS.find(({ value }) => value === slug)!;

/** The slugs of the tabs that a project offers, in the server's order. Its overview is always there. */
export function tabsOffered({ settings }: Pick<Project, 'settings'>): string[] {
  const on = Object.entries(settings?.available_features ?? {}).filter(
    ([, flag]) => !sameId(flag, 0),
  );
  return [
    'project_overview',
    ...on.map(([slug]) => slug).filter((slug) => slug !== 'project_overview'),
  ];
}
