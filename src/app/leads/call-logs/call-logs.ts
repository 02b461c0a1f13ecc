import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { CustomApiService } from '../../records/add-ons/custom-api.service';
import { Overlays } from '../../records/overlays';
import { RecordList } from '../../records/list/record-list';
import { RecordListComponent, RowOf } from '../../records/list/record-list.component';
import type { CallLog } from './call-log';
import { CallLogItemComponent } from './call-log-item';

const SOURCE = ['ai_lead_manager', 'call_logs'] as const;
const STOPS = { stops: [0, 0.5, 0.8, 1], at: 1 };

/** The assistant's calls, all of them or those with one lead. The server sends them in its own order. */
export function callLogs(within?: () => object): RecordList<CallLog> {
  const api = inject(CustomApiService);
  return new RecordList<CallLog>({
    api: {
      search: (query) => api.get(...SOURCE, query),
      storedPage: () => api.stored(...SOURCE),
    },
    key: 'id',
    filters: { status: '', sale_agent: '' },
    within,
    isTab: !!within,
  });
}

/** Calls in their list. A tap on one tells all about it. */
@Component({
  selector: 'app-call-logs',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [CallLogItemComponent, RecordListComponent, RowOf],
  template: `
    <app-record-list [list]="list()" [source]="readAnew">
      <app-call-log-item *appRowOf="list(); let call" [callLog]="call" (chosen)="view($event)" />
    </app-record-list>
  `,
  styles: `
    :host {
      display: contents;
    }
  `,
})
export class CallLogs {
  private readonly overlays = inject(Overlays);
  readonly list = input.required<RecordList<CallLog>>();
  /** Calls stay until newer ones have come, in a lead's tab as well. */
  protected readonly readAnew = () => this.list().reload(true);

  protected view(callDetails: CallLog): void {
    const screen = () => import('./call-logs-view.sheet').then((m) => m.CallLogsViewComponent);
    void this.overlays.sheet(screen, { callDetails }, STOPS);
  }
}
