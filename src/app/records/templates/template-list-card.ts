/*
 * Shows one template of a list as a row with its name and formatted text. The session's
 * permissions decide whether it can be edited or deleted. Editing calls the function that the tab
 * handed in, while deleting goes through `RowActions` with the row's list.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { AuthenticationService } from '../../core/authentication.service';
import { WrittenPipe } from '../../core/markup';
import type { RecordList } from '../list/record-list';
import { RowActions } from '../list/row-actions';
import { SwipeRow } from '../list/swipe-row';
import type { Template } from './template-api.service';

@Component({
  selector: 'app-template-list-card',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [SwipeRow, WrittenPipe],
  template: `
    @let row = record();
    <app-swipe-row
      [isStill]="true"
      [canDelete]="session.hasPermission('templates', 'delete')"
      [canEdit]="session.hasPermission('templates', 'edit')"
      (edit)="write()(row)"
      (delete)="actions.delete(list(), row)"
    >
      <div class="words">
        <h2 class="row-title">{{ row.name }}</h2>
        <div class="running" [innerHTML]="row.content | written"></div>
      </div>
    </app-swipe-row>
  `,
  styles: `
    .running {
      overflow-wrap: anywhere;
    }
  `,
})
export class TemplateListCard {
  protected readonly session = inject(AuthenticationService);
  protected readonly actions = inject(RowActions);
  /**
   * `ListTabComponent` sets these inputs by name: `record` and `list` for each row, `write` from
   * the tab's `settings`. Renaming one here means renaming it there.
   */
  readonly record = input.required<Template>();
  readonly list = input.required<RecordList<Template>>();
  /**
   * A function and not an output, because the outlet that creates the card passes inputs only.
   */
  readonly write = input.required<(template: Template) => void>();
}
