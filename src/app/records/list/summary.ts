import { ChangeDetectionStrategy, Component, computed, input, type Signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { IonIcon } from '@ionic/angular/ion-icon';
import { from, fromEvent, map, merge, type Observable, startWith, switchMap } from 'rxjs';
import type { Refusal } from '../../core/common-api.service';
import type { AppEvent } from '../../core/events';
import { painted } from '../../core/first-screen';
import { TextPipe } from '../../core/texts';
import { Chart } from '../chart/chart';
import { untilAnswered } from '../api/answers';
import { isRefusal } from '../api/record-api.service';
import { type SummaryTile, Tiles } from '../pieces/tiles';

/** The app's options for a chart, and the server's part with the values. */
export interface SummaryChart {
  options: object;
  merge: object;
}

/**
 * What stands over a list, closed until somebody wants to see it: its figures in a row of tiles, and a
 * chart for some.
 */
@Component({
  selector: 'app-summary',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [Chart, IonIcon, TextPipe, Tiles],
  template: `
    <details [inert]="!tiles()?.length">
      <summary>
        {{ 'summary' | text }}
        <ion-icon name="down" aria-hidden="true" />
      </summary>
      <app-tiles [tiles]="tiles() ?? []" />
      @if (chart(); as chart) {
        <div class="card chart">
          @defer (on viewport) {
            <app-chart [options]="chart.options" [merge]="chart.merge" />
          } @placeholder {
            <div></div>
          }
        </div>
      }
    </details>
  `,
  host: { '[hidden]': 'tiles()?.length === 0' },
  styleUrl: './summary.css',
})
export class Summary {
  /**
   * The line keeps its place while they are on their way, or the rows beneath it would jump. It goes when there
   * are none.
   */
  readonly tiles = input.required<SummaryTile[] | undefined>();
  readonly chart = input<SummaryChart>();
}

export interface ListSummary<T> {
  figures: Signal<T | undefined>;
  /** Nothing while the figures are on their way, and no tiles when there are none to be had. */
  tiles: Signal<SummaryTile[] | undefined>;
}

const heard = (name: AppEvent, isNew: boolean) => fromEvent(window, name).pipe(map(() => isNew));

/**
 * The server's figures for a list: asked for when the screen opens, after a deletion, and anew for another
 * installation.
 */
export function summaryFrom<T extends object>(
  ask: () => Observable<T | Refusal>,
  tilesOf: (figures: T) => SummaryTile[],
): ListSummary<T> {
  const stays = untilAnswered<T | null>();
  const isNone = untilAnswered<T | null>(null);
  const answers = merge(
    // The rows come first.
    from(painted()).pipe(map(() => true)),
    heard('admin:account_switched', true),
    heard('admin:refresh_data', false),
  ).pipe(
    switchMap((isNew) => {
      const answer = ask().pipe(map((found) => (isRefusal(found) ? null : found)));
      return isNew ? answer.pipe(isNone, startWith(undefined)) : answer.pipe(stays);
    }),
  );
  const answer = toSignal(answers);
  return {
    figures: computed(() => answer() ?? undefined),
    tiles: computed(() => {
      const figures = answer();
      return figures === null ? [] : figures && tilesOf(figures);
    }),
  };
}
