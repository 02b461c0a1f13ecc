/*
 * Shows the proposals as a list screen. One RecordList is built on the proposals API, and the
 * screen and its cards are handed that same instance, so they share its state. The status choices
 * of its filters come from the table that also feeds the status pills on the cards.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { ListScreen } from '../records/list/list-screen';
import { RecordList } from '../records/list/record-list';
import { RowOf } from '../records/list/record-list.component';
import { documentFilters } from '../sales/document-filters';
import { ProposalApiService } from './proposal-api.service';
import { PROPOSAL } from './proposal-kind';
import { ListCardComponent } from './proposal-list-card';
import { ProposalStatuses } from './proposal-statuses';

@Component({
  selector: 'app-list',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [ListCardComponent, ListScreen, RowOf],
  template: `
    <app-list-screen title="proposals" add="new_proposal" [list]="list">
      <app-proposal-list-card *appRowOf="list; let proposal" [record]="proposal" [list]="list" />
    </app-list-screen>
  `,
})
export class ListPage {
  protected readonly list = new RecordList({
    api: inject(ProposalApiService),
    kind: PROPOSAL,
    choices: documentFilters(ProposalStatuses),
  });
}
