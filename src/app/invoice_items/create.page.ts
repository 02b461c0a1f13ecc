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
import { FormControl, FormGroup, FormRecord, ReactiveFormsModule } from '@angular/forms';
import { IonContent } from '@ionic/angular/ion-content';
import { NavController } from '@ionic/angular/nav-controller';
import { catchError, firstValueFrom, map, of } from 'rxjs';
import { CommonApiService } from '../core/common-api.service';
import { sendAppEvent } from '../core/events';
import { TextPipe, Texts } from '../core/texts';
import { type Id, isOn } from '../core/values';
import { type Currency, CurrencyApiService } from '../records/currency-api.service';
import { CustomFieldsComponent } from '../records/custom-fields/custom-fields.component';
import { omit, toLineBreaks } from '../records/encoding';
import { required, text } from '../records/fields/controls';
import type { Choice } from '../records/fields/choice';
import { ChoiceField, choicesFrom } from '../records/fields/choice-field';
import { TextField } from '../records/fields/text-field';
import { rowsOf } from '../records/record-api.service';
import { RecordHeader } from '../records/record-header';
import { SaveButton } from '../records/save-button';
import { Saving } from '../records/saving';
import { TavLoaderComponent } from '../records/tav-loader.component';
import { type CurrencyRate, isCurrencyRate, type Item, taxesOf } from './item';
import { ItemApiService } from './item-api.service';

const id = () => new FormControl<Id>('', { nonNullable: true });
const rate = (value: string | null = '') => new FormControl<number | string | null>(value);

/** The fields in the order in which they are sent. */
const itemForm = () =>
  new FormGroup({
    description: required(''),
    long_description: text(),
    rate: rate(),
    tax: id(),
    tax2: id(),
    unit: text(),
    group_id: id(),
    /** One for each currency but the base one, under the name that the server gives it. */
    rates: new FormRecord<ReturnType<typeof rate>>({}),
    custom_fields: new FormGroup({ items: new FormGroup({}) }),
  });

/** Creates an item of the catalogue, or edits the one in the address. */
@Component({
  selector: 'app-create',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    ChoiceField,
    CustomFieldsComponent,
    IonContent,
    ReactiveFormsModule,
    RecordHeader,
    SaveButton,
    TavLoaderComponent,
    TextField,
    TextPipe,
  ],
  templateUrl: './create.page.html',
})
export class CreatePage {
  private readonly api = inject(ItemApiService);
  private readonly navigation = inject(NavController);
  private readonly texts = inject(Texts);

  readonly id = input<string>();

  protected readonly form = itemForm();
  protected readonly saving = new Saving();
  protected readonly item = signal<Item | undefined>(undefined);
  protected readonly isLoading = signal(false);

  private readonly currencies = inject(CurrencyApiService).currencies.use();
  protected readonly baseCurrency = computed(() =>
    this.currencies().find(({ isdefault }) => isOn(isdefault)),
  );
  /** None while the item that is edited has not arrived, whose rates they will show. */
  protected readonly otherCurrencies = computed(() => {
    if (this.id() && !this.item()) return [];
    return this.currencies().filter((currency) => currency !== this.baseCurrency());
  });

  private readonly offeredTaxes = toSignal(
    inject(CommonApiService)
      .tax_data()
      .pipe(
        map(rowsOf),
        catchError(() => of([])),
      ),
    { initialValue: [] },
  );
  /** The CRM's taxes, and those of the item that the CRM did not tell. */
  protected readonly taxes = computed<Choice[]>(() => {
    const item = this.item();
    const own = item ? taxesOf(item).filter((tax) => !!tax) : [];
    const taxes = [...this.offeredTaxes(), ...own].map((tax) => [String(tax.id), tax] as const);
    return Array.from(new Map(taxes).values(), ({ id, name, taxrate }) => ({
      value: id,
      text: `${Number(taxrate)}% ${name}`,
    }));
  });

  private readonly offeredGroups = toSignal(this.api.getGroups().pipe(catchError(() => of([]))), {
    initialValue: [],
  });
  protected readonly groups = computed(() => choicesFrom(this.offeredGroups(), 'id', 'name'));

  constructor() {
    effect(() => {
      for (const { id } of this.otherCurrencies()) this.addRate(`rate_currency_${id}`);
    });
  }

  async ngOnInit(): Promise<void> {
    const id = this.id();
    if (!id) return;
    this.isLoading.set(true);
    const item = await firstValueFrom(this.api.get(id)).catch(() => undefined);
    this.isLoading.set(false);
    if (!item) return;
    const [tax, tax2] = taxesOf(item);
    this.form.patchValue({
      description: item.description,
      long_description: toLineBreaks(item.long_description),
      rate: item.rate,
      tax: tax?.id ?? '',
      tax2: tax2?.id ?? '',
      unit: item.unit ?? '',
      group_id: item.group_id ?? '',
    });
    // Also without the currencies' names, so that a save never empties them.
    for (const name of Object.keys(item).filter(isCurrencyRate)) this.addRate(name, item[name]);
    this.item.set(item);
  }

  protected rateIn(currency: Currency | undefined): string {
    const label = this.texts.of('item_rate_placeholder');
    return currency ? `${label} - ${currency.name}` : label;
  }

  protected async save(): Promise<void> {
    const id = this.id();
    const written = this.form.getRawValue();
    const value = { ...omit(written, 'rates'), ...written.rates };
    const answer = await this.saving.run(id ? this.api.update(id, value) : this.api.store(value));
    if (!answer) return;
    sendAppEvent(id ? 'admin:invoice_item_updated' : 'admin:invoice_item_created');
    await this.navigation.navigateRoot('/admin/invoice_items');
  }

  private addRate(name: CurrencyRate, value?: string | null): void {
    const { rates } = this.form.controls;
    if (!rates.contains(name)) rates.addControl(name, rate(value));
  }
}
