import type { CurrencyFormat } from '../core/formats/numbers';
import type { Id } from '../core/values';

/** Money received for an invoice, as the server sends it: whole in lists, too. */
export interface Payment {
  id: Id;
  invoiceid: Id;
  invoice_number: string;
  invoice_date?: string;
  invoice_total?: string;
  invoice_status?: Id;
  /** Written out by the server. */
  invoice_amount_due?: string | number;
  company: string;
  /** Name and address as markup. */
  format_customer_info?: string;
  date: string;
  daterecorded: string;
  transactionid?: string | null;
  amount: string;
  currency?: CurrencyFormat;
  paymentmode?: Id;
  payment_mode_name?: string;
  paymentmethod?: string | null;
  note?: string | null;
}
