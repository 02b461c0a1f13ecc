import { StatusTable } from '../records/statuses';

/** What is no status of a project reads as not begun. */
const NOT_STARTED = { id: 1, name: 'project_status_1', color: '#989898' } as const;

/** The texts are numbered in the order of offer, which isn't that of the ids. */
export const ProjectStatuses = new StatusTable(
  [
    NOT_STARTED,
    { id: 2, name: 'project_status_2', color: '#03a9f4' },
    { id: 3, name: 'project_status_3', color: '#ff6f00' },
    { id: 5, name: 'project_status_4', color: '#16a34a' },
    { id: 4, name: 'project_status_5', color: '#84c529' },
  ],
  NOT_STARTED,
);
