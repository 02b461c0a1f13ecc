/*
 * Shows one contact of a list with photo, position, name and email, and beside them a call link, a
 * status switch and the time since the last login. Opening and editing both hand the contact to
 * the function in write, and deleting goes through the row actions. The switch is the one part
 * that talks to the API service from here, by way of the list, so that the row and the request
 * stay together.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { AuthenticationService } from '../core/authentication.service';
import { relativeTime } from '../core/formats/relative-time';
import { CallLink } from '../records/list/call-link';
import type { RecordList } from '../records/list/record-list';
import { RowActions } from '../records/list/row-actions';
import { StatusSwitch } from '../records/list/status-switch';
import { SwipeRow } from '../records/list/swipe-row';
import type { Contact } from './contact';
import { ContactApiService } from './contact-api.service';

@Component({
  selector: 'contact-list-card',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [CallLink, StatusSwitch, SwipeRow],
  template: `
    @let row = record();
    <app-swipe-row
      [canDelete]="session.hasPermission('contacts', 'delete')"
      [canEdit]="session.hasPermission('contacts', 'edit')"
      (open)="write()(row)"
      (edit)="write()(row)"
      (delete)="actions.delete(list(), row)"
    >
      <img class="row-photo" [src]="row.profile_url" alt="" loading="lazy" />
      <div class="words">
        @if (row.title) {
          <p class="row-small">{{ row.title }}</p>
        }
        <h2 class="row-title">{{ row.firstname }} {{ row.lastname }}</h2>
        <p class="row-line" dir="ltr">{{ row.email }}</p>
      </div>
      <div beside class="row-end">
        @if (row.phonenumber) {
          <app-call-link [number]="row.phonenumber" />
        }
        <app-status-switch [active]="row.active" [request]="contactChangeStatus" />
        @if (row.last_login) {
          <bdi class="small">{{ getDateDuration(row.last_login) }}</bdi>
        }
      </div>
    </app-swipe-row>
  `,
})
export class ContactListCard {
  private readonly api = inject(ContactApiService);
  protected readonly session = inject(AuthenticationService);
  protected readonly actions = inject(RowActions);

  readonly record = input.required<Contact>();
  /**
   * Deleting and switching the status both go through this list, so it has to be the one that
   * holds the record.
   */
  readonly list = input.required<RecordList<Contact>>();
  /** Opens the contact's editor. */
  readonly write = input.required<(contact: Contact) => void>();

  protected readonly getDateDuration = (date: string) => relativeTime(date);
  /**
   * Handed to the switch as a value and called from there; as an arrow function it keeps this
   * component as its `this`.
   */
  protected readonly contactChangeStatus = (active: 0 | 1) => {
    // Read once when the switch is used, so the request and the change in the list are about the
    // same contact, even if the input changes meanwhile.
    const { id } = this.record();
    const request = this.list().veiled(this.api.changeStatus(id, active));
    // The list gets the new value along with the request, under the contact's id. Switching
    // contact 7 off passes 7, { active: 0 } and the call that sends it.
    return this.list().changing(id, { active }, request);
  };
}
