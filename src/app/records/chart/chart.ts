import {
  afterNextRender,
  afterRenderEffect,
  ChangeDetectionStrategy,
  Component,
  computed,
  DestroyRef,
  ElementRef,
  inject,
  input,
  signal,
  viewChild,
} from '@angular/core';
import type { EChartsType } from 'echarts/core';
import { formatNumber } from '../../core/formats/numbers';
import { type SalesSettings, SettingsHelper } from '../../core/settings-helper';
import { TextPipe } from '../../core/texts';
import { valueAxisFor } from './value-axis';

type Value = number | string | null | { value: number | string | null };

/** What the library makes of the options that it was given. */
interface Drawn {
  xAxis?: { data?: string[]; axisLabel?: { rotate?: number } }[];
  series?: { name?: string; data?: Value[] }[];
}

/** Not every phone has the font that the options name, and without another its labels would get serifs. */
const FONT = { fontFamily: 'Roboto, system-ui, sans-serif' };
const brokenAtBlanks = { formatter: (name: string) => name.replaceAll(' ', '\n') };

const amountOf = (value: Value | undefined): number =>
  Number(typeof value === 'object' ? value?.value : value) || 0;

/** A bar chart, as high as its user makes it. What draws it is loaded when the first one is shown. */
@Component({
  selector: 'app-chart',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [TextPipe],
  template: `
    <div #canvas dir="ltr" role="img" [attr.aria-label]="spoken()"></div>
    @if (isEmpty()) {
      <p class="small">{{ 'no_data_yet' | text }}</p>
    }
  `,
  styles: `
    :host {
      position: relative;
      display: block;
    }
    div {
      height: 100%;
    }
    p {
      position: absolute;
      inset: 50% 0 auto;
      margin: 0;
      color: var(--muted);
      text-align: center;
    }
  `,
})
export class Chart {
  private readonly canvas = viewChild.required<ElementRef<HTMLElement>>('canvas');

  readonly options = input.required<object>();
  /** What the server lays over the options: at least the categories and the values. */
  readonly merge = input<object>({});
  /** Chooses the bars' colours; lines and labels follow the look by themselves. */
  readonly isDark = input(false);

  private readonly settings = inject(SettingsHelper);
  /** How the CRM writes numbers. The same once more doesn't draw the bars anew. */
  private readonly sales = computed(() => this.settings.formats()?.sales, {
    equal: (before, now) => JSON.stringify(before) === JSON.stringify(now),
  });
  private readonly echarts = signal<typeof import('./echarts') | undefined>(undefined);
  private readonly chart = signal<EChartsType | undefined>(undefined);
  private readonly drawn = signal<Drawn | undefined>(undefined);

  protected readonly isEmpty = computed(() => {
    const drawn = this.drawn();
    return !!drawn && !drawn.series?.some(({ data }) => data?.length);
  });
  protected readonly spoken = computed(() => {
    const { xAxis, series = [] } = this.drawn() ?? {};
    const names = xAxis?.[0]?.data ?? [];
    return series
      .map(({ name, data = [] }) => {
        const values = names.map((each, index) => `${each} ${amountOf(data[index])}`).join(', ');
        return name ? `${name}: ${values}` : values;
      })
      .join('; ');
  });

  constructor() {
    void import('./echarts').then((echarts) => this.echarts.set(echarts));
    afterRenderEffect((onCleanup) => {
      const theme = this.isDark() ? 'macarons' : 'light';
      const chart = this.echarts()?.init(this.canvas().nativeElement, theme);
      this.chart.set(chart);
      onCleanup(() => chart?.dispose());
    });
    afterRenderEffect(() => this.draw(this.chart(), this.sales(), this.options(), this.merge()));

    const resized = new ResizeObserver(() => this.chart()?.resize());
    afterNextRender(() => resized.observe(this.canvas().nativeElement));
    inject(DestroyRef).onDestroy(() => resized.disconnect());
  }

  private draw(
    chart: EChartsType | undefined,
    sales: SalesSettings | undefined,
    ...parts: object[]
  ): void {
    if (!chart) return;
    // All parts before the first drawing, or the bars would jump from one scale to the next.
    const lazily = { lazyUpdate: true };
    const write = (value: unknown) => formatNumber(value, { ...sales, remove_decimals_on_zero: 1 });
    const numbers = {
      tooltip: { valueFormatter: write },
      yAxis: { axisLabel: { formatter: write } },
    };
    chart.setOption(numbers, { notMerge: true, ...lazily });
    for (const part of parts) chart.setOption({ ...part }, lazily);
    const drawn = chart.getOption() as Drawn;
    const amounts = drawn.series?.flatMap(({ data = [] }) => data.map(amountOf)) ?? [];
    const isTurned = !!drawn.xAxis?.[0]?.axisLabel?.rotate;
    const xAxis = { axisLabel: { ...FONT, ...(!isTurned && brokenAtBlanks) } };
    chart.setOption({ textStyle: FONT, xAxis, yAxis: { axisLabel: FONT } }, lazily);
    chart.setOption({ yAxis: valueAxisFor(amounts) }, lazily);
    this.drawn.set(drawn);
  }
}
