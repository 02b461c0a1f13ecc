/** The server sends ids and flags as numbers in one answer and as texts in the next. */
export type Id = number | string;
export type Flag = number | string | boolean | null | undefined;

/** What people wrote. Nothing but digits may arrive as a number, too. */
export type Written = number | string | null | undefined;

/** What the server says to whatever it was asked to do. */
export interface Answer {
  status?: Flag;
  message?: string;
}

export const sameId = (a: unknown, b: unknown): boolean =>
  a !== null && a !== undefined && b !== null && b !== undefined && String(a) === String(b);

export const isOn = (flag: Flag): boolean => flag === true || flag === 1 || flag === '1';

/** What was stored as text. What can't be read counts as absent. */
export function readStored<T>(text: string | null): T | undefined {
  try {
    return (JSON.parse(text ?? '') as T | null) ?? undefined;
  } catch {
    return undefined;
  }
}
