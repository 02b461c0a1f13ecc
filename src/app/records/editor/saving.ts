import { inject, signal } from '@angular/core';
import type { Observable } from 'rxjs';
import { OwnInstallation } from '../../core/own-installation';
import { answerTo } from '../api/answers';
import type { ApiResult } from '../api/record-api.service';
import { isAccepted, Requests } from '../api/requests';

const underWay = new Set<Promise<unknown>>();
/** Settles when all that is being saved has its answer, whoever has gone on since. Nobody waits for it twice. */
export function saved(): Promise<unknown> {
  const sending = [...underWay];
  underWay.clear();
  return Promise.all(sending);
}

/** One save at a time, with what the server says to it. */
export class Saving {
  private readonly requests = inject(Requests);
  private readonly installation = new OwnInstallation();
  readonly isRunning = signal(false);

  /**
   * The answer if the server took it, and nothing if it refused or could not be reached. A second tap while
   * a save runs saves nothing.
   */
  async run(request: Observable<ApiResult>): Promise<ApiResult | undefined> {
    if (this.isRunning()) return undefined;
    this.isRunning.set(true);
    const sending = answerTo(this.installation.only(request));
    underWay.add(sending);
    const answer = await sending;
    underWay.delete(sending);
    this.isRunning.set(false);
    if (answer !== undefined) this.requests.tell(answer);
    return isAccepted(answer) ? answer : undefined;
  }

  /** An editor that has saved is still in sight for a moment, in which a second tap would save again. */
  async leave(way: () => unknown): Promise<void> {
    this.isRunning.set(true);
    await way();
  }
}
