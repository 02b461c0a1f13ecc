import {
  ChangeDetectionStrategy,
  Component,
  computed,
  effect,
  inject,
  input,
  signal,
} from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ReactiveFormsModule } from '@angular/forms';
import { IonButton } from '@ionic/angular/ion-button';
import { IonCheckbox } from '@ionic/angular/ion-checkbox';
import { IonContent } from '@ionic/angular/ion-content';
import { IonRadio } from '@ionic/angular/ion-radio';
import { IonRadioGroup } from '@ionic/angular/ion-radio-group';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { ModalController } from '@ionic/angular/modal-controller';
import { NavController } from '@ionic/angular/nav-controller';
import { catchError, firstValueFrom, map, of } from 'rxjs';
import { AnimationService } from '../core/animation.service';
import { CommonApiService } from '../core/common-api.service';
import { sendAppEvent } from '../core/events';
import { DateTimePipe } from '../core/formats/pipes';
import { SettingsHelper } from '../core/settings-helper';
import { TextPipe, Texts } from '../core/texts';
import { TavToastService } from '../core/toast.service';
import { type Id, isOn, sameId } from '../core/values';
import type { Customer } from '../customers/customer';
import { CustomerApiService } from '../customers/customer-api.service';
import type { Item } from '../invoice_items/item';
import { ItemApiService } from '../invoice_items/item-api.service';
import { ProjectApiService } from '../projects/project-api.service';
import { CurrencyApiService } from '../records/currency-api.service';
import { CustomFieldsComponent } from '../records/custom-fields/custom-fields.component';
import type { Choice } from '../records/fields/choice';
import { ChoiceField, choicesFrom } from '../records/fields/choice-field';
import { DateField } from '../records/fields/date-field';
import { SelectField } from '../records/fields/select-field';
import { TagsField } from '../records/fields/tags-field';
import { TextField } from '../records/fields/text-field';
import { TickField } from '../records/fields/tick-field';
import { rowsOf } from '../records/record-api.service';
import { RecordHeader } from '../records/record-header';
import { SaveButton } from '../records/save-button';
import { Saving } from '../records/saving';
import { StaffChoices } from '../records/staff-choices.service';
import { type Tab, TabStrip } from '../records/tab-strip';
import { TavLoaderComponent } from '../records/tav-loader.component';
import { AddressFields } from '../sales/address-fields';
import { DocumentCustomer } from '../sales/document-customer';
import { fillUntouched } from '../sales/document-form';
import { DocumentLines } from '../sales/document-lines';
import type { Line } from '../sales/line';
import { LinesEditor } from '../sales/lines-editor';
import { TotalsCard } from '../sales/totals-card';
import type { Invoice } from './invoice';
import { InvoiceApiService } from './invoice-api.service';
import { invoiceForm, isDraft, valuesOf } from './invoice-form';
import { openInvoice } from './open-invoice';

const MONTHS = Array.from({ length: 12 }, (_, index) => index + 1);

/** Writes an invoice, or changes one. As a modal it gives way to the saved invoice. */
@Component({
  selector: 'app-create',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    AddressFields,
    ChoiceField,
    CustomFieldsComponent,
    DateField,
    IonButton,
    IonCheckbox,
    IonContent,
    IonRadio,
    IonRadioGroup,
    IonSpinner,
    LinesEditor,
    ReactiveFormsModule,
    RecordHeader,
    SaveButton,
    SelectField,
    TabStrip,
    TagsField,
    TavLoaderComponent,
    TextField,
    TextPipe,
    TickField,
    TotalsCard,
  ],
  templateUrl: './create.page.html',
})
export class CreatePage {
  private readonly api = inject(InvoiceApiService);
  private readonly common = inject(CommonApiService);
  private readonly itemApi = inject(ItemApiService);
  private readonly dates = inject(DateTimePipe);
  private readonly texts = inject(Texts);
  private readonly toasts = inject(TavToastService);
  private readonly modals = inject(ModalController);
  private readonly animations = inject(AnimationService);
  private readonly navigation = inject(NavController);
  private readonly crm = inject(SettingsHelper);
  protected readonly settings = this.crm.current;

  /** The invoice to change: from the address, or from whoever opens the editor as a modal. */
  readonly id = input<string>();
  readonly invoiceId = input<Id>();
  readonly type = input<'modal' | undefined>();
  /** The customer of a new invoice, where it is known beforehand. */
  readonly client = input<Customer>();

  protected readonly editedId = computed(() => this.id() ?? this.invoiceId());
  protected readonly invoice = signal<Invoice | undefined>(undefined);
  protected readonly isLoading = signal(false);
  protected readonly saving = new Saving();
  protected readonly drafting = new Saving();

  protected readonly form = invoiceForm();
  protected readonly lines = new DocumentLines(this.form);
  protected readonly customer: DocumentCustomer;

  protected readonly selectedTab = signal('customer_details');
  protected readonly tabs: Tab[] = [
    { value: 'customer_details', label: 'invoice_details' },
    { value: 'billing_shipping', label: 'billing_shipping' },
  ];

  private readonly known = inject(CurrencyApiService).currencies.use();
  protected readonly currencies = computed(() =>
    this.known().map(({ id, name, symbol }) => ({ value: id, text: `${name} ${symbol}` })),
  );
  private readonly value = toSignal(this.form.valueChanges);
  /** Amounts show in the document's own currency, from the moment that it is known. */
  protected readonly currency = computed(() => {
    this.value();
    const chosen = this.form.controls.currency.value;
    return this.known().find(({ id }) => sameId(id, chosen)) ?? this.invoice();
  });

  protected readonly paymentModes = toSignal(
    this.common.payment_mode().pipe(
      map((answer) => choicesFrom(rowsOf(answer), 'id', 'name')),
      catchError(() => of([])),
    ),
    { initialValue: [] },
  );
  protected readonly taxes = toSignal(
    this.common.tax_data().pipe(
      map((answer) => rowsOf(answer).map(({ name, taxrate }) => ({ name, taxrate }))),
      catchError(() => of([])),
    ),
    { initialValue: [] },
  );
  protected readonly staff = toSignal(
    inject(StaffChoices)
      .all()
      .pipe(catchError(() => of([]))),
    { initialValue: [] },
  );

  private readonly items = signal<readonly Item[]>([]);
  protected readonly itemChoices = computed(() => choicesFrom(this.items(), 'id', 'name'));

  protected readonly discountTypes: Choice[] = [
    { value: '', text: this.texts.of('no_discount') },
    { value: 'before_tax', text: this.texts.of('discount_type_before_tax') },
    { value: 'after_tax', text: this.texts.of('discount_type_after_tax') },
  ];
  protected readonly recurrences: Choice[] = [
    { value: 0, text: this.texts.of('invoice_add_edit_recurring_no') },
    ...MONTHS.map((month) => ({
      value: month,
      text: this.texts.of('invoice_add_edit_recurring_month', { month }),
    })),
    { value: 'custom', text: this.texts.of('recurring_custom') },
  ];
  protected readonly periods: Choice[] = [
    { value: 'day', text: this.texts.of('invoice_recurring_days') },
    { value: 'week', text: this.texts.of('invoice_recurring_weeks') },
    { value: 'month', text: this.texts.of('invoice_recurring_months') },
    { value: 'year', text: this.texts.of('invoice_recurring_years') },
  ];

  constructor() {
    this.customer = new DocumentCustomer(this.form, {
      customers: inject(CustomerApiService),
      projects: inject(ProjectApiService),
      currencies: this.known,
    });
    effect(() => this.fillNewInvoice());
  }

  async ngOnInit(): Promise<void> {
    void this.customer.loadCustomers();
    void this.loadItems();
    const id = this.editedId();
    const client = this.client();
    if (id) await this.load(id);
    else if (client) await this.customer.preset(client);
  }

  protected readonly searchItems = async (text: string): Promise<Choice[]> => {
    const query = { search: text, offset: 0, limit: 20 };
    const found = await firstValueFrom(this.itemApi.search(query)).catch(() => []);
    this.items.update((items) => [...items, ...found]);
    return choicesFrom(found, 'id', 'name');
  };

  /** An item brings its name, unit and rate, and one tax; what the user described stays. */
  protected readonly entryFrom = (chosen: unknown): Partial<Line> => {
    const item = this.items().find(({ id }) => sameId(id, chosen));
    if (!item) return {};
    const first = { id: item.tax_id_1, name: item.taxname_1, taxrate: item.taxrate_1 };
    const second = { id: item.tax_id_2, name: item.taxname_2, taxrate: item.taxrate_2 };
    const tax = [first, second].find(({ id }) => id && !sameId(id, 0));
    return {
      description: item.name,
      unit: item.unit ?? '',
      rate: Number(item.rate) || 0,
      taxrate: tax ? [{ id: tax.id!, name: tax.name ?? '', taxrate: tax.taxrate ?? 0 }] : [],
    };
  };

  protected setUnlimited(isUnlimited: boolean): void {
    const { cycles } = this.form.controls;
    if (isUnlimited) cycles.reset({ value: 0, disabled: true });
    else cycles.enable();
  }

  protected close(): void {
    void this.modals.dismiss(false, 'dismiss');
  }

  protected async save(isDraftSave = false): Promise<void> {
    // Leaving the discount's field can turn the form invalid with the very tap that saves.
    if (this.form.invalid) return;
    const lines = this.lines.lines();
    if (!lines.length) {
      return this.toasts.show('Please add at least one item to create the invoice', 'danger');
    }
    const id = this.editedId();
    const invoice = this.invoice();
    const { tags, ...written } = this.form.getRawValue();
    const value = {
      ...written,
      removed_items: this.lines.removed_items,
      ...this.lines.sent(),
      ...(invoice && isDraft(invoice) && { number: invoice.number }),
      tags,
      ...(isDraftSave && { save_as_draft: true }),
    };
    const saving = isDraftSave ? this.drafting : this.saving;
    const request = id ? this.api.update(id, value, lines) : this.api.store(value, lines);
    const answer = await saving.run(request);
    if (!answer) return;
    sendAppEvent(id ? 'admin:invoice_updated' : 'admin:invoice_created');
    await this.show(id ?? answer.insert_id!);
  }

  private async show(id: Id): Promise<void> {
    if (this.type() === 'modal') {
      await this.modals.dismiss(false, 'dismiss');
      return openInvoice(this.modals, this.animations, id);
    }
    await this.navigation.navigateForward(`/admin/invoices/view/${id}`, { replaceUrl: true });
  }

  private async load(id: Id): Promise<void> {
    this.isLoading.set(true);
    const [invoice] = await Promise.all([
      firstValueFrom(this.api.get(id)).catch(() => undefined),
      this.crm.settled(),
    ]);
    this.isLoading.set(false);
    if (!invoice) return;
    this.form.patchValue(valuesOf(invoice, this.dates));
    if (isDraft(invoice)) this.form.controls.number.disable();
    if (Number(invoice.cycles)) this.form.controls.cycles.enable();
    this.lines.take(invoice);
    this.invoice.set(invoice);
    const { client, project_data = null } = invoice;
    if (client) await this.customer.preset(client, project_data);
  }

  private async loadItems(): Promise<void> {
    this.items.set(await firstValueFrom(this.itemApi.search()).catch(() => []));
  }

  /** What a new invoice starts with arrives bit by bit; what the user has written stays. */
  private fillNewInvoice(): void {
    const settings = this.settings();
    const modes = this.paymentModes().map(({ value }) => value);
    const currency = this.known().find(({ isdefault }) => isOn(isdefault))?.id;
    if (this.editedId()) return;
    fillUntouched(this.form, {
      number: settings?.next_invoice_number,
      date: this.dates.transform(new Date()),
      clientnote: settings?.predefined_clientnote_invoice,
      terms: settings?.predefined_terms_invoice,
      allowed_payment_modes: modes,
    });
    if (!this.form.controls.currency.value) this.form.patchValue({ currency });
  }
}
