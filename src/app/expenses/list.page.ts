import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { CommonApiService, type ExpensesSummary } from '../core/common-api.service';
import { Texts } from '../core/texts';
import { ListScreen } from '../records/list/list-screen';
import { RecordList } from '../records/list/record-list';
import { RowOf } from '../records/list/record-list.component';
import { Summary, summaryFrom } from '../records/list/summary';
import { type TileOf, tilesOf } from '../records/pieces/tiles';
import { ExpenseApiService } from './expense-api.service';
import { EXPENSE_FILTERS } from './expense-filters';
import { EXPENSE } from './expense-kind';
import { ListCardComponent } from './expense-list-card';

const TILES: TileOf<keyof ExpensesSummary>[] = [
  ['all', 'expenses_total', 'warning'],
  ['billable', 'expenses_list_billable', 'success'],
  ['non_billable', 'expenses_list_non_billable', 'warning'],
  ['unbilled', 'expenses_list_unbilled', 'danger'],
  ['billed', 'expense_billed', 'success'],
];

@Component({
  selector: 'app-list',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [ListCardComponent, ListScreen, RowOf, Summary],
  template: `
    <app-list-screen title="expenses" add="new_expense" [list]="list">
      <app-summary [tiles]="summary.tiles()" />
      <app-expense-list-card *appRowOf="list; let expense" [record]="expense" [list]="list" />
    </app-list-screen>
  `,
})
export class ListPage {
  private readonly texts = inject(Texts);
  protected readonly list = new RecordList({
    api: inject(ExpenseApiService),
    kind: EXPENSE,
    choices: EXPENSE_FILTERS,
    filters: { expense_categories: '', expense_months: '', expense: [], paymentmode: [] },
  });
  protected readonly summary = summaryFrom(inject(CommonApiService).expenses_summary, (figures) =>
    tilesOf(this.texts, TILES, (part) => figures[part]?.total),
  );
}
