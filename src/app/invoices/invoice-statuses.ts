/*
 * Gives each status number of an invoice a text key and a colour, in one table that the rows of a
 * list look statuses up in.
 */
import { DANGER, GREY, StatusTable, SUCCESS, WARNING } from '../records/pieces/statuses';

export const STATUS_UNPAID = 1;
export const STATUS_PAID = 2;
export const STATUS_PARTIALLY = 3;
export const STATUS_OVERDUE = 4;
export const STATUS_CANCELLED = 5;
export const STATUS_DRAFT = 6;

/**
 * Stands apart because the table takes it twice, as an entry and as the fallback for unknown
 * statuses.
 */
const DRAFT = { id: STATUS_DRAFT, name: 'invoice_status_draft', color: GREY } as const;

/** What is no status of an invoice reads as a draft. */
export const InvoiceStatuses = new StatusTable(
  [
    { id: STATUS_UNPAID, name: 'invoice_status_unpaid', color: DANGER },
    { id: STATUS_PAID, name: 'invoice_status_paid', color: SUCCESS },
    { id: STATUS_PARTIALLY, name: 'invoice_status_not_paid_completely', color: WARNING },
    { id: STATUS_OVERDUE, name: 'invoice_status_overdue', color: WARNING },
    { id: STATUS_CANCELLED, name: 'invoice_status_cancelled', color: GREY },
    DRAFT,
  ],
  DRAFT,
);
