/*
 * Keeps the history of records: `log` adds an entry to `activities`, and the route that
 * `historyRoutes` builds for a kind pages through the entries about one record.
 */
import { now } from './dates.ts';
import type { Row } from './installation.ts';
import type { Call, Routes } from './kind.ts';
import { pageOn } from './answers.ts';
import { aboutRow, wordFor } from './relations.ts';

/** Writes down what somebody has done to a record. */
export function log(
  { crm, staff }: Pick<Call, 'crm' | 'staff'>,
  kind: string,
  row: Row,
  description: string,
): void {
  // Goes in at the front, so the newest entry stands first.
  crm.rows('activities').unshift({
    id: crm.nextId('activities'),
    ...aboutRow(crm, kind, row),
    description,
    staffid: staff['staffid'],
    date: now(),
    visible_to_customer: '0',
  });
}

export const historyRoutes = (kind: string, path: string): Routes => ({
  [`GET ${path}/activity/:id`]: (call) => pageOn(call, 'activities', wordFor(kind)),
});
