import type { CurrencyFormat } from '../core/formats/numbers';
import type { Flag, Id } from '../core/values';
import type { Customer } from '../customers/customer';
import type { Attachment } from '../records/attachments/attach-file-api.service';
import type { StoredDocument } from '../sales/document-lines';

export const STATUS_UNPAID = 1;
export const STATUS_PAID = 2;
export const STATUS_PARTIALLY = 3;
export const STATUS_OVERDUE = 4;
export const STATUS_CANCELLED = 5;
export const STATUS_DRAFT = 6;

/** An invoice, as the server sends it: whole in lists, too. */
export interface Invoice extends CurrencyFormat, StoredDocument {
  id: Id;
  number: string;
  prefix?: string;
  invoice_number: string;
  status: Id;
  sent?: Flag;
  date: string;
  duedate?: string | null;
  get_total_days_overdue?: number | string;
  clientid: Id;
  client?: Customer;
  company?: string;
  billing_street?: string;
  billing_city?: string;
  billing_state?: string;
  billing_zip?: string;
  billing_country?: Id;
  include_shipping?: Flag;
  show_shipping_on_invoice?: Flag;
  shipping_street?: string;
  shipping_city?: string;
  shipping_state?: string;
  shipping_zip?: string;
  shipping_country?: Id;
  bill_to?: string;
  ship_to?: string;
  currency?: Id;
  taxes?: { taxname: string; taxrate: string; total_tax: string }[];
  total_tax?: string;
  total_left_to_pay?: string;
  credits_applied?: string;
  applied_credits?: {
    id: Id;
    credit_id: Id;
    credit_note_number: string;
    date: string;
    amount: string;
  }[];
  /** Ids, joined by commas in one answer and as a list in the next. */
  allowed_payment_modes?: string | Id[];
  sale_agent?: Id;
  project_id?: Id | null;
  project_data?: { id: Id; name: string } | null;
  project_name?: string;
  tags?: string;
  customfields?: { label: string; value: string }[];
  clientnote?: string;
  terms?: string;
  adminnote?: string;
  cancel_overdue_reminders?: Flag;
  show_quantity_as?: string;
  recurring?: string;
  repeat_every_custom?: string;
  repeat_type_custom?: string;
  cycles?: Id;
  recurring_invoice?: { cycles: Id; total_cycles: Id };
  is_recurring_from?: Id | null;
  show_recurring_invoice_info?: Flag;
  invoice_recurring_invoices?: Invoice[];
  hash?: string;
  attachments?: Attachment[];
  email_data?: { template: { message: string }; template_name: string };
  deleteable?: Flag;
}

/** The payment modes in which the customer may pay. */
export const allowedModes = ({ allowed_payment_modes: modes }: Invoice): Id[] =>
  typeof modes === 'string' ? modes.split(',').filter(Boolean) : (modes ?? []);
