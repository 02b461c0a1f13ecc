import type { ModalController } from '@ionic/angular/modal-controller';
import type { AnimationService } from '../core/animation.service';
import type { Id } from '../core/values';
import { openOver } from '../records/sheets';
import type { Contact } from './contact';

/** Opens the editor for a customer's new contact or for an old one; true when it was saved. */
export async function writeContact(
  modals: ModalController,
  animations: AnimationService,
  about: { userid: Id; contact?: Contact },
): Promise<boolean> {
  const { CreateContactPage } = await import('./create-contact.page');
  const editor = { component: CreateContactPage, componentProps: about };
  return !!(await openOver<true>(modals, animations, editor));
}
