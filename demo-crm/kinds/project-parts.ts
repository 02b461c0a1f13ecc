/*
 * Defines two kinds of record that hang on a project, milestones and discussions. Both run
 * isOfProject from take, so a row whose project_id finds no project is refused. Milestones also
 * keep their two dates in order and are unhooked from tasks before they go. What show adds or
 * rewrites lands on a copy, so the stored row keeps its plain dates.
 */
import { day, now, timeAgo } from '../dates.ts';
import { Refusal } from '../http.ts';
import type { Row } from '../installation.ts';
import type { Call, Kind } from '../kind.ts';
import { pastDiscussions, pastMilestones } from '../past/projects.ts';

function isOfProject({ project_id }: Row, { crm }: Call): void {
  if (!crm.find('projects', project_id)) throw new Refusal('Project not found');
}

/** The dated stages of projects. */
export const milestones: Kind = {
  feature: 'milestones',
  label: 'Milestone',
  fields: {
    name: 'text',
    start_date: 'date',
    due_date: 'date',
    description: 'lines',
    milestone_order: 'text',
    project_id: 'text',
  },
  required: ['name', 'due_date', 'project_id'],
  search: ['name', 'description'],
  take: (row, sent, call) => {
    isOfProject(row, call);
    // Without a start there is nothing to compare, and a milestone that starts and ends on the
    // same day passes.
    if (row['start_date'] && row['due_date'] < row['start_date']) {
      throw new Refusal('The milestone is due before it starts.');
    }
    // Whoever names it wants it, whatever it says.
    row['description_visible_to_customer'] = Number('description_visible_to_customer' in sent);
  },
  // Tasks outlive their milestone and fall back to '0', the value that copied tasks get, too, when
  // their milestone stays behind.
  beforeDelete: ({ id }, { crm }) => {
    for (const task of crm.rows('tasks')) if (task['milestone'] === id) task['milestone'] = '0';
  },
  seed: pastMilestones,
  show: () => (row) => ({ ...row, duedate_passed: row['due_date'] < day(0) }),
};

/** What is talked about on projects. The talk itself is led in the CRM. */
export const discussions: Kind = {
  feature: 'projects',
  label: 'Discussion',
  path: 'v1/projects/discussions',
  searchPath: 'v1/projects/discussions',
  fields: {
    subject: 'text',
    description: 'lines',
    show_to_customer: 'flag',
    project_id: 'text',
  },
  required: ['subject', 'project_id'],
  search: ['subject', 'description'],
  fresh: () => ({ last_activity: now(), totalComments: 0 }),
  take: (row, _, call) => isOfProject(row, call),
  seed: pastDiscussions,
  show: () => (row) => ({ ...row, last_activity: timeAgo(row['last_activity']) }),
};
