import type { CurrencyFormat } from '../core/formats/numbers';
import type { Flag, Id } from '../core/values';
import type { Choice } from '../records/fields/choice';

export interface ProjectMember {
  staffid: Id;
  full_name: string;
  email?: string;
  profile_url?: string;
}

/** What the customers area shows of a project: its tabs by their slugs, and a flag for each right. */
export interface ProjectSettings extends Partial<Record<string, Flag | Record<string, Flag>>> {
  available_features?: Record<string, Flag>;
}

/** Amounts and times as the server has laid them out, some as markup. */
type Figures<Name extends string> = Record<Name | 'billable' | 'billed' | 'unbilled', string>;

/** What the server works out for a single project; the rows of a list come without it. */
export interface ProjectFigures {
  percent?: number | string;
  /** The same as a share of one. */
  percent_circle?: number | string;
  total_tasks?: number;
  tasks_not_completed?: number;
  tasks_not_completed_progress?: number | string;
  project_days_left?: number;
  project_total_days?: number;
  project_time_left_percent?: number | string;
  project_total_logged_time?: string;
  hours?: Figures<'logged'> | null;
  expenses?: Figures<'total'>;
  /** The customer's primary contact may not see projects. */
  project_customer_permission_warning?: boolean;
}

/** A project, as the server sends it. */
export interface Project extends ProjectFigures {
  id: Id;
  name: string;
  /** 0 without a customer. */
  clientid?: Id;
  company?: string;
  client_data?: { company?: string } | null;
  status?: Id;
  billing_type?: Id;
  project_cost?: Id | null;
  project_rate_per_hour?: Id | null;
  estimated_hours?: Id | null;
  currency?: CurrencyFormat | null;
  progress?: Id;
  progress_from_tasks?: Flag;
  start_date?: string | null;
  deadline?: string | null;
  formatted_deadline?: string;
  project_created?: string;
  description?: string | null;
  staff_notes?: string | null;
  send_created_email?: Flag;
  contact_notification?: Id | null;
  settings?: ProjectSettings | null;
  project_members?: ProjectMember[] | null;
  customfields?: { label: string; value: string }[];
}

/** Rows name the customer themselves, whole records within what they know of them. */
export const companyOf = ({ client_data, company }: Project): string =>
  client_data?.company ?? company ?? '';

/** The customer that a project comes with, to stand among those to pick from. */
export const customerOf = (project: Project | undefined): Choice[] =>
  project && Number(project.clientid)
    ? [{ value: project.clientid, text: companyOf(project) }]
    : [];
