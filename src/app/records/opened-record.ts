import { inject, signal } from '@angular/core';
import { Router } from '@angular/router';
import { firstValueFrom } from 'rxjs';
import { type RecordKind, SharedService } from '../core/events';
import type { Id } from '../core/values';
import type { RecordApiService } from './record-api.service';

/** What the navigation that is under way brings along: the row that was tapped. */
export const givenRecord = <T extends object>(): T | undefined =>
  inject(Router).currentNavigation()?.extras.state as T | undefined;

/**
 * The record of a record screen. One that was handed over shows at once and without a request; one that
 * is read from the server is told to every open list.
 */
export class OpenedRecord<T extends object> {
  private readonly shared = inject(SharedService);

  readonly record = signal<T | undefined>(undefined);
  readonly isLoading = signal(false);

  private id: Id = '';
  private isEntered = false;

  constructor(
    private readonly api: RecordApiService<T>,
    private readonly kind: RecordKind,
  ) {}

  async open(id: Id, given?: T): Promise<void> {
    this.id = id;
    if (given) this.record.set(given);
    else await this.load();
  }

  /** For the page to call whenever it is entered: coming back from its editor, it reads the record anew. */
  enter(): void {
    if (this.isEntered) void this.load();
    this.isEntered = true;
  }

  async load(): Promise<void> {
    this.isLoading.set(true);
    try {
      const record = await firstValueFrom(this.api.get(this.id));
      this.record.set(record);
      this.shared.dispatchEvent({ event: `admin:get_${this.kind}`, data: record });
    } catch {
      // The service has told the user; what was shown stays.
    } finally {
      this.isLoading.set(false);
    }
  }
}
