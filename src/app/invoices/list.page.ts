/*
 * Puts the invoice list together from shared parts. One RecordList holds the rows and the chosen
 * filters, and the screen frame and the cards are given that same object, so they work on the same
 * state. The figures above the rows come separately, from CommonApiService, and reach the template
 * as tiles and chart.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { CommonApiService } from '../core/common-api.service';
import { Texts } from '../core/texts';
import { statusChart } from '../records/chart/status-chart';
import { isFiltering } from '../records/list/filters';
import { ListScreen } from '../records/list/list-screen';
import { RecordList } from '../records/list/record-list';
import { RowOf } from '../records/list/record-list.component';
import { Summary, summaryFrom } from '../records/list/summary';
import { amountTiles } from '../records/pieces/tiles';
import { documentFilters } from '../sales/document-filters';
import { InvoiceApiService } from './invoice-api.service';
import { INVOICE } from './invoice-kind';
import { ListCardComponent } from './invoice-list-card';
import { InvoiceStatuses } from './invoice-statuses';

@Component({
  selector: 'app-list',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [ListCardComponent, ListScreen, RowOf, Summary],
  template: `
    <app-list-screen title="invoices" add="new_invoice" [list]="list">
      <app-summary
        [tiles]="summary.tiles()"
        [chart]="{ options: chart, merge: summary.figures()?.chart ?? {} }"
      />
      <invoice-list-card *appRowOf="list; let invoice" [record]="invoice" [list]="list" />
    </app-list-screen>
  `,
})
export class ListPage {
  private readonly texts = inject(Texts);
  /**
   * The isOn here stands after the spread, so it replaces one that documentFilters may bring. With
   * sale_agent as an empty array it is true whatever isFiltering says.
   */
  protected readonly list = new RecordList({
    api: inject(InvoiceApiService),
    kind: INVOICE,
    choices: {
      ...documentFilters(InvoiceStatuses),
      // Agents that were chosen and all taken away again are still a choice.
      isOn: (chosen) =>
        isFiltering(chosen) || ('sale_agent' in chosen && Array.isArray(chosen.sale_agent)),
    },
  });
  protected readonly summary = summaryFrom(inject(CommonApiService).invoices_summary, ({ stats }) =>
    amountTiles(this.texts, stats),
  );
  /**
   * The template merges the figures' chart into these options, or an empty object until there are
   * figures.
   */
  protected readonly chart = statusChart();
}
