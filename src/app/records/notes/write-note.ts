import type { ModalController } from '@ionic/angular/modal-controller';
import type { Id } from '../../core/values';
import { openSheet } from '../sheets';
import type { Note, NoteOwner } from './note-api.service';

export interface NoteSheet {
  rel_type: NoteOwner;
  rel_id: Id;
  note?: Note;
}

/** Opens the editor for a new note or for an old one; true when it was saved. */
export async function writeNote(modals: ModalController, about: NoteSheet): Promise<boolean> {
  const { CreateNotePage } = await import('./create-note.page');
  const sheet = { component: CreateNotePage, componentProps: about };
  return !!(await openSheet<true>(modals, sheet, { stops: [0, 0.25, 0.5, 0.75], at: 0.5 }));
}
