/** A conversation with the assistant, as the phone remembers it. */
export interface Thread {
  thread_id: string;
  /** When it began. */
  date: string;
}

const DAY = 24 * 60 * 60 * 1000;
const dayOf = (date: Date) => Date.UTC(date.getFullYear(), date.getMonth(), date.getDate()) / DAY;

/** Six calendar days after its first, whatever the time of day, a conversation is over. */
export const isOver = ({ date }: Thread, today = new Date()): boolean =>
  dayOf(today) - dayOf(new Date(date)) > 6;
