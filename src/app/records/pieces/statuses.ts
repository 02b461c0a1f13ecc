import type { TextKey, Texts } from '../../core/texts';
import type { Id } from '../../core/values';
import type { Choice } from '../fields/choice';

/** What a record can be: its word, and the colour that goes with it. */
export interface Status {
  id: Id;
  name: TextKey;
  /**
   * Any colour of the stylesheet; the ground of the label in lists, the word itself on a record's plate.
   * Left out, the label is grey and the word plain.
   */
  color?: string;
}

/** The colours that statuses share. On a dark plate the same names mean colours that can be read there. */
export const GREY = 'var(--status-grey)';
export const INFO = 'var(--c-info)';
export const SUCCESS = 'var(--c-success)';
export const WARNING = 'var(--c-warning)';
export const DANGER = 'var(--c-danger)';

/**
 * The ground of a label whose colour was chosen in the CRM: that colour, lighter by a share. What is no colour
 * becomes grey.
 */
export function adjustHexBrightness(color: string | null | undefined, share: number): string {
  const [, digits] = /^#?([\da-f]{6})$/i.exec(color ?? '') ?? [];
  return digits ? `color-mix(in srgb, #${digits}, #fff ${share * 100}%)` : 'rgb(148 147 147)';
}

/** The statuses of a kind, in the order in which they are offered. */
export class StatusTable {
  constructor(
    private readonly statuses: readonly Status[],
    /** What a status that the app doesn't know reads as: its own id, unless said otherwise. */
    private readonly unknown?: Status,
  ) {}

  get_statuses = (): readonly Status[] => this.statuses;

  /** Ids arrive as numbers or as texts. */
  get_status_by_id = (id: unknown): Status =>
    this.statuses.find((status) => String(status.id) === String(id)) ??
    this.unknown ?? { id: id as Id, name: String(id ?? '') as TextKey, color: GREY };
}

export const choicesOf = (statuses: readonly Status[], texts: Texts): Choice[] =>
  statuses.map(({ id, name }) => ({ value: id, text: texts.of(name) }));
