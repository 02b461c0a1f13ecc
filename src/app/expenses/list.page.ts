import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { CommonApiService, type ExpensesSummary } from '../core/common-api.service';
import { type TextKey, Texts } from '../core/texts';
import { ListScreen } from '../records/list-screen';
import { RecordList } from '../records/record-list';
import { RowOf } from '../records/record-list.component';
import { Summary, summaryFrom } from '../records/summary';
import { ExpenseApiService } from './expense-api.service';
import { EXPENSE_FILTERS } from './expense-filters';
import { EXPENSE } from './expense-kind';
import { ListCardComponent } from './expense-list-card';

const TILES: [part: keyof ExpensesSummary, label: TextKey, dot: string][] = [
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
    TILES.map(([part, label, dot]) => ({
      label: this.texts.of(label),
      value: figures[part]?.total ?? '',
      colour: `var(--dot-${dot})`,
    })),
  );
}
