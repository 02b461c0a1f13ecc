import { inject } from '@angular/core';
import type { Id } from '../../core/values';
import type { ListTab, TabChanges } from '../view/list-tab';
import type { OpenedRecord } from '../view/opened-record';
import { Overlays } from '../overlays';
import { RecordList } from '../list/record-list';
import { inOneAnswer } from '../view/rows-within';
import type { Comment, CommentCalls } from './comment';
import { CommentListCard } from './comment-list-card';

export interface CommentRules {
  /** The name by which the kind sends the record that is commented on. */
  idName: string;
  /** Whose right to create a new comment takes; none is needed without one. */
  feature?: string;
  canDelete?: () => boolean;
  canEdit?: () => boolean;
  /** They are text to the letter, in which markup means nothing. */
  isPlain?: boolean;
}

/** What was said about a record. */
export function commentsOf<T extends object>(
  opened: OpenedRecord<T>,
  api: CommentCalls,
  { idName, feature, canDelete = () => true, canEdit = () => true, isPlain = false }: CommentRules,
  changes?: TabChanges,
): ListTab {
  const overlays = inject(Overlays);
  const list = new RecordList<Comment>({
    api: {
      ...inOneAnswer(() => api.getComments(opened.id())),
      delete: (id: Id) => api.deleteComment(id),
    },
    key: 'id',
    isTab: true,
  });
  async function write(comment?: Comment): Promise<void> {
    const isSaved = await overlays.sheet<true>(
      () => import('./create-comment.page').then((m) => m.CreateCommentPage),
      { api, about: { [idName]: opened.id() }, comment: comment && list.latest(comment), isPlain },
    );
    if (!isSaved) return;
    void opened.showSaved();
    await list.showSaved();
  }
  return {
    value: 'comments',
    label: 'proposal_comments',
    list,
    card: CommentListCard,
    settings: { write, canDelete, canEdit, isPlain },
    add: { label: 'write_a_comment', feature, open: () => write() },
    isPlain: true,
    ...changes,
  };
}
