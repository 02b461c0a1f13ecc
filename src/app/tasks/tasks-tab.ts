import { inject } from '@angular/core';
import { type Id, sameId } from '../core/values';
import type { ListTab, TabChanges } from '../records/view/list-tab';
import { RecordList } from '../records/list/record-list';
import { Screens } from '../records/screens';
import type { RelatedRecord, TaskOwner } from './task';
import { TaskApiService } from './task-api.service';
import { ALL_TASKS, TASK_FILTERS } from './task-filters';
import { TASK } from './task-kind';
import { ListCardComponent } from './task-list-card';

/** The record that tasks belong to. Some kinds have the server filter by a field of their own, too. */
export interface TasksWithin {
  rel_type: TaskOwner;
  rel_id: Id;
  project_id?: Id;
  proposal_id?: Id;
  contract_id?: Id;
}

/**
 * The tasks on any record: `tasksOf(() => ({ rel_type: 'lead', rel_id: this.id() }), () => lead.record()?.name)`.
 * The name is what the editor of a new task calls the record.
 */
export function tasksOf(
  within: () => TasksWithin,
  name: () => string | null | undefined,
  changes?: TabChanges,
): ListTab {
  const screens = new Screens(TASK);
  return {
    value: 'tasks',
    label: 'tasks',
    list: new RecordList({
      api: inject(TaskApiService),
      kind: TASK,
      choices: TASK_FILTERS,
      filters: ALL_TASKS,
      within,
      takesIn: ({ rel_type, rel_id }) =>
        rel_type === within().rel_type && sameId(rel_id, within().rel_id),
      isTab: true,
    }),
    card: ListCardComponent,
    add: {
      label: 'new_task',
      feature: 'tasks',
      open: () => {
        const { rel_type, rel_id } = within();
        const about: RelatedRecord = { rel_type, rel_id, rel_name: name() ?? '' };
        return screens.create({ about });
      },
    },
    ...changes,
  };
}
