/*
 * Adds to the shared record service what staff need beyond it: their sort orders, switching
 * somebody on or off, a photo and the departments. The methods hand back observables and leave the
 * subscribing to the caller.
 */
import { inject, Injectable } from '@angular/core';
import { map, type Observable } from 'rxjs';
import type { Refusal } from '../core/common-api.service';
import type { Id } from '../core/values';
import { formOf } from '../records/api/encoding';
import { type ApiResult, RecordApiService, rowsOf } from '../records/api/record-api.service';
import { StaffChoices } from '../records/fields/staff-choices.service';
import type { Department, StaffMember } from './staff';

@Injectable({ providedIn: 'root' })
export class StaffApiService extends RecordApiService<StaffMember> {
  /**
   * Takes the place of the base class's own sort with the one that StaffChoices holds. It is set
   * only after super() has returned, so the base constructor can't rely on it.
   */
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

  /**
   * Only null is dropped: { hourly_rate: null, lastname: '' } goes on as { lastname: '' }, and 0
   * and false stay as well.
   */
  store(value: object): Observable<ApiResult> {
    // An emptied hourly rate is left out: the server would take it for a text.
    const given = Object.entries(value).filter(([, each]) => each !== null);
    return this.post(formOf(Object.fromEntries(given)));
  }

  update(id: Id, value: object): Observable<ApiResult> {
    return this.put(id, value);
  }

  /**
   * The whole change is in the path: change_status/7/0 switches member 7 off.
   */
  changeStatus(staffId: Id, status: 0 | 1): Observable<ApiResult> {
    return this.act(`change_status/${staffId}/${status}`);
  }

  getDepartments(): Observable<Department[]> {
    const request = this.http.get<Department[] | Refusal>('/vandrix/v1/tickets/departments');
    return this.requests.askForRows(request, false).pipe(map(rowsOf));
  }

  addProfileImage(id: Id, file: File): Observable<ApiResult> {
    return this.post(formOf({ profile_image: file }), `/profile_image/${id}`);
  }
}
