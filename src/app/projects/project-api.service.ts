import { Injectable } from '@angular/core';
import { RecordApiService } from '../records/record-api.service';
import type { Project } from './project';

/** The projects, as the editors of other records pick from them. */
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
}
