/*
 * Describes the filters of the lead list: chips for status and source, whose choices come from the
 * server, and a field for the assigned colleague.
 */
import { inject } from '@angular/core';
import { map, type Observable } from 'rxjs';
import type { TextKey } from '../core/texts';
import { choicesFrom } from '../records/fields/choice-field';
import type { Filter, Filters } from '../records/list/filters';
import { StaffChoices } from '../records/fields/staff-choices.service';
import type { LeadSource } from './lead';
import { LeadApiService } from './lead-api.service';

const chips = (
  name: string,
  label: TextKey,
  ask: (api: LeadApiService) => Observable<LeadSource[]>,
): Filter => ({
  name,
  label,
  isChips: true,
  none: [],
  // inject() stands inside the function because the filters are built when the module loads, where
  // nothing can be injected. Whoever calls choices has to do so in an injection context.
  choices: () => ask(inject(LeadApiService)).pipe(map((rows) => choicesFrom(rows, 'id', 'name'))),
});

export const LEAD_FILTERS: Filters = {
  fields: [
    chips('status', 'status', (api) => api.get_statuses()),
    chips('source', 'acs_leads_sources_submenu', (api) => api.get_sources()),
    { name: 'assigned', label: 'assigned', none: [], choices: () => inject(StaffChoices).all() },
  ],
};
