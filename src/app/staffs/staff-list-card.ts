/*
 * Draws one row of the staff list, with a call link where a number is known and a switch for the
 * status. On the row of the signed-in member, isOwn takes away both the switch and the deleting. A
 * switched status goes through the list, not straight to the API.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { AuthenticationService } from '../core/authentication.service';
import { sameId } from '../core/values';
import { CallLink } from '../records/list/call-link';
import type { RecordList } from '../records/list/record-list';
import { RecordRow } from '../records/list/record-row';
import { StatusSwitch } from '../records/list/status-switch';
import { SwipeRow } from '../records/list/swipe-row';
import type { StaffMember } from './staff';
import { StaffApiService } from './staff-api.service';
import { STAFF } from './staff-kind';

@Component({
  selector: 'staff-list-card',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [CallLink, StatusSwitch, SwipeRow],
  template: `
    @let row = record();
    <app-swipe-row [row]="doings">
      <img class="row-photo" [src]="row.profile_images?.small" alt="" loading="lazy" />
      <div class="words">
        <h2 class="row-title">{{ row.full_name }}</h2>
        <p class="row-line" dir="ltr">{{ row.email ?? row.phonenumber }}</p>
      </div>
      <div beside class="row-end">
        @if (row.phonenumber) {
          <app-call-link [number]="row.phonenumber" />
        }
        @if (!isOwn()) {
          <app-status-switch [active]="row.active" [request]="staffChangeStatus" />
        }
      </div>
    </app-swipe-row>
  `,
})
export class ListCardComponent {
  private readonly api = inject(StaffApiService);
  private readonly session = inject(AuthenticationService);

  /**
   * A required input throws when it is read before Angular has set it, so the fields below read
   * both inputs only inside functions.
   */
  readonly record = input.required<StaffMember>();
  readonly list = input.required<RecordList<StaffMember>>();

  /** Nobody switches off or deletes themselves. */
  protected readonly isOwn = computed(() =>
    sameId(this.record().staffid, this.session.auth?.data.staffid),
  );
  /**
   * The query tells the staff view where it was opened from: its way back then leads to the list
   * and not to the dashboard.
   */
  protected readonly doings = new RecordRow(STAFF, this, {
    // Can only narrow the right that comes in: false stays false, and true becomes false on one's
    // own row.
    canDelete: (_, mayDelete) => mayDelete && !this.isOwn(),
    query: { page: 'staff' },
  });
  protected readonly staffChangeStatus = (active: 0 | 1) => {
    const { staffid } = this.record();
    // Switching off member 7 hands the list the id 7, the new value { active: 0 } and the request
    // that stores it.
    return this.list().changing(staffid, { active }, this.api.changeStatus(staffid, active));
  };
}
