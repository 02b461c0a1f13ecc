import { sameId } from '../../core/values';

/** One entry of a list to choose from. */
export interface Choice {
  value: unknown;
  text: string;
  note?: string;
  /** Stays as it is, ticked or not. */
  isFixed?: boolean;
}

/** Looks for choices elsewhere, by a text that isn't empty. Without an answer, those that are offered stay. */
export type LookUp = (text: string) => Promise<readonly Choice[] | undefined>;

/**
 * What stands at the foot of such a list. Of several choices "all" are cleared, unless it is `brief`. With `clear`
 * alone, either that or a tap on a choice closes the list.
 */
export type ChoiceFoot =
  'select' | 'clear' | 'clear_and_select' | 'clear_and_apply' | 'brief_clear_and_apply';

/** What such a list closes with. */
export interface Chosen {
  value: unknown;
  choices: Choice[];
}

export const isSameChoice = (a: unknown, b: unknown): boolean => a === b || sameId(a, b);

/** What somebody holds stays among the choices, whether these name it or not. */
export function withHeld(choices: readonly Choice[], held: readonly Choice[]): readonly Choice[] {
  const isMissing = ({ value }: Choice) =>
    !choices.some((choice) => isSameChoice(choice.value, value));
  return [...held.filter(isMissing), ...choices];
}

/** A record brings the name of its own choice along, which reads the same whether the others arrive or not. */
export const withOwn = (
  choices: readonly Choice[],
  value: unknown,
  text: string | null | undefined,
): readonly Choice[] => withHeld(choices, value && text ? [{ value, text }] : []);
