import { now } from './dates.ts';
import { HttpFailure } from './http.ts';
import type { Row } from './installation.ts';
import { type Call, isAllowed, named } from './kind.ts';

export const COMPLETE = '5';

export const isOnTask = ({ crm, staff }: Pick<Call, 'crm' | 'staff'>, { id }: Row): boolean =>
  crm
    .rows('task_assignees')
    .some((entry) => entry['taskid'] === id && entry['staffid'] === staff['staffid']);

/** A task for somebody who works with it: who may edit tasks, or is assigned to this one. */
export function taskAtHand(call: Call, id: unknown): Row {
  const task = named('tasks', call, id);
  if (!isAllowed(call.staff, 'tasks', 'edit') && !isOnTask(call, task)) {
    throw new HttpFailure(403, 'You do not work on this task');
  }
  return task;
}

/** How long a span of time was, or has been until now. */
export const hoursOf = ({ start_time, end_time }: Row): number =>
  (Date.parse(end_time ?? now()) - Date.parse(start_time)) / 3_600_000;

/** Hours as a clock shows them: a minute that is full carries over. */
export function clockOf(hours: number): string {
  const minutes = Math.round(hours * 60);
  const two = (value: number) => String(value).padStart(2, '0');
  return `${two(Math.floor(minutes / 60))}:${two(minutes % 60)}`;
}
