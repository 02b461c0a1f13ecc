import { Injectable } from '@angular/core';

@Injectable({ providedIn: 'root' })
export class PaymentHelper {
  /** A bar chart to merge the server's own options over: it brings the weekdays and the payments. */
  eChatOptions() {
    return {
      tooltip: { show: true, trigger: 'axis', axisPointer: { type: 'shadow' }, confine: true },
      legend: { show: true, bottom: 0 },
      grid: { top: '3%', left: '3%', right: '4%', bottom: '15%', containLabel: true },
      xAxis: {
        type: 'category',
        data: [] as string[],
        axisTick: { show: false },
        axisLine: { show: false },
        axisLabel: { margin: 10, interval: 0, rotate: 30 },
      },
      yAxis: {
        type: 'value',
        min: 0,
        splitLine: { show: true, lineStyle: { type: 'dashed' } },
        axisLabel: { margin: 10, showMinLabel: true, hideOverlap: true },
      },
    };
  }
}
