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

/** What a record holds already is among its choices, whether these have arrived, and still offer it, or not. */
export function withOwn(choices: readonly Choice[], { value, text }: Partial<Choice>): Choice[] {
  const isListed = !text || choices.some((choice) => isSameChoice(choice.value, value));
  return isListed ? [...choices] : [{ value, text }, ...choices];
}
