/*
 * Sends the requests for subscriptions. The base class gets the resource name and the columns to
 * sort by; the methods here add plans, storing, updating and cancelling. They return observables
 * that callers may hand on, as the view page does when it gives the cancel request to its opened
 * record.
 */
import { Injectable } from '@angular/core';
import type { Observable } from 'rxjs';
import type { Id } from '../core/values';
import { formOf } from '../records/api/encoding';
import { type ApiResult, RecordApiService } from '../records/api/record-api.service';
import type { Subscription, SubscriptionPlanCatalog } from './subscription';

/** When a subscription ends that somebody cancels. */
export type Cancellation = 'immediately' | 'at_period_end';

@Injectable({ providedIn: 'root' })
export class SubscriptionApiService extends RecordApiService<Subscription> {
  constructor() {
    super({
      name: 'subscriptions',
      sorts: [
        { key: 'id', name: 'id' },
        { key: 'name', name: 'subscription_name' },
        { key: 'company', name: 'client' },
        { key: 'project_name', name: 'project' },
        { key: 'status', name: 'subscription_status' },
        { key: 'next_billing_cycle', name: 'next_billing_cycle' },
        { key: 'date_subscribed', name: 'date_subscribed', default_order: 'desc' },
      ],
    });
  }

  /** The server asks the payment provider for them. */
  get_plans(): Observable<SubscriptionPlanCatalog | null> {
    return this.act('get_plans');
  }

  store(value: object): Observable<ApiResult> {
    return this.post(formOf(value));
  }

  update(id: Id, value: object): Observable<ApiResult> {
    return this.put(id, value);
  }

  /**
   * The type travels in the query: id 7 at the end of its period gives
   * `cancel/7?type=at_period_end`.
   */
  cancelSubscription(id: Id, type: Cancellation): Observable<ApiResult> {
    return this.act(`cancel/${id}?type=${type}`);
  }
}
