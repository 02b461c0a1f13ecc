import type { CurrencyFormat } from '../core/formats/numbers';
import { readServerDate, wallTimeOf } from '../core/formats/php-date';
import type { Flag, Id } from '../core/values';
import type { Customer } from '../customers/customer';
import type { Attachment } from '../records/attachments/attach-file-api.service';
import type { EditableDocument } from '../sales/document-form';
import { STATUS_OPEN, STATUS_SENT } from './proposal-statuses';

/** An offer to a customer or to a lead, as the server sends it. */
export interface Proposal extends CurrencyFormat, EditableDocument {
  id: Id;
  proposal_number: string;
  subject: string;
  status: Id;
  rel_type: 'customer' | 'lead';
  /** The customer's userid, or the lead's id. */
  rel_id: Id;
  client?: Customer;
  project_id?: Id | null;
  project_data?: { id: Id; name: string } | null;
  open_till?: string | null;
  /** A staffid; 0 for nobody. */
  assigned?: Id | null;
  allow_comments?: Flag;
  proposal_to: string;
  email?: string | null;
  phone?: string | null;
  address?: string | null;
  city?: string | null;
  state?: string | null;
  zip?: string | null;
  country?: Id | null;
  /** What was made of it, with its number as people read it. */
  estimate_id?: Id | null;
  formated_estimate_id?: string | null;
  invoice_id?: Id | null;
  formated_invoice_id?: string | null;
  customfields?: { label: string; value: string }[];
  attachments?: Attachment[];
  hash?: string;
}

/** Whether somebody still thinks about it, and for a day at least. Only then it makes sense to remind them. */
export function isRunning(
  { open_till, status }: Pick<Proposal, 'open_till' | 'status'>,
  now = new Date(),
): boolean {
  const end = readServerDate(open_till ?? '');
  return !!end && end > wallTimeOf(now) && [STATUS_SENT, STATUS_OPEN].includes(Number(status));
}
