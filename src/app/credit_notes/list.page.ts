/*
 * Lists all credit notes under a button for a new one. The RecordList gets its rows through the
 * API service, and the screen and each card share that one instance, so what a card does reaches
 * the list on show.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { ListScreen } from '../records/list/list-screen';
import { RecordList } from '../records/list/record-list';
import { RowOf } from '../records/list/record-list.component';
import { documentFilters } from '../sales/document-filters';
import { CreditNoteApiService } from './credit-note-api.service';
import { CREDIT_NOTE } from './credit-note-kind';
import { ListCardComponent } from './credit-note-list-card';
import { CreditNoteStatuses } from './credit-note-statuses';

@Component({
  selector: 'app-list',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [ListCardComponent, ListScreen, RowOf],
  template: `
    <app-list-screen title="credit_notes" add="new_credit_note" [list]="list">
      <app-credit-note-list-card *appRowOf="list; let note" [record]="note" [list]="list" />
    </app-list-screen>
  `,
})
export class ListPage {
  /**
   * Built in a field, where inject() is allowed. The filters come from the same status table that
   * names the statuses on the cards.
   */
  protected readonly list = new RecordList({
    api: inject(CreditNoteApiService),
    kind: CREDIT_NOTE,
    choices: documentFilters(CreditNoteStatuses),
  });
}
