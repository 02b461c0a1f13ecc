import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { firstValueFrom } from 'rxjs';
import { AuthenticationService } from '../core/authentication.service';
import { CurrencyPipe } from '../core/formats/pipes';
import { TextPipe } from '../core/texts';
import type { Id } from '../core/values';
import type { RecordList } from '../records/record-list';
import { RowActions } from '../records/row-actions';
import { SwipeRow } from '../records/swipe-row';
import type { Item } from './item';
import { ItemApiService } from './item-api.service';

/** An item has no screen of its own: what can be done with it lies behind its row. */
@Component({
  selector: 'item-list-card',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [CurrencyPipe, SwipeRow, TextPipe],
  template: `
    @let row = record();
    <app-swipe-row
      [canDelete]="session.hasPermission('items', 'delete')"
      [canEdit]="session.hasPermission('items', 'edit')"
      [canCopy]="true"
      (duplicate)="copy()"
      (edit)="edit(row.id)"
      (delete)="actions.delete(list(), row)"
    >
      <div class="words">
        <p class="row-small">
          {{ 'tax_1' | text }}: <bdi>{{ row.formated_taxrate_1 || 0 }}%</bdi>, {{ 'tax_2' | text }}:
          <bdi>{{ row.formated_taxrate_2 || 0 }}%</bdi>
        </p>
        <h2 class="row-title">{{ row.description }}</h2>
        <p class="row-line">
          @if (row.unit) {
            <span>{{ 'unit' | text }}: {{ row.unit }}</span>
          }
          @if (row.group_name) {
            <span>{{ 'item_group_name' | text }}: {{ row.group_name }}</span>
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
  private readonly navigation = inject(NavController);
  protected readonly session = inject(AuthenticationService);
  protected readonly actions = inject(RowActions);

  readonly record = input.required<Item>();
  readonly list = input.required<RecordList<Item>>();

  protected async copy(): Promise<void> {
    const copying = this.list().veiled(this.api.copy(this.record().id));
    const answer = await firstValueFrom(copying).catch(() => undefined);
    if (answer?.status) this.edit(answer.insert_id!);
  }

  protected edit(id: Id): void {
    void this.navigation.navigateForward(`/admin/invoice_items/edit/${id}`);
  }
}
