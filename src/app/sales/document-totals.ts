import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import type { CurrencyFormat } from '../core/formats/numbers';
import { CurrencyPipe } from '../core/formats/pipes';
import { Texts } from '../core/texts';
import type { Written } from '../core/values';
import type { StoredDocument } from './document-lines';
import type { Line } from './line';
import { taxesOn } from './totals';

export interface TotalsRow {
  label: string;
  amount: unknown;
  /** Stands before an amount that is taken away. */
  sign?: string;
  /** A sum that matters: larger, under a line. */
  isSum?: boolean;
}

/** Zero, as the server writes it. What it leaves out counts as an amount, and shows as one. */
const isZero = (amount: unknown): boolean =>
  amount !== null && amount !== undefined && Number(amount) === 0;

/** The server leaves out what a tax has lost, be it its name or its rate. */
export const taxLabel = (name: Written, rate: Written): string =>
  `${name ?? ''} (${rate || 0}%)`.trim();

/** A document without lines may come with null for them. */
const taxRows = (lines: readonly Line[] | null | undefined): TotalsRow[] =>
  taxesOn(lines ?? []).map(({ name, taxrate, subTotal }) => ({
    label: taxLabel(name, taxrate),
    amount: subTotal,
  }));

/** The figures of a sales document to read, as the server worked them out. */
@Component({
  selector: 'app-document-totals',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [CurrencyPipe],
  host: { class: 'card' },
  template: `
    <dl>
      @for (row of rows(); track $index) {
        <div [class.sum]="row.isSum">
          <dt>
            <bdi>{{ row.label }}</bdi>
          </dt>
          <dd>
            <bdi>{{ row.sign }}{{ row.amount | appFormatMoney: document() }}</bdi>
          </dd>
        </div>
      }
    </dl>
  `,
  styles: `
    :host {
      display: block;
      padding: var(--gap-3) var(--gap-4);
    }
    dl {
      margin: 0;
    }
    /* An amount that is too long for its line gets one of its own. */
    div {
      display: flex;
      flex-wrap: wrap;
      column-gap: var(--gap-4);
      padding: 5px 0;
      line-height: 1.375rem;
    }
    dt {
      flex: 1 1 min-content;
      min-width: 0;
      overflow-wrap: break-word;
    }
    dd {
      margin: 0;
      margin-inline-start: auto;
      font-variant-numeric: tabular-nums;
      white-space: nowrap;
    }
    .sum {
      margin-top: 5px;
      padding-top: 10px;
      border-top: 1px solid var(--line);
      font-size: 1.0625rem;
      font-weight: 600;
    }
  `,
})
export class DocumentTotals {
  private readonly texts = inject(Texts);

  readonly document = input<StoredDocument & CurrencyFormat>();
  /** As the server adds them up. Where it leaves that to the app, they follow from the lines. */
  readonly taxes = input<readonly TotalsRow[]>();
  /** What one kind of document counts beyond its total. */
  readonly more = input<readonly TotalsRow[]>([]);

  protected readonly rows = computed(() => {
    const { items, subtotal, discount_total, discount_percent, adjustment, total } =
      this.document() ?? {};
    const percent = Number(discount_percent) ? `(${Math.trunc(Number(discount_percent))}%)` : '';
    const rows: TotalsRow[] = [
      { label: `${this.texts.of('invoice_subtotal')}:`, amount: subtotal },
    ];
    if (!isZero(discount_total)) {
      const label = `${this.texts.of('invoice_discount')}${percent}:`;
      rows.push({ label, amount: discount_total, sign: '-' });
    }
    rows.push(...(this.taxes() ?? taxRows(items)));
    if (!isZero(adjustment)) {
      rows.push({ label: `${this.texts.of('invoice_adjustment')}:`, amount: adjustment });
    }
    rows.push({ label: `${this.texts.of('invoice_total')}:`, amount: total, isSum: true });
    return [...rows, ...this.more()];
  });
}
