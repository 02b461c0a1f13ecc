/*
 * Shows all estimates in the shared list screen, below tiles and a chart that sum them up by
 * status. The `RecordList` fetches through the estimate service and takes its filters from the
 * status table. The summary comes from a separate request, so the tiles and the list don't wait
 * for each other.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { CommonApiService } from '../core/common-api.service';
import { Texts } from '../core/texts';
import { statusChart } from '../records/chart/status-chart';
import { ListScreen } from '../records/list/list-screen';
import { RecordList } from '../records/list/record-list';
import { RowOf } from '../records/list/record-list.component';
import { Summary, summaryFrom } from '../records/list/summary';
import { documentFilters } from '../sales/document-filters';
import { EstimateApiService } from './estimate-api.service';
import { ESTIMATE } from './estimate-kind';
import { ListCardComponent } from './estimate-list-card';
import { EstimateStatuses } from './estimate-statuses';

@Component({
  selector: 'app-list',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [ListCardComponent, ListScreen, RowOf, Summary],
  template: `
    <app-list-screen title="estimates" add="create_new_estimate" [list]="list">
      <app-summary
        [tiles]="summary.tiles()"
        [chart]="{ options: chart, merge: summary.figures()?.chart ?? {} }"
      />
      <app-estimate-list-card *appRowOf="list; let estimate" [record]="estimate" [list]="list" />
    </app-list-screen>
  `,
})
export class ListPage {
  private readonly texts = inject(Texts);
  /**
   * Built in a field initialiser because `inject` only works while the page is being constructed.
   */
  protected readonly list = new RecordList({
    api: inject(EstimateApiService),
    kind: ESTIMATE,
    choices: documentFilters(EstimateStatuses),
  });
  /**
   * Makes one tile of each status in the answer. The label is looked up by the status id, while
   * the amount is shown as the server formatted it. An answer without `stats` gives no tiles
   * rather than an error.
   */
  protected readonly summary = summaryFrom(
    inject(CommonApiService).estimates_summary,
    ({ stats }) =>
      (stats ?? []).map(({ status, status_class, formatted_total }) => ({
        label: this.texts.of(EstimateStatuses.get_status_by_id(status).name),
        value: formatted_total,
        // Drafts come under several names.
        color: `var(--dot-${status_class}, var(--dot-draft))`,
      })),
  );
  protected readonly chart = statusChart();
}
