import { inject, Injectable } from '@angular/core';
import type { Observable } from 'rxjs';
import { TavAlertService } from '../core/alert.service';
import { answerTo } from '../records/api/answers';
import type { OpenedRecord } from '../records/view/opened-record';
import type { ApiResult } from '../records/api/record-api.service';
import { isAccepted, tryAgain } from '../records/api/requests';
import type { Task } from './task';

/** What happens to the people, the checklist and the files of a task alike. */
@Injectable({ providedIn: 'root' })
export class TaskParts {
  private readonly alerts = inject(TavAlertService);

  /** Asks first, and reads the task anew when the server has taken the part away. */
  async delete(task: OpenedRecord<Task>, request: Observable<ApiResult>): Promise<void> {
    if (!(await this.alerts.deleteAlertMessage())) return;
    const answer = await answerTo(request);
    if (isAccepted(answer)) await task.showSaved();
    // Others may have taken it away.
    else void tryAgain(() => task.load());
  }
}
