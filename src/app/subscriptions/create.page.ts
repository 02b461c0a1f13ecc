/*
 * Builds the form for a subscription and keeps its currency in step with the customer. Customers,
 * currencies and the payment provider's catalogue arrive independently, so whatever depends on
 * them is computed from signals and settles as they come. For a stored subscription, valuesOf
 * supplies the plain fields and take enters the customer with the project. On saving, the currency
 * is worked out once more from the customer. When the catalogue comes back without a status,
 * refusal gets a text, and an effect turns that into a form that can't become valid.
 */
import { ChangeDetectionStrategy, Component, computed, effect, inject, input } from '@angular/core';
import { FormControl, FormGroup, ReactiveFormsModule, Validators } from '@angular/forms';
import { DateTimePipe } from '../core/formats/pipes';
import { WrittenPipe } from '../core/markup';
import { TextPipe, Texts } from '../core/texts';
import { type Id, isOn, sameId } from '../core/values';
import { CustomerChoice, projectOf } from '../customers/customer-choice';
import { CustomerFields } from '../customers/customer-fields';
import { arriving } from '../records/api/answers';
import {
  billedIn,
  currencyChoices,
  CurrencyApiService,
  fillCurrency,
} from '../records/api/currency-api.service';
import { Editing } from '../records/editor/editing';
import { Editor } from '../records/editor/editor';
import { toLineBreaks } from '../records/api/encoding';
import { ChoiceField, choicesFrom } from '../records/fields/choice-field';
import { id, knowsCurrency, required, text, tick } from '../records/fields/controls';
import { DateField } from '../records/fields/date-field';
import { SelectField } from '../records/fields/select-field';
import { TextField } from '../records/fields/text-field';
import { TickField } from '../records/fields/tick-field';
import type { Subscription } from './subscription';
import { SubscriptionApiService } from './subscription-api.service';
import { SUBSCRIPTION } from './subscription-kind';

/** The fields in the order in which the server reads them. */
const subscriptionForm = () =>
  new FormGroup(
    {
      stripe_plan_id: required<Id>(''),
      quantity: required<Id | null>(1),
      date: text(),
      name: required(''),
      description: text(),
      description_in_item: tick(),
      clientid: new FormControl<Id | null>(null, Validators.required),
      project_id: new FormControl<Id | null>(null),
      stripe_tax_id: id(),
      stripe_tax_id_2: id(),
      terms: text(),
      /** It follows from the customer. */
      currency: new FormControl<Id | null>({ value: null, disabled: true }, Validators.required),
    },
    knowsCurrency,
  );

/** Creates a subscription, or edits one. */
@Component({
  selector: 'app-create',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    ChoiceField,
    CustomerFields,
    DateField,
    Editor,
    ReactiveFormsModule,
    SelectField,
    TextField,
    TextPipe,
    TickField,
    WrittenPipe,
  ],
  templateUrl: './create.page.html',
  styles: `
    .billing {
      display: grid;
      grid-template-columns: minmax(0, 1fr);
      gap: var(--gap-3);
      padding: var(--gap-3);
      border-radius: var(--radius-card);
      background: color-mix(in srgb, var(--c-primary) 10%, transparent);
    }
  `,
})
export class CreatePage {
  private readonly api = inject(SubscriptionApiService);
  private readonly dates = inject(DateTimePipe);
  private readonly texts = inject(Texts);

  readonly id = input<Id>();

  protected readonly form = subscriptionForm();
  protected readonly customers = new CustomerChoice(this.form, {
    isWhole: true,
    // known is set further down in the class, so this works only for calls that come after all
    // fields have been set up.
    chosen: (customer) =>
      this.form.patchValue({ currency: billedIn(customer?.default_currency, this.known()) }),
  });
  protected readonly editing = new Editing({
    kind: SUBSCRIPTION,
    api: this.api,
    form: this.form,
    id: this.id,
    // The customer and the project aren't among these values: take enters them, because the choice
    // needs the company's name beside the id. A missing tax becomes the empty text, which is the
    // value of the first entry in taxes.
    valuesOf: (subscription) => ({
      stripe_plan_id: subscription.stripe_plan_id,
      quantity: subscription.quantity,
      date: this.dates.transform(subscription.date),
      name: subscription.name,
      description: toLineBreaks(subscription.description),
      description_in_item: isOn(subscription.description_in_item),
      stripe_tax_id: subscription.stripe_tax_id ?? '',
      stripe_tax_id_2: subscription.stripe_tax_id_2 ?? '',
      terms: toLineBreaks(subscription.terms),
      currency: subscription.currency,
    }),
    filled: (subscription) => this.take(subscription),
    values: () => {
      // The raw value also contains disabled controls. The currency starts out disabled, and take
      // disables the customer of a running subscription; form.value would leave out both.
      const value = this.form.getRawValue();
      const own = this.customers.customerOf(value.clientid)?.default_currency;
      // Of a customer who is in no list, only the name is known: the subscription keeps its currency.
      if (own === undefined) return value;
      // The customer's currency goes before the one in the form: if the form still has 1 and the
      // customer is billed in 3, then 3 is sent. Where billedIn finds none, the 1 stays.
      return { ...value, currency: billedIn(own, this.known()) ?? value.currency };
    },
  });

  private readonly catalogue = arriving(this.api.get_plans());
  /**
   * Before the catalogue has come there are no plans. With the nickname 'Basic' and the subtext
   * '10 a month', the first is the text and the second the note. Without a nickname, '10 a month'
   * moves up to be the text and the note is empty, so nothing is shown twice. With neither, the id
   * is shown.
   */
  protected readonly plans = computed(() =>
    (this.catalogue()?.plans?.data ?? []).map(({ id, nickname, subtext = '' }) => ({
      value: id,
      // Not every plan has been given a name.
      text: nickname || subtext || id,
      note: nickname ? subtext : '',
    })),
  );
  /**
   * The entry for no tax is there even before the catalogue, and its empty value is what a
   * subscription without a tax has in the form.
   */
  protected readonly taxes = computed(() => [
    { value: '', text: this.texts.of('no_tax') },
    ...choicesFrom(
      this.catalogue()?.stripe_tax_rates?.data ?? [],
      'id',
      'formated_dispaly_name',
      'subtext',
    ),
  ]);

  private readonly known = inject(CurrencyApiService).getCurrenciesData();
  protected readonly currencies = computed(() => currencyChoices(this.known()));
  /** What runs at the payment provider goes on in its own currency, whatever the customer's is by now. */
  protected readonly isOtherCurrency = computed(() => {
    // A new subscription has no record, hence no next billing cycle, and the answer is false.
    const { next_billing_cycle, clientid, symbol } = this.editing.record() ?? {};
    const own = this.customers.customerOf(clientid)?.default_currency;
    // Of a customer who is in no list, only the name is known.
    if (!next_billing_cycle || own === undefined) return false;
    // The record brings its currency as a symbol, so the customer's is looked up by id to compare
    // symbols. A subscription in $ whose customer is now billed in € gives true. As long as the
    // customer's currency isn't found in the list, the answer is false.
    const currency = billedIn(own, this.known());
    const theirs = this.known().find(({ id }) => sameId(id, currency));
    return !!theirs && theirs.symbol !== symbol;
  });

  /** Why the payment provider offers nothing. Without it, nothing can be saved. */
  protected readonly refusal = computed(() => {
    const catalogue = this.catalogue();
    // No answer yet is not a refusal, so the form isn't blocked while the catalogue is on its way.
    if (!catalogue || catalogue.status) return undefined;
    // An empty message gives way to the general one, too, because the effect below takes an empty
    // text for no refusal.
    return catalogue.subscription_error || this.texts.of('something_went_wrong');
  });

  constructor() {
    fillCurrency(this.form, this.known);
    effect(() => {
      if (!this.refusal()) return;
      // This validator fails whatever the fields hold. It is added, not set, so that knowsCurrency
      // stays in force. Adding one doesn't check the form again, which is why the next line has to
      // follow.
      this.form.addValidators(() => ({ refused: true }));
      this.form.updateValueAndValidity();
    });
  }

  private take(subscription: Subscription): void {
    const { clientid, company = '', next_billing_cycle } = subscription;
    // Stops at an id that is missing, empty, 0 or '0', so no customer is entered who doesn't
    // exist.
    if (!Number(clientid)) return;
    this.customers.preset({ userid: clientid, company }, projectOf(subscription));
    // Once there is a next billing cycle, the customer can't be changed any more. The id is still
    // sent, as values reads the raw form.
    if (next_billing_cycle) this.form.controls.clientid.disable();
  }
}
