import { inject } from '@angular/core';
import type { Id } from '../core/values';
import type { ListTab, TabChanges } from '../records/view/list-tab';
import { RecordList } from '../records/list/record-list';
import { TicketApiService } from './ticket-api.service';
import { TICKET } from './ticket-kind';
import { ListCardComponent } from './ticket-list-card';

/** Whose tickets they are, as the server filters by it. */
export type TicketOwner = { clientid: Id } | { project_id: Id };

/** The tickets of a customer or a project: `() => ({ clientid: this.id() })`. */
export const ticketsOf = (
  within: () => TicketOwner,
  changes?: TabChanges & Pick<ListTab, 'isPlain'>,
): ListTab => ({
  value: 'tickets',
  label: 'tickets',
  list: new RecordList({ api: inject(TicketApiService), kind: TICKET, within, isTab: true }),
  card: ListCardComponent,
  ...changes,
});
