/*
 * Names the status ids of proposals and gives each a text key and a colour. The table has an order
 * of its own: draft, with id 6, comes first and accepted, with id 3, last.
 */
import { DANGER, GREY, INFO, StatusTable, SUCCESS } from '../records/pieces/statuses';

export const STATUS_OPEN = 1;
export const STATUS_DECLINED = 2;
export const STATUS_ACCEPTED = 3;
export const STATUS_SENT = 4;
export const STATUS_REVISED = 5;
export const STATUS_DRAFT = 6;

export const ProposalStatuses = new StatusTable([
  { id: STATUS_DRAFT, name: 'proposal_status_draft', color: GREY },
  { id: STATUS_SENT, name: 'proposal_status_sent', color: INFO },
  { id: STATUS_OPEN, name: 'proposal_status_open', color: GREY },
  { id: STATUS_REVISED, name: 'proposal_status_revised', color: INFO },
  { id: STATUS_DECLINED, name: 'proposal_status_declined', color: DANGER },
  { id: STATUS_ACCEPTED, name: 'proposal_status_accepted', color: SUCCESS },
]);
