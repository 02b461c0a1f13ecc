/*
 * Shows one catalogue item as a row that can be swiped, with its taxes, unit, group and formatted
 * rate. RecordRow supplies what can be done with the row, while duplicating is handled here: the
 * server makes the copy, the list is told by an event, and then the editor opens on the copy.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { sendAppEvent } from '../core/events';
import { CurrencyPipe } from '../core/formats/pipes';
import { TextPipe } from '../core/texts';
import { answerTo } from '../records/api/answers';
import type { RecordList } from '../records/list/record-list';
import { RecordRow } from '../records/list/record-row';
import { isAccepted } from '../records/api/requests';
import { Screens } from '../records/screens';
import { SwipeRow } from '../records/list/swipe-row';
import type { Item } from './item';
import { ItemApiService } from './item-api.service';
import { ITEM } from './item-kind';

/**
 * A tax rate that is missing or empty shows as 0%. The rate is formatted with the row itself,
 * since an item carries its own currency format. The semicolon between unit and group comes from
 * the style, which needs a second span, so it does not appear when only one of them is there.
 */
@Component({
  selector: 'item-list-card',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [CurrencyPipe, SwipeRow, TextPipe],
  template: `
    @let row = record();
    <app-swipe-row [row]="doings" [isStill]="true" [canCopy]="true" (duplicate)="copy()">
      <div class="words">
        <p class="row-small">
          {{ 'tax_1' | text }}: <bdi>{{ row.formated_taxrate_1 || 0 }}%</bdi>, {{ 'tax_2' | text }}:
          <bdi>{{ row.formated_taxrate_2 || 0 }}%</bdi>
        </p>
        <h2 class="row-title">
          <bdi>{{ row.description }}</bdi>
        </h2>
        <p class="row-line">
          @if (row.unit) {
            <span>
              {{ 'unit' | text }}: <bdi>{{ row.unit }}</bdi>
            </span>
          }
          @if (row.group_name) {
            <span>
              {{ 'item_group_name' | text }}: <bdi>{{ row.group_name }}</bdi>
            </span>
          }
        </p>
      </div>
      <bdi class="row-amount">{{ row.rate | appFormatMoney: row }}</bdi>
    </app-swipe-row>
  `,
  styles: `
    .row-line span + span::before {
      content: '; ';
    }
  `,
})
export class ListCardComponent {
  private readonly api = inject(ItemApiService);
  private readonly screens = new Screens(ITEM);

  readonly record = input.required<Item>();
  readonly list = input.required<RecordList<Item>>();
  /**
   * Stands below record and list, so that both signals exist when RecordRow is handed the
   * component. Their values do not: a required input throws when it is read before it is set.
   */
  protected readonly doings = new RecordRow(ITEM, this);

  protected async copy(): Promise<void> {
    const answer = await answerTo(this.list().veiled(this.api.copy(this.record().id)));
    if (!isAccepted(answer)) return;
    // ListPage answers this event with showSaved. It goes out before the editor opens, so the list
    // hears of the copy whether or not anybody edits it.
    sendAppEvent('admin:invoice_item_created');
    // insert_id names the copy, so the editor opens on that and not on the item of this row.
    await this.screens.giveWayToEditor(answer!.insert_id!);
  }
}
