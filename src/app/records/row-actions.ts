import { inject, Injectable } from '@angular/core';
import { TavAlertService } from '../core/alert.service';
import { answerTo } from './answers';
import type { RecordList } from './record-list';

/** What happens to rows of any kind. */
@Injectable({ providedIn: 'root' })
export class RowActions {
  private readonly alerts = inject(TavAlertService);

  /**
   * Asks first, and takes the row away only when the server has deleted the record. For lists whose
   * service can delete.
   */
  async delete<T extends object>(list: RecordList<T>, record: T): Promise<void> {
    if (!(await this.alerts.deleteAlertMessage())) return;
    const id = list.idOf(record);
    const answer = await answerTo(list.veiled(list.api.delete!(id)));
    if (answer?.status) list.remove(id);
  }
}
