import { inject, Injectable } from '@angular/core';
import { map, type Observable } from 'rxjs';
import type { Refusal } from '../core/common-api.service';
import type { Id } from '../core/values';
import {
  appendCustomFields,
  appendValues,
  type CustomFieldValues,
  omit,
} from '../records/encoding';
import { type ApiResult, RecordApiService, rowsOf } from '../records/record-api.service';
import { StaffChoices } from '../records/staff-choices.service';
import type { Department, StaffMember } from './staff';

@Injectable({ providedIn: 'root' })
export class StaffApiService extends RecordApiService<StaffMember> {
  override readonly sort = inject(StaffChoices).sort;

  constructor() {
    super({
      name: 'staffs',
      sorts: [
        { key: 'firstname', name: 'staff_dt_name', default_order: 'asc' },
        { key: 'email', name: 'staff_dt_email' },
        { key: 'name', name: 'role' },
        { key: 'last_login', name: 'staff_dt_last_Login' },
        { key: 'active', name: 'staff_dt_active' },
      ],
    });
  }

  store(value: CustomFieldValues): Observable<ApiResult> {
    const form = new FormData();
    appendCustomFields(form, value, 'staff');
    // An emptied hourly rate is left out: the server would take it for a text.
    const given = Object.entries(omit(value, 'custom_fields')).filter(([, each]) => each !== null);
    appendValues(form, Object.fromEntries(given));
    return this.ask(this.http.post<ApiResult>(this.path, form));
  }

  update(id: Id, value: object): Observable<ApiResult> {
    return this.ask(this.http.put<ApiResult>(`${this.path}/${id}`, value));
  }

  changeStatus(staffId: Id, status: 0 | 1): Observable<ApiResult> {
    return this.ask(this.http.get<ApiResult>(`${this.path}/change_status/${staffId}/${status}`));
  }

  getDepartments(): Observable<Department[]> {
    const request = this.http.get<Department[] | Refusal>('/vandrix/v1/tickets/departments');
    return this.ask(request).pipe(map(rowsOf));
  }

  addProfileImage(id: Id, file: File): Observable<ApiResult> {
    const form = new FormData();
    form.append('profile_image', file);
    return this.ask(this.http.post<ApiResult>(`${this.path}/profile_image/${id}`, form));
  }
}
