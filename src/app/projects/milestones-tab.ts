/*
 * Builds the tab of a project's milestones. milestonesOf ties a list to the project's id and makes
 * the function that opens the form in a large sheet; the card receives that function through the
 * settings and passes its milestone to it. The rights to edit and delete are those of milestones,
 * not of projects. Like any function that calls inject, milestonesOf must run in an injection
 * context.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { AuthenticationService } from '../core/authentication.service';
import { DateTimePipe } from '../core/formats/pipes';
import { WrittenPipe } from '../core/markup';
import { TextPipe } from '../core/texts';
import type { ListTab, TabChanges } from '../records/view/list-tab';
import type { OpenedRecord } from '../records/view/opened-record';
import { LARGE_SHEET } from '../records/overlays';
import { RecordList } from '../records/list/record-list';
import { RowActions } from '../records/list/row-actions';
import { SwipeRow } from '../records/list/swipe-row';
import type { Milestone } from './milestone';
import { MilestoneApiService } from './milestone-api.service';
import type { Project } from './project';
import { writerOf } from './written-rows';

/**
 * The description is markup, so it goes through the written pipe into innerHTML; an interpolation
 * would show its tags as text. Whether the due date has passed is taken from the row's own field,
 * and no dates are compared here.
 */
@Component({
  selector: 'app-milestone-card',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [DateTimePipe, SwipeRow, TextPipe, WrittenPipe],
  template: `
    @let row = record();
    <app-swipe-row
      [isStill]="true"
      [canDelete]="session.hasPermission('milestones', 'delete')"
      [canEdit]="session.hasPermission('milestones', 'edit')"
      (edit)="write()(row)"
      (delete)="actions.delete(list(), row)"
    >
      <div class="words">
        <div class="top">
          <p class="row-small">
            <bdi>{{ row.due_date | dateTimeFormat }}</bdi>
          </p>
          @if (row.duedate_passed) {
            <span class="list_status">{{ 'project_milestone_duedate_passed' | text }}</span>
          }
        </div>
        <h2 class="row-title">
          <bdi>{{ row.name }}</bdi>
        </h2>
        <div class="small written" [innerHTML]="row.description | written"></div>
      </div>
    </app-swipe-row>
  `,
  styles: `
    .top {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      justify-content: space-between;
      gap: var(--gap-2);
    }
    .list_status {
      max-width: 100%;
      background: var(--c-danger);
      text-align: center;
      white-space: normal;
    }
    .small {
      color: var(--text-2);
      overflow-wrap: anywhere;
    }
  `,
})
class MilestoneCard {
  protected readonly session = inject(AuthenticationService);
  protected readonly actions = inject(RowActions);
  readonly record = input.required<Milestone>();
  readonly list = input.required<RecordList<Milestone>>();
  /**
   * Takes the milestone to edit. The tab's add entry calls the same function without one, which is
   * how a new milestone is begun.
   */
  readonly write = input.required<(milestone: Milestone) => void>();
}

/** The dated stages of a project. */
export function milestonesOf(project: OpenedRecord<Project>, changes?: TabChanges): ListTab {
  // The milestone service is handed over as it is, so searching and deleting are its own methods
  // and need no wrapping.
  const list = new RecordList({
    api: inject(MilestoneApiService),
    key: 'id',
    // The service serves the milestones of all projects, and this is what narrows the list to the
    // opened one. The id is read at each call.
    within: () => ({ project_id: project.id() }),
    isTab: true,
  });
  // The path is written out in the import so that the bundler can split the page off and load it
  // when the form is first wanted.
  const screen = () => import('./create-milestone.page').then((m) => m.CreateMilestonePage);
  const write = writerOf(project, list, screen, LARGE_SHEET);
  // The order matters: changes come after the defaults, so a caller can replace any entry they
  // name, such as the label, and keep the rest.
  return {
    value: 'milestones',
    label: 'project_milestones',
    list,
    card: MilestoneCard,
    settings: { write },
    add: { label: 'project_milestones', feature: 'milestones', open: () => write() },
    ...changes,
  };
}
