/*
 * Lists subscriptions as cards under a row of tiles that count them by status. One `RecordList` is
 * shared by the screen frame, the row directive and the cards, so all three work on the same
 * state. The counts come from `CommonApiService`, apart from the list.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { CommonApiService } from '../core/common-api.service';
import { Texts } from '../core/texts';
import { ListScreen } from '../records/list/list-screen';
import { RecordList } from '../records/list/record-list';
import { RowOf } from '../records/list/record-list.component';
import { Summary, summaryFrom } from '../records/list/summary';
import { statusTiles } from '../records/pieces/tiles';
import { SubscriptionApiService } from './subscription-api.service';
import { SUBSCRIPTION } from './subscription-kind';
import { ListCardComponent } from './subscription-list-card';
import { SUBSCRIPTION_FILTERS, SubscriptionStatuses } from './subscription-statuses';

@Component({
  selector: 'app-list',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [ListCardComponent, ListScreen, RowOf, Summary],
  template: `
    <app-list-screen title="subscriptions" add="new_subscription" [list]="list">
      <app-summary [tiles]="summary.tiles()" />
      <subscription-list-card
        *appRowOf="list; let subscription"
        [record]="subscription"
        [list]="list"
      />
    </app-list-screen>
  `,
})
export class ListPage {
  private readonly texts = inject(Texts);
  protected readonly list = new RecordList({
    api: inject(SubscriptionApiService),
    kind: SUBSCRIPTION,
    choices: SUBSCRIPTION_FILTERS,
  });
  /**
   * The status table behind these tiles also serves the pills on the cards, so a status added
   * there reaches both.
   */
  protected readonly summary = summaryFrom(
    inject(CommonApiService).subscriptions_summary,
    (counts) => statusTiles(this.texts, SubscriptionStatuses, counts),
  );
}
