import { ChangeDetectionStrategy, Component } from '@angular/core';
import { ListHeader } from '../../records/list/list-header';
import { callLogs, CallLogs } from './call-logs';

/** The calls with all leads. The CRM's menu leads here while its assistant is at work. */
@Component({
  selector: 'app-call-logs-list',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [CallLogs, ListHeader],
  template: `
    <app-list-header title="AI Call logs" [list]="list" />
    <app-call-logs [list]="list" />
  `,
})
export class CallLogsListComponent {
  protected readonly list = callLogs();

  ngOnInit(): void {
    void this.list.open();
  }
}
