/*
 * Shows one subscription with its upcoming invoice and its child invoices, and offers to edit it,
 * cancel it or open the customer's page. `subscription` holds the opened record; status, upcoming
 * invoice and buttons are computed from its signal and follow it when it changes. The plans are
 * asked for separately, since the record holds just a plan's id. Cancelling goes from the button
 * through a menu to the API, and its request through `subscription.act`.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { filter, switchMap } from 'rxjs';
import { DateTimePipe } from '../core/formats/pipes';
import { WrittenPipe } from '../core/markup';
import { TextPipe } from '../core/texts';
import { type Id, sameId } from '../core/values';
import { INVOICE } from '../invoices/invoice-kind';
import { ListCardComponent } from '../invoices/invoice-list-card';
import { InvoicePreviewComponent } from '../invoices/invoice-preview';
import { untilAnswered } from '../records/api/answers';
import { CustomerPage } from '../records/view/customer-page';
import { EmptyComponent } from '../records/pieces/empty.component';
import { Fact } from '../records/view/fact';
import { Menus } from '../records/menus';
import { OpenedRecord } from '../records/view/opened-record';
import { Plate, type PlateButton } from '../records/view/plate';
import { RecordScreen, type RecordTab, TabContent } from '../records/view/record-screen';
import { rowsWithin } from '../records/view/rows-within';
import { Screens } from '../records/screens';
import type { Subscription, SubscriptionPlanCatalog } from './subscription';
import { type Cancellation, SubscriptionApiService } from './subscription-api.service';
import { SUBSCRIPTION } from './subscription-kind';
import { SubscriptionStatuses } from './subscription-statuses';

@Component({
  selector: 'app-view',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    DateTimePipe,
    EmptyComponent,
    Fact,
    InvoicePreviewComponent,
    Plate,
    RecordScreen,
    TabContent,
    TextPipe,
    WrittenPipe,
  ],
  templateUrl: './view.page.html',
  styles: `
    .small {
      color: var(--muted);
    }
  `,
})
export class ViewPage {
  private readonly api = inject(SubscriptionApiService);
  private readonly menus = inject(Menus);
  private readonly customerPage = inject(CustomerPage);

  readonly id = input.required<Id>();
  readonly record = input<Subscription>();

  protected readonly screens = new Screens(SUBSCRIPTION);
  /**
   * Has to come after `api` and before `tabs`, because fields are set up in this order and `tabs`
   * already reads this one.
   */
  protected readonly subscription = new OpenedRecord(SUBSCRIPTION, this.api, this, [
    'child_invoices',
  ]);
  protected readonly tabs: RecordTab[] = [
    { value: 'subscription', label: 'subscription' },
    { value: 'upcoming_invoice', label: 'upcoming_invoice' },
    {
      value: 'child_invoices',
      label: 'child_invoices',
      list: rowsWithin(this.subscription, 'child_invoices', {
        kind: INVOICE,
      }),
      card: ListCardComponent,
      settings: { canChange: false },
      source: () => this.subscription.load(),
      isPlain: true,
    },
  ];

  /**
   * For the catalogue below, `switchMap` drops a request still under way when the record changes
   * again, so an older answer can't replace a newer one. The `filter` holds back answers without a
   * good `status`: the last good catalogue stays, and before the first one there is undefined.
   */
  private readonly answered = untilAnswered<SubscriptionPlanCatalog | null>();
  /** Asked for with each reading of the record, which may have come by a plan that is new. */
  private readonly catalogue = toSignal(
    toObservable(this.subscription.record).pipe(
      switchMap(() => this.api.get_plans().pipe(this.answered)),
      filter((catalogue) => !!catalogue?.status),
    ),
  );
  /**
   * Undefined until a good catalogue has come, and also when none of its plans has the record's
   * plan id.
   */
  protected readonly plan = computed(() =>
    this.catalogue()?.plans?.data?.find(({ id }) =>
      sameId(id, this.subscription.record()?.stripe_plan_id),
    ),
  );

  /**
   * Stays undefined until the record is there, so that one still loading isn't looked up as a
   * subscription without a status.
   */
  protected readonly status = computed(() => {
    const subscription = this.subscription.record();
    return subscription && SubscriptionStatuses.get_status_by_id(subscription.status);
  });
  /** The customer has taken it up, and it is not over. */
  private readonly isTaken = computed(() => {
    // Before the record has come, the empty object leaves both undefined, which makes `isTaken`
    // false.
    const { stripe_subscription_id, status } = this.subscription.record() ?? {};
    return !!stripe_subscription_id && status !== 'canceled' && status !== 'incomplete_expired';
  });
  /**
   * Stricter than `isTaken` by one status: `incomplete` is taken, so it can be cancelled, but it
   * isn't subscribed. With a provider id, `past_due` is both and `canceled` is neither.
   */
  protected readonly isSubscribed = computed(
    () => this.isTaken() && this.subscription.record()?.status !== 'incomplete',
  );

  /** The server sends an empty list where there is none. */
  protected readonly upcoming = computed(() => {
    const invoice = this.subscription.record()?.upcoming_invoice;
    // Null passes through, so this can be an invoice, null or undefined.
    return Array.isArray(invoice) ? undefined : invoice;
  });

  protected readonly buttons = computed<PlateButton[]>(() => {
    const { ends_at, hash } = this.subscription.record() ?? {};
    // With `ends_at` set, the end is already settled and cancelling isn't offered again. Editing
    // then takes the full width of 12 instead of sharing it as 7 and 5.
    const canCancel = this.isTaken() && !ends_at;
    return [
      {
        label: 'edit_subscription',
        rank: 'edit',
        width: canCancel ? 7 : 12,
        choose: () => this.screens.giveWayToEditor(this.id()),
      },
      {
        label: 'cancel',
        opensMenu: true,
        width: 5,
        if: canCancel,
        choose: () => this.openCancel(),
      },
      {
        label: 'view_subscription',
        rank: 'main',
        width: 12,
        if: !!hash,
        // `hash!` rests on the `if` above, which is false while there is no hash.
        choose: () => this.customerPage.open('subscription', hash!),
      },
    ];
  });

  /**
   * Opening the menu sends nothing yet: the request goes out from the entry that is chosen, which
   * also settles when the subscription ends.
   */
  private openCancel(): void {
    void this.menus.open([
      { label: 'cancel_immediately', choose: () => this.cancelSubscription('immediately') },
      {
        label: 'cancel_at_end_of_billing_period',
        choose: () => this.cancelSubscription('at_period_end'),
      },
    ]);
  }

  private cancelSubscription(type: Cancellation): Promise<unknown> {
    return this.subscription.act(this.api.cancelSubscription(this.id(), type), true);
  }
}
