/*
 * Creates a catalogue item, or edits one when id is set. An Editing object ties the form to the
 * record: valuesOf turns the item into form values, and values turns the form back into what is
 * saved. The currency rates are the one part of the form that grows while the page runs. Their
 * controls come from two sides, the loaded item and the list of currencies, and both go through
 * addRate, which adds a name only once.
 */
import { ChangeDetectionStrategy, Component, computed, effect, inject, input } from '@angular/core';
import { FormControl, FormGroup, FormRecord, ReactiveFormsModule } from '@angular/forms';
import { map } from 'rxjs';
import { CommonApiService } from '../core/common-api.service';
import { TextPipe, Texts } from '../core/texts';
import { isOn } from '../core/values';
import { offered } from '../records/api/answers';
import { type Currency, CurrencyApiService } from '../records/api/currency-api.service';
import { CustomFieldsComponent } from '../records/custom-fields/custom-fields.component';
import { Editing } from '../records/editor/editing';
import { Editor } from '../records/editor/editor';
import { omit, toLineBreaks } from '../records/api/encoding';
import { amount, customFieldsOf, id, required, text } from '../records/fields/controls';
import type { Choice } from '../records/fields/choice';
import { ChoiceField, choicesFrom } from '../records/fields/choice-field';
import { TextField } from '../records/fields/text-field';
import { rowsOf } from '../records/api/record-api.service';
import { type CurrencyRate, isCurrencyRate, taxesOf } from './item';
import { ItemApiService } from './item-api.service';
import { ITEM } from './item-kind';

/** The fields in the order in which they are sent. */
const itemForm = () =>
  new FormGroup({
    description: required(''),
    long_description: text(),
    rate: amount(''),
    tax: id(),
    tax2: id(),
    unit: text(),
    group_id: id(),
    /** One for each currency but the base one, under the name that the server gives it. */
    rates: new FormRecord<FormControl<number | string | null>>({}),
    custom_fields: customFieldsOf('items'),
  });

/** Creates an item of the catalogue, or edits one. */
@Component({
  selector: 'app-create',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [ChoiceField, CustomFieldsComponent, Editor, ReactiveFormsModule, TextField, TextPipe],
  templateUrl: './create.page.html',
})
export class CreatePage {
  private readonly api = inject(ItemApiService);
  private readonly texts = inject(Texts);

  readonly id = input<string>();

  protected readonly form = itemForm();
  /**
   * Fields are initialised from top to bottom, so api, id and form have to stand above this one,
   * which reads all three.
   */
  protected readonly editing = new Editing({
    kind: ITEM,
    api: this.api,
    form: this.form,
    id: this.id,
    valuesOf: (item) => {
      // The record names its taxes in its own way, which taxesOf evens out. A missing tax becomes
      // '', which ItemApiService later leaves out of the request.
      const [tax, tax2] = taxesOf(item);
      return {
        description: item.description,
        long_description: toLineBreaks(item.long_description),
        rate: item.rate,
        tax: tax?.id ?? '',
        tax2: tax2?.id ?? '',
        unit: item.unit ?? '',
        group_id: item.group_id ?? '',
        // Their fields follow below; what a colleague changes of them counts from here on.
        rates: Object.fromEntries(Object.entries(item).filter(([name]) => isCurrencyRate(name))),
      };
    },
    // Also without the currencies' names, so that a save never empties them.
    filled: (item) => {
      // A rate that is undefined becomes '' through addRate's default value, while null is passed
      // on as null.
      for (const name of Object.keys(item).filter(isCurrencyRate)) this.addRate(name, item[name]);
    },
    values: () => {
      const written = this.form.getRawValue();
      // Lifts the rates out of their group to the top level, where the item's record has them too:
      // rates with rate_currency_2 at '5' becomes rate_currency_2 at '5' beside description and
      // rate.
      return { ...omit(written, 'rates'), ...written.rates };
    },
    // The return type is written out because the function refers to the very field that is being
    // initialised, whose type could otherwise not be inferred.
    leave: (): unknown => this.editing.screens.close(),
  });

  private readonly currencies = inject(CurrencyApiService).getCurrenciesData();
  protected readonly baseCurrency = computed(() =>
    this.currencies().find(({ isdefault }) => isOn(isdefault)),
  );
  /** None while the item that is edited has not arrived, whose rates they will show. */
  protected readonly otherCurrencies = computed(() => {
    // Controls added before the item is there would start empty, and addRate would then skip the
    // item's own rates. Reading record() also makes the effect below run again once the item
    // arrives.
    if (this.id() && !this.editing.record()) return [];
    // Comparing by reference is enough, since the base currency is found in this same array. When
    // no currency is marked as default, all of them stay in.
    return this.currencies().filter((currency) => currency !== this.baseCurrency());
  });

  private readonly offeredTaxes = offered(inject(CommonApiService).tax_data().pipe(map(rowsOf)));
  /** The CRM's taxes, and those of the item that the CRM did not tell. */
  protected readonly taxes = computed<Choice[]>(() => {
    const item = this.editing.record();
    const own = item ? taxesOf(item).filter((tax) => !!tax) : [];
    // Keyed by the id as text, so that 3 and '3' count as one tax. The item's own taxes come last
    // and a Map keeps the later value, so they replace an offered tax with the same id but stay at
    // its place in the order.
    const taxes = [...this.offeredTaxes(), ...own].map((tax) => [String(tax.id), tax] as const);
    // Number drops trailing zeros: a taxrate of '18.00' with the name VAT reads '18% VAT'.
    return Array.from(new Map(taxes).values(), ({ id, name, taxrate }) => ({
      value: id,
      text: `${Number(taxrate)}% ${name}`,
    }));
  });

  private readonly offeredGroups = offered(this.api.getGroups());
  protected readonly groups = computed(() => choicesFrom(this.offeredGroups(), 'id', 'name'));

  constructor() {
    effect(() => {
      // The currency with id 3 gets the control rate_currency_3, the same name under which an
      // item's record holds that rate.
      for (const { id } of this.otherCurrencies()) this.addRate(`rate_currency_${id}`);
    });
  }

  protected rateIn(currency: Currency | undefined): string {
    const label = this.texts.of('item_rate_placeholder');
    return currency ? `${label} - ${currency.name}` : label;
  }

  private addRate(name: CurrencyRate, value: string | null = ''): void {
    const { rates } = this.form.controls;
    // A known name is left alone, so a rate that was loaded or typed survives a second call, and
    // no needless value change is set off by addControl.
    if (!rates.contains(name)) rates.addControl(name, amount(value));
  }
}
