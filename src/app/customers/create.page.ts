/*
 * Builds the form for one customer and hands it to an Editing, which is given the API service, the
 * form and the id from the input. A stored customer passes through valuesOf on its way into the
 * form, and filled then decides whether the currency may still be changed. Currencies and groups
 * are computed from signals, so choices that arrive late reach fields already on screen. The
 * fields are grouped under two tabs, with the customer's details first.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input, signal } from '@angular/core';
import { FormControl, FormGroup, ReactiveFormsModule } from '@angular/forms';
import { TextPipe, Texts } from '../core/texts';
import { type Id, isOn } from '../core/values';
import { offered } from '../records/api/answers';
import { countryChoices } from '../records/api/country-api.service';
import { currencyChoices, CurrencyApiService } from '../records/api/currency-api.service';
import { CustomFieldsComponent } from '../records/custom-fields/custom-fields.component';
import { Editing } from '../records/editor/editing';
import { Editor } from '../records/editor/editor';
import { toLineBreaks } from '../records/api/encoding';
import { customFieldsOf, id, required, text, tick } from '../records/fields/controls';
import { ChoiceField, choicesFrom } from '../records/fields/choice-field';
import { LanguageField } from '../records/fields/language-field';
import { TextField } from '../records/fields/text-field';
import { TickField } from '../records/fields/tick-field';
import type { Tab } from '../records/pieces/tab-strip';
import { CustomerApiService } from './customer-api.service';
import { CUSTOMER } from './customer-kind';

/** The fields in the order in which they are shown and sent. */
const customerForm = () =>
  new FormGroup({
    show_primary_contact: tick(),
    company: required(''),
    vat: text(),
    phonenumber: text(),
    website: text(),
    groups_in: new FormControl<Id[] | ''>('', { nonNullable: true }),
    default_currency: id(),
    default_language: text(),
    address: text(),
    city: text(),
    state: text(),
    zip: text(),
    country: id(),
    billing_street: text(),
    billing_city: text(),
    billing_state: text(),
    billing_zip: text(),
    billing_country: id(),
    shipping_street: text(),
    shipping_city: text(),
    shipping_state: text(),
    shipping_zip: text(),
    shipping_country: id(),
    update_all_other_transactions: tick(),
    update_credit_notes: tick(),
    custom_fields: customFieldsOf('customers'),
  });

/** Creates a customer, or edits one. */
@Component({
  selector: 'app-create',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    ChoiceField,
    CustomFieldsComponent,
    Editor,
    LanguageField,
    ReactiveFormsModule,
    TextField,
    TextPipe,
    TickField,
  ],
  templateUrl: './create.page.html',
})
export class CreatePage {
  private readonly api = inject(CustomerApiService);
  private readonly texts = inject(Texts);

  readonly id = input<string>();

  protected readonly form = customerForm();
  /**
   * Field initialisers run from top to bottom, so api, form and id have to stand above this one.
   * The id goes in as a signal, not as a value, because Angular sets inputs only after the
   * component has been constructed.
   */
  protected readonly editing = new Editing({
    kind: CUSTOMER,
    api: this.api,
    form: this.form,
    id: this.id,
    // The spread comes first so that the keys below it win over the stored ones. Groups shrink to
    // their ids: [{ groupid: '3' }, { groupid: '5' }] becomes ['3', '5'], and a customer without
    // customer_groups gets an empty list.
    valuesOf: (customer) => ({
      ...customer,
      show_primary_contact: isOn(customer.show_primary_contact),
      groups_in: customer.customer_groups?.map(({ groupid }) => groupid) ?? [],
      // Nothing stored means the system's default, which the empty text stands for.
      default_language: customer.default_language ?? '',
      address: toLineBreaks(customer.address),
      billing_street: toLineBreaks(customer.billing_street),
      shipping_street: toLineBreaks(customer.shipping_street),
    }),
    // Documents have amounts in the customer's currency, which can't be changed any more. It is sent along.
    filled: ({ invoices_available, estimates_available, creditnotes_available }) => {
      // One kind of document is enough to lock the currency. Angular drops a disabled control from
      // form.value and keeps it in getRawValue().
      if (invoices_available || estimates_available || creditnotes_available) {
        this.form.controls.default_currency.disable();
      }
    },
  });

  protected readonly tabs: Tab[] = [
    { value: 'customer_details', label: 'customer_profile_details' },
    { value: 'billing_shipping', label: 'billing_shipping' },
  ];
  protected readonly selectedTab = signal('customer_details');

  protected readonly countries = countryChoices();
  private readonly knownCurrencies = inject(CurrencyApiService).getCurrenciesData();
  /**
   * The system's default leads the list under '0' and is on offer even while no currencies are
   * known.
   */
  protected readonly currencies = computed(() => [
    { value: '0', text: this.texts.of('system_default_string') },
    ...currencyChoices(this.knownCurrencies()),
  ]);
  private readonly offeredGroups = offered(this.api.get_groups());
  protected readonly groups = computed(() => choicesFrom(this.offeredGroups(), 'id', 'name'));
}
