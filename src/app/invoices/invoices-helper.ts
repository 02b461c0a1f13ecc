import { Injectable } from '@angular/core';
import type { TextKey } from '../core/texts';
import { INVOICE_STATUSES } from '../records/statuses';
import {
  STATUS_CANCELLED,
  STATUS_DRAFT,
  STATUS_OVERDUE,
  STATUS_PAID,
  STATUS_PARTIALLY,
  STATUS_UNPAID,
} from './invoice';

/** The named colour of a status: the ground of its label in lists, the word itself on the record. */
const LABELS: Record<number, string> = {
  [STATUS_UNPAID]: 'invoice_danger',
  [STATUS_PAID]: 'invoice_success',
  [STATUS_PARTIALLY]: 'invoice_warning',
  [STATUS_OVERDUE]: 'invoice_warning',
  [STATUS_CANCELLED]: 'invoice_default',
  [STATUS_DRAFT]: 'invoice_default',
};

@Injectable({ providedIn: 'root' })
export class InvoicesHelper {
  get_statuses = () => INVOICE_STATUSES.map(({ id }) => id);
  get_statuses_list = () => [...INVOICE_STATUSES];

  /** What is no status of an invoice reads as a draft. */
  format_invoice_status(status: unknown): TextKey {
    const known = INVOICE_STATUSES.find(({ id }) => id === Number(status));
    return known?.name ?? 'invoice_status_draft';
  }

  get_invoice_status_label(status: unknown): string {
    const label = status === 'not_sent' ? 'invoice_default' : LABELS[Number(status)];
    return `list_status ${label ?? ''}`.trim();
  }

  /** A bar chart to merge the server's own options over: it brings the categories and the values. */
  eChatOptions() {
    const axisLabel = { fontFamily: 'Roboto', margin: 10, color: '#828282' };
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
}
