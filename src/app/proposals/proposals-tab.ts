import { inject } from '@angular/core';
import type { ListTab, TabChanges } from '../records/view/list-tab';
import { RecordList } from '../records/list/record-list';
import type { Proposal } from './proposal';
import { ProposalApiService } from './proposal-api.service';
import { PROPOSAL } from './proposal-kind';
import { ListCardComponent } from './proposal-list-card';

/**
 * The proposals to a customer or a lead, or those of a project, as the server filters by it:
 * `proposalsOf(() => ({ rel_type: 'lead', rel_id: this.id() }), …)`.
 */
export const proposalsOf = (within: () => Partial<Proposal>, changes?: TabChanges): ListTab => ({
  value: 'proposals',
  label: 'proposals',
  list: new RecordList({
    api: inject(ProposalApiService),
    kind: PROPOSAL,
    within,
    isTab: true,
  }),
  card: ListCardComponent,
  ...changes,
});
