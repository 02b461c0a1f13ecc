import { inject, signal } from '@angular/core';
import { firstValueFrom, type Observable } from 'rxjs';
import { TavToastService } from '../core/toast.service';
import type { ApiResult } from './record-api.service';

/** One save at a time, with what the server says to it. */
export class Saving {
  private readonly toasts = inject(TavToastService);
  readonly isRunning = signal(false);

  /** The answer if the server took it, and nothing if it refused or could not be reached. */
  async run(request: Observable<ApiResult>): Promise<ApiResult | undefined> {
    this.isRunning.set(true);
    try {
      const answer = await firstValueFrom(request);
      const isAccepted = answer?.status === true;
      this.toasts.show(answer?.message ?? '', isAccepted ? 'success' : 'danger');
      return isAccepted ? answer : undefined;
    } catch {
      // The service has told the user.
      return undefined;
    } finally {
      this.isRunning.set(false);
    }
  }
}
