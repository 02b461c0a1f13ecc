/** A bar for each status, to merge the server's own options over: it brings the categories and the values. */
export function statusChart() {
  // Both axes copy this and add their own settings, so a change here shows on both.
  const axisLabel = { fontFamily: 'Roboto', margin: 10, color: '#828282' };
  // Built anew with each call, so no two charts share an array. An interval of 0 labels every
  // category, colorBy gives each bar the next colour of the theme, and barMinHeight keeps a tiny
  // amount visible.
  return {
    title: { show: false },
    legend: { show: false },
    tooltip: { show: true, trigger: 'axis', axisPointer: { type: 'shadow' } },
    grid: { top: '3%', left: '0', right: '0', bottom: '3%', containLabel: true },
    xAxis: {
      type: 'category',
      data: [] as string[],
      axisTick: { show: false },
      axisLine: { show: false },
      axisLabel: { ...axisLabel, interval: 0 },
    },
    yAxis: {
      type: 'value',
      min: 0,
      splitLine: { show: true, lineStyle: { type: 'dashed' } },
      axisLabel: { ...axisLabel, showMinLabel: true, hideOverlap: true },
    },
    series: [
      {
        type: 'bar',
        data: [] as number[],
        colorBy: 'data',
        itemStyle: { borderRadius: 8 },
        labelLine: { show: true },
        barWidth: 23,
        barMinHeight: 3,
      },
    ],
  };
}
