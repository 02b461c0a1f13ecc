/*
 * Shows a record list in one of three states: placeholders while it loads, its rows, or a picture
 * when there are none. The list object holds the state and does the fetching; this component reads
 * its signals and passes gestures on to it. The look of a row comes from outside, as a template
 * marked with the directive below, which is stamped out once per row.
 */
import { NgTemplateOutlet } from '@angular/common';
import {
  ChangeDetectionStrategy,
  Component,
  contentChild,
  Directive,
  inject,
  input,
  TemplateRef,
} from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonInfiniteScroll } from '@ionic/angular/ion-infinite-scroll';
import { IonInfiniteScrollContent } from '@ionic/angular/ion-infinite-scroll-content';
import { IonRefresher } from '@ionic/angular/ion-refresher';
import { IonRefresherContent } from '@ionic/angular/ion-refresher-content';
import { EmptyComponent } from './empty.component';
import type { RecordList } from './record-list';
import { SkeletonComponent } from './skeleton.component';
import { TavLoaderComponent } from './tav-loader.component';

/** Marks the row of a list, and tells the compiler what a row is. */
@Directive({ selector: 'ng-template[appRowOf]' })
export class RowOf<T extends object> {
  /**
   * Binding the list here lets the compiler infer T; nothing in this class reads the value at run
   * time.
   */
  readonly appRowOf = input.required<RecordList<T>>();
  readonly template = inject<TemplateRef<{ $implicit: T }>>(TemplateRef);

  /**
   * Angular's template type checker looks for this static method by name. Its return type gives
   * the variable declared with let the type T.
   */
  static ngTemplateContextGuard<T extends object>(
    _: RowOf<T>,
    _context: unknown,
  ): _context is { $implicit: T } {
    return true;
  }
}

/**
 * The part that the refresher's and the infinite scroll's events have in common, so one type
 * serves both handlers.
 */
interface Gesture {
  target: { complete(): void } | null;
}

/** The scrolling part of a list screen or tab: rows, pull-to-refresh, further pages, placeholders. */
@Component({
  selector: 'app-record-list',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    EmptyComponent,
    IonContent,
    IonInfiniteScroll,
    IonInfiniteScrollContent,
    IonRefresher,
    IonRefresherContent,
    NgTemplateOutlet,
    SkeletonComponent,
    TavLoaderComponent,
  ],
  template: `
    <ion-content>
      <ion-refresher slot="fixed" (ionRefresh)="refresh($event)">
        <ion-refresher-content />
      </ion-refresher>
      <div class="rows">
        @if (list().isLoading()) {
          <app-skeleton [isAvatar]="isAvatar()" />
        } @else {
          @for (row of list().rows(); track list().idOf(row)) {
            <ng-container *ngTemplateOutlet="row$().template; context: { $implicit: row }" />
          } @empty {
            <app-empty />
          }
        }
      </div>
      <ion-infinite-scroll
        threshold="100px"
        [disabled]="list().isLoading() || list().isComplete()"
        (ionInfinite)="more($event)"
      >
        <ion-infinite-scroll-content loadingSpinner="circular" loadingText="Loading..." />
      </ion-infinite-scroll>
      <ng-content />
      <app-tav-loader [isLoading]="list().isVeiled()" />
    </ion-content>
  `,
  styles: `
    :host {
      display: contents;
    }
  `,
})
export class RecordListComponent<T extends object> {
  readonly list = input.required<RecordList<T>>();
  /**
   * Shapes the placeholders; the rows themselves don't depend on it.
   */
  readonly isAvatar = input(false);
  /** What pulling down reads anew, where that isn't the list. */
  readonly source = input<() => Promise<unknown>>();

  /**
   * Required: reading it without such a template between the tags throws an error.
   */
  protected readonly row$ = contentChild.required<RowOf<T>>(RowOf);

  protected async refresh({ target }: Gesture): Promise<void> {
    const source = this.source();
    await (source ? source() : this.list().reload());
    // The refresher keeps its spinner until it is told that the work is done, so this has to come
    // after the wait.
    target?.complete();
  }

  protected async more({ target }: Gesture): Promise<void> {
    await this.list().more();
    // Ends this round of loading, so that scrolling near the end can ask for the next page.
    target?.complete();
  }
}
