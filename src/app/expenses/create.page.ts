/*
 * Edits an expense in a form, or starts a new one dated today, and saves it together with its
 * receipt. `Editing` moves values between the record and the form: `valuesOf` and `take` fill it,
 * `values` reads it for sending, and `attach` deals with the file. The choices in the selects and
 * the currency are computed from lookups, the form and the stored record, so they settle as each
 * of these arrives. Replacing a receipt takes several requests in a strict order, because the old
 * one has to be deleted before the new one is added.
 */
import {
  ChangeDetectionStrategy,
  Component,
  computed,
  effect,
  inject,
  input,
  signal,
} from '@angular/core';
import { FormControl, FormGroup, ReactiveFormsModule, Validators } from '@angular/forms';
import { defer, map, type Observable } from 'rxjs';
import { TavAlertService } from '../core/alert.service';
import { CommonApiService } from '../core/common-api.service';
import { SharedService } from '../core/events';
import { DateTimePipe } from '../core/formats/pipes';
import { OwnInstallation } from '../core/own-installation';
import { Texts } from '../core/texts';
import { type Id, isOn, sameId } from '../core/values';
import { CustomerChoice, projectOf } from '../customers/customer-choice';
import { CustomerFields } from '../customers/customer-fields';
import { paymentModes } from '../payments/payment-modes';
import { answerTo, offered } from '../records/api/answers';
import { DownloadApiService } from '../records/attachments/download-api.service';
import { DropZone } from '../records/attachments/drop-zone';
import { billedIn, currencyChoices, CurrencyApiService } from '../records/api/currency-api.service';
import { CustomFieldsComponent } from '../records/custom-fields/custom-fields.component';
import { Editing } from '../records/editor/editing';
import { Editor } from '../records/editor/editor';
import type { EditorTab } from '../records/editor/editor-tabs';
import { toLineBreaks } from '../records/api/encoding';
import { type Choice, withOwn } from '../records/fields/choice';
import { ChoiceField } from '../records/fields/choice-field';
import {
  amount,
  customFieldsOf,
  fillUntouched,
  id,
  knowsCurrency,
  required,
  text,
  tick,
  valuesIn,
} from '../records/fields/controls';
import { DateField } from '../records/fields/date-field';
import { RepetitionFields } from '../records/fields/repetition-fields';
import { SelectField } from '../records/fields/select-field';
import { TextField } from '../records/fields/text-field';
import { TickField } from '../records/fields/tick-field';
import { type ApiResult, rowsOf } from '../records/api/record-api.service';
import { repetitionChoices, storedRepetition } from '../records/editor/repetition';
import { isAccepted } from '../records/api/requests';
import type { Expense } from './expense';
import { ExpenseApiService } from './expense-api.service';
import { choicesIn } from './expense-filters';
import { EXPENSE } from './expense-kind';

/** The fields in the order in which the server reads them. */
const expenseForm = () =>
  new FormGroup(
    {
      expense_name: text(),
      note: text(),
      category: required<Id>(''),
      date: required(''),
      amount: new FormControl<Id | null>(null, Validators.required),
      billable: tick(),
      clientid: new FormControl<Id | null>(''),
      project_id: new FormControl<Id | null>(''),
      custom_fields: customFieldsOf('expenses'),
      tax: id(),
      tax2: id(),
      paymentmode: id(),
      reference_no: text(),
      repeat_every: text(),
      repeat_every_custom: amount(''),
      repeat_type_custom: text('day'),
      // Locked while there is no end to the repetition, and then not sent.
      cycles: new FormControl<Id | null>({ value: 0, disabled: true }),
      create_invoice_billable: tick(),
      send_invoice_to_customer: tick(),
      /** It follows from the customer. */
      currency: new FormControl<Id>({ value: '', disabled: true }, { nonNullable: true }),
    },
    knowsCurrency,
  );

/**
 * 19 and "VAT" give "19% VAT". A missing rate or the number 0 leaves the name alone, but a text
 * such as "0.00" counts as a rate and is shown.
 */
const taxText = (name: string, rate?: Id | null) => (rate ? `${rate}% ${name}` : name);

/** Who has never been chosen isn't sent, other than one whom somebody has taken away. */
const unlessEmpty = <T>(value: T) => (value === '' ? undefined : value);

/** Records an expense, or edits one. */
@Component({
  selector: 'app-create',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    ChoiceField,
    CustomerFields,
    CustomFieldsComponent,
    DateField,
    DropZone,
    Editor,
    ReactiveFormsModule,
    RepetitionFields,
    SelectField,
    TextField,
    TickField,
  ],
  templateUrl: './create.page.html',
})
export class CreatePage {
  private readonly api = inject(ExpenseApiService);
  private readonly downloads = inject(DownloadApiService);
  private readonly installation = new OwnInstallation();
  private readonly lookups = inject(CommonApiService);
  private readonly alerts = inject(TavAlertService);
  private readonly shared = inject(SharedService);
  private readonly dates = inject(DateTimePipe);
  private readonly texts = inject(Texts);

  readonly id = input<Id>();

  protected readonly tabs: EditorTab[] = [
    { value: 'expense_details', label: 'expense_details' },
    {
      value: 'billing_shipping',
      label: 'advanced_options',
      fields: ['repeat_every_custom', 'cycles'],
    },
  ];
  protected readonly selectedTab = signal('expense_details');

  protected readonly form = expenseForm();
  protected readonly value = valuesIn(this.form);
  protected readonly customers = new CustomerChoice(this.form, {
    isWhole: true,
    // A customer may pay for what was spent on a project that runs for another one.
    searchWithin: () => ({}),
    // The box is only there while there is a customer to bill.
    chosen: (customer) => {
      // A tick left behind in the hidden box would still be sent, as `billable: 1`.
      if (!customer) this.form.patchValue({ billable: false });
    },
  });
  protected readonly editing = new Editing({
    kind: EXPENSE,
    api: this.api,
    form: this.form,
    id: this.id,
    // Brings a stored expense into the shape of the fields: flags become booleans, the date takes
    // on the CRM's format, and a tax of 0 becomes the empty value of the "no tax" choice. The
    // customer isn't among them, because `take` sets it together with its name.
    valuesOf: (expense) => ({
      expense_name: expense.expense_name ?? '',
      note: toLineBreaks(expense.note),
      category: expense.category,
      date: this.dates.transform(expense.date),
      amount: expense.amount,
      billable: isOn(expense.billable),
      project_id: projectOf(expense)?.id ?? '',
      tax: Number(expense.tax) ? expense.tax : '',
      tax2: Number(expense.tax2) ? expense.tax2 : '',
      paymentmode: expense.paymentmode ?? '',
      reference_no: expense.reference_no ?? '',
      ...storedRepetition(expense),
      create_invoice_billable: isOn(expense.create_invoice_billable),
      send_invoice_to_customer: isOn(expense.send_invoice_to_customer),
    }),
    filled: (expense) => this.take(expense),
    // `form.value` leaves out disabled controls. That is wanted for `cycles`, but the currency is
    // always locked and has to be fetched with `getRawValue`. Only an empty text is turned into
    // undefined for the customer and project; null stays null and so still says that somebody took
    // them away.
    values: () => {
      const { value } = this.form;
      return {
        ...value,
        billable: Number(value.billable),
        clientid: unlessEmpty(value.clientid),
        project_id: unlessEmpty(value.project_id),
        currency: this.form.getRawValue().currency,
      };
    },
    // The id comes in as an argument because the page's own `id` is undefined for a new expense.
    attach: (id) => this.addAttachments(id),
  });

  /** The receipt that was chosen here, and the one that the server has. */
  protected readonly file = signal<File | undefined>(undefined);
  /**
   * Also decides in `addAttachments` whether a receipt has to be replaced. "taxi.pdf" of type
   * "application/pdf" reads "taxi.pdf (application/pdf)"; an empty attachment counts as none.
   */
  protected readonly stored = computed(() => {
    const { attachment, filetype } = this.editing.record() ?? {};
    if (!attachment) return undefined;
    return filetype ? `${attachment} (${filetype})` : attachment;
  });

  private readonly listedCategories = offered(choicesIn(this.lookups.expense_category()));
  /**
   * Combines the listed categories with the one the expense has, and does so again when either the
   * list or the record changes.
   */
  protected readonly categories = computed(() => {
    const { category, category_name } = this.editing.record() ?? {};
    return withOwn(this.listedCategories(), category, category_name);
  });
  protected readonly modes = paymentModes(() => {
    const { paymentmode, payment_mode_name } = this.editing.record() ?? {};
    return { value: paymentmode, text: payment_mode_name ?? '' };
  });
  private readonly listedTaxes = offered(this.lookups.tax_data().pipe(map(rowsOf)));
  /**
   * The empty value is what `valuesOf` makes of a stored tax of 0, so such an expense shows this
   * first entry.
   */
  private readonly taxes = computed<Choice[]>(() => [
    { value: '', text: this.texts.of('no_tax') },
    ...this.listedTaxes().map(({ id, name, taxrate }) => ({
      value: id,
      text: taxText(name, taxrate),
    })),
  ]);
  protected readonly firstTaxes = computed(() => {
    const { tax, tax_name, taxrate } = this.editing.record() ?? {};
    return withOwn(this.taxes(), tax, tax_name && taxText(tax_name, taxrate));
  });
  protected readonly secondTaxes = computed(() => {
    const { tax2, tax_name2, taxrate2 } = this.editing.record() ?? {};
    const text = tax_name2 ? taxText(tax_name2, taxrate2) : '';
    return withOwn(this.taxes(), tax2, text);
  });

  private readonly known = inject(CurrencyApiService).getCurrenciesData();
  /**
   * The first entry has the same empty value that `currency` falls back to, so the select has
   * something to show when no currency is found.
   */
  protected readonly currencies = computed(() => [
    { value: '', text: this.texts.of('system_default_string') },
    ...currencyChoices(this.known()),
  ]);
  /** That of the customer. A stored expense keeps its own until somebody picks another one. */
  private readonly currency = computed(() => {
    // Say a stored expense of customer 7 is in currency 3. While 7 is chosen, `picked` stays
    // undefined and 3 is kept, whatever that customer's default is now. Choosing customer 9 with a
    // default of 2 hands 2 to `billedIn`. Going back to 7 brings 3 back.
    const [{ clientid }, expense] = [this.value(), this.editing.record()];
    const picked = sameId(clientid, expense?.clientid)
      ? undefined
      : this.customers.customerOf(clientid);
    const own = picked?.default_currency;
    // Only undefined falls back to the expense's own currency. A default of 0 or null belongs to
    // the picked customer and is passed on as it is.
    return billedIn(own === undefined ? expense?.currency : own, this.known()) ?? '';
  });

  /** Here the CRM calls one week by its name alone. */
  protected readonly repetitions = computed(() =>
    repetitionChoices(this.texts, this.value().repeat_every).map((choice) =>
      choice.value === '1-week' ? { ...choice, text: this.texts.of('week') } : choice,
    ),
  );
  protected readonly units: Choice[] = [
    { value: 'day', text: this.texts.of('expense_recurring_days') },
    { value: 'week', text: this.texts.of('expense_recurring_weeks') },
    { value: 'month', text: this.texts.of('expense_recurring_months') },
    { value: 'year', text: this.texts.of('expense_recurring_years') },
  ];

  constructor() {
    // The control is locked, so users can't change it, but `patchValue` still reaches it. This is
    // the way the computed currency gets into the form.
    effect(() => this.form.patchValue({ currency: this.currency() }));
    const day = this.form.controls.date;
    // Typed in another way than the CRM's, it would arrive there as another date, or as none.
    day.addValidators(({ value }) =>
      this.dates.transform(value as string, 'date', 'parseDate') === undefined
        ? { date: true }
        : null,
    );
    // Taken once, so a page left open past midnight keeps the day on which it was opened.
    const today = new Date();
    // The CRM's date format may still be on its way.
    effect(() => {
      const date = this.dates.transform(today);
      // Only a new expense gets today's date, and only as long as nobody has touched the field; a
      // stored one keeps its own.
      if (!this.id()) fillUntouched(this.form, { date });
      // The validator depends on the date format as well as on the text. The control can't notice
      // a new format by itself, so it has to be checked again here.
      day.updateValueAndValidity();
    });
  }

  /** Takes the stored receipt away, and nothing of what is written beside it. */
  protected async deleteExpenseAttachment(): Promise<void> {
    if (!(await this.alerts.deleteAlertMessage())) return;
    const request = this.api.deleteAttachment(this.editing.id()!);
    // The receipt stays on the screen unless the deletion went through.
    if (await this.editing.saving.run(request)) this.forgetReceipt();
  }

  /** It is gone whether anything else is saved here or not, so the lists hear of it at once. */
  private forgetReceipt(): void {
    // A copy, because a signal that is set to the very same object tells nobody. With the
    // attachment emptied, `stored` turns undefined, and a file chosen afterwards is simply added
    // instead of replacing something.
    const expense = { ...this.editing.record()!, attachment: '' };
    this.editing.record.set(expense);
    this.shared.dispatchEvent({ event: 'admin:get_expense', data: expense });
  }

  /**
   * Without a newly chosen file there is nothing to send, and a stored receipt is left as it is.
   */
  private addAttachments(id: Id): Observable<ApiResult> | undefined {
    const file = this.file();
    if (!file) return undefined;
    // `replaceReceipt` is async and would start deleting as soon as it is called. `defer` holds it
    // back until somebody subscribes to the result.
    return this.stored()
      ? defer(() => this.replaceReceipt(id, file))
      : this.api.addAttachment(id, file);
  }

  /** An expense has one receipt, so the old one has to go first. It is put back when the new one doesn't arrive. */
  private async replaceReceipt(id: Id, file: File): Promise<ApiResult> {
    // Three outcomes have to be told apart below: an accepted answer, a refusal, and undefined,
    // which means that no answer came. After the last, the server may or may not have done what
    // was asked, so its state is read again.
    const ask = <A>(request: Observable<A>) => answerTo(this.installation.only(request));
    const { attachment, filetype } = this.editing.record()!;
    // The old file is fetched before anything is deleted, as it couldn't be put back otherwise. If
    // that fails, the method stops while the stored receipt is still untouched.
    const bytes = await this.downloads.bytesOf('expense', id, { file_name: attachment!, filetype });
    if (!bytes) throw new Error('Shown to the user');
    // A refusal is returned as it came, with the old receipt still in place. Only an accepted
    // deletion, or a missing answer followed by proof that the receipt is gone, leads on to the
    // new file.
    const deleted = await ask(this.api.deleteAttachment(id));
    if (deleted === undefined) {
      // It may be gone, though no answer has said so.
      const now = await ask(this.api.get(id));
      // Both an expense that can't be read and one that still has its receipt end it here; going
      // on could leave two receipts or hide a failed deletion.
      if (!now || now.attachment) throw new Error('Shown to the user');
    } else if (!isAccepted(deleted)) return deleted;

    // From here on the server has no receipt, so each way out must either have the new one stored,
    // put the old one back, or say that it is lost.
    const answer = await ask(this.api.addAttachment(id, file));
    if (isAccepted(answer)) return answer!;
    // It may have arrived, though no answer has.
    if (answer === undefined && (await ask(this.api.get(id)))?.attachment) return { status: true };

    // Rebuilt under its old name, with the type that the bytes report where the expense has none.
    const old = new File([bytes], attachment!, { type: filetype || bytes.type });
    // Neither file is known to be stored now. The page and the lists drop the receipt, and the
    // failed status carries a message that says so.
    if (!isAccepted(await ask(this.api.addAttachment(id, old)))) {
      this.forgetReceipt();
      return { status: false, message: this.texts.of('expense_receipt_lost') };
    }
    // The old receipt is back by now, but the new one failed. A refusal is returned with whatever
    // the server said, while a missing answer has nothing to return and is thrown.
    if (answer === undefined) throw new Error('Shown to the user');
    return answer;
  }

  /**
   * Does what plain field values can't: unlocks a control and presets the customer with its name.
   */
  private take(expense: Expense): void {
    const { cycles, clientid, company } = expense;
    // A repetition with an end, such as 12 cycles, unlocks the field, and from then on it is sent.
    // With 0 it stays locked and is left out.
    if (Number(cycles)) this.form.controls.cycles.enable();
    // An expense without a customer has null or 0 here, and there is nothing to preset.
    if (!Number(clientid)) return;
    // The name comes from the expense itself, so no customer has to be looked up for it; a missing
    // one becomes an empty text.
    this.customers.preset({ userid: clientid!, company: company ?? '' }, projectOf(expense));
  }
}
