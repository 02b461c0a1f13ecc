import { type Id, sameId } from '../../core/values';

/** A conversation with the assistant, as the phone remembers it. */
export interface Thread {
  thread_id: string;
  /** When it began. */
  date: string;
  /** Who began it. Earlier versions didn't note that. */
  staffid?: Id;
}

const DAY = 24 * 60 * 60 * 1000;
const dayOf = (date: Date) => Date.UTC(date.getFullYear(), date.getMonth(), date.getDate()) / DAY;

/** Six calendar days after its first, whatever the time of day, a conversation is over. */
export const isOver = ({ date }: Thread, today = new Date()): boolean =>
  dayOf(today) - dayOf(new Date(date)) > 6;

/** What one staff member was told is no business of the next, who may have fewer rights. */
export const isOf = ({ staffid }: Thread, asker: Id): boolean =>
  staffid === undefined || sameId(staffid, asker);
