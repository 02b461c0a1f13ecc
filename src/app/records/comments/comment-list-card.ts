/*
 * Shows one comment as a row to swipe, with photo, time and name where the record has them. It
 * changes nothing itself: an edit hands the comment to the write function, and a deletion goes to
 * RowActions together with the list.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { WrittenPipe } from '../../core/markup';
import type { RecordList } from '../list/record-list';
import { RowActions } from '../list/row-actions';
import { SwipeRow } from '../list/swipe-row';
import type { Comment } from './comment';

@Component({
  selector: 'app-comment-list-card',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [SwipeRow, WrittenPipe],
  template: `
    @let row = record();
    <app-swipe-row
      [isStill]="true"
      [canDelete]="canDelete()()"
      [canEdit]="canEdit()()"
      (edit)="write()(row)"
      (delete)="actions.delete(list(), row)"
    >
      @if (row.profile_url; as source) {
        <img class="row-photo" [src]="source" alt="" loading="lazy" />
      }
      <div class="words">
        @if (row.time_ago) {
          <p class="row-small" dir="auto">{{ row.time_ago }}</p>
        }
        @if (row.full_name) {
          <h2 class="row-title">{{ nameOf(row) }}</h2>
        }
        @if (isPlain()) {
          <div class="text written plain">{{ row.content }}</div>
        } @else {
          <div class="text written" [innerHTML]="row.content | written"></div>
        }
      </div>
    </app-swipe-row>
  `,
  styles: `
    img {
      width: 40px;
      height: 40px;
    }
    .text {
      line-height: 1.375rem;
      overflow-wrap: anywhere;
    }
    .plain {
      white-space: pre-line;
    }
  `,
})
export class CommentListCard {
  /** Some servers send the whole name beside the last one, others only the first. */
  protected readonly nameOf = ({ full_name, lastname }: Comment): string =>
    full_name?.endsWith(lastname ?? '') ? full_name : `${full_name} ${lastname}`;

  protected readonly actions = inject(RowActions);
  /**
   * A full_name of "Ann" with the lastname "Lee" is shown as "Ann Lee", while "Ann Lee" stays as
   * it is, and so does a name without a lastname.
   */
  readonly record = input.required<Comment>();
  readonly list = input.required<RecordList<Comment>>();
  readonly write = input.required<(comment: Comment) => void>();
  /**
   * The input holds a function, hence the double call in the template. Signals that it reads there
   * are tracked, so the row follows when the answer changes.
   */
  readonly canDelete = input.required<() => boolean>();
  readonly canEdit = input.required<() => boolean>();
  /**
   * Plain content is written out as text, tags included, and keeps its line breaks. Other content
   * goes through the written pipe and is set as HTML.
   */
  readonly isPlain = input.required<boolean>();
}
