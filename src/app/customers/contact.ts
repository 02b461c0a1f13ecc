import type { TextKey } from '../core/texts';
import type { Flag, Id } from '../core/values';

/** The sections of the customers area that a contact may open. */
export const PERMISSIONS: { id: number; label: TextKey }[] = [
  { id: 1, label: 'invoices' },
  { id: 2, label: 'estimates' },
  { id: 3, label: 'contracts' },
  { id: 4, label: 'proposals' },
  { id: 5, label: 'support' },
  { id: 6, label: 'projects' },
];

/** What a contact can be written about. */
export const NOTIFICATIONS = [
  { key: 'invoice_emails', label: 'invoice' },
  { key: 'estimate_emails', label: 'estimate' },
  { key: 'credit_note_emails', label: 'credit_note' },
  { key: 'project_emails', label: 'project' },
  { key: 'ticket_emails', label: 'tickets' },
  { key: 'task_emails', label: 'task' },
  { key: 'contract_emails', label: 'contract' },
] as const satisfies { key: string; label: TextKey }[];

export type Notification = (typeof NOTIFICATIONS)[number]['key'];

/** One of a customer's people, who may sign in to the customers area. */
export interface Contact extends Partial<Record<Notification, Flag>> {
  id: Id;
  userid: Id;
  firstname: string;
  lastname: string;
  full_name?: string;
  title?: string;
  email?: string;
  phonenumber?: string;
  direction?: string;
  active?: Flag;
  last_login?: string | null;
  is_primary?: Flag;
  send_set_password_email?: Flag;
  permissions?: { permission_id: Id }[];
  /** Set when there is a picture, which lies at `profile_url`. */
  profile_image?: string | null;
  profile_url?: string;
  attachment?: string;
  filetype?: string;
}
