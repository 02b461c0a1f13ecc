import type { ModalController } from '@ionic/angular/modal-controller';
import type { Id } from '../../core/values';
import { openModal } from '../sheets';
import type { SalesDocument } from './attach-file-api.service';

/** Opens the upload dialog of a sales document; true when it has got a new file. */
export async function attachFile(
  modals: ModalController,
  about: { rel_type: SalesDocument; rel_id: Id },
): Promise<boolean> {
  const { AttachFilePage } = await import('./attach-file.page');
  const dialog = { component: AttachFilePage, componentProps: about, cssClass: 'upload' };
  return !!(await openModal<true>(modals, dialog));
}
