/*
 * Translates what the app does with tasks into calls to the server: saving, copying, timers,
 * people, checklists, comments and files. The general work of sending and reading is inherited
 * from RecordApiService, and the methods here supply paths and bodies. New records go out through
 * post as form data, while changes go through put as plain objects. Callers get an observable back
 * and decide themselves when to take up the answer.
 */
import { Injectable } from '@angular/core';
import { map, type Observable } from 'rxjs';
import type { Id } from '../core/values';
import type { Comment, CommentCalls } from '../records/comments/comment';
import {
  appendCustomFields,
  appendValues,
  type CustomFieldValues,
  formOf,
  omit,
} from '../records/api/encoding';
import { type ApiResult, RecordApiService } from '../records/api/record-api.service';
import type { ChecklistTemplate, Task, TaskFile } from './task';

/** What the editor of tasks sends. The lists are for new tasks: a stored one changes them one by one. */
export interface TaskForm extends CustomFieldValues {
  /**
   * These three are sent by store alone; update drops them even when a caller passes them in.
   */
  checklist_items?: Id[];
  assignees?: Id[];
  followers?: Id[];
  is_public?: boolean;
  billable?: boolean;
  visible_to_client?: boolean;
}

export interface TimesheetForm {
  timesheet_duration: string;
  start_time: string;
  end_time: string;
  timesheet_staff_id: Id;
  timesheet_task_id: Id;
  note: string;
  project_id?: Id;
}

export interface TaskCopy {
  copy_from: Id;
  copy_task_assignees: boolean;
  copy_task_followers: boolean;
  copy_task_checklist_items: boolean;
  copy_task_attachments: boolean;
  copy_task_status: Id;
}

/** The server takes a flag for one that is on as soon as it is named. */
function withoutOff(value: TaskForm): object {
  // Drops each flag that is false or missing, and keeps those that are true. With is_public false
  // and billable true, only billable is sent. A flag switched off is thus told to the server by
  // its absence, also in an update.
  const flags = ['is_public', 'billable', 'visible_to_client'] as const;
  return omit(value, ...flags.filter((flag) => !value[flag]));
}

@Injectable({ providedIn: 'root' })
export class TaskApiService extends RecordApiService<Task> implements CommentCalls {
  constructor() {
    // The keys are what the list is sorted by, the names are texts for display. The due date alone
    // states a default order of its own, descending.
    super({
      name: 'tasks',
      sorts: [
        { key: 'id', name: 'id' },
        { key: 'name', name: 'milestone_name' },
        { key: 'status', name: 'task_status' },
        { key: 'startdate', name: 'task_single_start_date' },
        { key: 'duedate', name: 'task_single_due_date', default_order: 'desc' },
        { key: 'assignees', name: 'task_assigned' },
        { key: 'tags', name: 'tags' },
        { key: 'priority', name: 'task_single_priority' },
      ],
    });
  }

  /**
   * Builds the form data in a fixed order: the three lists, the custom fields, then everything
   * else. Taking the first four out of the value keeps them from being appended a second time with
   * the rest.
   */
  store(value: TaskForm): Observable<ApiResult> {
    const { checklist_items, assignees, followers, custom_fields, ...rest } = value;
    const form = new FormData();
    appendValues(form, { checklist_items, assignees, followers });
    appendCustomFields(form, { custom_fields });
    appendValues(form, withoutOff(rest));
    return this.post(form);
  }

  /**
   * Leaves the lists out, since the people and checklist items of a stored task have calls of
   * their own below. Custom fields stay within the object here, unlike in store.
   */
  update(id: Id, value: TaskForm): Observable<ApiResult> {
    return this.put(
      id,
      omit(withoutOff(value) as TaskForm, 'checklist_items', 'assignees', 'followers'),
    );
  }

  /**
   * Copies the new id to insert_id, the name that holds for other new records: an answer with
   * new_task_id 41 gains insert_id 41. A null answer becomes an object whose insert_id is
   * undefined, as spreading null adds nothing.
   */
  duplicatedTask(value: TaskCopy): Observable<ApiResult> {
    // The one answer that calls the new record's id by another name.
    return this.post<(ApiResult & { new_task_id?: Id }) | null>(formOf(value), '/copy').pipe(
      map((answer) => ({ ...answer, insert_id: answer?.new_task_id })),
    );
  }

  /**
   * The status comes first and the task second, in the arguments as in the path. Both have the
   * type Id, so the compiler doesn't notice a swap. The same holds for the priority below.
   */
  markAsStatus(status: Id, id: Id): Observable<ApiResult> {
    return this.act(`mark_action_status/${status}/${id}`);
  }

  markAsPriority(priority: Id, id: Id): Observable<ApiResult> {
    return this.act(`mark_action_priority/${priority}/${id}`);
  }

  /** Starts a timer, or stops the one that is named. */
  timerTask(task_id: Id, timer_id: Id = '', note = ''): Observable<ApiResult> {
    return this.post(formOf({ task_id, timer_id, note }), '/timer_tracking?single_task=true');
  }

  store_time(value: TimesheetForm): Observable<ApiResult> {
    return this.post(formOf(value), '/timesheet');
  }

  update_time(id: Id, value: TimesheetForm): Observable<ApiResult> {
    return this.put(`timesheet/${id}`, value);
  }

  deleteTimeSheet(id: Id): Observable<ApiResult> {
    return this.remove(`timesheet/${id}`);
  }

  /**
   * The parameter names double as the field names of the request through the shorthand object.
   * Renaming taskid here would change what the server receives, and the same goes for the other
   * calls built this way.
   */
  addAssignee(taskid: Id, assignee: Id): Observable<ApiResult> {
    return this.post(formOf({ assignee, taskid }), '/assignees');
  }

  /** By the id of the assignment, which isn't that of the person. */
  deleteAssignee(id: Id, taskid: Id): Observable<ApiResult> {
    return this.remove(`assignees/${id}/${taskid}`);
  }

  addFollower(taskid: Id, follower: Id): Observable<ApiResult> {
    return this.post(formOf({ follower, taskid }), '/followers');
  }

  deleteFollower(id: Id, taskid: Id): Observable<ApiResult> {
    return this.remove(`followers/${id}/${taskid}`);
  }

  addChecklist(taskid: Id, description: string): Observable<ApiResult> {
    return this.post(formOf({ description, taskid }), '/checklist');
  }

  updateChecklist(taskid: Id, listid: Id, description: string): Observable<ApiResult> {
    return this.put('checklist', { listid, description, taskid });
  }

  /**
   * The path carries the tick as a number: true becomes 1 and false becomes 0.
   */
  updateItemCheckbox(id: Id, isFinished: boolean): Observable<ApiResult> {
    return this.act(`checkbox_action/${id}/${Number(isFinished)}`);
  }

  deleteChecklist(id: Id, taskid: Id): Observable<ApiResult> {
    return this.remove(`checklist/${id}/${taskid}`);
  }

  /**
   * This call spells its fields taskId and checklistId, unlike the taskid and listid of its
   * neighbours, and they are sent just so.
   */
  assignChecklist(taskId: Id, checklistId: Id, assigned: Id): Observable<ApiResult> {
    return this.post(formOf({ taskId, checklistId, assigned }), '/save_checklist_assigned_staff');
  }

  getChecklistItemTemplate(): Observable<ChecklistTemplate[]> {
    return this.rows('checklist_item_template');
  }

  addChecklistItemTemplate(description: string): Observable<ApiResult> {
    return this.post(formOf({ description }), '/checklist_item_template');
  }

  getComments(id: Id): Observable<Comment[]> {
    return this.rows(`comment/${id}`);
  }

  addComment(value: object): Observable<ApiResult> {
    return this.post(formOf(value), '/comment');
  }

  updateComment(id: Id, value: object): Observable<ApiResult> {
    return this.put(`comment/${id}`, value);
  }

  deleteComment(id: Id): Observable<ApiResult> {
    return this.remove(`comment/${id}`);
  }

  getFiles(id: Id): Observable<TaskFile[]> {
    return this.rows(`files/${id}`);
  }

  /**
   * The id is that of the task, whereas deleteFile takes the id of the file itself.
   */
  uploadFile(id: Id, file: File): Observable<ApiResult> {
    return this.post(formOf({ file }), `/files/${id}`);
  }

  deleteFile(id: Id): Observable<ApiResult> {
    return this.remove(`files/${id}`);
  }
}
