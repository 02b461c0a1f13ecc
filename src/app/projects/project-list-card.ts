/*
 * Draws one project as a row of the list, with its dates, name, customer, cost, status and
 * members. The actions of the swipe row come from a RecordRow, made from the project kind and the
 * card itself, so the card's record and list are what it has to work with.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { CurrencyPipe, DateTimePipe } from '../core/formats/pipes';
import { TextPipe } from '../core/texts';
import { DateBlock } from '../records/list/date-block';
import { Photos } from '../records/pieces/photos';
import type { RecordList } from '../records/list/record-list';
import { RecordRow } from '../records/list/record-row';
import { StatusPill } from '../records/pieces/status-pill';
import { SwipeRow } from '../records/list/swipe-row';
import { companyOf, type Project } from './project';
import { PROJECT } from './project-kind';
import { ProjectStatuses } from './project-statuses';

@Component({
  selector: 'app-project-list-card',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [CurrencyPipe, DateBlock, DateTimePipe, Photos, StatusPill, SwipeRow, TextPipe],
  template: `
    @let row = record();
    <app-swipe-row [row]="doings">
      <app-date-block [date]="row.project_created" />
      <div class="words">
        <p class="row-small">
          {{ 'starting' | text }} <bdi>{{ row.start_date | dateTimeFormat }}</bdi>
        </p>
        <h2 class="row-title">
          <bdi>#{{ row.id }} - {{ row.name }}</bdi>
        </h2>
        <p class="row-line" dir="auto">{{ companyOf(row) }}</p>
      </div>
      <div class="row-end">
        <bdi class="row-amount">{{ row.project_cost | appFormatMoney: row.currency }}</bdi>
        <app-status-pill [status]="statusOf(row.status)" />
        <app-photos [people]="row.project_members" />
      </div>
    </app-swipe-row>
  `,
})
export class ListCardComponent {
  readonly record = input.required<Project>();
  readonly list = input.required<RecordList<Project>>();

  protected readonly companyOf = companyOf;
  /**
   * Held without its class and called from the template as a member of the card, so the function
   * must not count on ProjectStatuses being its 'this'.
   */
  protected readonly statusOf = ProjectStatuses.get_status_by_id;
  /**
   * Gets the card and not the record, because the inputs are still unset when fields are filled.
   * Reading a required input that early throws, so the record may be read only later, through the
   * card.
   */
  protected readonly doings = new RecordRow(PROJECT, this);
}
