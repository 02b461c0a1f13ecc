/*
 * Describes an invoice as it comes from the server and evens out its payment modes. Many fields
 * are optional or come as text or number, so readers supply defaults and convert before they
 * calculate. In allowedModes a list passes through as it is, '1,2' becomes ['1', '2'], and a
 * missing value becomes an empty list, because the empty piece left by the split is filtered out.
 */
import type { CurrencyFormat } from '../core/formats/numbers';
import type { Flag, Id } from '../core/values';
import type { AppliedCredit } from '../credit_notes/credit-note';
import type { Customer } from '../customers/customer';
import type { Attachment } from '../records/attachments/attach-file-api.service';
import type { EditableDocument } from '../sales/document-form';

/** An invoice, as the server sends it: whole in lists, too. */
export interface Invoice extends CurrencyFormat, EditableDocument {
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
  show_shipping_on_invoice?: Flag;
  bill_to?: string;
  ship_to?: string;
  taxes?: { taxname: string; taxrate: string; total_tax: string }[];
  total_tax?: string;
  /**
   * Null means that the amount isn't known, which differs from '0.00'.
   */
  total_left_to_pay?: string | null;
  credits_applied?: string;
  applied_credits?: AppliedCredit[];
  /** Ids, joined by commas in one answer and as a list in the next. */
  allowed_payment_modes?: Id | Id[];
  project_id?: Id | null;
  project_data?: { id: Id; name: string } | null;
  project_name?: string;
  customfields?: { label: string; value: string }[];
  cancel_overdue_reminders?: Flag;
  /**
   * A number as text, or 'custom', which goes with the two repeat fields below.
   */
  recurring?: string;
  repeat_every_custom?: string;
  repeat_type_custom?: string;
  cycles?: Id;
  recurring_invoice?: { cycles: Id; total_cycles: Id };
  /**
   * The id of the invoice this one was made from, or null if it wasn't made by recurrence.
   */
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
  Array.isArray(modes)
    ? modes
    : String(modes ?? '')
        .split(',')
        .filter(Boolean);
