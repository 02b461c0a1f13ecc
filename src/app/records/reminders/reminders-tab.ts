/*
 * Builds the tab that lists a record's reminders, joining the list, its card and the editor sheet.
 * One function opens the sheet for both the add button and the rows, and brings the list up to
 * date after a save.
 */
import { inject } from '@angular/core';
import type { ListTab, TabChanges } from '../view/list-tab';
import type { OpenedRecord } from '../view/opened-record';
import { Overlays, TALL_SHEET } from '../overlays';
import { RecordList } from '../list/record-list';
import { type Reminder, ReminderApiService, type ReminderOwner } from './reminder-api.service';
import { ReminderListCard } from './reminder-list-card';

/** The reminders on any record. */
export function remindersOf<T extends object>(
  opened: OpenedRecord<T>,
  rel_type: ReminderOwner,
  changes?: TabChanges,
): ListTab {
  // inject works only in an injection context, so remindersOf must be called from one, such as a
  // field initializer.
  const api = inject(ReminderApiService);
  const overlays = inject(Overlays);
  const list = new RecordList<Reminder>({
    api: {
      // The record's id is read at each request, not once when the tab is built.
      search: (query) => api.get(opened.id(), rel_type, query),
      delete: (id) => api.delete(id),
    },
    key: 'id',
    isTab: true,
  });
  // Without a reminder it creates one. A new reminder on a task opens with TALL_SHEET as it is;
  // one on an invoice, or an existing one, opens at 1.
  async function set(reminder?: Reminder): Promise<void> {
    const isSaved = await overlays.sheet<true>(
      () => import('./create-reminder.page').then((m) => m.CreateReminderPage),
      { rel_type, rel_id: opened.id(), reminder: reminder && list.latest(reminder) },
      reminder || rel_type === 'invoice' ? { ...TALL_SHEET, at: 1 } : TALL_SHEET,
    );
    if (!isSaved) return;
    // A new reminder may change the record that carries it.
    if (!reminder) void opened.showSaved();
    await list.showSaved();
  }
  // The caller's changes are spread last, so they replace any entry above them.
  return {
    value: 'reminders',
    label: 'reminders',
    list,
    card: ReminderListCard,
    settings: { set },
    isAvatar: true,
    add: { label: 'reminder', feature: 'reminders', open: () => set() },
    ...changes,
  };
}
