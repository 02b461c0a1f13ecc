/*
 * Sends contacts to the server and sets out how their lists can be sorted. New contacts go as form
 * data and changed ones as a plain body, but both pass through the same two helpers: granted()
 * turns the permissions into a list of ids, and withoutSilent() takes out unwanted notifications.
 */
import { Injectable } from '@angular/core';
import type { Observable } from 'rxjs';
import type { Id } from '../core/values';
import {
  appendCustomFields,
  appendValues,
  type CustomFieldValues,
  formOf,
  omit,
} from '../records/api/encoding';
import { type ApiResult, RecordApiService } from '../records/api/record-api.service';
import { type Contact, type Notification, NOTIFICATIONS } from './contact';

export interface ContactForm extends CustomFieldValues, Partial<Record<Notification, unknown>> {
  customer_id: Id;
  donotsendwelcomeemail: unknown;
  /** By the id of the permission. */
  permissions: Record<string, unknown>;
}

/** The people of all customers. */
@Injectable({ providedIn: 'root' })
export class ContactApiService extends RecordApiService<Contact> {
  constructor() {
    super({
      name: 'contacts',
      deletePath: '/vandrix/v1/delete/contacts',
      sorts: [
        { key: 'id', name: 'id', default_order: 'desc' },
        { key: 'full_name', name: 'name' },
        { key: 'email', name: 'staff_dt_email' },
        { key: 'title', name: 'contact_position' },
        { key: 'last_login', name: 'staff_dt_last_Login' },
      ],
    });
  }

  /**
   * Permissions and custom fields are appended on their own, so they are omitted from the rest, or
   * they would be sent twice.
   */
  store(value: ContactForm): Observable<ApiResult> {
    const form = new FormData();
    appendValues(form, { permissions: granted(value) });
    appendCustomFields(form, value);
    appendValues(form, omit(withoutSilent(value), 'permissions', 'custom_fields'));
    return this.post(form);
  }

  /**
   * The customer and the welcome email matter only for a new contact and are left out. The list of
   * permissions comes after the spread, as it has to replace the record of the same name.
   */
  update(id: Id, value: ContactForm): Observable<ApiResult> {
    const body = {
      ...omit(withoutSilent(value), 'customer_id', 'donotsendwelcomeemail'),
      permissions: granted(value),
    };
    return this.put(id, body);
  }

  changeStatus(id: Id, status: 0 | 1): Observable<ApiResult> {
    return this.act(`change_contact_status/${id}/${status}`);
  }

  addProfileImage(id: Id, file: File): Observable<ApiResult> {
    return this.post(formOf({ profile_image: file }), `/profile_image/${id}`);
  }

  deleteProfileImage(id: Id): Observable<ApiResult> {
    return this.ask(this.http.delete<ApiResult>(`${this.path}/profile_image/${id}`));
  }
}

/**
 * Turns { 1: true, 2: false } into ['1']. Only an exact false takes a permission out; other empty
 * values keep it in.
 */
const granted = ({ permissions }: ContactForm): string[] =>
  Object.keys(permissions).filter((id) => permissions[id] !== false);

/** The server takes any notification that is named for one that is wanted. */
function withoutSilent(value: ContactForm): ContactForm {
  // The keys of notifications with a falsy value, so an empty string is left out just as false is.
  const silent = NOTIFICATIONS.map(({ key }) => key).filter((key) => !value[key]);
  return omit(value, ...silent) as ContactForm;
}
