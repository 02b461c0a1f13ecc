import type { Flag, Id } from '../../core/values';

export interface Notification {
  id: Id;
  /** Where it points to in the CRM's own pages, if anywhere. */
  link?: string | null;
  isread: Flag;
  /** The kind of notification. */
  description: string;
  /** Empty when nobody caused it. */
  from_fullname: string;
  formatted_description: string;
  profile_image: string;
  date: string;
}

const KINDS: Record<string, { title: string; icon: string }> = {
  not_customer_viewed_invoice: { title: 'Invoice Viewed', icon: 'invoice' },
  not_customer_viewed_estimate: { title: 'Estimate Viewed', icon: 'timer' },
  not_customer_viewed_proposal: { title: 'Proposal Viewed', icon: 'file' },
  not_invoice_payment_recorded: { title: 'Invoice Payment', icon: 'invoice' },
  not_proposal_assigned_to_you: { title: 'Proposal Assigned', icon: 'file' },
  not_assigned_lead_to_you: { title: 'Lead Assigned', icon: 'lead' },
};

/** What stands for a notification that has no sender or no picture. */
export const kindOf = ({ description }: Notification) =>
  KINDS[description] ?? { title: 'Info Notification', icon: 'info' };
