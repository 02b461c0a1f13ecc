/*
 * Names and colours the three statuses of a credit note; a lookup that finds none of them ends at
 * the grey entry with id 0.
 */
import { GREY, StatusTable } from '../records/pieces/statuses';

export const STATUS_OPEN = 1;
export const STATUS_CLOSED = 2;
export const STATUS_VOID = 3;

export const CreditNoteStatuses = new StatusTable(
  [
    { id: STATUS_OPEN, name: 'credit_note_status_open', color: '#03a9f4' },
    { id: STATUS_CLOSED, name: 'credit_note_status_closed', color: '#84c529' },
    { id: STATUS_VOID, name: 'credit_note_status_void', color: '#777' },
  ],
  { id: 0, name: '[Status Not Found]', color: GREY },
);
