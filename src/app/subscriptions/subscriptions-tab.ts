import { inject } from '@angular/core';
import type { ListTab, TabChanges } from '../records/view/list-tab';
import { RecordList } from '../records/list/record-list';
import type { Subscription } from './subscription';
import { SubscriptionApiService } from './subscription-api.service';
import { SUBSCRIPTION } from './subscription-kind';
import { ListCardComponent } from './subscription-list-card';

/** The subscriptions of a project, as the server filters by it: `() => ({ project_id: this.id() })`. */
export const subscriptionsOf = (
  within: () => Partial<Subscription>,
  changes?: TabChanges,
): ListTab => ({
  value: 'subscriptions',
  label: 'subscriptions',
  list: new RecordList({
    api: inject(SubscriptionApiService),
    kind: SUBSCRIPTION,
    within,
    isTab: true,
  }),
  card: ListCardComponent,
  ...changes,
});
