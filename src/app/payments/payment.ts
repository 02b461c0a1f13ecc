import type { CurrencyFormat } from '../core/formats/numbers';
import type { Id } from '../core/values';

/** Money received for an invoice, as the server sends it. */
export interface Payment {
  id: Id;
  invoiceid: Id;
  invoice_number: string;
  company: string;
  daterecorded: string;
  transactionid?: string;
  amount: string;
  currency?: CurrencyFormat;
  payment_mode_name?: string;
}
