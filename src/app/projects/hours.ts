import { escapeMarkup } from '../core/markup';

/** Decimal hours as a clock writes them: 2.25 is 02:15. */
export function decimalToHM(hours: number | string): string {
  const minutes = Math.round(Number(hours) * 60);
  const two = (value: number) => String(value).padStart(2, '0');
  return `${two(Math.floor(minutes / 60))}:${two(minutes % 60)}`;
}

interface Bar {
  name: string;
  /** The bar's colour as a dot, in markup. */
  marker: string;
  value: number;
}

/** Logged hours by day, to merge the server's own options over: it brings the days and the values. */
export const eChatOptions = () => ({
  legend: { bottom: 0 },
  tooltip: {
    trigger: 'axis',
    axisPointer: { type: 'shadow' },
    // Whatever this gives is drawn as markup.
    formatter: (bars: Bar[]) =>
      [
        escapeMarkup(bars[0]?.name ?? ''),
        ...bars.map(({ marker, value }) => marker + decimalToHM(value)),
      ].join('<br>'),
  },
  grid: { top: '3%', left: '3%', right: '4%', bottom: '15%', containLabel: true },
  xAxis: {
    type: 'category',
    data: [] as string[],
    axisTick: { show: false },
    axisLine: { show: false },
    axisLabel: { interval: 0, rotate: 30 },
  },
  yAxis: {
    type: 'value',
    min: 0,
    splitLine: { show: true, lineStyle: { type: 'dashed' } },
    axisLabel: { showMinLabel: true, hideOverlap: true, formatter: decimalToHM },
  },
  series: [],
});
