import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { AuthenticationService } from '../core/authentication.service';
import { sameId } from '../core/values';
import { CallLink } from '../records/call-link';
import type { RecordList } from '../records/record-list';
import { RowActions } from '../records/row-actions';
import { StatusSwitch } from '../records/status-switch';
import { SwipeRow } from '../records/swipe-row';
import type { StaffMember } from './staff';
import { StaffApiService } from './staff-api.service';

@Component({
  selector: 'staff-list-card',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [CallLink, StatusSwitch, SwipeRow],
  template: `
    @let row = record();
    <app-swipe-row
      [canDelete]="session.hasPermission('staff', 'delete') && !isOwn()"
      [canEdit]="session.hasPermission('staff', 'edit')"
      (open)="view()"
      (edit)="edit()"
      (delete)="actions.delete(list(), row)"
    >
      <img class="row-photo" [src]="row.profile_images?.small" alt="" loading="lazy" />
      <div class="words">
        <h2 class="row-title">{{ row.full_name }}</h2>
        <p class="row-line" dir="ltr">{{ row.email ?? row.phonenumber }}</p>
      </div>
      <div class="row-end">
        @if (row.phonenumber) {
          <app-call-link [number]="row.phonenumber" />
        }
        @if (!isOwn()) {
          <app-status-switch
            [active]="row.active"
            [request]="changeStatus"
            (changed)="list().change(row.staffid, { active: $event })"
          />
        }
      </div>
    </app-swipe-row>
  `,
})
export class ListCardComponent {
  private readonly api = inject(StaffApiService);
  private readonly navigation = inject(NavController);
  protected readonly session = inject(AuthenticationService);
  protected readonly actions = inject(RowActions);

  readonly record = input.required<StaffMember>();
  readonly list = input.required<RecordList<StaffMember>>();

  /** Nobody switches off or deletes themselves. */
  protected readonly isOwn = computed(() =>
    sameId(this.record().staffid, this.session.auth?.data.staffid),
  );
  protected readonly changeStatus = (status: 0 | 1) =>
    this.api.changeStatus(this.record().staffid, status);

  protected view(): void {
    const { staffid } = this.record();
    void this.navigation.navigateForward(`/admin/staffs/view/${staffid}`, {
      state: this.record(),
      queryParams: { page: 'staff' },
    });
  }

  protected edit(): void {
    void this.navigation.navigateForward(`/admin/staffs/edit/${this.record().staffid}`);
  }
}
