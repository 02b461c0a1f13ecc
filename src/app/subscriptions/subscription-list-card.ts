/*
 * Draws one subscription as a row that can be swiped, wherever a `RecordList` of subscriptions is
 * shown. The template reads the record once into `row`; pipes and the status table turn its raw
 * values into words. The line with the day of subscribing is left out while there is no such date.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { DateTimePipe } from '../core/formats/pipes';
import { TextPipe } from '../core/texts';
import { isOn } from '../core/values';
import { DateBlock } from '../records/list/date-block';
import type { RecordList } from '../records/list/record-list';
import { RecordRow } from '../records/list/record-row';
import { StatusPill } from '../records/pieces/status-pill';
import { SwipeRow } from '../records/list/swipe-row';
import type { Subscription } from './subscription';
import { SUBSCRIPTION } from './subscription-kind';
import { SubscriptionStatuses } from './subscription-statuses';

@Component({
  selector: 'subscription-list-card',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [DateBlock, DateTimePipe, StatusPill, SwipeRow, TextPipe],
  template: `
    @let row = record();
    <app-swipe-row [row]="doings">
      <app-date-block [date]="row.date" />
      <div class="words">
        @if (row.date_subscribed | dateTimeFormat; as date) {
          <p class="row-small">
            {{ 'subscribed_on' | text }} <bdi>{{ date }}</bdi>
          </p>
        }
        <h2 class="row-title">
          <bdi>#{{ row.id }} - {{ row.name }}</bdi>
        </h2>
        <p class="row-line" dir="auto">{{ row.company }}</p>
      </div>
      <div class="row-end">
        <bdi class="small">{{ row.next_billing_cycle | dateTimeFormat }}</bdi>
        <app-status-pill [status]="statusOf(row.status)" />
      </div>
    </app-swipe-row>
  `,
})
export class ListCardComponent {
  readonly record = input.required<Subscription>();
  readonly list = input.required<RecordList<Subscription>>();

  /**
   * Taken off its table and called as the component's own, so the function must not count on
   * `this` being the table.
   */
  protected readonly statusOf = SubscriptionStatuses.get_status_by_id;
  /**
   * Required inputs can't be read while fields are being set up, so the row gets the component
   * itself. For somebody who may delete, an empty provider id is enough; with an id such as
   * `sub_1` the test flag has to be on.
   */
  protected readonly doings = new RecordRow(SUBSCRIPTION, this, {
    // What runs at the payment provider can't be deleted here, unless it was only a test.
    canDelete: ({ stripe_subscription_id, in_test_environment }, mayDelete) =>
      mayDelete && (stripe_subscription_id === '' || isOn(in_test_environment)),
  });
}
