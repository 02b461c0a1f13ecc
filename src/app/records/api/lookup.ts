import { inject, type Signal, signal } from '@angular/core';
import { filter, merge, type Observable } from 'rxjs';
import { AuthenticationService } from '../../core/authentication.service';
import { Network } from '../../phone/network';
import { answerTo, longer, PAUSE } from './answers';

/**
 * A short list that many screens need: read once, and shared. It belongs to one sign-in: another company has
 * other entries, and another person other rights.
 */
export class Lookup<T> {
  private readonly session = inject(AuthenticationService);
  private readonly held = signal<readonly T[]>([]);
  /** The token of whoever it was read for. */
  private reader?: string;
  private isFetching = false;
  private hasFailed = false;
  private pause = PAUSE;
  private next?: ReturnType<typeof setTimeout>;

  constructor(private readonly fetch: () => Observable<T[] | object | null>) {
    const returns = inject(Network).changes.pipe(filter((isConnected) => isConnected));
    merge(returns, this.session.renewed).subscribe(() => this.askAgain());
  }

  /** The list, empty until it has arrived. Whoever asks while it is empty has it fetched. */
  use(): Signal<readonly T[]> {
    const reader = this.session.auth?.token;
    if (reader !== this.reader) {
      this.reader = reader;
      this.isFetching = false;
      this.pause = PAUSE;
      this.held.set([]);
    }
    if (!this.held().length && !this.isFetching) void this.fill(reader);
    return this.held.asReadonly();
  }

  /** The screens that lack it may still be open. */
  private askAgain(): void {
    if (this.hasFailed && this.session.isAuthenticated.value) this.use();
  }

  private async fill(reader: string | undefined): Promise<void> {
    this.isFetching = true;
    const answer = await answerTo(this.fetch());
    if (reader !== this.reader) return;
    this.isFetching = false;
    this.hasFailed = answer === undefined;
    if (Array.isArray(answer)) this.held.set(answer as T[]);
    if (!this.hasFailed) return;
    // A weak network goes without the phone's noticing.
    clearTimeout(this.next);
    this.next = setTimeout(() => this.askAgain(), this.pause);
    this.pause = longer(this.pause);
  }
}
