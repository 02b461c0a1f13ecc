/*
 * Describes the filters of the ticket list, by status and by assigned staff member, and the value
 * that stands for no choice. The choices come from functions, so loading this requests nothing.
 */
import { inject } from '@angular/core';
import { map } from 'rxjs';
import { choicesFrom } from '../records/fields/choice-field';
import type { Filters } from '../records/list/filters';
import { StaffChoices } from '../records/fields/staff-choices.service';
import { TicketApiService } from './ticket-api.service';

export const TICKET_FILTERS: Filters = {
  fields: [
    {
      name: 'status',
      label: 'status',
      isChips: true,
      none: [],
      // `inject` needs an injection context: whoever calls this has to do it within one.
      choices: () =>
        inject(TicketApiService)
          .getStatuses()
          .pipe(map((rows) => choicesFrom(rows, 'ticketstatusid', 'name'))),
    },
    { name: 'assigned', label: 'assigned', none: [], choices: () => inject(StaffChoices).all() },
  ],
};

/** The server takes both by their lists, also while nothing is chosen. */
export const ALL_TICKETS = { status: [], assigned: [] };
