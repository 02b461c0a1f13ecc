/*
 * Shows the tickets as a list with a row of totals above it. One `RecordList` serves both the
 * screen and each card, so a card acts on the very list that it stands in. The totals come from
 * `CommonApiService` and aren't counted from the rows on display.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { CommonApiService } from '../core/common-api.service';
import { ListScreen } from '../records/list/list-screen';
import { RecordList } from '../records/list/record-list';
import { RowOf } from '../records/list/record-list.component';
import { Summary, summaryFrom } from '../records/list/summary';
import { TicketApiService } from './ticket-api.service';
import { ALL_TICKETS, TICKET_FILTERS } from './ticket-filters';
import { TICKET } from './ticket-kind';
import { ListCardComponent } from './ticket-list-card';

@Component({
  selector: 'app-list',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [ListCardComponent, ListScreen, RowOf, Summary],
  template: `
    <app-list-screen title="tickets" add="new_ticket" [list]="list">
      <app-summary [tiles]="summary.tiles()" />
      <app-ticket-list-card *appRowOf="list; let ticket" [record]="ticket" [list]="list" />
    </app-list-screen>
  `,
})
export class ListPage {
  protected readonly list = new RecordList({
    api: inject(TicketApiService),
    kind: TICKET,
    choices: TICKET_FILTERS,
    filters: ALL_TICKETS,
  });
  /**
   * Each count becomes one tile, in the order in which they come. One without a name gets an empty
   * label, and a total of 0 is still shown.
   */
  protected readonly summary = summaryFrom(inject(CommonApiService).tickets_summary, (counts) =>
    counts.map(({ name, total, color }) => ({ label: name ?? '', value: total, color })),
  );
}
