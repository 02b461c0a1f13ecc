import type { CurrencyFormat } from '../core/formats/numbers';
import type { Flag, Id } from '../core/values';
import type { Attachment } from '../records/attachments/attach-file-api.service';

/** A lead, as the server sends it. Its own money format comes along, for its value. */
export interface Lead extends CurrencyFormat {
  id: Id;
  name: string;
  /** The person's position. */
  title?: string | null;
  company?: string | null;
  email?: string | null;
  phonenumber?: string | null;
  website?: string | null;
  lead_value?: string | number | null;
  description?: string | null;
  address?: string | null;
  city?: string | null;
  state?: string | null;
  zip?: string | null;
  country?: Id | null;
  default_language?: string | null;
  status?: Id | null;
  /** The CRM's own word and colour for the status. */
  status_name?: string | null;
  color?: string | null;
  source?: Id | null;
  source_name?: string | null;
  /** A staffid; 0 for nobody. */
  assigned?: Id | null;
  is_public?: Flag;
  tags?: string | null;
  dateadded?: string | null;
  lastcontact?: string | null;
  lost?: Flag;
  junk?: Flag;
  /** The customer that the lead has become. */
  clientid?: Id | null;
  customfields?: { label: string; value: string }[];
  attachments?: readonly Attachment[];
  /** Some servers know the two names apart. */
  firstname?: string | null;
  lastname?: string | null;
}

/** What the CRM's administrators call the stages and the origins of their leads. */
export interface LeadStatus {
  id: Id;
  name: string;
}
export type LeadSource = LeadStatus;
