/*
 * Names the states of a subscription for pills, tiles and filters. The filter chips are built from
 * the table, so a status added there can be filtered by as well.
 */
import type { Filters } from '../records/list/filters';
import { StatusTable } from '../records/pieces/statuses';

/**
 * Stands apart from the list because it serves twice: as the table's second argument and as the
 * first filter chip.
 */
const NOT_SUBSCRIBED = { id: 'not_subscribed', name: 'subscription_not_subscribed' } as const;

/** The words of the payment provider. Until the customer has subscribed, there is none. */
export const SubscriptionStatuses = new StatusTable(
  [
    { id: 'active', name: 'subscription_active' },
    { id: 'future', name: 'subscription_future' },
    { id: 'past_due', name: 'subscription_past_due' },
    { id: 'unpaid', name: 'subscription_unpaid' },
    { id: 'incomplete', name: 'subscription_incomplete' },
    { id: 'canceled', name: 'subscription_canceled' },
    { id: 'incomplete_expired', name: 'subscription_incomplete_expired' },
  ],
  NOT_SUBSCRIBED,
);

export const SUBSCRIPTION_FILTERS: Filters = {
  fields: [
    {
      name: 'status',
      label: 'status',
      chips: [NOT_SUBSCRIBED, ...SubscriptionStatuses.get_statuses()],
      none: [],
    },
  ],
};
