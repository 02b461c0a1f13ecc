/*
 * Shows a record's activity log and reads it again when the opened record's signal changes or
 * something has been saved. Both ways end in `load`, which asks through the `read` input, tells
 * `overdue` what came of it and puts the entries that arrived into `activities`. The template goes
 * by that state: the entries if there are some, the empty notice once a reading has succeeded, and
 * the skeleton until then.
 */
import {
  ChangeDetectionStrategy,
  Component,
  effect,
  input,
  type Signal,
  signal,
  untracked,
} from '@angular/core';
import type { Observable } from 'rxjs';
import { answerTo, Overdue } from '../api/answers';
import { EmptyComponent } from '../pieces/empty.component';
import { SkeletonComponent } from '../pieces/skeleton.component';
import { type ActivityEntry, ActivityListCard, type ShowEntry } from './activity-list-card';

/** The log of a record. Whatever changes that leaves its trace here, so they are read together. */
@Component({
  selector: 'app-activity-tab',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [ActivityListCard, EmptyComponent, SkeletonComponent],
  template: `
    @if (activities().length) {
      <app-activity-list-card [(activities)]="activities" [isType]="isType()" [show]="show()" />
    } @else if (isRead()) {
      <app-empty />
    } @else {
      <app-skeleton [isAvatar]="true" [isLost]="overdue.isLost()" />
    }
  `,
  styles: `
    /* The record around it has its own edges. */
    app-skeleton {
      padding-inline: 0;
    }
  `,
})
export class ActivityTab {
  readonly opened = input.required<{ record: Signal<object | undefined> }>();
  readonly read = input.required<() => Observable<ActivityEntry[]>>();
  readonly isType = input<'invoice' | 'estimate'>();
  readonly show = input<ShowEntry>();
  protected readonly activities = signal<ActivityEntry[]>([]);
  protected readonly isRead = signal(false);
  protected readonly overdue = new Overdue(() => this.load(), true);
  /** Rises with every reading: what an older one brings later lacks the latest. */
  private turn = 0;

  constructor() {
    effect(() => {
      // Called for its tracking alone: another `opened`, or a new value of its record, runs the
      // effect again.
      this.opened().record();
      this.overdue.isLost.set(false);
      // `load` reads the `read` input before its first await. Tracked, a parent that passes a new
      // function would start another reading.
      untracked(() => void this.load());
    });
  }

  /** The log again, with what was just written into it. */
  showSaved(): Promise<void> {
    this.overdue.awaitSaved();
    return this.load();
  }

  private async load(): Promise<void> {
    const turn = ++this.turn;
    const activities = await answerTo(this.read()());
    // Stands before `note`, so that the failure of an older reading can't mark the latest as lost.
    if (turn !== this.turn) return;
    void this.overdue.note(activities);
    // After a failure, the entries of an earlier reading stay on the screen.
    if (!activities) return;
    this.activities.set(activities);
    this.isRead.set(true);
  }
}
