import { inject } from '@angular/core';
import type { ListTab, TabChanges } from '../records/view/list-tab';
import { RecordList } from '../records/list/record-list';
import { documentFilters } from '../sales/document-filters';
import type { Estimate } from './estimate';
import { EstimateApiService } from './estimate-api.service';
import { ESTIMATE } from './estimate-kind';
import { ListCardComponent } from './estimate-list-card';
import { EstimateStatuses } from './estimate-statuses';

/** The estimates of a customer or a project, as the server filters by it. Those of a project can be filtered further. */
export const estimatesOf = (
  within: () => Partial<Estimate>,
  { canFilter = false, ...changes }: TabChanges & { canFilter?: boolean } = {},
): ListTab => ({
  value: 'estimates',
  label: 'estimates',
  list: new RecordList({
    api: inject(EstimateApiService),
    kind: ESTIMATE,
    choices: canFilter ? documentFilters(EstimateStatuses) : undefined,
    within,
    isTab: true,
  }),
  card: ListCardComponent,
  ...changes,
});
