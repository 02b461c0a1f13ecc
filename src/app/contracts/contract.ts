import type { CurrencyFormat } from '../core/formats/numbers';
import type { Flag, Id } from '../core/values';
import type { CustomerKept } from '../customers/customer-choice';

export interface ContractType {
  id: Id;
  name: string;
}

/** What was agreed with a customer. It brings its currency along. */
export interface Contract extends CurrencyFormat, CustomerKept {
  id: Id;
  contract_number?: string;
  subject: string;
  project_id?: Id | null;
  project?: { name?: string } | null;
  project_data?: { id?: Id } | null;
  contract_value?: Id | null;
  /** The empty text without one. */
  contract_type?: ContractType | '' | null;
  datestart?: string | null;
  dateend?: string | null;
  dateadded?: string | null;
  /** Markup, if it was written in the CRM. */
  description?: string | null;
  trash?: Flag;
  not_visible_to_client?: Flag;
  /** By the customer, on the customer's page. */
  signed?: Flag;
  /** By somebody of the staff, who has it on paper. */
  marked_as_signed?: Flag;
  /** The key to the customer's page. */
  hash?: string;
  customfields?: { label: string; value: string }[];
  attachment?: string;
  filetype?: string;
}
