import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { RouterLink } from '@angular/router';
import { IonRouterLink } from '@ionic/angular/ion-router-link';
import { AuthenticationService } from '../core/authentication.service';
import { TextPipe } from '../core/texts';
import { AddButton } from '../records/add-button';
import { ListHeader } from '../records/list-header';
import { RecordList } from '../records/record-list';
import { RecordListComponent, RowOf } from '../records/record-list.component';
import { StaffApiService } from './staff-api.service';
import { ListCardComponent } from './staff-list-card';

@Component({
  selector: 'app-list',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    AddButton,
    IonRouterLink,
    ListCardComponent,
    ListHeader,
    RecordListComponent,
    RouterLink,
    RowOf,
    TextPipe,
  ],
  template: `
    <app-list-header [title]="'staff_members' | text" [list]="staffs" />
    <app-record-list [list]="staffs" [isAvatar]="true">
      <staff-list-card *appRowOf="staffs; let staff" [record]="staff" [list]="staffs" />
      @if (session.hasPermission('staff', 'create')) {
        <app-add-button label="new_staff" routerLink="/admin/staffs/create" />
      }
    </app-record-list>
  `,
})
export class ListPage {
  protected readonly session = inject(AuthenticationService);
  protected readonly staffs = new RecordList({
    api: inject(StaffApiService),
    key: 'staffid',
    kind: 'staff',
  });

  ngOnInit(): void {
    void this.staffs.open();
  }
}
