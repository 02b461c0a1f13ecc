import type { CurrencyFormat } from '../core/formats/numbers';
import type { Flag, Id } from '../core/values';
import type { Customer } from '../customers/customer';
import type { Attachment } from '../records/attachments/attach-file-api.service';
import type { EditableDocument } from '../sales/document-form';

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
