import { ChangeDetectionStrategy, Component, computed, inject, input, signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { FormControl, FormGroup, ReactiveFormsModule } from '@angular/forms';
import { IonContent } from '@ionic/angular/ion-content';
import { NavController } from '@ionic/angular/nav-controller';
import { catchError, firstValueFrom, of } from 'rxjs';
import { TextPipe, Texts } from '../core/texts';
import { type Id, isOn } from '../core/values';
import { CountryApiService } from '../records/country-api.service';
import { CurrencyApiService } from '../records/currency-api.service';
import { CustomFieldsComponent } from '../records/custom-fields/custom-fields.component';
import { toLineBreaks } from '../records/encoding';
import { required, text, tick } from '../records/fields/controls';
import { ChoiceField, choicesFrom } from '../records/fields/choice-field';
import { LanguageField } from '../records/fields/language-field';
import { TextField } from '../records/fields/text-field';
import { TickField } from '../records/fields/tick-field';
import { RecordHeader } from '../records/record-header';
import { SaveButton } from '../records/save-button';
import { Saving } from '../records/saving';
import { type Tab, TabStrip } from '../records/tab-strip';
import { TavLoaderComponent } from '../records/tav-loader.component';
import type { Customer } from './customer';
import { CustomerApiService } from './customer-api.service';

const id = () => new FormControl<Id>('', { nonNullable: true });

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
    custom_fields: new FormGroup({ customers: new FormGroup({}) }),
  });

/** Creates a customer, or edits the one in the address. */
@Component({
  selector: 'app-create',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    ChoiceField,
    CustomFieldsComponent,
    IonContent,
    LanguageField,
    ReactiveFormsModule,
    RecordHeader,
    SaveButton,
    TabStrip,
    TavLoaderComponent,
    TextField,
    TextPipe,
    TickField,
  ],
  templateUrl: './create.page.html',
})
export class CreatePage {
  private readonly api = inject(CustomerApiService);
  private readonly navigation = inject(NavController);
  private readonly texts = inject(Texts);

  readonly id = input<string>();

  protected readonly form = customerForm();
  protected readonly saving = new Saving();
  protected readonly customer = signal<Customer | undefined>(undefined);
  protected readonly isLoading = signal(false);

  protected readonly tabs: Tab[] = [
    { value: 'customer_details', label: 'customer_profile_details' },
    { value: 'billing_shipping', label: 'billing_shipping' },
  ];
  protected readonly selectedTab = signal('customer_details');

  private readonly knownCountries = inject(CountryApiService).countries.use();
  protected readonly countries = computed(() =>
    choicesFrom(this.knownCountries(), 'country_id', 'short_name'),
  );
  private readonly knownCurrencies = inject(CurrencyApiService).currencies.use();
  protected readonly currencies = computed(() => [
    { value: '0', text: this.texts.of('system_default_string') },
    ...this.knownCurrencies().map(({ id, name, symbol }) => ({
      value: id,
      text: `${name} ${symbol}`,
    })),
  ]);
  private readonly offeredGroups = toSignal(this.api.get_groups().pipe(catchError(() => of([]))), {
    initialValue: [],
  });
  protected readonly groups = computed(() => choicesFrom(this.offeredGroups(), 'id', 'name'));

  async ngOnInit(): Promise<void> {
    const id = this.id();
    if (!id) return;
    this.isLoading.set(true);
    const customer = await firstValueFrom(this.api.get(id)).catch(() => undefined);
    this.isLoading.set(false);
    if (!customer) return;
    this.form.patchValue({
      ...customer,
      show_primary_contact: isOn(customer.show_primary_contact),
      groups_in: customer.customer_groups?.map(({ groupid }) => groupid) ?? [],
      address: toLineBreaks(customer.address),
      billing_street: toLineBreaks(customer.billing_street),
      shipping_street: toLineBreaks(customer.shipping_street),
    });
    const { invoices_available, estimates_available, creditnotes_available } = customer;
    if (invoices_available || estimates_available || creditnotes_available) {
      this.form.controls.default_currency.disable();
    }
    this.customer.set(customer);
  }

  protected async save(): Promise<void> {
    const id = this.id();
    // A currency that can't be changed any more is sent along.
    const value = this.form.getRawValue();
    const answer = await this.saving.run(id ? this.api.update(id, value) : this.api.store(value));
    if (!answer) return;
    await this.navigation.navigateForward(`/admin/customers/view/${id ?? answer.insert_id}`, {
      replaceUrl: true,
    });
  }
}
