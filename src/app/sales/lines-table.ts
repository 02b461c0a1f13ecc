import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { readNumber } from '../core/formats/numbers';
import { TextPipe } from '../core/texts';
import type { Line } from './line';

/** The lines of a sales document to read. A table wider than the screen scrolls sideways. */
@Component({
  selector: 'app-lines-table',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [TextPipe],
  host: { class: 'card' },
  template: `
    <div>
      <table>
        <thead>
          <tr>
            <th>#</th>
            <th>{{ 'invoice_table_item_heading' | text }}</th>
            <th class="number">{{ 'invoice_table_quantity_heading' | text }}</th>
            <th class="number">{{ 'invoice_table_rate_heading' | text }}</th>
            <th>{{ 'invoice_table_tax_heading' | text }}</th>
            <th class="number">{{ 'invoice_table_amount_heading' | text }}</th>
          </tr>
        </thead>
        <tbody>
          @for (line of lines(); track $index) {
            <tr>
              <td>{{ $index + 1 }}</td>
              <td>
                <bdi>{{ line.description }}</bdi>
                <div class="small" [innerHTML]="line.long_description"></div>
              </td>
              <td class="number">{{ line.qty }}</td>
              <td class="number">{{ line.rate }}</td>
              <td>
                @for (tax of line.taxrate; track $index) {
                  <div>
                    <bdi>{{ tax.name }} {{ tax.taxrate }}%</bdi>
                  </div>
                }
              </td>
              <td class="number">{{ amountOf(line) }}</td>
            </tr>
          }
        </tbody>
      </table>
    </div>
  `,
  styles: `
    :host {
      display: block;
      padding: var(--gap-1);
    }
    /* While more of the table follows, its end fades. */
    div:has(> table) {
      overflow-x: auto;
      mask: linear-gradient(to right, #000 calc(100% - 24px), transparent) no-repeat;
      mask-size: calc(100% + 24px) 100%;
      animation: unveil linear both;
      animation-timeline: scroll(self inline);
      animation-range: calc(100% - 24px) 100%;
    }
    :host-context([dir='rtl']) div:has(> table) {
      mask-image: linear-gradient(to left, #000 calc(100% - 24px), transparent);
      mask-position: right;
    }
    @keyframes unveil {
      from {
        mask-size: 100% 100%;
      }
      to {
        mask-size: calc(100% + 24px) 100%;
      }
    }
    table {
      min-width: 100%;
      border-collapse: collapse;
      white-space: nowrap;
    }
    th,
    td {
      padding: 10px 12px;
      text-align: start;
      vertical-align: top;
    }
    th {
      color: var(--c-primary);
      font-size: 0.9375rem;
      font-weight: 600;
    }
    td {
      border-top: 1px solid var(--line);
    }
    .number {
      font-variant-numeric: tabular-nums;
      text-align: end;
    }
    .small {
      color: var(--muted);
    }
  `,
})
export class LinesTable {
  readonly lines = input.required<readonly Line[]>();

  protected amountOf({ rate, qty }: Line): string {
    return ((readNumber(rate) ?? 0) * (readNumber(qty) ?? 0)).toFixed(2);
  }
}
