import { inject } from '@angular/core';
import type { ListTab, TabChanges } from '../records/view/list-tab';
import { RecordList } from '../records/list/record-list';
import type { CreditNote } from './credit-note';
import { CreditNoteApiService } from './credit-note-api.service';
import { CREDIT_NOTE } from './credit-note-kind';
import { ListCardComponent } from './credit-note-list-card';

/** The credit notes of a customer or a project, as the server filters by it. */
export const creditNotesOf = (
  within: () => Partial<CreditNote>,
  changes?: TabChanges,
): ListTab => ({
  value: 'credit_notes',
  label: 'credit_notes',
  list: new RecordList({
    api: inject(CreditNoteApiService),
    kind: CREDIT_NOTE,
    within,
    isTab: true,
  }),
  card: ListCardComponent,
  ...changes,
});
