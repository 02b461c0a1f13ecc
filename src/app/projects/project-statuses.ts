import { GREY, StatusTable } from '../records/pieces/statuses';

export const STATUS_NOT_STARTED = 1;
export const STATUS_IN_PROGRESS = 2;
export const STATUS_ON_HOLD = 3;
export const STATUS_CANCELLED = 4;
export const STATUS_FINISHED = 5;

/** The texts are numbered in the order of offer, which isn't that of the ids. */
export const ProjectStatuses = new StatusTable(
  [
    { id: STATUS_NOT_STARTED, name: 'project_status_1', color: '#989898' },
    { id: STATUS_IN_PROGRESS, name: 'project_status_2', color: '#03a9f4' },
    { id: STATUS_ON_HOLD, name: 'project_status_3', color: '#ff6f00' },
    { id: STATUS_FINISHED, name: 'project_status_4', color: '#16a34a' },
    { id: STATUS_CANCELLED, name: 'project_status_5', color: '#84c529' },
  ],
  { id: 0, name: '[Status Not Found]', color: GREY },
);
