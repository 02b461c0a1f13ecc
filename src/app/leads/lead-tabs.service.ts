import { inject, Injectable, signal, type Type } from '@angular/core';
import { SettingsHelper } from '../core/settings-helper';
import type { TextKey } from '../core/texts';
import { CallLogsTabComponent } from './call-logs/call-logs-tab';

export interface LeadTab {
  id: string;
  label: TextKey;
  /** Its place in the row, the smallest first. Tabs without one come last. */
  order?: number;
  /** Draws the tab, for those that the lead's screen doesn't know. It is told the `leadId`. */
  component?: Type<unknown>;
  inputs?: Record<string, unknown>;
}

const OWN_TABS: readonly LeadTab[] = [
  { id: 'lead', label: 'lead_profile', order: 1 },
  { id: 'proposals', label: 'proposals', order: 2 },
  { id: 'tasks', label: 'tasks', order: 3 },
  { id: 'attachments', label: 'lead_attachments', order: 4 },
  { id: 'reminders', label: 'leads_reminders_tab', order: 5 },
  { id: 'notes', label: 'notes', order: 6 },
  { id: 'activity_logs', label: 'lead_activity_logs_tab', order: 7 },
];

/** The tabs of a lead's screen. Add-ons of the CRM bring theirs, and whoever else has something to show there. */
@Injectable({ providedIn: 'root' })
export class LeadTabsService {
  private readonly registered = signal<readonly LeadTab[]>([]);
  readonly getTabs = this.registered.asReadonly();

  constructor() {
    this.registerDefaultTabs();
    // Once there, the tab stays, also for an installation without the add-on.
    inject(SettingsHelper).settings.subscribe((settings) => {
      if (!settings?.get_activated?.ai_lead_manager?.activated) return;
      const component = CallLogsTabComponent;
      this.registerTab({ id: 'call_logs', label: 'Call Logs', order: 5, component });
    });
  }

  /** Leaves only the tabs that the screen draws itself. */
  registerDefaultTabs(): void {
    this.registered.set(OWN_TABS);
  }

  /** Adds a tab, or changes what is given of one that is there. */
  registerTab(tab: Pick<LeadTab, 'id'> & Partial<LeadTab>): void {
    const place = ({ order }: LeadTab) => order || 999;
    this.registered.update((tabs) => {
      const isKnown = tabs.some(({ id }) => id === tab.id);
      const changed = tabs.map((known) => (known.id === tab.id ? { ...known, ...tab } : known));
      const all = isKnown ? changed : [...tabs, tab as LeadTab];
      return all.sort((a, b) => place(a) - place(b));
    });
  }

  unregisterTab(id: string): void {
    this.registered.update((tabs) => tabs.filter((tab) => tab.id !== id));
  }
}
