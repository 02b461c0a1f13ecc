import { inject } from '@angular/core';
import type { ListTab, TabChanges } from '../list-tab';
import type { OpenedRecord } from '../opened-record';
import { Overlays } from '../overlays';
import { RecordList } from '../record-list';
import { inOneAnswer } from '../rows-within';
import { type Comment, CommentApiService, type CommentOwner } from './comment-api.service';
import { CommentListCard } from './comment-list-card';

/** What was said about a record. */
export function commentsOf<T extends object>(
  opened: OpenedRecord<T>,
  owner: CommentOwner,
  changes?: TabChanges,
): ListTab {
  const api = inject(CommentApiService);
  const overlays = inject(Overlays);
  // On a task they are text to the letter, in which markup means nothing.
  const isPlain = owner === 'tasks';
  const list = new RecordList<Comment>({
    api: {
      ...inOneAnswer(() => api.get(owner, opened.id())),
      delete: (id) => api.delete(owner, id),
    },
    key: 'id',
    isTab: true,
  });
  async function write(comment?: Comment): Promise<void> {
    const isSaved = await overlays.sheet<true>(
      () => import('./create-comment.page').then((m) => m.CreateCommentPage),
      { owner, rel_id: opened.id(), comment, isPlain },
    );
    if (!isSaved) return;
    void opened.load();
    await list.showSaved();
  }
  return {
    value: 'comments',
    label: 'proposal_comments',
    list,
    card: CommentListCard,
    settings: { write, isPlain },
    add: { label: 'write_a_comment', feature: 'comments', open: () => write() },
    isPlain: true,
    ...changes,
  };
}
