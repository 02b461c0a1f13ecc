import { sameId } from '../../core/values';

/** One entry of a list to choose from. */
export interface Choice {
  value: unknown;
  text: string;
  note?: string;
  /** Stays as it is, ticked or not. */
  isFixed?: boolean;
}

/** What stands at the foot of such a list. */
export type ChoiceFoot = 'select' | 'clear_and_select' | 'clear_and_apply';

/** What such a list closes with. */
export interface Chosen {
  value: unknown;
  choices: Choice[];
}

export const isSameChoice = (a: unknown, b: unknown): boolean => a === b || sameId(a, b);
