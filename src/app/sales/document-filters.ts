import { inject } from '@angular/core';
import type { Filters } from '../records/list/filters';
import { StaffChoices } from '../records/fields/staff-choices.service';
import type { StatusTable } from '../records/pieces/statuses';

/** What narrows any list of documents: their statuses, and who sold them. */
export const documentFilters = (statuses: StatusTable): Filters => ({
  fields: [
    { name: 'status', label: 'status', chips: statuses.get_statuses(), none: [] },
    {
      name: 'sale_agent',
      label: 'sale_agent_string',
      choices: () => inject(StaffChoices).all(),
    },
  ],
});
