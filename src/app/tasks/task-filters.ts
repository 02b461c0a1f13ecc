import { inject } from '@angular/core';
import type { Filters } from '../records/list/filters';
import { StaffChoices } from '../records/fields/staff-choices.service';
import { TaskStatuses } from './task-statuses';

export const TASK_FILTERS: Filters = {
  fields: [
    { name: 'status', label: 'status', chips: TaskStatuses.get_statuses(), none: [] },
    { name: 'assigned', label: 'assigned', none: [], choices: () => inject(StaffChoices).all() },
  ],
};

/** The tasks on a record are asked for by lists, also while nothing is chosen. */
export const ALL_TASKS = { status: [], assigned: [] };
