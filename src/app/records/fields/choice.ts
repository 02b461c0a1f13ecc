import { sameId } from '../../core/values';

/** One entry of a list to choose from. */
export interface Choice {
  value: unknown;
  text: string;
  note?: string;
  /** Stays as it is, ticked or not. */
  isFixed?: boolean;
}

/** Looks for choices elsewhere. Without an answer, those that are offered stay. */
export type LookUp = (text: string) => Promise<readonly Choice[] | undefined>;

/** What stands at the foot of such a list. Of several choices "all" are cleared, unless it is `brief`. */
export type ChoiceFoot =
  'select' | 'clear_and_select' | 'clear_and_apply' | 'brief_clear_and_apply';

/** What such a list closes with. */
export interface Chosen {
  value: unknown;
  choices: Choice[];
}

export const isSameChoice = (a: unknown, b: unknown): boolean => a === b || sameId(a, b);

/** A record brings the name of its own choice along, which reads the same whether the others arrive or not. */
export function withOwn(
  choices: readonly Choice[],
  value: unknown,
  text: string | null | undefined,
): readonly Choice[] {
  const isMissing = !!value && !!text && !choices.some((other) => isSameChoice(other.value, value));
  return isMissing ? [{ value, text }, ...choices] : choices;
}
