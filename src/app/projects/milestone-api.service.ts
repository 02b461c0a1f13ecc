import { Injectable } from '@angular/core';
import type { Observable } from 'rxjs';
import type { Flag, Id } from '../core/values';
import { formOf } from '../records/api/encoding';
import { type ApiResult, RecordApiService } from '../records/api/record-api.service';
import type { Milestone } from './milestone';

interface MilestoneForm {
  description_visible_to_customer?: Flag;
}

/** The milestones of all projects, in the server's own order. */
@Injectable({ providedIn: 'root' })
export class MilestoneApiService extends RecordApiService<Milestone> {
  constructor() {
    super({ name: 'milestones' });
  }

  getRelatedMilestoneData(search = ''): Observable<Milestone[]> {
    return this.rows(`search?search=${encodeURIComponent(search)}`);
  }

  store(value: MilestoneForm): Observable<ApiResult> {
    return this.post(formOf(withoutOff(value)));
  }

  update(id: Id, value: MilestoneForm): Observable<ApiResult> {
    return this.put(id, withoutOff(value));
  }
}

/** The server takes the flag for one that is on as soon as it is named. */
function withoutOff({ description_visible_to_customer: isShown, ...value }: MilestoneForm): object {
  return isShown ? { ...value, description_visible_to_customer: isShown } : value;
}
