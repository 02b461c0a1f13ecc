import { inject } from '@angular/core';
import { type Id, sameId } from '../core/values';
import type { ListTab, TabChanges } from '../records/view/list-tab';
import { RecordList } from '../records/list/record-list';
import type { Expense } from './expense';
import { ExpenseApiService } from './expense-api.service';
import { EXPENSE } from './expense-kind';
import { ListCardComponent } from './expense-list-card';

/** Whose expenses they are, as the server filters by it. */
export type ExpenseOwner = { project_id: Id } | { clientid: Id };

/** The expenses of a project or a customer: `() => ({ project_id: this.id() })`. */
export const expensesOf = (within: () => ExpenseOwner, changes?: TabChanges): ListTab => ({
  value: 'expenses',
  label: 'expenses',
  list: new RecordList({
    api: inject(ExpenseApiService),
    kind: EXPENSE,
    within,
    takesIn: (expense) => belongsTo(within(), expense),
    isTab: true,
  }),
  card: ListCardComponent,
  ...changes,
});

function belongsTo(owner: ExpenseOwner, { clientid, project_data }: Expense): boolean {
  if ('clientid' in owner) return sameId(clientid, owner.clientid);
  return sameId(project_data?.id, owner.project_id);
}
