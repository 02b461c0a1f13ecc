import type { Flag, Id } from '../core/values';
import type { Invoice } from '../invoices/invoice';

/** What a customer pays for again and again, through the payment provider that the CRM is connected to. */
export interface Subscription {
  id: Id;
  name: string;
  description?: string | null;
  description_in_item?: Flag;
  quantity: Id;
  /** The first day that is billed. */
  date?: string | null;
  /** 0 without a customer. */
  clientid: Id;
  company?: string;
  project_id?: Id | null;
  project_name?: string | null;
  currency: Id;
  currency_name?: string;
  symbol?: string;
  stripe_plan_id: string;
  stripe_tax_id?: string | null;
  stripe_tax_id_2?: string | null;
  /** The empty text until the customer has subscribed. */
  stripe_subscription_id?: string | null;
  status?: string | null;
  next_billing_cycle?: string | null;
  date_subscribed?: string | null;
  /** Set once it was cancelled at the end of its period. */
  ends_at?: Id | null;
  hash?: string;
  in_test_environment?: Flag;
  terms?: string | null;
  /** What the provider has to say, as markup. */
  subscription_error?: string | null;
  /** As the CRM would write it now. */
  upcoming_invoice?: Invoice | [] | null;
  child_invoices?: Invoice[];
}

export interface SubscriptionPlan {
  id: string;
  nickname?: string | null;
  subtext?: string;
}

export interface StripeTaxRate {
  id: string;
  formated_dispaly_name: string;
  subtext?: string;
}

/** What the provider offers; without a good `status`, why it offers nothing. */
export interface SubscriptionPlanCatalog {
  status: boolean;
  /** Without `data` where there are none: the server sends an empty list in place of an empty object. */
  plans?: { data?: SubscriptionPlan[] | null };
  stripe_tax_rates?: { data?: StripeTaxRate[] | null };
  subscription_error?: string;
}
