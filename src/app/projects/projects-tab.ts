import { inject } from '@angular/core';
import { type Id, sameId } from '../core/values';
import type { ListTab, TabChanges } from '../records/view/list-tab';
import { RecordList } from '../records/list/record-list';
import type { Project } from './project';
import { ProjectApiService } from './project-api.service';
import { PROJECT } from './project-kind';
import { ListCardComponent } from './project-list-card';

/** Whose projects they are, as the server filters by it: a customer's, or those that somebody works on. */
export type ProjectOwner = { clientid: Id } | { staff_id: Id };

/** The projects of a customer or a staff member: `() => ({ clientid: this.id() })`. */
export const projectsOf = (within: () => ProjectOwner, changes?: TabChanges): ListTab => ({
  value: 'projects',
  label: 'projects',
  list: new RecordList({
    api: inject(ProjectApiService),
    kind: PROJECT,
    within,
    takesIn: (project) => belongsTo(within(), project),
    isTab: true,
  }),
  card: ListCardComponent,
  ...changes,
});

function belongsTo(owner: ProjectOwner, { clientid, project_members }: Project): boolean {
  if ('clientid' in owner) return sameId(clientid, owner.clientid);
  return !!project_members?.some(({ staffid }) => sameId(staffid, owner.staff_id));
}
