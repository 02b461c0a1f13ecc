import type { TextKey } from '../core/texts';
import { type Id, sameId } from '../core/values';

export const FIXED_RATE = 1;
export const PROJECT_HOURS = 2;
export const TASK_HOURS = 3;

/** What a project is billed by. */
export const BILLING_TYPES = [
  { id: FIXED_RATE, name: 'project_billing_type_fixed_cost' },
  { id: PROJECT_HOURS, name: 'project_billing_type_project_hours' },
  { id: TASK_HOURS, name: 'project_billing_type_project_task_hours' },
] as const satisfies { id: Id; name: TextKey }[];

/** What is neither of the first two is billed by the hours of its tasks. */
export const projectBillingType = (type: unknown): TextKey =>
  (BILLING_TYPES.find(({ id }) => sameId(id, type)) ?? BILLING_TYPES[2]).name;
