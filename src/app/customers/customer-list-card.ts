import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { AuthenticationService } from '../core/authentication.service';
import { DateTimePipe } from '../core/formats/pipes';
import { TextPipe } from '../core/texts';
import { CallLink } from '../records/call-link';
import type { RecordList } from '../records/record-list';
import { RowActions } from '../records/row-actions';
import { StatusSwitch } from '../records/status-switch';
import { SwipeRow } from '../records/swipe-row';
import { avatarLetter, type Customer } from './customer';
import { CustomerApiService } from './customer-api.service';

@Component({
  selector: 'customer-list-card',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [CallLink, DateTimePipe, StatusSwitch, SwipeRow, TextPipe],
  template: `
    @let row = record();
    <app-swipe-row
      [canDelete]="session.hasPermission('customers', 'delete')"
      [canEdit]="session.hasPermission('customers', 'edit')"
      (open)="view()"
      (edit)="edit()"
      (delete)="actions.delete(list(), row)"
    >
      <span class="row-photo row-letter on-gradient" aria-hidden="true">{{ letterOf(row) }}</span>
      <div class="words">
        <p class="row-small">
          {{ 'created_on' | text }} <bdi>{{ row.datecreated | dateTimeFormat }}</bdi>
        </p>
        <h2 class="row-title">{{ row.company }}</h2>
        <p class="row-line" dir="ltr">{{ row.email ?? row.phonenumber }}</p>
      </div>
      <div class="row-end">
        @if (row.phonenumber) {
          <app-call-link [number]="row.phonenumber" />
        }
        <app-status-switch
          [active]="row.active"
          [request]="changeStatus"
          (changed)="list().change(row.userid, { active: $event })"
        />
      </div>
    </app-swipe-row>
  `,
})
export class ListCardComponent {
  private readonly api = inject(CustomerApiService);
  private readonly navigation = inject(NavController);
  protected readonly session = inject(AuthenticationService);
  protected readonly actions = inject(RowActions);

  readonly record = input.required<Customer>();
  readonly list = input.required<RecordList<Customer>>();

  protected readonly letterOf = avatarLetter;
  protected readonly changeStatus = (status: 0 | 1) =>
    this.list().veiled(this.api.changeStatus(this.record().userid, status));

  protected view(): void {
    const { userid } = this.record();
    void this.navigation.navigateForward(`/admin/customers/view/${userid}`, {
      state: this.record(),
    });
  }

  protected edit(): void {
    void this.navigation.navigateForward(`/admin/customers/edit/${this.record().userid}`);
  }
}
