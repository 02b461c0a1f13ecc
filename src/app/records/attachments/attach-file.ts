import type { Observable } from 'rxjs';
import type { Overlays } from '../overlays';
import type { UploadAnswer } from './attach-file-api.service';

/** Opens the upload dialog; true when the record has got new files. */
export async function attachFile(
  overlays: Overlays,
  send: (file: File) => Observable<UploadAnswer>,
): Promise<boolean> {
  const screen = () => import('./attach-file.page').then((m) => m.AttachFilePage);
  return !!(await overlays.dialog<true>(screen, { send }, 'upload'));
}
