/*
 * Lists the statuses and priorities that a task can have, each with an id, a text key and a
 * colour. Statuses are kept in a `StatusTable` with a grey entry of id 0 beside them. Priorities
 * are a plain list that `priorityOf` searches, making up an entry of id 0 for what it doesn't
 * find. No listed entry has the id 0, so it stands for an unknown one in both.
 */
import type { TextKey } from '../core/texts';
import { GREY, type Status, StatusTable } from '../records/pieces/statuses';

export const STATUS_NOT_STARTED = 1;
export const STATUS_AWAITING_FEEDBACK = 2;
export const STATUS_TESTING = 3;
export const STATUS_IN_PROGRESS = 4;
export const STATUS_COMPLETE = 5;

/**
 * The entries stand in the order 1, 4, 3, 2, 5, so a place in the list doesn't tell the id.
 */
export const TaskStatuses = new StatusTable(
  [
    { id: STATUS_NOT_STARTED, name: 'task_status_1', color: '#989898' },
    { id: STATUS_IN_PROGRESS, name: 'task_status_4', color: '#03a9f4' },
    { id: STATUS_TESTING, name: 'task_status_3', color: '#c4bebe' },
    { id: STATUS_AWAITING_FEEDBACK, name: 'task_status_2', color: '#adca65' },
    { id: STATUS_COMPLETE, name: 'task_status_5', color: '#84c529' },
  ],
  { id: 0, name: '[Status Not Found]', color: GREY },
);

export const PRIORITY_MEDIUM = 2;

/** Their colours are written with, so they follow the look. */
export const TASK_PRIORITIES: readonly Status[] = [
  { id: 1, name: 'task_priority_low', color: 'var(--priority-low)' },
  { id: PRIORITY_MEDIUM, name: 'task_priority_medium', color: 'var(--priority-medium)' },
  { id: 3, name: 'task_priority_high', color: 'var(--priority-high)' },
  { id: 4, name: 'task_priority_urgent', color: 'var(--priority-urgent)' },
];

/** One that the app doesn't know reads as the server sends it. */
export const priorityOf = (id: unknown): Status =>
  TASK_PRIORITIES.find((priority) => String(priority.id) === String(id)) ?? {
    id: 0,
    name: String(id ?? '') as TextKey,
    color: 'var(--text-2)',
  };
