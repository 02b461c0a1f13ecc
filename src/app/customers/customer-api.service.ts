/*
 * Reads and writes customers over HTTP, leaving most of the work to the inherited record service,
 * which the constructor tells the name, the delete path and the sort keys. A new customer is sent
 * as FormData put together in three steps, since groups and custom fields need a shape of their
 * own. Updates and changes of status go straight to inherited methods.
 */
import { Injectable } from '@angular/core';
import { map, type Observable } from 'rxjs';
import type { Refusal } from '../core/common-api.service';
import type { Id } from '../core/values';
import { appendValues, type CustomFieldValues, omit } from '../records/api/encoding';
import { type ApiResult, RecordApiService, rowsOf } from '../records/api/record-api.service';
import type { Customer, CustomerGroup } from './customer';

interface CustomerForm extends CustomFieldValues {
  /** The empty text until somebody chooses. */
  groups_in?: unknown;
}

/** The customers, which is also where the other editors find theirs to pick from. */
@Injectable({ providedIn: 'root' })
export class CustomerApiService extends RecordApiService<Customer> {
  constructor() {
    super({
      name: 'customers',
      deletePath: '/vandrix/v1/delete/customers',
      sorts: [
        { key: 'userid', name: 'id' },
        { key: 'company', name: 'clients_company', default_order: 'asc' },
        { key: 'firstname', name: 'contact_primary' },
        { key: 'email', name: 'company_primary_email' },
        { key: 'phonenumber', name: 'clients_phone' },
        { key: 'active', name: 'customer_active' },
        { key: 'customerGroups', name: 'customer_groups' },
        { key: 'datecreated', name: 'date_created' },
      ],
    });
  }

  get_groups(): Observable<CustomerGroup[]> {
    const request = this.http.get<CustomerGroup[] | Refusal>('/vandrix/v1/customer_groups');
    return this.requests.askForRows(request, false).pipe(map(rowsOf));
  }

  store(value: CustomerForm): Observable<ApiResult> {
    const form = new FormData();
    // The form's untouched '' becomes an empty list here.
    appendValues(form, { groups_in: value.groups_in || [] });
    appendValues(form, tickedFields(value));
    // Both omitted keys have been dealt with above and would otherwise be appended a second time.
    appendValues(form, omit(value, 'groups_in', 'custom_fields'));
    return this.post(form);
  }

  update(customer_id: Id, value: object): Observable<ApiResult> {
    return this.put(customer_id, value);
  }

  changeStatus(customer_id: Id, status: 0 | 1): Observable<ApiResult> {
    return this.act(`change_client_status/${customer_id}/${status}`);
  }
}

/** Unlike those of other kinds, customers' custom fields travel without the options that aren't ticked. */
function tickedFields({ custom_fields }: CustomFieldValues): object {
  // Only null and undefined drop out; '', 0 and false are kept.
  const given = Object.entries(custom_fields?.['customers'] ?? {}).filter(
    ([, value]) => value !== null && value !== undefined,
  );
  // With { 5: 'Oak', 6: { a: 'x', b: false } } the result holds 'Oak' under
  // custom_fields[customers][5] and ['x'] under custom_fields[customers][6].
  return Object.fromEntries(
    given.map(([id, value]) => [
      `custom_fields[customers][${id}]`,
      typeof value === 'object' ? Object.values(value!).filter((each) => each !== false) : value,
    ]),
  );
}
