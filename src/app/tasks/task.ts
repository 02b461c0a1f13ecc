import type { Flag, Id } from '../core/values';

/** The kinds of record on which tasks are written, as the server names them. Contracts go by their whole name. */
export type TaskOwner =
  | 'project'
  | 'invoice'
  | 'customer'
  | 'estimate'
  | 'contracts'
  | 'ticket'
  | 'expense'
  | 'lead'
  | 'proposal'
  | 'subscription';

/** The record that a task is written on, and what it is called there. */
export interface RelatedRecord {
  rel_type: TaskOwner;
  rel_id: Id;
  rel_name: string;
}

/** Somebody who works on a task or follows it. The id is that of their entry, not their own. */
export interface TaskPerson {
  id: Id;
  full_name: string;
  profile_url?: string;
  staff?: { email?: string } | null;
}

export interface TaskAssignee extends TaskPerson {
  assigneeid: Id;
  email?: string;
}

export interface ChecklistItem {
  id: Id;
  description?: string | null;
  finished?: Flag;
  finished_from_fullname?: string | null;
  addedfrom_fullname?: string | null;
  assigned_fullname?: string | null;
  can_be_template?: Flag;
}

/** A text that the CRM keeps for the checklists of further tasks. */
export interface ChecklistTemplate {
  id: Id;
  description: string;
}

/** A span of time that somebody has spent on a task. */
export interface Timesheet {
  id: Id;
  staff_id: Id;
  full_name: string;
  start_time?: string | null;
  end_time?: string | null;
  time_h: Id;
  note?: string | null;
}

export interface TaskFile {
  id: Id;
  attachment_key: string;
  file_name: string;
  filetype: string;
  is_image?: Flag;
  /** The address of a picture; for other files, the name of an icon's style. */
  src?: string;
  time_ago?: string;
  addedby?: string;
}

/** An empty one may come as an empty text. */
type List<T> = T[] | '' | null;

/** A task, as the server sends it alone and in lists. */
export interface Task {
  id: Id;
  name: string;
  status: Id;
  priority: Id;
  startdate?: string | null;
  duedate?: string | null;
  dateadded?: string;
  rel_type?: TaskOwner | '' | null;
  rel_id?: Id | null;
  rel_name?: string | null;
  relational_values?: { id: Id; name: string } | null;
  description?: string | null;
  tags?: string | null;
  hourly_rate?: Id | null;
  billable?: Flag;
  billed?: Flag;
  billable_amount?: Id | null;
  is_public?: Flag;
  visible_to_client?: Flag;
  /** 0 for none. */
  milestone?: Id | null;
  /** 0 for a task that doesn't repeat. */
  repeat_every?: Id | null;
  recurring_type?: string | null;
  custom_recurring?: Flag;
  /** 0 for a repetition without end. */
  cycles?: Id | null;
  assignees?: List<TaskAssignee>;
  assignees_ids?: List<Id>;
  followers?: List<TaskPerson>;
  followers_ids?: List<Id>;
  project_members?: List<{ staff_id: Id }>;
  checklist_items?: List<ChecklistItem>;
  checklistTemplates?: List<ChecklistTemplate>;
  timesheets?: List<Timesheet>;
  attachments?: List<TaskFile>;
  /** The name and type of a single file, from CRMs that keep just one. */
  attachment?: string | null;
  filetype?: string | null;
  customfields?: { label: string; value: string }[];
  current_user_is_assigned?: Flag;
  /** The running timer of whoever is signed in: see `timerOf`. */
  is_timer_started?: { id?: Id } | [] | false | null;
  user_logged_time?: string;
  total_logged_time?: string;
}

/** The timer that runs, if one does. Where none does, PHP may send an empty list as well. */
export const timerOf = (task: Task | undefined): { id?: Id } | undefined => {
  const timer = task?.is_timer_started;
  return !timer || Array.isArray(timer) ? undefined : timer;
};
