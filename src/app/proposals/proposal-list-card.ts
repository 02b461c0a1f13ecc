/*
 * Draws one proposal as a row that can be swiped, with its date, subject, number, recipient, total
 * and status. Whoever places the card passes the record and the list it belongs to, and the
 * RecordRow made from this component feeds the swipe row. Both the proposals page and the
 * proposals tab use it.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { CurrencyPipe } from '../core/formats/pipes';
import { DateBlock } from '../records/list/date-block';
import type { RecordList } from '../records/list/record-list';
import { RecordRow } from '../records/list/record-row';
import { StatusPill } from '../records/pieces/status-pill';
import { SwipeRow } from '../records/list/swipe-row';
import type { Proposal } from './proposal';
import { PROPOSAL } from './proposal-kind';
import { ProposalStatuses } from './proposal-statuses';

@Component({
  selector: 'app-proposal-list-card',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [CurrencyPipe, DateBlock, IonIcon, StatusPill, SwipeRow],
  template: `
    @let row = record();
    <app-swipe-row [row]="doings">
      <app-date-block [date]="row.date" />
      <div class="words">
        <p class="row-small" dir="auto">{{ row.subject }}</p>
        <h2 class="row-title">
          <bdi>{{ row.proposal_number }}</bdi>
        </h2>
        <p class="row-line">
          <ion-icon name="arrow-to" aria-hidden="true" />
          <bdi>{{ row.proposal_to }}</bdi>
        </p>
      </div>
      <div class="row-end">
        <bdi class="row-amount">{{ row.total | appFormatMoney: row }}</bdi>
        <app-status-pill [status]="statusOf(row.status)" />
      </div>
    </app-swipe-row>
  `,
  styles: `
    ion-icon {
      margin-inline-end: 4px;
      vertical-align: -2px;
    }
  `,
})
export class ListCardComponent {
  readonly record = input.required<Proposal>();
  readonly list = input.required<RecordList<Proposal>>();

  /**
   * The template calls this as a method of the component, so the function has to work without the
   * table as its this.
   */
  protected readonly statusOf = ProposalStatuses.get_status_by_id;
  /**
   * Takes the component rather than its values, because required inputs throw when read while the
   * fields are still being initialised.
   */
  protected readonly doings = new RecordRow(PROPOSAL, this);
}
