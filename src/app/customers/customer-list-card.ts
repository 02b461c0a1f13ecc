/*
 * Draws one customer as a row that can be swiped, with a letter in place of a picture, a call link
 * when there is a phone number, and a switch for the active state. The customer and the list
 * around it are inputs. A flick of the switch sends the new state through the API and hands the
 * pending request to that list together with the changed field.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { DateTimePipe } from '../core/formats/pipes';
import { TextPipe } from '../core/texts';
import { CallLink } from '../records/list/call-link';
import type { RecordList } from '../records/list/record-list';
import { RecordRow } from '../records/list/record-row';
import { StatusSwitch } from '../records/list/status-switch';
import { SwipeRow } from '../records/list/swipe-row';
import { avatarLetter, type Customer } from './customer';
import { CustomerApiService } from './customer-api.service';
import { CUSTOMER } from './customer-kind';

@Component({
  selector: 'customer-list-card',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [CallLink, DateTimePipe, StatusSwitch, SwipeRow, TextPipe],
  template: `
    @let row = record();
    <app-swipe-row [row]="doings">
      <span class="row-photo row-letter on-gradient" aria-hidden="true">{{ letterOf(row) }}</span>
      <div class="words">
        <p class="row-small">
          {{ 'created_on' | text }} <bdi>{{ row.datecreated | dateTimeFormat }}</bdi>
        </p>
        <h2 class="row-title">{{ row.company }}</h2>
        <p class="row-line" dir="ltr">{{ row.email ?? row.phonenumber }}</p>
      </div>
      <div beside class="row-end">
        @if (row.phonenumber) {
          <app-call-link [number]="row.phonenumber" />
        }
        <app-status-switch [active]="row.active" [request]="customerChangeStatus" />
      </div>
    </app-swipe-row>
  `,
})
export class ListCardComponent {
  private readonly api = inject(CustomerApiService);

  readonly record = input.required<Customer>();
  readonly list = input.required<RecordList<Customer>>();
  protected readonly doings = new RecordRow(CUSTOMER, this);

  protected readonly letterOf = avatarLetter;
  /**
   * An arrow function, because the template passes it on as a value and it must keep this card as
   * its this.
   */
  protected readonly customerChangeStatus = (active: 0 | 1) => {
    const { userid } = this.record();
    const request = this.list().veiled(this.api.changeStatus(userid, active));
    // Switching customer 12 off hands the list 12, { active: 0 } and the request, so the other
    // fields of the row are not part of the change.
    return this.list().changing(userid, { active }, request);
  };
}
