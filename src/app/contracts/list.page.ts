/*
 * Shows the contracts as a list. The page only joins the parts: one `RecordList`, built from the
 * contract service and kind, goes to the shared screen and to each card, so they all work on the
 * same list.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { ListScreen } from '../records/list/list-screen';
import { RecordList } from '../records/list/record-list';
import { RowOf } from '../records/list/record-list.component';
import { ContractApiService } from './contract-api.service';
import { CONTRACT } from './contract-kind';
import { ListCardComponent } from './contract-list-card';

@Component({
  selector: 'app-list',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [ListCardComponent, ListScreen, RowOf],
  template: `
    <app-list-screen title="contracts" add="new_contract" [list]="list">
      <contract-list-card *appRowOf="list; let contract" [record]="contract" [list]="list" />
    </app-list-screen>
  `,
})
export class ListPage {
  /**
   * `inject` works here because fields are set up in Angular's injection context; called later,
   * from an event for instance, it would throw.
   */
  protected readonly list = new RecordList({
    api: inject(ContractApiService),
    kind: CONTRACT,
    // The server wants them named, though there is nothing to choose.
    filters: { status: '', sale_agent: '' },
  });
}
