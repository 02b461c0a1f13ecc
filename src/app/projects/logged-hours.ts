/*
 * Reads the hours logged on a project for one range of time and draws them as a chart, with a
 * button for each range. LoggedHours holds the range and the data, and the card only shows them. A
 * button calls read, which sets the range at once and the data when the answer is in. The chart
 * takes fixed options and merges that data over them.
 */
import {
  ChangeDetectionStrategy,
  Component,
  inject,
  input,
  signal,
  type Signal,
} from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { type TextKey, TextPipe } from '../core/texts';
import type { Id } from '../core/values';
import { answerTo, Overdue } from '../records/api/answers';
import { Chart } from '../records/chart/chart';
import { eChatOptions } from './hours';
import { type ChartRange, ProjectApiService } from './project-api.service';

interface ChartData {
  series?: object[] | null;
}

/** The hours that people have logged on a project in one of some weeks or months. */
export class LoggedHours {
  private readonly api = inject(ProjectApiService);
  readonly range = signal<ChartRange>('this_week');
  readonly data = signal<object | undefined>(undefined);
  /**
   * Called without a range, read takes the one that is chosen at that moment, not the one of an
   * earlier request.
   */
  private readonly overdue = new Overdue(() => this.read(), true);

  constructor(private readonly id: Signal<Id>) {}

  async read(range = this.range()): Promise<void> {
    // Set before the request, so the pressed button changes at once while the former chart stays
    // until new data arrives. The check after the wait depends on this: if last_month is chosen
    // while this_week is on its way, the answer for this_week is dropped.
    this.range.set(range);
    const answer = await answerTo<ChartData>(this.api.getChartData(this.id(), range));
    // Another range may have been chosen since.
    if (range !== this.range()) return;
    void this.overdue.note(answer);
    // Without an answer the former data stays as it is.
    if (answer) this.data.set(inThemeColour(answer));
  }
}

/**
 * Only the first series, index 0, takes the theme's colour and loses its emphasis; the others pass
 * unchanged. A series that is null or missing becomes an empty list.
 */
const inThemeColour = ({ series, ...rest }: ChartData) => ({
  ...rest,
  series: (series ?? []).map((each, index) =>
    index
      ? each
      : { ...each, itemStyle: { color: 'var(--c-primary)' }, emphasis: { disabled: true } },
  ),
});

const RANGES: ChartRange[] = ['this_week', 'last_week', 'this_month', 'last_month'];

/**
 * The empty div in the placeholder is needed: the viewport trigger watches it, and the chart is
 * loaded once it scrolls into view.
 */
@Component({
  selector: 'app-logged-hours',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [Chart, IonButton, TextPipe],
  host: { class: 'card' },
  template: `
    <h2 class="heading">{{ 'project_timeSheet_stats' | text }}</h2>
    <div class="pills">
      @for (range of ranges; track range) {
        @let isShown = range === hours().range();
        <ion-button
          [color]="isShown ? 'default' : 'medium'"
          [fill]="isShown ? 'solid' : 'outline'"
          [attr.aria-pressed]="isShown"
          (click)="hours().read(range)"
        >
          {{ range | text }}
        </ion-button>
      }
    </div>
    <div class="chart">
      @if (hours().data(); as data) {
        @defer (on viewport) {
          <app-chart [options]="options" [merge]="data" />
        } @placeholder {
          <div></div>
        }
      }
    </div>
  `,
  styles: `
    :host {
      display: block;
      padding: var(--gap-4) 0;
    }
    h2 {
      padding: 0 var(--gap-4) 4px;
    }
    .chart,
    app-chart {
      height: 250px;
    }
    .chart {
      padding: var(--gap-2) var(--gap-4) 0;
    }
  `,
})
export class LoggedHoursCard {
  readonly hours = input.required<LoggedHours>();
  /**
   * Each range is also the key of its button's text. The type demands both, so a new range needs a
   * text of the same name.
   */
  protected readonly ranges: (ChartRange & TextKey)[] = RANGES;
  protected readonly options = eChatOptions();
}
