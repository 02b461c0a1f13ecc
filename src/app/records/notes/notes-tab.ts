/*
 * Builds the notes tab of a record: a list that reads and deletes through the notes API, the card
 * for its rows, and one function that opens the editor for new and old notes alike. The card's
 * edit action and the tab's add action both end in that function, the latter without a note. It
 * calls inject, so it has to run in an injection context.
 */
import { inject } from '@angular/core';
import { inOneAnswer } from '../view/rows-within';
import type { ListTab, TabChanges } from '../view/list-tab';
import type { OpenedRecord } from '../view/opened-record';
import { Overlays } from '../overlays';
import { RecordList } from '../list/record-list';
import { type Note, NoteApiService, type NoteOwner } from './note-api.service';
import { NoteListCard } from './note-list-card';

/** The notes on any record. */
export function notesOf<T extends object>(
  opened: OpenedRecord<T>,
  rel_type: NoteOwner,
  changes?: TabChanges,
): ListTab {
  const api = inject(NoteApiService);
  const overlays = inject(Overlays);
  const list = new RecordList<Note>({
    api: {
      ...inOneAnswer(() => api.get(rel_type, opened.id())),
      delete: (id) => api.delete(id),
    },
    key: 'id',
    isTab: true,
  });
  async function addEditNote(note?: Note): Promise<void> {
    // Without a note the editor gets undefined and starts a new one. The answer is undefined, too,
    // when the sheet was closed unsaved or couldn't open, and then nothing is refreshed.
    const isSaved = await overlays.sheet<true>(
      () => import('./create-note.page').then((m) => m.CreateNotePage),
      { rel_type, rel_id: opened.id(), note: note && list.latest(note) },
    );
    if (!isSaved) return;
    // A new note may change the record that carries it.
    if (!note) void opened.showSaved();
    await list.showSaved();
  }
  return {
    value: 'notes',
    label: 'notes',
    list,
    card: NoteListCard,
    settings: { write: addEditNote },
    add: { label: 'write_a_note', feature: 'notes', open: () => addEditNote() },
    isPlain: true,
    ...changes,
  };
}
