import { ChangeDetectionStrategy, Component, input, type Signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { IonIcon } from '@ionic/angular/ion-icon';
import { fromEvent, identity, map, merge, type Observable, startWith, switchMap } from 'rxjs';
import type { Refusal } from '../core/common-api.service';
import type { AppEvent } from '../core/events';
import { TextPipe } from '../core/texts';
import { Chart } from './chart/chart';
import { untilAnswered } from './answers';
import { isRefusal } from './record-api.service';
import { type SummaryTile, Tiles } from './tiles';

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
  styleUrl: './summary.css',
})
export class Summary {
  /** The line keeps its place while they are on their way, or the rows beneath it would jump. */
  readonly tiles = input.required<SummaryTile[] | undefined>();
  readonly chart = input<SummaryChart>();
}

const heard = (name: AppEvent, isNew: boolean) => fromEvent(window, name).pipe(map(() => isNew));

/**
 * The server's figures for a list: asked for when the screen opens, after a deletion, and anew for another
 * installation.
 */
export function summaryFrom<T extends object>(
  ask: () => Observable<T | Refusal>,
): Signal<T | undefined> {
  const answered = untilAnswered<T | undefined>();
  const answers = merge(
    heard('admin:account_switched', true),
    heard('admin:refresh_data', false),
  ).pipe(
    startWith(true),
    switchMap((isNew) =>
      ask().pipe(
        map((answer) => (isRefusal(answer) ? undefined : answer)),
        answered,
        isNew ? startWith(undefined) : identity,
      ),
    ),
  );
  return toSignal(answers);
}
