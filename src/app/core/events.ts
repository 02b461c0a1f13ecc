import { DestroyRef, inject, Injectable } from '@angular/core';
import { Subject } from 'rxjs';
import type { Id } from './values';

/** What the whole app hears about, without data: whoever listens looks for itself. */
export type AppEvent =
  | 'admin:account_switched'
  | 'admin:logged_out'
  | 'admin:refresh_data'
  /** Something may have been added without our hearing of it: whoever goes to look for it has to find it. */
  | 'admin:answer_lost'
  /** A screen over a record could not save: somebody else may have changed what lies beneath, or deleted it. */
  | 'admin:refused'
  | 'admin:lead_converted_into_customer'
  | 'app:theme_changed'
  | `admin:${string}_${'created' | 'updated' | 'deleted'}`;

export const sendAppEvent = (name: AppEvent): boolean => window.dispatchEvent(new Event(name));

/** Listens for as long as the calling component or service lives. */
export function onAppEvent(name: AppEvent, listener: () => void): void {
  window.addEventListener(name, listener);
  inject(DestroyRef).onDestroy(() => window.removeEventListener(name, listener));
}

export type RecordKind =
  | 'customer'
  | 'staff'
  | 'invoice'
  | 'invoice_item'
  | 'payment'
  | 'credit_note'
  | 'estimate'
  | 'proposal'
  | 'lead'
  | 'project'
  | 'task'
  | 'ticket'
  | 'contract'
  | 'expense'
  | 'subscription';

/**
 * A record as a record screen has just received it, or after what was done elsewhere has changed it; or the id of
 * one that a screen didn't get or that was deleted.
 */
export interface RecordEvent<T = unknown> {
  event: `admin:${'get' | 'changed' | 'missed' | 'deleted'}_${RecordKind}`;
  data: T;
}

@Injectable({ providedIn: 'root' })
export class SharedService {
  private readonly events = new Subject<RecordEvent>();
  readonly eventObservable$ = this.events.asObservable();

  dispatchEvent(eventData: RecordEvent): void {
    this.events.next(eventData);
  }

  /**
   * Tells of a record that can't be read or saved. It may have been deleted by others, or be theirs alone by now, and
   * still stand in lists. Or it is new, and doesn't stand there yet.
   */
  tellOfMissing(kind: RecordKind, id: Id): void {
    this.dispatchEvent({ event: `admin:missed_${kind}`, data: id });
  }
}
