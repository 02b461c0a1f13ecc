import type { Kind } from '../kind.ts';
import { addOns } from './add-ons.ts';
import { attachments } from './attachments.ts';
import { lead_activities, sales_activities } from './activity.ts';
import { contacts } from './contacts.ts';
import { custom_fields } from './custom-fields.ts';
import { customers } from './customers.ts';
import { invoices } from './invoices.ts';
import { items } from './items.ts';
import { lookups } from './lookups.ts';
import { notes } from './notes.ts';
import { notifications } from './notifications.ts';
import { payments } from './payments.ts';
import { plain } from './plain.ts';
import { projects } from './projects.ts';
import { reminders } from './reminders.ts';
import { staffs } from './staffs.ts';
import { todos } from './todos.ts';

/** The kinds whose records the REST API offers; the others only serve these. */
export const served: Record<string, Kind> = {
  staffs,
  customers,
  contacts,
  invoices,
  items,
  payments,
  projects,
  notes,
  reminders,
  attachments,
  sales_activities,
  lead_activities,
  notifications,
  todos,
  ...addOns,
};

/** Every kind of record that an installation holds. */
export const kinds: Record<string, Kind> = {
  ...served,
  custom_fields,
  ...lookups,
  ...plain,
};
