import type { CurrencyFormat } from '../core/formats/numbers';
import type { Id } from '../core/values';
import type { Customer } from '../customers/customer';
import type { Attachment } from '../records/attachments/attach-file-api.service';
import type { EditableDocument } from '../sales/document-form';

/** Credit that went to an invoice, as its credit note tells it. */
export interface CreditedInvoice {
  id: Id;
  invoice_id: Id;
  invoice_number: string;
  date: string;
  amount: string;
}

/** The same credit, as the invoice tells it. */
export interface AppliedCredit extends CurrencyFormat {
  id: Id;
  credit_id: Id;
  credit_note_number: string;
  date: string;
  amount: string;
}

/** Credit that was paid back to the customer. */
export interface Refund {
  id: Id;
  amount: string;
  refunded_on: string;
  payment_mode_id?: Id;
  payment_mode_name?: string;
  note?: string | null;
}

/**
 * The most that can be paid back, or that a refund can have been. To the cent: as binary fractions, two parts
 * may make less than the whole.
 */
export const refundable = (
  { remaining_credits }: Pick<CreditNote, 'remaining_credits'>,
  refund?: Pick<Refund, 'amount'>,
): number => Number((Number(remaining_credits) + Number(refund?.amount ?? 0)).toFixed(2));

/** A credit note, as the server sends it: whole in lists, too. */
export interface CreditNote extends CurrencyFormat, EditableDocument {
  id: Id;
  number: string;
  credit_note_number: string;
  status: Id;
  date: string;
  clientid: Id;
  client?: Customer;
  /** Only in lists. */
  company?: string;
  project_id?: Id | null;
  project_name?: string | null;
  taxes?: { taxname: string; formatted_taxrate: string; total_tax: string }[];
  credits_used?: string | null;
  remaining_credits?: string;
  /** Written out by the server, currency and all. */
  formatted_remaining_credits?: string;
  applied_credits?: CreditedInvoice[];
  refunds?: Refund[];
  customfields?: { label: string; value: string }[];
  attachments?: Attachment[];
}
