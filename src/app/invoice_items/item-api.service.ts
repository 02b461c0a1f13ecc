/*
 * Serves the catalogue's items and groups on top of the shared record service, which the
 * constructor supplies with the path and the sort keys. Both ways of saving first pass the form
 * through withChosenTaxes, so a new field that must not be sent empty belongs there.
 */
import { Injectable } from '@angular/core';
import { type Observable, tap } from 'rxjs';
import type { Id } from '../core/values';
import { type CustomFieldValues, formOf, omit } from '../records/api/encoding';
import { type ApiResult, RecordApiService } from '../records/api/record-api.service';
import type { Item, ItemGroup } from './item';

export interface ItemForm extends CustomFieldValues {
  tax: Id;
  tax2: Id;
}

/** The catalogue, which is also where the sales documents find what they sell. */
@Injectable({ providedIn: 'root' })
export class ItemApiService extends RecordApiService<Item> {
  constructor() {
    super({
      name: 'invoice_items',
      path: '/vandrix/v1/items',
      sorts: [
        { key: 'name', name: 'item_description_placeholder', default_order: 'asc' },
        { key: 'subtext', name: 'item_long_description_placeholder' },
        { key: 'rate', name: 'item_rate_placeholder' },
        { key: 'taxrate_1', name: 'tax_1' },
        { key: 'taxrate_2', name: 'tax_2' },
        { key: 'unit', name: 'unit' },
        { key: 'group_name', name: 'item_group_name' },
      ],
    });
  }

  getGroups(): Observable<ItemGroup[]> {
    return this.rows('get_groups');
  }

  store(value: ItemForm): Observable<ApiResult> {
    return this.post(formOf(withChosenTaxes(value)));
  }

  update(id: Id, value: ItemForm): Observable<ApiResult> {
    return this.put(id, withChosenTaxes(value));
  }

  copy(id: Id): Observable<ApiResult> {
    // tap passes the answer on unchanged after telling it, so the caller can still read insert_id
    // from it. A request that fails with an error skips the telling.
    return this.act<ApiResult>(`copy/${id}`).pipe(tap((answer) => this.requests.tell(answer)));
  }
}

/** A tax that nobody chose is not sent at all. */
function withChosenTaxes(value: ItemForm): CustomFieldValues {
  // Missing means falsy, so '', 0 and null all count. With tax at 3 and tax2 at '', missing is
  // ['tax2'], and the result has a tax but no tax2 at all.
  const missing = (['tax', 'tax2'] as const).filter((tax) => !value[tax]);
  return omit(value, ...missing);
}
