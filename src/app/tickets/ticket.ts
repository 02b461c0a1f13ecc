import { type Flag, type Id, sameId, type Written } from '../core/values';

export interface TicketFile {
  id: Id;
  file_name: string;
  filetype: string;
  is_image?: Flag;
  /** Where a picture lies. */
  src?: string | null;
}

/** What somebody wrote: the opening of a ticket, or a reply. */
export interface TicketMessage {
  message?: string | null;
  date?: string | null;
  from_name?: Written;
  profile_image?: string | null;
  /** Nothing for what came from the customer. */
  admin?: Id | null;
  attachments?: TicketFile[] | null;
}

export interface TicketReply extends TicketMessage {
  submitter?: string | null;
}

/** A ticket, as the server sends it. The ticket itself is the first message of its thread. */
export interface Ticket extends TicketMessage {
  ticketid: Id;
  subject: string;
  lastreply?: string | null;
  lastreply_time_ago?: string | null;
  /** 0 when it was opened for somebody who is nobody's contact: they are told by `from_name` and `ticket_email`. */
  contactid?: Id | null;
  company?: string | null;
  /** The contact's names go by these in a list, and by those below in a single ticket. */
  firstname?: string | null;
  lastname?: string | null;
  user_firstname?: string | null;
  user_lastname?: string | null;
  email?: string | null;
  ticket_email?: string | null;
  /** Several addresses stand between commas. */
  cc?: string | null;
  department?: Id | null;
  department_name?: string | null;
  service?: Id | null;
  service_name?: string | null;
  priority?: Id | null;
  priority_name?: string | null;
  status?: Id | null;
  status_name?: string | null;
  statuscolor?: string | null;
  /** A staffid; 0 for nobody. */
  assigned?: Id | null;
  assigned_name?: string | null;
  ticket_replies?: { order_by?: string; data?: TicketReply[] | null } | null;
}

/** What the CRM's administrators call the stages, the urgency and the subjects of their tickets. */
export interface TicketStatus {
  ticketstatusid: Id;
  name: string;
}
export interface TicketPriority {
  priorityid: Id;
  name: string;
}
export interface TicketService {
  serviceid: Id;
  name: string;
}

/**
 * The name of a ticket's contact. A row that took a single ticket's state over has both, the latter's newer, and
 * keeps the old one when the ticket has become nobody's.
 */
export const contactOf = (ticket: Ticket): string =>
  sameId(ticket.contactid, 0)
    ? ''
    : [ticket.user_firstname ?? ticket.firstname, ticket.user_lastname ?? ticket.lastname]
        .filter(Boolean)
        .join(' ');
