import type { ModalController } from '@ionic/angular/modal-controller';
import type { Id } from '../../core/values';
import { openSheet } from '../sheets';
import type { Reminder, ReminderOwner } from './reminder-api.service';

export interface ReminderSheet {
  rel_type: ReminderOwner;
  rel_id: Id;
  reminder?: Reminder;
}

/** Opens the editor for a new reminder or for an old one; true when it was saved. */
export async function setReminder(modals: ModalController, about: ReminderSheet): Promise<boolean> {
  const { CreateReminderPage } = await import('./create-reminder.page');
  const sheet = { component: CreateReminderPage, componentProps: about };
  const at = about.reminder || about.rel_type === 'invoice' ? 1 : 0.9;
  return !!(await openSheet<true>(modals, sheet, { stops: [0, 0.25, 0.5, 0.75, 0.9, 1], at }));
}
