import { now } from './dates.ts';
import type { Row } from './installation.ts';
import { type Call, named, type Routes } from './kind.ts';
import { page } from './answers.ts';
import { aboutRow, isAbout, wordFor } from './relations.ts';

/** Writes down what somebody has done to a record. */
export function log(
  { crm, staff }: Pick<Call, 'crm' | 'staff'>,
  kind: string,
  row: Row,
  description: string,
): void {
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
  [`GET ${path}/activity/:id`]: (call) => {
    named(kind, call);
    return page('activities', call, isAbout(wordFor(kind), call.params['id']));
  },
});
