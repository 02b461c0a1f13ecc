import type { Flag, Id } from '../core/values';

/** A dated stage of a project. */
export interface Milestone {
  id: Id;
  name: string;
  /** CRMs before version 294 have none. */
  start_date?: string | null;
  due_date?: string | null;
  description?: string | null;
  description_visible_to_customer?: Flag;
  milestone_order?: Id;
  project_id?: Id;
  duedate_passed?: unknown;
}
