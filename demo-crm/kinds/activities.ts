/*
 * Gathers one log out of all kinds. Seeding asks every kind that has a history for the events of
 * its rows and ties each event to its record; showing takes that tie off again and adds how long
 * ago it was and who did it.
 */
import { timeAgo } from '../dates.ts';
import { Refusal } from '../http.ts';
import { demand, type Kind } from '../kind.ts';
import { numbered } from '../past/seeds.ts';
import { signature } from '../people.ts';
import { aboutRow, kindCalled } from '../relations.ts';

/** What has happened to records, the latest first. */
export const activities: Kind = {
  label: 'Activity',
  offers: ['delete'],
  deletePath: 'v1/misc/delete_sale_activity',
  beforeDelete: ({ rel_type }, { crm, staff }) => {
    const { files, feature } = crm.kinds[kindCalled(rel_type)]!;
    // Whether a log may be thinned out depends on where its record keeps its files, and the right
    // to do so is that of the record's own feature.
    if (files?.folder !== 'sales_attachment') throw new Refusal('This log is kept for good.');
    demand(staff, feature, 'delete');
  },
  seed: (crm) =>
    numbered(
      Object.entries(crm.kinds).flatMap(([name, { history }]) =>
        history
          ? crm.rows(name).flatMap((row) =>
              history(row, crm).map((event) => ({
                ...aboutRow(crm, name, row),
                staffid: null,
                visible_to_customer: '0',
                ...event,
              })),
            )
          : [],
      ),
    ),
  show:
    (crm) =>
    ({ date, staffid, rel_type: _, rel_id: __, ...row }) => ({
      ...row,
      time_ago: timeAgo(date),
      ...signature(crm, staffid),
    }),
};
