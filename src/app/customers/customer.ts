import type { CurrencyFormat } from '../core/formats/numbers';
import type { Flag, Id } from '../core/values';

export interface CustomerGroup {
  id: Id;
  name: string;
}

/** A customer, as the server sends them. */
export interface Customer extends CurrencyFormat {
  userid: Id;
  company: string;
  vat?: string;
  phonenumber?: string;
  website?: string;
  /** The primary contact's. */
  email?: string | null;
  name?: string | null;
  active?: Flag;
  datecreated?: string;
  default_currency?: Id;
  default_language?: string | null;
  address?: string;
  city?: string;
  state?: string;
  zip?: string;
  country?: Id;
  billing_street?: string;
  billing_city?: string;
  billing_state?: string;
  billing_zip?: string;
  billing_country?: Id;
  shipping_street?: string;
  shipping_city?: string;
  shipping_state?: string;
  shipping_zip?: string;
  shipping_country?: Id;
  show_primary_contact?: Flag;
  customer_groups?: { groupid: Id }[];
  customfields?: { label: string; value: string }[];
  invoices_available?: unknown;
  estimates_available?: unknown;
  creditnotes_available?: unknown;
}

/** Stands for the customer's picture. A company that is called by a number may arrive as one. */
export const avatarLetter = ({ company, email }: Pick<Customer, 'company' | 'email'>): string => {
  const [letter = 'A'] = String(company ?? '').trim() || (email ?? '').trim();
  return letter.toUpperCase();
};
