/*
 * Draws one ticket as a row that can be swiped, with its date, last reply, subject, contact,
 * priority and status. Whoever shows the card hands in the ticket and the list it belongs to. The
 * line about the writer and the ground of the status label are computed from the ticket, so they
 * follow when another ticket object is set.
 */
import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { TextPipe } from '../core/texts';
import { DateBlock } from '../records/list/date-block';
import type { RecordList } from '../records/list/record-list';
import { RecordRow } from '../records/list/record-row';
import { adjustHexBrightness } from '../records/pieces/statuses';
import { SwipeRow } from '../records/list/swipe-row';
import { contactOf, type Ticket } from './ticket';
import { TICKET } from './ticket-kind';

@Component({
  selector: 'app-ticket-list-card',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [DateBlock, SwipeRow, TextPipe],
  template: `
    @let row = record();
    <app-swipe-row [row]="doings">
      <app-date-block [date]="row.date" />
      <div class="words">
        <p class="row-small">
          @if (row.lastreply) {
            {{ 'ticket_dt_last_reply' | text }} <bdi>{{ row.lastreply_time_ago }}</bdi>
          } @else {
            {{ 'ticket_no_reply_yet' | text }}
          }
        </p>
        <h2 class="row-title">
          <bdi>#{{ row.ticketid }} - {{ row.subject }}</bdi>
        </h2>
        @if (writer(); as writer) {
          <p class="row-line" dir="auto">{{ writer }}</p>
        }
      </div>
      <div class="row-end">
        <span class="small">{{ row.priority_name }}</span>
        @if (row.status_name; as status) {
          <span class="list_status" [style.background]="ground()">{{ status }}</span>
        }
      </div>
    </app-swipe-row>
  `,
  styles: `
    .list_status {
      min-width: 70px;
      min-height: 22px;
      color: #f2f2f2;
      text-shadow: 0 0 2px rgba(0, 0, 0, 0.7);
    }
  `,
})
export class ListCardComponent {
  readonly record = input.required<Ticket>();
  readonly list = input.required<RecordList<Ticket>>();
  /**
   * The inputs hold no value yet at this point, and reading a required one would throw. So
   * `RecordRow` is given the component, not the ticket.
   */
  protected readonly doings = new RecordRow(TICKET, this);

  /**
   * `filter(Boolean)` drops an empty part together with its dash: 'Ada Quill' and 'Mill' give 'Ada
   * Quill - Mill', without a contact it is 'Mill'. With neither, the text is empty and the
   * template leaves the line out.
   */
  protected readonly writer = computed(() =>
    [contactOf(this.record()), this.record().company].filter(Boolean).join(' - '),
  );
  /**
   * Worked out only when the label is drawn, so not for a ticket without a status name.
   */
  protected readonly ground = computed(() => adjustHexBrightness(this.record().statuscolor, 0.25));
}
