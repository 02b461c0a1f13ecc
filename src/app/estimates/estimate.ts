import type { CurrencyFormat } from '../core/formats/numbers';
import type { Flag, Id } from '../core/values';
import type { Customer } from '../customers/customer';
import type { Attachment } from '../records/attachments/attach-file-api.service';
import type { EditableDocument } from '../sales/document-form';

/** An estimate, as the server sends it: whole in lists, too. */
export interface Estimate extends CurrencyFormat, EditableDocument {
  id: Id;
  estimate_number: string;
  status: Id;
  expirydate?: string | null;
  clientid: Id;
  client?: Customer;
  /** Only in lists. */
  company?: string | null;
  /** 0 without a project. */
  project_id?: Id | null;
  project_data?: { id: Id; name: string } | null;
  project_name?: string;
  show_shipping_on_estimate?: Flag;
  customfields?: { label: string; value: string }[];
  attachments?: Attachment[];
  /** The invoice that was made of it. */
  invoiceid?: Id | null;
  invoice_number?: string;
  hash?: string;
}

export const isInvoiced = ({ invoiceid }: Estimate): boolean => !!Number(invoiceid);
