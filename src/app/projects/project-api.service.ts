import { Injectable } from '@angular/core';
import type { Observable } from 'rxjs';
import type { Id } from '../core/values';
import type { ActivityEntry } from '../records/activity/activity-list-card';
import type { Attachment } from '../records/attachments/attach-file-api.service';
import {
  appendCustomFields,
  appendValues,
  type CustomFieldValues,
  formOf,
} from '../records/api/encoding';
import {
  type ApiResult,
  type ListQuery,
  RecordApiService,
  writeQuery,
} from '../records/api/record-api.service';
import type { Discussion } from './discussion';
import type { Project } from './project';

/** A project as its editor sends it. */
export interface ProjectForm extends CustomFieldValues {
  settings?: object;
  project_members?: readonly Id[] | null;
}

/** A line of an estimate that becomes a task of the new project, and whose task it will be. */
export interface TaskLine {
  id: Id;
  assign: Id;
}

/** What a copy takes along from its project, and what it has of its own. */
export interface CopyForm {
  tasks?: boolean;
  deadline?: string;
}

export type ChartRange = 'this_week' | 'last_week' | 'this_month' | 'last_month';

/** Projects and what belongs to them alone: discussions, files, notes, activity. */
@Injectable({ providedIn: 'root' })
export class ProjectApiService extends RecordApiService<Project> {
  constructor() {
    super({
      name: 'projects',
      sorts: [
        { key: 'id', name: 'id' },
        { key: 'name', name: 'project_name' },
        { key: 'company', name: 'project_customer' },
        { key: 'tags', name: 'tags' },
        { key: 'start_date', name: 'project_start_date' },
        { key: 'deadline', name: 'project_deadline', default_order: 'asc' },
        { key: 'members', name: 'project_members' },
        { key: 'status', name: 'project_status' },
      ],
    });
  }

  store(value: ProjectForm, lines: readonly TaskLine[] = []): Observable<ApiResult> {
    const { settings = {}, project_members, custom_fields, ...rest } = value;
    const form = new FormData();
    for (const [name, setting] of Object.entries(settings)) {
      if (setting !== false) appendValues(form, { [`settings[${name}]`]: setting });
    }
    appendValues(form, { project_members: project_members ?? [] });
    appendCustomFields(form, { custom_fields });
    appendValues(form, rest);
    for (const [index, { id, assign }] of lines.entries()) {
      appendValues(form, { [`items[${index}]`]: id, [`items_assignee[${index}]`]: assign });
    }
    return this.post(form);
  }

  /** The server takes any flag that is named for one that is on. */
  update(id: Id, value: ProjectForm): Observable<ApiResult> {
    const on = Object.entries(value.settings ?? {}).filter(([, setting]) => !!setting);
    return this.put(id, { ...value, settings: Object.fromEntries(on) });
  }

  /** Only what is to be taken along is named, as "on". */
  copy(id: Id, value: CopyForm): Observable<ApiResult> {
    const isTaken = (name: string) => value.tasks || !TASK_PARTS.includes(name);
    const taken = Object.entries(value).filter(([name, each]) => !!each && isTaken(name));
    const parts = taken.map(([name, each]: [string, unknown]) => [
      name,
      each === true ? 'on' : each,
    ]);
    return this.post(
      formOf({ ...Object.fromEntries(parts), deadline: value.deadline }),
      `/copy/${id}`,
    );
  }

  /** The name by which the project's own screen deletes. */
  deleteProject(id: Id): Observable<ApiResult> {
    return this.delete(id);
  }

  addProjectMember(id: Id, project_members: readonly Id[]): Observable<ApiResult> {
    return this.post(formOf({ project_members }), `/add_member/${id}`);
  }

  markAs(status: Id, id: Id): Observable<ApiResult> {
    return this.act(`mark_action_status/${status}/${id}`);
  }

  saveNotes(id: Id, value: { content: string }): Observable<ApiResult> {
    return this.post(formOf(value), `/save_note/${id}`);
  }

  /** The part of a chart's options that has the days and their hours. */
  getChartData(id: Id, range: ChartRange = 'this_week'): Observable<object> {
    return this.act(`get_chart_data/${id}/${range}`);
  }

  getActivity(id: Id): Observable<ActivityEntry[]> {
    return this.rows(`activity/${id}`);
  }

  visibleToCustomerStatus(activityId: Id, status: 0 | 1): Observable<ApiResult> {
    return this.act(`change_activity_visibility/${activityId}/${status}`);
  }

  /** A page of them in the server's own order, or the one of an id, which comes as a list, too. */
  getDiscussions(asked: ListQuery | Id): Observable<Discussion[]> {
    return this.rows(
      typeof asked === 'object' ? `discussions?${writeQuery(asked)}` : `discussions/${asked}`,
    );
  }

  storeDiscussion(value: object): Observable<ApiResult> {
    return this.post(formOf(value), '/discussions');
  }

  updateDiscussion(id: Id, value: object): Observable<ApiResult> {
    return this.put(`discussions/${id}`, { ...value, id });
  }

  deleteDiscussion(id: Id): Observable<ApiResult> {
    return this.remove(`discussions/${id}`);
  }

  getFiles(id: Id): Observable<Attachment[]> {
    return this.rows(`files/${id}`);
  }

  uploadFile(id: Id, file: File): Observable<ApiResult> {
    return this.post(formOf({ file }), `/files/${id}`);
  }

  deleteFile(id: Id): Observable<ApiResult> {
    return this.remove(`files/${id}`);
  }
}

/** What goes with the tasks, and is left out when they are. */
const TASK_PARTS = [
  'tasks',
  'tasks_include_checklist_items',
  'task_include_assignees',
  'task_include_followers',
];
