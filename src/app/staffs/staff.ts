/*
 * Types for the answers about staff and departments, used by the form, the list and the view.
 */
import type { Flag, Id } from '../core/values';

export interface Department {
  departmentid: Id;
  name: string;
}

/** A member of the CRM's staff, as the server sends them. */
export interface StaffMember {
  staffid: Id;
  firstname: string;
  lastname: string;
  full_name: string;
  email?: string;
  phonenumber?: string;
  /**
   * Missing doesn't mean inactive: the view then shows no status.
   */
  active?: Flag;
  profile_images?: { small: string; thumb: string };
  facebook?: string;
  linkedin?: string;
  skype?: string;
  hourly_rate?: string;
  default_language?: string | null;
  email_signature?: string;
  direction?: string;
  is_not_staff?: Flag;
  administrator?: Flag;
  /**
   * Whole departments come in, whereas the form holds only their ids.
   */
  departments?: Department[];
  customfields?: { label: string; value: string }[];
}
