/*
 * Shows the customers as a searchable list of cards under a row of summary tiles. One RecordList
 * joins the customer API, the customer kind and the filters, and the template gives that same list
 * to the screen, the row directive and the cards, so that a status switched on a card reaches the
 * list on show.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { CommonApiService, type CustomersSummary } from '../core/common-api.service';
import { Texts } from '../core/texts';
import { ListScreen } from '../records/list/list-screen';
import { RecordList } from '../records/list/record-list';
import { RowOf } from '../records/list/record-list.component';
import { Summary, summaryFrom } from '../records/list/summary';
import { type TileOf, tilesOf } from '../records/pieces/tiles';
import { CustomerApiService } from './customer-api.service';
import { CUSTOMER_FILTERS } from './customer-filters';
import { CUSTOMER } from './customer-kind';
import { ListCardComponent } from './customer-list-card';

/**
 * The first entry is the summary field to read, the second a text key. The type rejects a field
 * that the summary lacks.
 */
const TILES: TileOf<keyof CustomersSummary>[] = [
  ['total', 'total', 'draft'],
  ['active', 'active', 'success'],
  ['inactive', 'inactive', 'danger'],
  ['contacts_active', 'customers_summary_active', 'info'],
  ['contacts_inactive', 'customers_summary_inactive', 'danger'],
  ['contacts_last_login', 'customers_summary_logged_in_today', 'draft'],
];

@Component({
  selector: 'app-list',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [ListCardComponent, ListScreen, RowOf, Summary],
  template: `
    <app-list-screen title="customers" add="new_client" [list]="list" [isAvatar]="true">
      <app-summary [tiles]="summary.tiles()" />
      <customer-list-card *appRowOf="list; let customer" [record]="customer" [list]="list" />
    </app-list-screen>
  `,
})
export class ListPage {
  private readonly texts = inject(Texts);
  protected readonly list = new RecordList({
    api: inject(CustomerApiService),
    kind: CUSTOMER,
    choices: CUSTOMER_FILTERS,
  });
  /**
   * A tile gets its figure by field name: 'contacts_active' shows figures.contacts_active under
   * the text customers_summary_active.
   */
  protected readonly summary = summaryFrom(inject(CommonApiService).customers_summary, (figures) =>
    tilesOf(this.texts, TILES, (field) => figures[field]),
  );
}
