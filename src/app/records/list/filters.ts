import type { Observable } from 'rxjs';
import type { TextKey } from '../../core/texts';
import type { Choice, ChoiceFoot } from '../fields/choice';
import type { Status } from '../pieces/statuses';

/** One field of a filter sheet. */
export interface Filter {
  /** As the server calls it. */
  name: string;
  label: TextKey;
  /** A few choices in one line, each to be turned on and off. */
  chips?: readonly Status[];
  /** Choices in a list of their own, of which several may be ticked. Asked for when the sheet opens. */
  choices?: () => readonly Choice[] | Observable<readonly Choice[]>;
  /** Draws such choices as chips. */
  isChips?: boolean;
  isSingle?: boolean;
  /** What the field holds after "Reset"; nothing, unless the server wants another word for it. */
  none?: unknown;
}

/** What narrows a list, as data. */
export interface Filters {
  fields: readonly Filter[];
  /** What stands at the foot of the lists of choices, if not the usual buttons. */
  foot?: ChoiceFoot;
  /** The choices as the server takes them, where it doesn't take them all. */
  sent?: (chosen: object) => object;
  /** Whether the choices narrow the list, where an empty one does so, too. */
  isOn?: (chosen: object) => boolean;
}

/** What a list sends while nobody has chosen anything. */
export function noChoices({ fields, sent }: Filters): object {
  const none = Object.fromEntries(fields.map(({ name }) => [name, '']));
  return sent?.(none) ?? none;
}

/** Whether any of a list's filters holds a choice. */
export const isFiltering = (chosen: object): boolean =>
  Object.values(chosen).some((choice: string | unknown[] | null | undefined) => !!choice?.length);
