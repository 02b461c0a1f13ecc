import { type Signal, signal } from '@angular/core';
import type { Observable } from 'rxjs';
import { onAppEvent } from '../core/events';

/**
 * A short list that many screens need: read once, and shared. It belongs to one installation, so it is
 * emptied when the user switches or signs out.
 */
export class Lookup<T> {
  private readonly held = signal<readonly T[]>([]);
  private isFetching = false;
  private turn = 0;

  constructor(private readonly fetch: () => Observable<T[] | object | null>) {
    onAppEvent('admin:account_switched', () => this.empty());
    onAppEvent('admin:logged_out', () => this.empty());
  }

  /** The list, empty until it has arrived. Whoever asks while it is empty has it fetched. */
  use(): Signal<readonly T[]> {
    if (!this.held().length && !this.isFetching) this.fill();
    return this.held.asReadonly();
  }

  private fill(): void {
    const turn = this.turn;
    this.isFetching = true;
    this.fetch().subscribe({
      next: (answer) => {
        if (turn !== this.turn) return;
        this.isFetching = false;
        if (Array.isArray(answer)) this.held.set(answer as T[]);
      },
      // The next screen asks again.
      error: () => {
        if (turn === this.turn) this.isFetching = false;
      },
    });
  }

  private empty(): void {
    this.turn++;
    this.isFetching = false;
    this.held.set([]);
  }
}
