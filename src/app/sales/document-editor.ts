import { computed, effect, inject, type Signal, signal, untracked } from '@angular/core';
import type { FormControl, FormGroup } from '@angular/forms';
import { map, type Observable } from 'rxjs';
import { CommonApiService } from '../core/common-api.service';
import type { CurrencyFormat } from '../core/formats/numbers';
import { DateTimePipe } from '../core/formats/pipes';
import { type CrmSettings, SettingsHelper } from '../core/settings-helper';
import { type TextKey, Texts } from '../core/texts';
import { TavToastService } from '../core/toast.service';
import { type Id, isOn, sameId } from '../core/values';
import {
  clientOf,
  CustomerChoice,
  type CustomerKept,
  type KnownCustomer,
  type KnownProject,
  projectOf,
  type ProjectKept,
} from '../customers/customer-choice';
import { offered } from '../records/api/answers';
import {
  billedIn,
  currencyChoices,
  CurrencyApiService,
  fillCurrency,
} from '../records/api/currency-api.service';
import { type EditedKind, Editing } from '../records/editor/editing';
import { toLineBreaks } from '../records/api/encoding';
import { fillUntouched, knowsCurrency, valuesIn } from '../records/fields/controls';
import { fillDates } from '../records/fields/fill-dates';
import { type ApiResult, rowsOf } from '../records/api/record-api.service';
import type { Catalogue } from './catalogue';
import { type EditableDocument, shippingFlag, storedValues } from './document-form';
import { DocumentLines, type StoredDocument } from './document-lines';
import type { DocumentValues } from './line';
import type { QuantityKind } from './line-fields';
import type { DiscountType } from './totals';

/** The record that a new document is made from, and the call that makes it. */
export interface DocumentStart {
  source: StoredDocument & {
    client?: KnownCustomer;
    project_data?: KnownProject | null;
    currency?: Id;
  };
  title: TextKey;
  store: (value: DocumentValues) => Observable<ApiResult>;
}

interface DocumentControls {
  discount_type: FormControl<DiscountType>;
  adjustment: FormControl<number | string | null>;
  show_quantity_as: FormControl<QuantityKind>;
  currency: FormControl<Id | null>;
}

/** What an editor needs of a stored document beside its fields. */
type Stored = EditableDocument & CurrencyFormat & ProjectKept & CustomerKept;

export interface EditedDocument<T extends object, V extends DocumentValues, F> extends Omit<
  EditedKind<T, V>,
  'valuesOf' | 'form' | 'values' | 'replaces' | 'attach'
> {
  form: F;
  catalogue: Catalogue;
  /** Told when somebody saves a document without a line. */
  missing: TextKey;
  /** What only this kind's form holds of a stored document. */
  valuesOf?: (document: T) => object;
  /** How a search narrows the projects: to active ones, unless said otherwise. */
  projectFilters?: object;
  /** What is sent beside the form's own values. */
  more?: (document: T | undefined) => object;
  /** The customer of a new document, where it is known beforehand. */
  client?: Signal<KnownCustomer | undefined>;
  start?: Signal<DocumentStart | undefined>;
}

/** What the editors of all sales documents do. */
export class DocumentEditor<
  T extends Stored,
  V extends DocumentValues,
  F extends FormGroup & { controls: DocumentControls },
> {
  private readonly toasts = inject(TavToastService);
  private readonly texts = inject(Texts);
  private readonly dates = inject(DateTimePipe);
  private readonly crm = inject(SettingsHelper);
  private readonly settings = this.crm.current;
  private readonly common = inject(CommonApiService);

  readonly form: F;
  readonly name: string;
  readonly editing: Editing<T, V>;
  readonly lines: DocumentLines;
  readonly catalogue: Catalogue;
  /** Of a document that bills a customer. */
  readonly customer?: CustomerChoice;
  /** As the server told it last, which may be just before a save. */
  private stored?: T;
  /** The save that runs began with "Save as Draft". */
  readonly isDrafting = signal(false);

  private readonly known = inject(CurrencyApiService).getCurrenciesData();
  readonly currencies = computed(() => currencyChoices(this.known()));
  readonly taxes = offered(
    this.common
      .tax_data()
      .pipe(map((answer) => rowsOf(answer).map(({ name, taxrate }) => ({ name, taxrate })))),
  );

  /** Settings that come again bring a number that has gone up, and nothing else. */
  private hasNotes = false;
  readonly value: Signal<ReturnType<F['getRawValue']>>;
  /** Amounts show in the document's own currency, from the moment that it is known. */
  readonly currency = computed<CurrencyFormat | undefined>(() => {
    const { currency } = this.value() as { currency: Id | null };
    return this.known().find(({ id }) => sameId(id, currency)) ?? this.editing.record();
  });

  constructor(private readonly options: EditedDocument<T, V, F>) {
    const { form, kind, api, id, start } = options;
    this.form = form;
    this.name = kind.name;
    this.catalogue = options.catalogue;
    this.value = valuesIn(form);
    form.addValidators(knowsCurrency);
    this.lines = new DocumentLines(form);
    if (form.get('clientid')) this.customer = this.billedCustomer();
    this.editing = new Editing<T, V>({
      kind,
      id,
      form,
      api: {
        get: (id) => api.get(id),
        store: (value) => start?.()?.store(value) ?? api.store(value),
        update: (id, value) => api.update(id, value),
      },
      valuesOf: (document) => this.valuesOf(document),
      filled: (document) => {
        this.stored = document;
        this.take(document);
        options.filled?.(document);
      },
      values: () => this.values(),
      replaces: (document) => {
        this.stored = document;
        this.lines.replace(document);
      },
    });
    fillCurrency(form, this.known);
    effect(() => this.fillNew());
    fillDates(form, (today) => (id() ? {} : { date: today }));
    effect(() => {
      const given = [start?.(), options.client?.()] as const;
      untracked(() => this.begin(...given));
    });
  }

  /** What the editor is called while it makes a document from another record. */
  readonly startTitle = () => this.options.start?.()?.title;

  get prefix(): string {
    const stored = this.editing.record() as { prefix?: string } | undefined;
    return stored?.prefix ?? String(this.setting(`${this.name}_prefix`) ?? '');
  }

  async save(isDraft = false): Promise<void> {
    if (!this.lines.lines().length) {
      return this.toasts.show(this.texts.of(this.options.missing), 'danger');
    }
    if (this.editing.saving.isRunning()) return;
    this.isDrafting.set(isDraft);
    await this.editing.save();
    this.isDrafting.set(false);
    // Refused, perhaps for its number.
    if (!this.editing.saving.isRunning()) this.askForNumber();
  }

  private values(): V {
    const { tags, ...written } = this.form.getRawValue() as { tags?: string };
    return {
      ...written,
      ...this.options.more?.(this.stored),
      removed_items: this.lines.removed_items,
      ...this.lines.sent(),
      ...(tags !== undefined && { tags }),
      ...(this.isDrafting() && { save_as_draft: true }),
      lines: this.lines.lines(),
    } as unknown as V;
  }

  private valuesOf(document: T): object {
    const flag = shippingFlag(this.name);
    return {
      ...storedValues(document, this.dates),
      [flag]: isOn((document as object as Record<string, string>)[flag]),
      ...this.options.valuesOf?.(document),
    };
  }

  private take(document: T): void {
    this.lines.take(document);
    const client = clientOf(document);
    if (client) this.customer?.preset(client, projectOf(document));
  }

  /** A new document for a customer, or made from another record. */
  private begin(start?: DocumentStart, client?: KnownCustomer): void {
    if (client) this.beginWith(client, client.default_currency);
    if (!start) return;
    const { source } = start;
    const { currency, discount_type = '', adjustment = 0 } = source;
    this.form.patchValue({ currency, discount_type, adjustment });
    this.lines.begin(source);
    if (source.client) this.beginWith(source.client, currency, source.project_data);
  }

  private beginWith(client: KnownCustomer, currency?: Id, project?: KnownProject | null): void {
    if (!this.customer) return;
    this.customer.preset(client, project);
    this.bill(client, currency);
  }

  private bill(addressee: KnownCustomer | EditableDocument, currency: Id | undefined): void {
    this.form.patchValue({
      ...addressOf(addressee, 'billing'),
      ...addressOf(addressee, 'shipping'),
      currency: billedIn(currency, this.known()) ?? null,
    });
  }

  /** What a new document starts with arrives bit by bit; what the user has written stays. */
  private fillNew(): void {
    const number = this.setting(`next_${this.name}_number`);
    const notes = {
      clientnote: toLineBreaks(this.setting(`predefined_clientnote_${this.name}`)),
      terms: toLineBreaks(this.setting(`predefined_terms_${this.name}`)),
    };
    if (this.options.id()) return;
    fillUntouched(this.form, this.hasNotes ? { number } : { number, ...notes });
    this.hasNotes ||= !!this.settings();
  }

  /** A colleague may have taken the number while a new document was being written. */
  private askForNumber(): void {
    if (!this.options.id() && this.crm.isKnown()) this.crm.get(true);
  }

  private setting(name: string): string | undefined {
    return this.settings()?.[name as keyof CrmSettings] as string | undefined;
  }

  /** A customer that somebody picks brings their addresses and their currency along. */
  private billedCustomer(): CustomerChoice {
    return new CustomerChoice(this.form, {
      searchWithin: () => this.options.projectFilters ?? { active: '1' },
      chosen: (customer, isSame) => {
        const document = this.editing.record();
        // What a stored document says of its customer stays, though they may have moved since.
        if (!customer || (isSame && document)) return;
        const source = document ?? this.options.start?.()?.source;
        const isOwn = sameId(customer.userid, source && clientOf(source)?.userid);
        // The prices that another record has brought are in that record's currency.
        if (isOwn && !document) return this.bill(customer, source?.currency);
        // Of the one who came with it, only the name may be known. The document says the rest.
        const isNamed = isOwn && customer.default_currency === undefined;
        if (isNamed && document) this.bill(document, document.currency);
        else this.bill(customer, customer.default_currency);
      },
    });
  }
}

function addressOf(told: KnownCustomer | EditableDocument, kind: 'billing' | 'shipping'): object {
  return {
    [`${kind}_street`]: toLineBreaks(told[`${kind}_street`]),
    [`${kind}_city`]: told[`${kind}_city`] ?? '',
    [`${kind}_state`]: told[`${kind}_state`] ?? '',
    [`${kind}_zip`]: told[`${kind}_zip`] ?? '',
    [`${kind}_country`]: told[`${kind}_country`] ?? '',
  };
}
