import { inject } from '@angular/core';
import { map } from 'rxjs';
import { type TextKey, Texts } from '../core/texts';
import { EstimateStatuses } from '../estimates/estimate-statuses';
import { InvoiceStatuses } from '../invoices/invoice-statuses';
import { ProjectStatuses } from '../projects/project-statuses';
import { ProposalStatuses } from '../proposals/proposal-statuses';
import { choicesFrom } from '../records/fields/choice-field';
import { type Filter, type Filters, isFiltering } from '../records/list/filters';
import { choicesOf, type Status } from '../records/pieces/statuses';
import { CustomerApiService } from './customer-api.service';

/** The choices under which the server takes customers in whatever state. */
const ALL = 'all';

/** By their ids here, unlike in the list of estimates. */
const ESTIMATE_STATUSES = [...EstimateStatuses.get_statuses()].sort(
  (a, b) => Number(a.id) - Number(b.id),
);

const withRecords = (name: string, label: TextKey, statuses: readonly Status[]): Filter => ({
  name,
  label,
  choices: () => choicesOf(statuses, inject(Texts)),
});

/** What narrows the list of customers: their state, their groups, and the records that they have. */
export const CUSTOMER_FILTERS: Filters = {
  fields: [
    {
      name: 'active',
      label: 'status',
      isSingle: true,
      none: ALL,
      choices: () => {
        const texts = inject(Texts);
        return [
          { value: ALL, text: texts.of('all') },
          { value: '1', text: texts.of('active') },
          { value: '0', text: texts.of('inactive') },
        ];
      },
    },
    {
      name: 'groups_in',
      label: 'item_groups',
      choices: () =>
        inject(CustomerApiService)
          .get_groups()
          .pipe(map((groups) => choicesFrom(groups, 'id', 'name'))),
    },
    withRecords('invoice_statuses', 'invoices', InvoiceStatuses.get_statuses()),
    withRecords('estimate_statuses', 'estimates', ESTIMATE_STATUSES),
    withRecords('project_statuses', 'projects', ProjectStatuses.get_statuses()),
    withRecords('proposal_statuses', 'proposals', ProposalStatuses.get_statuses()),
  ],
  foot: 'brief_clear_and_apply',
  sent: withoutAll,
  isOn: (chosen) => isFiltering(withoutAll(chosen)),
};

/** The server knows no "all": it wants no state then. */
function withoutAll(chosen: object): object {
  const { active, ...others } = chosen as { active?: string | null };
  return active && active !== ALL ? chosen : others;
}
