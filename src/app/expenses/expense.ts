import type { CurrencyFormat } from '../core/formats/numbers';
import type { TextKey } from '../core/texts';
import { type Flag, type Id, isOn } from '../core/values';
import type { Repeating } from '../records/editor/repetition';

/** What the company has spent. In lists, it carries the format of its currency itself. */
export interface Expense extends CurrencyFormat, Repeating {
  expenseid: Id;
  /** What the server calls it; `expense_name` is what somebody has named it. */
  name?: string;
  expense_name?: string | null;
  category: Id;
  category_name?: string;
  /** Without taxes. */
  amount: Id | null;
  date?: string | null;
  note?: string | null;
  reference_no?: string | null;
  paymentmode?: Id | null;
  payment_mode_name?: string | null;
  /** 0 without a tax. */
  tax?: Id;
  tax_name?: string | null;
  taxrate?: Id | null;
  tax2?: Id;
  tax_name2?: string | null;
  taxrate2?: Id | null;
  currency: Id;
  currency_data?: CurrencyFormat | null;
  /** 0 without a customer. */
  clientid?: Id | null;
  company?: string | null;
  /** 0 without a project. */
  project_id?: Id | null;
  project_name?: string | null;
  project_data?: { id: Id; name: string } | null;
  billable?: Flag;
  /** Null until the customer was billed for it. */
  invoiceid?: Id | null;
  is_invoice_paid?: Flag;
  recurring?: Id | null;
  /** Set on those that a repeating expense has brought. */
  recurring_from?: Id | null;
  next_date?: string | null;
  create_invoice_billable?: Flag;
  send_invoice_to_customer?: Flag;
  /** The receipt's name. */
  attachment?: string | null;
  filetype?: string | null;
  customfields?: { label: string; value: string }[];
}

/** Each tax is taken on the amount alone. */
export function totalAmountWithTax({
  amount,
  taxrate,
  taxrate2,
}: Pick<Expense, 'amount' | 'taxrate' | 'taxrate2'>): number {
  const net = Number(amount ?? 0);
  const tax = (rate: Id | null = 0) => (net / 100) * Number(rate);
  return net + tax(taxrate) + tax(taxrate2);
}

/** Whether the customer pays for an expense: nothing for those that are nobody's but the company's. */
export function billingOf({ billable, invoiceid, is_invoice_paid }: Expense): TextKey | undefined {
  if (!isOn(billable)) return undefined;
  if (!invoiceid) return 'expenses_list_unbilled';
  if (is_invoice_paid === undefined || is_invoice_paid === null) return undefined;
  return isOn(is_invoice_paid) ? 'expense_billed' : 'expenses_list_invoiced';
}
