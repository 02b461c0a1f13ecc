/*
 * Keeps the ids, labels and colours of the estimate statuses in one table for the cards, filters
 * and pages. The ids also go to the server when an estimate is marked, so they can't be renumbered
 * here alone.
 */
import { DANGER, GREY, INFO, StatusTable, SUCCESS, WARNING } from '../records/pieces/statuses';

export const STATUS_DRAFT = 1;
export const STATUS_SENT = 2;
export const STATUS_DECLINED = 3;
export const STATUS_ACCEPTED = 4;
export const STATUS_EXPIRED = 5;

/** The server also says "not_sent". */
export const EstimateStatuses = new StatusTable(
  [
    { id: STATUS_DRAFT, name: 'estimate_status_draft', color: GREY },
    { id: STATUS_SENT, name: 'estimate_status_sent', color: INFO },
    { id: STATUS_EXPIRED, name: 'estimate_status_expired', color: WARNING },
    { id: STATUS_DECLINED, name: 'estimate_status_declined', color: DANGER },
    { id: STATUS_ACCEPTED, name: 'estimate_status_accepted', color: SUCCESS },
  ],
  { id: 'not_sent', name: 'not_sent_indicator', color: GREY },
);
