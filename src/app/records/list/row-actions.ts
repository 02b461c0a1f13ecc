import { inject, Injectable } from '@angular/core';
import { TavAlertService } from '../../core/alert.service';
import { sendAppEvent, SharedService } from '../../core/events';
import { answerTo } from '../api/answers';
import type { RecordList } from './record-list';
import { isAccepted, tryAgain } from '../api/requests';

/** What happens to rows of any kind. */
@Injectable({ providedIn: 'root' })
export class RowActions {
  private readonly alerts = inject(TavAlertService);
  private readonly shared = inject(SharedService);

  /**
   * Asks first, and takes the row away only when the server has deleted the record: here, and from every other
   * list of its kind. For lists whose service can delete.
   */
  async delete<T extends object>(list: RecordList<T>, record: T): Promise<boolean> {
    if (!(await this.alerts.deleteAlertMessage())) return false;
    const id = list.idOf(record);
    const answer = await answerTo(list.veiled(list.api.delete!(id)));
    if (!isAccepted(answer)) {
      // Others may have deleted it.
      void tryAgain(() => list.readAnew());
      return false;
    }
    list.remove(id);
    const { kind } = list;
    if (kind) this.shared.dispatchEvent({ event: `admin:deleted_${kind.name}`, data: id });
    // Beside it stands what belonged to it: what an invoice was made of can be billed again.
    if (kind && list.isTab) sendAppEvent('admin:refresh_data');
    return true;
  }
}
