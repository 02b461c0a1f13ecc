import type { Flag, Id } from '../core/values';

/** A topic of a project. What was said on it stays in the CRM; the app only counts it. */
export interface Discussion {
  id: Id;
  subject: string;
  description?: string | null;
  show_to_customer?: Flag;
  last_activity?: string | null;
  totalComments?: number | string;
}
