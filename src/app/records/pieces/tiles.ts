import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import type { StatusCount } from '../../core/common-api.service';
import type { TextKey, Texts } from '../../core/texts';
import type { StatusTable } from './statuses';

export interface SummaryTile {
  label: string;
  /** A number, or an amount that the server has laid out as markup. */
  value: string | number;
  /** What the value is a part of. */
  of?: number;
  /** Of the dot before the label. */
  color: string;
}

/** A figure of the server's: what it is called, and the colour of its dot. */
export type TileOf<Field> = readonly [field: Field, label: TextKey, dot: string];

export const tilesOf = <Field>(
  texts: Texts,
  figures: readonly TileOf<Field>[],
  valueOf: (field: Field) => string | number | undefined,
): SummaryTile[] =>
  figures.map(([field, label, dot]) => ({
    label: texts.of(label),
    value: valueOf(field) ?? '',
    color: `var(--dot-${dot})`,
  }));

type Amount = 'formatted_due' | 'formatted_paid' | 'formatted_overdue';

const AMOUNTS: TileOf<Amount>[] = [
  ['formatted_due', 'outstanding', 'warning'],
  ['formatted_paid', 'invoice_status_paid', 'success'],
  ['formatted_overdue', 'past_due', 'danger'],
];

/** What is owed, paid and late, as the invoice list and the dashboard tell it. */
export const amountTiles = (texts: Texts, amounts?: Record<Amount, string>): SummaryTile[] =>
  tilesOf(texts, AMOUNTS, (field) => amounts?.[field]);

/** How many records there are of each status, in the server's order and colours. */
export const statusTiles = (
  texts: Texts,
  statuses: StatusTable,
  counts: readonly StatusCount[],
): SummaryTile[] =>
  counts.map(({ id, color, total }) => ({
    label: texts.of(statuses.get_status_by_id(id).name),
    value: total,
    color,
  }));

/** Figures side by side, to be swiped through. */
@Component({
  selector: 'app-tiles',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <ul tabindex="0">
      @for (tile of tiles(); track $index) {
        <li class="card">
          <span class="label"><i [style.background]="tile.color"></i>{{ tile.label }}</span>
          <strong>
            <span [innerHTML]="'' + tile.value"></span>
            @if (tile.of !== undefined) {
              <small>/{{ tile.of }}</small>
            }
          </strong>
        </li>
      }
    </ul>
  `,
  styles: `
    ul {
      display: flex;
      gap: var(--gap-3);
      margin: 0;
      padding: var(--gap-3) var(--gap-4);
      overflow-x: auto;
      list-style: none;
      scroll-padding-inline: var(--gap-4);
      scroll-snap-type: x mandatory;
      scrollbar-width: none;
    }
    /* Two fit, and the third peeps in. */
    li {
      display: flex;
      flex: none;
      flex-direction: column;
      justify-content: space-between;
      box-sizing: border-box;
      min-width: max(124px, 50% - 16px);
      min-height: 95px;
      padding: var(--gap-4);
      border-radius: var(--radius-field);
      scroll-snap-align: start;
    }
    .label {
      display: flex;
      align-items: center;
      gap: var(--gap-2);
      color: var(--text-2);
      font-size: 0.8125rem;
      line-height: 1.125rem;
    }
    i {
      width: 8px;
      height: 8px;
      border-radius: 50%;
    }
    strong {
      font-size: 1.25rem;
      line-height: 1.5rem;
      font-variant-numeric: tabular-nums;
      white-space: nowrap;
    }
    small {
      color: var(--muted);
      font-size: inherit;
      font-weight: 400;
    }
  `,
})
export class Tiles {
  readonly tiles = input.required<SummaryTile[]>();
}
