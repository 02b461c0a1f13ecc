import { NgTemplateOutlet } from '@angular/common';
import {
  afterRenderEffect,
  ChangeDetectionStrategy,
  Component,
  computed,
  contentChild,
  Directive,
  inject,
  input,
  linkedSignal,
  signal,
  TemplateRef,
  viewChild,
} from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonInfiniteScroll } from '@ionic/angular/ion-infinite-scroll';
import { IonInfiniteScrollContent } from '@ionic/angular/ion-infinite-scroll-content';
import { IonRefresher } from '@ionic/angular/ion-refresher';
import { IonRefresherContent } from '@ionic/angular/ion-refresher-content';
import { painted } from '../../core/first-screen';
import { EmptyComponent } from '../pieces/empty.component';
import type { RecordList } from './record-list';
import { SkeletonComponent } from '../pieces/skeleton.component';
import { TavLoaderComponent } from '../pieces/tav-loader.component';

/** Marks the row of a list, and tells the compiler what a row is. */
@Directive({ selector: 'ng-template[appRowOf]' })
export class RowOf<T extends object> {
  readonly appRowOf = input.required<RecordList<T>>();
  readonly template = inject<TemplateRef<{ $implicit: T }>>(TemplateRef);

  static ngTemplateContextGuard<T extends object>(
    _: RowOf<T>,
    _context: unknown,
  ): _context is { $implicit: T } {
    return true;
  }
}

const STRETCH = 20;
const SCREENFUL = 8;

interface Gesture {
  target: { complete(): void } | null;
}

/**
 * Some neighbouring rows of a long list. Only those that change are gone through when a page joins the
 * list, and what is out of sight is neither laid out nor painted.
 */
@Component({
  selector: 'app-stretch',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [NgTemplateOutlet],
  template: `
    @for (row of rows(); track list().idOf(row)) {
      <ng-container *ngTemplateOutlet="template(); context: { $implicit: row }" />
    }
  `,
  styles: `
    :host {
      content-visibility: auto;
      contain-intrinsic-size: auto 1840px;
    }
  `,
})
class Stretch<T extends object> {
  readonly rows = input.required<readonly T[]>();
  readonly list = input.required<RecordList<T>>();
  readonly template = input.required<TemplateRef<{ $implicit: T }>>();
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
    SkeletonComponent,
    Stretch,
    TavLoaderComponent,
  ],
  template: `
    <ion-content>
      <ion-refresher slot="fixed" (ionRefresh)="doRefresh($event)">
        <ion-refresher-content />
      </ion-refresher>
      <div class="rows">
        @if (list().isAwaited()) {
          <app-skeleton [isAvatar]="isAvatar()" [isLost]="list().isLost()" />
        } @else {
          @for (rows of stretches(); track $index) {
            <app-stretch [rows]="rows" [list]="list()" [template]="template()" />
          } @empty {
            <app-empty />
          }
        }
      </div>
      <ion-infinite-scroll
        threshold="100px"
        [disabled]="list().isLoading() || list().isComplete() || isEndRead()"
        (ionInfinite)="loadMore($event)"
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
  readonly isAvatar = input(false);
  /** What pulling down reads anew, where that isn't the list. */
  readonly source = input<() => Promise<unknown>>();
  /** What the end of the list reads anew, where no further page follows. It does so once. */
  readonly end = input<() => Promise<boolean>>();
  protected readonly isEndRead = signal(false);

  /** The first frame shows what fits the screen, the next one the rest. */
  private readonly isUnderWay = signal(false);

  /** Those that stay the same keep their identity. */
  protected readonly stretches = linkedSignal<readonly T[], T[][]>({
    source: () => (this.isUnderWay() ? this.list().rows() : this.list().rows().slice(0, SCREENFUL)),
    computation: (rows, previous) =>
      Array.from({ length: Math.ceil(rows.length / STRETCH) }, (_, index) => {
        const stretch = rows.slice(index * STRETCH, (index + 1) * STRETCH);
        const before = previous?.value[index];
        const isSame =
          before?.length === stretch.length && stretch.every((row, i) => row === before[i]);
        return isSame ? before : stretch;
      }),
  });

  /** The row that a screen around the list has been given; otherwise it stands within the list's own tags. */
  readonly row = input<RowOf<T>>();
  private readonly ownRow = contentChild<RowOf<T>>(RowOf);
  protected readonly template = computed(() => (this.row() ?? this.ownRow()!).template);

  private readonly content = viewChild.required(IonContent);

  constructor() {
    afterRenderEffect(() => {
      if (this.list().rows().length) void painted().then(() => this.isUnderWay.set(true));
    });
    let known: number | undefined;
    afterRenderEffect(() => {
      const beginnings = this.list().beginnings();
      // Whoever was far down would be held at the end of the other rows, too.
      if (known !== undefined && known !== beginnings) void this.content().scrollToTop();
      known = beginnings;
    });
    afterRenderEffect(() => {
      const list = this.list();
      const hasMore = list.isFull() && !list.isLoading() && !list.isComplete();
      // Rows that join the list or leave it change how far it reaches.
      if (list.rows() && hasMore && this.isUnderWay()) void this.fill();
    });
  }

  /**
   * Nobody can scroll on who is at the end already, be it that the rows don't reach the screen's foot, or that they
   * became fewer: the next page comes by itself.
   */
  private async fill(): Promise<void> {
    // Rows have their height once they were painted.
    await painted();
    const { scrollTop, scrollHeight, clientHeight } = await this.content().getScrollElement();
    const isAtEnd = scrollTop + clientHeight >= scrollHeight - 1;
    if (clientHeight && isAtEnd) await this.list().more();
  }

  protected async doRefresh({ target }: Gesture): Promise<void> {
    const source = this.source();
    await (source ? source() : this.list().reload());
    target?.complete();
  }

  protected async loadMore({ target }: Gesture): Promise<void> {
    const end = this.end();
    if (end) this.isEndRead.set(await end());
    else await this.list().more();
    target?.complete();
  }
}
