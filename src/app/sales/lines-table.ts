/*
 * Shows a document's lines as a table that can't be edited, numbered from 1 in the order given.
 * Texts and figures appear as they are stored, apart from the long description, which goes through
 * a pipe into HTML, and the amount, which is worked out here from rate and quantity. A line whose
 * taxes are null or left out gets an empty tax cell.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { readNumber } from '../core/formats/numbers';
import { WrittenPipe } from '../core/markup';
import { TextPipe } from '../core/texts';
import type { Line } from './line';

/** The lines of a sales document to read. A table wider than the screen scrolls sideways. */
@Component({
  selector: 'app-lines-table',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [TextPipe, WrittenPipe],
  host: { class: 'card' },
  template: `
    <div class="sideways" tabindex="0">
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
                <div class="prose">
                  <bdi>{{ line.description }}</bdi>
                  <div class="small written" [innerHTML]="line.long_description | written"></div>
                </div>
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
  styleUrl: '../records/view/wide-table.css',
})
export class LinesTable {
  readonly lines = input.required<readonly Line[]>();

  protected amountOf({ rate, qty }: Line): string {
    // The amount is before tax and carries no currency. A rate read as 19.5 and a quantity read as
    // 2 give "39.00". Where either can't be read, it counts as zero and the cell shows "0.00"
    // instead of NaN. The result is text for display, with two decimals, so it isn't meant for
    // adding up.
    return ((readNumber(rate) ?? 0) * (readNumber(qty) ?? 0)).toFixed(2);
  }
}
