import type { ModalController } from '@ionic/angular/modal-controller';
import { openSheet } from '../../records/sheets';
import type { Todo } from '../dashboard/dashboard';

/** Opens the editor for a new to-do or for an old one; true when it was saved. */
export async function writeTodo(modals: ModalController, todo?: Todo): Promise<boolean> {
  const { CreatePage } = await import('./create.page');
  const sheet = { component: CreatePage, componentProps: { todo } };
  return !!(await openSheet<true>(modals, sheet, { stops: [0, 0.25, 0.5, 0.75], at: 0.5 }));
}
