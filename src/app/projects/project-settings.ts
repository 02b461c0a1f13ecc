/*
 * Lists what a customer may see and do in a project, each flag with the key of its label and the
 * value it starts with. The flags for tasks stand in a table of their own that is spread into the
 * full one, so both exports below draw on the same entries and can't drift apart.
 */
import type { TextKey } from '../core/texts';

type Flags = Record<string, [label: TextKey, isOn: 0 | 1]>;

/** What a customer may do with tasks, provided that they see them at all. */
const TASK_FLAGS = {
  create_tasks: ['allow_customer_to_create_tasks', 0],
  edit_tasks: ['allow_customer_to_edit_tasks', 0],
  comment_on_tasks: ['allow_customer_to_comment', 0],
  view_task_comments: ['allow_customer_to_view_task_comment', 0],
  view_task_attachments: ['allow_customer_to_view_task_attachments', 0],
  view_task_checklist_items: ['allow_customer_to_view_task_checklist_items', 0],
  upload_on_tasks: ['allow_customer_to_upload_attachments_task', 0],
  view_task_total_logged_time: ['allow_customer_to_view_task_total_logged_time', 0],
} as const satisfies Flags;

/** What a customer sees of a project and may do there, as a new project begins. */
const FLAGS = {
  view_tasks: ['allow_customer_to_view_tasks', 1],
  ...TASK_FLAGS,
  view_finance_overview: ['allow_customer_to_view_finance_overview', 1],
  upload_files: ['allow_customer_to_upload_files', 1],
  open_discussions: ['allow_customer_to_open_discussions', 1],
  view_milestones: ['allow_customer_to_view_milestones', 1],
  view_gantt: ['allow_customer_to_view_gannt', 1],
  view_timesheets: ['allow_customer_to_view_timesheets', 1],
  view_activity_log: ['allow_customer_to_view_activity_log', 1],
  view_team_members: ['allow_customer_to_team_members', 1],
  hide_tasks_on_main_tasks_table: ['hide_tasks_on_main_tasks_table', 0],
} as const satisfies Flags;

/**
 * `satisfies` checks the tables without widening them, so this stays a union of the exact names
 * and not just `string`.
 */
export type PortalFlag = keyof typeof FLAGS;

/**
 * The order is that of the table: `view_tasks`, then the rights on tasks, then the rest.
 */
export const PORTAL_FLAGS = Object.entries(FLAGS).map(([name, [label, isOn]]) => ({
  name: name as PortalFlag,
  label,
  isOn,
}));
/**
 * `view_tasks` isn't among them, as it is the flag that these depend on.
 */
export const TASK_RIGHTS = Object.keys(TASK_FLAGS) as PortalFlag[];
