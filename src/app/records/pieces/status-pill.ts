import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { TextPipe } from '../../core/texts';
import type { Status } from './statuses';

/** The status of a record, as a label at the end of its row. */
@Component({
  selector: 'app-status-pill',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [TextPipe],
  host: { class: 'list_status', '[style.background]': 'status().color' },
  template: `{{ status().name | text }}`,
})
export class StatusPill {
  readonly status = input.required<Status>();
}
