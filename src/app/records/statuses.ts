/*
 * Holds the fixed statuses of invoices, estimates, projects and proposals, each a numeric id with
 * the key of its text. An array's order is the order of display and is independent of the ids, so
 * find an entry by its `id`, not by its index.
 */
import type { TextKey } from '../core/texts';

/** What a record can be, in the order in which it is offered. */
export interface Status {
  id: number;
  name: TextKey;
}

export const INVOICE_STATUSES: Status[] = [
  { id: 1, name: 'invoice_status_unpaid' },
  { id: 2, name: 'invoice_status_paid' },
  { id: 3, name: 'invoice_status_not_paid_completely' },
  { id: 4, name: 'invoice_status_overdue' },
  { id: 5, name: 'invoice_status_cancelled' },
  { id: 6, name: 'invoice_status_draft' },
];

export const ESTIMATE_STATUSES: Status[] = [
  { id: 1, name: 'estimate_status_draft' },
  { id: 2, name: 'estimate_status_sent' },
  { id: 3, name: 'estimate_status_declined' },
  { id: 4, name: 'estimate_status_accepted' },
  { id: 5, name: 'estimate_status_expired' },
];

/**
 * Id 5 carries `project_status_4` and id 4 carries `project_status_5`, so the text key can't be
 * built from the id.
 */
export const PROJECT_STATUSES: Status[] = [
  { id: 1, name: 'project_status_1' },
  { id: 2, name: 'project_status_2' },
  { id: 3, name: 'project_status_3' },
  { id: 5, name: 'project_status_4' },
  { id: 4, name: 'project_status_5' },
];

/**
 * The ids run 6, 4, 1, 5, 2, 3 here; sorting by id would move the draft from first to last.
 */
export const PROPOSAL_STATUSES: Status[] = [
  { id: 6, name: 'proposal_status_draft' },
  { id: 4, name: 'proposal_status_sent' },
  { id: 1, name: 'proposal_status_open' },
  { id: 5, name: 'proposal_status_revised' },
  { id: 2, name: 'proposal_status_declined' },
  { id: 3, name: 'proposal_status_accepted' },
];
