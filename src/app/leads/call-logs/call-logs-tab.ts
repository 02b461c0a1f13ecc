/*
 * Ties a list of calls to one lead and leaves showing it to CallLogs.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { callLogs, CallLogs } from './call-logs';

/** The calls with one lead, read whenever somebody opens their tab. */
@Component({
  selector: 'app-call-logs-tab',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [CallLogs],
  template: '<app-call-logs [list]="list" />',
  styles: `
    :host {
      display: contents;
    }
  `,
})
export class CallLogsTabComponent {
  readonly leadId = input.required<string>();
  /**
   * The lead is passed as a function because leadId has no value yet while this field is set up;
   * by ngOnInit it has.
   */
  protected readonly list = callLogs(() => ({ rel_type: 'lead', rel_id: this.leadId() }));

  ngOnInit(): void {
    void this.list.reload();
  }
}
