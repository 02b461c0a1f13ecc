/*
 * Shows the leads with a summary above them. The RecordList made here is shared by the screen and
 * each card, so that a row's actions reach the same list that the screen shows.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { CommonApiService } from '../core/common-api.service';
import { ListScreen } from '../records/list/list-screen';
import { RecordList } from '../records/list/record-list';
import { RowOf } from '../records/list/record-list.component';
import { Summary, summaryFrom } from '../records/list/summary';
import { LeadApiService } from './lead-api.service';
import { LEAD_FILTERS } from './lead-filters';
import { LEAD } from './lead-kind';
import { ListCardComponent } from './lead-list-card';

@Component({
  selector: 'app-list',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [ListCardComponent, ListScreen, RowOf, Summary],
  template: `
    <app-list-screen title="leads" add="new_lead" [isOpenToAll]="true" [list]="list">
      <app-summary [tiles]="summary.tiles()" />
      <app-lead-list-card *appRowOf="list; let lead" [record]="lead" [list]="list" />
    </app-list-screen>
  `,
})
export class ListPage {
  /**
   * The kind leads to a lead's pages, the api reads the rows, and LEAD_FILTERS gives what they can
   * be filtered by.
   */
  protected readonly list = new RecordList({
    api: inject(LeadApiService),
    kind: LEAD,
    choices: LEAD_FILTERS,
  });
  /**
   * Makes one tile of each count, in the order received. One without a name gets an empty label.
   */
  protected readonly summary = summaryFrom(inject(CommonApiService).leads_summary, (counts) =>
    counts.map(({ name, total, color }) => ({ label: name ?? '', value: total, color })),
  );
}
