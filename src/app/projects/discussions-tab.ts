/*
 * Builds the tab of a project's discussions. discussionsOf makes one list and one write function
 * and hands both over in a ListTab, together with the card that draws a row. The settings carry
 * write under the name of the card's input: the card calls it with its own row to edit, the tab's
 * add entry calls it with nothing. Deletion goes from the card to RowActions, along with the list
 * that the row belongs to.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { AuthenticationService } from '../core/authentication.service';
import { TextPipe } from '../core/texts';
import { type Id, isOn } from '../core/values';
import type { ListTab, TabChanges } from '../records/view/list-tab';
import type { OpenedRecord } from '../records/view/opened-record';
import { SMALL_SHEET } from '../records/overlays';
import { RecordList } from '../records/list/record-list';
import { RowActions } from '../records/list/row-actions';
import { SwipeRow } from '../records/list/swipe-row';
import type { Discussion } from './discussion';
import type { Project } from './project';
import { ProjectApiService } from './project-api.service';
import { writerOf } from './written-rows';

/**
 * The total may come as text, so the template turns it into a number before testing it: the string
 * '0' would count as true by itself. '0' and a missing total hide the count, '3' shows it.
 */
@Component({
  selector: 'app-discussion-card',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonIcon, SwipeRow, TextPipe],
  template: `
    @let row = record();
    @let isShown = isOn(row.show_to_customer);
    <app-swipe-row
      [isStill]="true"
      [canDelete]="session.hasPermission('projects', 'delete')"
      [canEdit]="session.hasPermission('projects', 'edit')"
      (edit)="write()(row)"
      (delete)="actions.delete(list(), row)"
    >
      <div class="words">
        <p class="row-small">
          <bdi>{{ row.last_activity }}</bdi>
        </p>
        <h2 class="row-title">
          <bdi>{{ row.subject }}</bdi>
        </h2>
        <div class="foot small">
          @if (+(row.totalComments ?? 0)) {
            <span class="count"
              ><ion-icon name="message" aria-hidden="true" /> {{ row.totalComments }}</span
            >
          }
          <span class="visibility">
            {{ 'visible_to_customer' | text }}:
            <strong [class.shown]="isShown">{{
              (isShown
                ? 'project_discussion_visible_to_customer_yes'
                : 'project_discussion_visible_to_customer_no'
              ) | text
            }}</strong>
          </span>
        </div>
      </div>
    </app-swipe-row>
  `,
  styles: `
    .foot {
      display: flex;
      gap: var(--gap-2);
      color: var(--text-2);
    }
    .count {
      white-space: nowrap;
    }
    ion-icon {
      font-size: 16px;
      vertical-align: -3px;
    }
    .visibility {
      margin-inline-start: auto;
      color: var(--muted);
    }
    strong {
      color: var(--text-2);
    }
    .shown {
      color: var(--c-primary);
    }
  `,
})
class DiscussionCard {
  protected readonly session = inject(AuthenticationService);
  protected readonly actions = inject(RowActions);
  /**
   * A template reaches only what its class has, so the imported function is held as a field.
   */
  protected readonly isOn = isOn;
  readonly record = input.required<Discussion>();
  readonly list = input.required<RecordList<Discussion>>();
  readonly write = input.required<(discussion: Discussion) => void>();
}

/** What is talked about on a project. */
export function discussionsOf(project: OpenedRecord<Project>, changes?: TabChanges): ListTab {
  // inject works only in an injection context, so this function has to be called while a component
  // or service is being set up, not from a click.
  const api = inject(ProjectApiService);
  const list = new RecordList<Discussion>({
    api: {
      // Discussions have no API service of their own. The two calls the list is given are wrapped
      // here from the project service, with an empty query where none is passed.
      search: (query = {}) => api.getDiscussions(query),
      delete: (id: Id) => api.deleteDiscussion(id),
    },
    key: 'id',
    // A function, so the project's id is read when the list asks for it and not fixed when the tab
    // is built.
    within: () => ({ project_id: project.id() }),
    isTab: true,
  });
  // The form's code is fetched at the first call; later calls get the same module again.
  const screen = () => import('./create-discussion.page').then((m) => m.CreateDiscussionPage);
  const write = writerOf(project, list, screen, SMALL_SHEET);
  // The changes are spread last, so whatever they name replaces the default whole and is not
  // merged with it. Without changes the spread adds nothing.
  return {
    value: 'discussions',
    label: 'project_discussions',
    list,
    card: DiscussionCard,
    settings: { write },
    add: { label: 'project_discussions', feature: 'projects', open: () => write() },
    ...changes,
  };
}
