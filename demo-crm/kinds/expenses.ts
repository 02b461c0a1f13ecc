/*
 * Defines expenses, from their categories to the invoice that passes one on to a customer. On
 * saving, take checks the references and works out when the expense comes again. Billing builds a
 * row that looks like a sales document, has it reckoned and hands it to issue; the action then
 * stores the invoice's id in invoiceid. That field decides from then on whether the expense counts
 * as unbilled and whether it can be billed or deleted. The one receipt an expense can have is kept
 * among the attachments.
 */
import { DRAFT, PAID, UNPAID } from '../billing.ts';
import { currencyOf, ownCurrency } from '../currencies.ts';
import { day, daysSince, stepsFrom } from '../dates.ts';
import { balance, reckon } from '../documents.ts';
import { isTicked } from '../fields.ts';
import { amount, sum } from '../figures.ts';
import { attach, detach, filesFor } from '../files.ts';
import { Refusal } from '../http.ts';
import type { Row } from '../installation.ts';
import { accepted, type Call, demand, type Kind, named, seen, type Viewer } from '../kind.ts';
import { pastExpenses } from '../past/expenses.ts';
import { type Column, fieldOf, listOf } from '../query.ts';
import { aboutRow, checkReferences, isAbout } from '../relations.ts';
import { repetitionIn } from '../repetition.ts';
import { issue } from '../sales.ts';
import { table } from '../table.ts';
import { filesIn } from '../uploads.ts';

/**
 * An expense has to name one of these by its id, or take refuses it.
 */
export const expense_categories = table(
  ['id', 'name'],
  [
    ['1', 'Travel'],
    ['2', 'Office supplies'],
    ['3', 'Software'],
    ['4', 'Meals'],
    ['5', 'Material'],
    ['6', 'Photography'],
  ],
  'v1/common/expense_category',
);

/**
 * These columns follow an id in the expense to a field of another record. They are called first
 * with the installation and then with a row, as in category(crm)(row), and serve search, sorting,
 * billing and display alike.
 */
const company = fieldOf('customers', 'clientid', 'company');
const projectName = fieldOf('projects', 'project_id', 'name');
const category = fieldOf('expense_categories', 'category', 'name');
/**
 * An expense without a receipt gives an empty text, so that sorting by it has texts throughout.
 */
const receipt: Column = (crm) => {
  const files = filesFor(crm, 'expenses');
  return (row) => files(row)[0]?.['file_name'] ?? '';
};

/**
 * The one test for billable, shared by the filter, the totals and bill, so that they can't
 * disagree.
 */
const isBillable = ({ billable }: Row) => isTicked(billable);

/** What the list can be narrowed to. Several of them add up. */
const STATES: Record<string, (row: Row) => boolean> = {
  billable: isBillable,
  'non-billable': (row) => !isBillable(row),
  // Null and an empty text both mean that there is no invoice.
  invoiced: ({ invoiceid }) => !!invoiceid,
  // An expense that nobody is to pay for is neither unbilled nor invoiced, so these two states
  // don't cover the whole list.
  unbilled: (row) => isBillable(row) && !row['invoiceid'],
  recurring: ({ recurring }) => isTicked(recurring),
};

/** The first day after today. What was due before has been recorded by then. */
function nextDate({ date, repeat_every, recurring_type }: Row): string | null {
  // Covers 0, an empty text and a missing value: an expense that doesn't repeat has no next date.
  const count = Number(repeat_every);
  if (!count) return null;
  // Counts from the date of the expense itself and not from the previous result, so a day that was
  // moved in a short month doesn't shift the dates after it.
  const after = (steps: number): string => {
    // An expense from 10 days ago that repeats every 3 days gives -7, -4 and -1 at first, then 12
    // - 10 = 2, so the next one is the day after tomorrow.
    if (recurring_type === 'day') return day(steps - daysSince(date));
    if (recurring_type === 'week') return stepsFrom(date, steps, 'week');
    // Years are counted as twelve months each, so 2 years are 24 steps. Whatever is neither day,
    // week nor year counts as months.
    return stepsFrom(date, recurring_type === 'year' ? steps * 12 : steps, 'month');
  };
  let steps = count;
  // The dates are compared as text, which works because year, month and day stand in that order
  // with leading zeros. Today itself is passed over too.
  while (after(steps) <= day(0)) steps += count;
  return after(steps);
}

/**
 * Category and currency have to exist. The other references are left to checkReferences, and
 * nothing is written to the row here until that is done.
 */
function take(row: Row, sent: Row, { crm }: Call): void {
  if (!crm.find('expense_categories', row['category'])) throw new Refusal('Category not found');
  if (!crm.find('currencies', row['currency'])) throw new Refusal('Currency not found');
  checkReferences(crm, row, {
    clientid: 'customers',
    project_id: 'projects',
    tax: 'taxes',
    tax2: 'taxes',
    paymentmode: 'payment_modes',
  });
  // Has to come before the next two lines, which read the repetition from the row and not from
  // what was sent. No cycles are stored as '0'.
  Object.assign(row, repetitionIn(sent), { cycles: String(sent['cycles'] || 0) });
  row['recurring'] = Number(row['repeat_every']) ? 1 : '0';
  row['next_date'] = nextDate(row);
}

/** A customer pays for an expense once. */
function bill(row: Row, call: Call): Row {
  // Doesn't write to the expense: the action that calls this stores the invoice's id, and the
  // first check below reads it at the next attempt.
  const { crm, query } = call;
  const { clientid, project_id, currency, expense_name, note } = row;
  const customer = crm.find('customers', clientid);
  if (row['invoiceid']) throw new Refusal('This expense has an invoice already.');
  if (!customer || !isBillable(row)) throw new Refusal('Nobody is to pay for this expense.');
  // Name and note are included only if the query says 'true'. Otherwise the entry is false or
  // empty and is filtered out before the lines are joined, so no blank line remains.
  const details = [
    query.get('include_name') === 'true' && expense_name,
    query.get('include_note') === 'true' && note,
  ];
  // An id that leads to no tax adds an empty list, which flatMap swallows, so the result has none,
  // one or two taxes.
  const taxes = [row['tax'], row['tax2']].flatMap((id) => crm.find('taxes', id) ?? []);
  // The customer is spread first, so that the project, the currency and the rest of the expense
  // win over fields of the same name. The whole expense becomes a single item, with a quantity of
  // 1 and the amount as its rate.
  const source: Row = {
    ...customer,
    clientid,
    project_id,
    currency,
    include_shipping: '0',
    show_quantity_as: '1',
    items: [
      {
        description: category(crm)(row),
        long_description: details.filter(Boolean).join('\n'),
        qty: '1',
        rate: row['amount'],
        unit: '',
        taxrate: taxes.map(({ name, taxrate }) => ({ name, taxrate })),
      },
    ],
    discount_type: '',
    discount_percent: '0.00',
    discount_total: '0.00',
    adjustment: '0.00',
  };
  // The sums come from the item, so source has to be complete by now. They are written back before
  // balance gets the row, and issue comes last.
  const { subtotal, total } = reckon(source);
  Object.assign(source, { subtotal: subtotal.toCents(), total: total.toCents() });
  balance(source);
  return issue(
    'invoices',
    source,
    {
      status: query.get('save_as_draft') === 'true' ? DRAFT : UNPAID,
      duedate: day(14),
      allowed_payment_modes: crm.rows('payment_modes').map(({ id }) => id),
      recurring: '0',
      cycles: '0',
    },
    call,
  );
}

/**
 * The filter makes a list of its own, so detaching files while going through it skips none.
 * Without a receipt nothing happens.
 */
const removeReceipt = (call: Call, id: unknown): void => {
  const isMeant = isAbout('expense', id);
  for (const file of call.crm.rows('attachments').filter(isMeant)) detach(call, file);
};

/** Amounts in several currencies don't add up. */
const totalOf = (call: Viewer, isMeant: (row: Row) => boolean): Row => {
  // Only expenses that seen lets this member of staff have are added up, and of those only the
  // ones in the own currency.
  const { id } = ownCurrency(call.crm);
  const rows = seen('expenses', call).filter((row) => row['currency'] === id && isMeant(row));
  return { total: amount(call.crm, sum(rows, 'amount')) };
};

/**
 * The id is kept in expenseid; show adds it once more as id.
 */
export const expenses: Kind = {
  key: 'expenseid',
  label: 'Expense',
  feature: 'expenses',
  fieldto: 'expenses',
  customFields: {
    50: ['input', 'Usage rights'],
    51: ['checkbox', 'Checked by', 'Bookkeeping, Management'],
  },
  fields: {
    expense_name: 'text',
    note: 'lines',
    category: 'text',
    date: 'date',
    amount: 'decimal',
    billable: 'flag',
    clientid: 'text',
    project_id: 'text',
    tax: 'text',
    tax2: 'text',
    paymentmode: 'text',
    reference_no: 'text',
    create_invoice_billable: 'flag',
    send_invoice_to_customer: 'flag',
    currency: 'text',
  },
  required: ['category', 'date', 'amount', 'currency'],
  search: ['expense_name', 'reference_no', 'amount', 'note', category, company, projectName],
  filters: {
    // One matching state is enough: 'invoiced' together with 'recurring' lists expenses that are
    // either. A name that isn't in the table matches nothing instead of failing.
    expense: (wanted) => (row) => listOf(wanted).some((state) => STATES[state]?.(row)),
    expense_categories: (wanted) => (row) => listOf(wanted).includes(row['category']),
    // '2024-03-15' gives '03', then 3, then '3', so the wanted month has to come without a zero.
    // March of every year is meant.
    expense_months: (wanted) => (row) =>
      listOf(wanted).includes(String(Number(row['date'].slice(5, 7)))),
  },
  sorts: {
    category_name: category,
    file_name: receipt,
    project_name: projectName,
    company,
  },
  // Remembers who entered the expense. It begins without an invoice and without repetition.
  fresh: ({ staff }) => ({
    addedfrom: staff['staffid'],
    invoiceid: null,
    recurring_from: null,
    repeat_every: '0',
    recurring_type: null,
    custom_recurring: '0',
  }),
  take,
  // Neither the invoice nor the repetition is taken over: with the old invoiceid the copy could
  // not be billed, and with the old next_date two expenses would claim the same repetition.
  copy: ({ expense_name }) => ({
    expense_name,
    invoiceid: null,
    recurring_from: null,
    recurring: '0',
    next_date: null,
    repeat_every: '0',
    recurring_type: null,
    custom_recurring: '0',
    cycles: '0',
  }),
  // Refuses first, so that the receipt of a billed expense stays.
  beforeDelete: ({ expenseid, invoiceid }, call) => {
    if (invoiceid) throw new Refusal('An expense with an invoice can not be deleted.');
    removeReceipt(call, expenseid);
  },
  files: { folder: 'expense', key: 'rel_id' },
  actions: {
    'GET convert_to_invoice/:id': (row, call) => {
      // If bill refuses, this ends before invoiceid is set and the expense stays as it was.
      const { id } = bill(row, call);
      row['invoiceid'] = id;
      return { message: '', insert_id: Number(id) };
    },
    'POST attachment/:id': (row, call) => {
      const about = aboutRow(call.crm, 'expenses', row);
      // A receipt isn't replaced silently; the old one has to be deleted first.
      if (filesFor(call.crm, 'expenses')(row).length) {
        throw new Refusal('This expense has a receipt already.');
      }
      // Of several files in one upload only the first is kept, as the expense shows no more than
      // one.
      attach(call, about, filesIn(call).slice(0, 1));
      return 'Receipt uploaded successfully.';
    },
  },
  routes: {
    'DELETE v1/expenses/attachment/:id': (call) => {
      // The right to edit is demanded before the expense is looked up or a file removed.
      demand(call.staff, 'expenses', 'edit');
      removeReceipt(call, named('expenses', call)['expenseid']);
      return accepted('Receipt deleted successfully.');
    },
  },
  // The last two totals use the same tests as the filter, so they match the list when it is
  // narrowed to that state. They don't add up to all, because expenses that aren't billable have
  // no place in either.
  summary: (call) => ({
    all: totalOf(call, () => true),
    billable: totalOf(call, isBillable),
    non_billable: totalOf(call, (row) => !isBillable(row)),
    unbilled: totalOf(call, STATES['unbilled']!),
    billed: totalOf(call, STATES['invoiced']!),
  }),
  seed: pastExpenses,
  talk: {
    tasks: ['Ask for the missing receipt', 'Check the mileage'],
    reminders: ['The money has to be back by then', 'Ask whether it can be cancelled'],
    files: ['Receipt.pdf', 'Ticket.pdf'],
  },
  show: (crm) => {
    const [companyOf, categoryOf] = [company(crm), category(crm)];
    // Indexed once for all rows; the names on the left follow the order on the right.
    const [projects, taxes, modes, invoices] = [
      crm.byId('projects'),
      crm.byId('taxes'),
      crm.byId('payment_modes'),
      crm.byId('invoices'),
    ];
    const files = filesFor(crm, 'expenses');
    return (row) => {
      // The name of the currency is held back from the format, because it goes into currency_data
      // under another key.
      const { currency_name, ...format } = currencyOf(crm, row['currency']);
      const [tax, tax2] = [taxes.get(row['tax']), taxes.get(row['tax2'])];
      const project = projects.get(row['project_id']);
      const [file] = files(row);
      // The project's id is taken out of the row and is sent inside project_data, which is null
      // without a project.
      const { project_id: _, ...rest } = row;
      // Here name is the category, while the expense's own name stays in expense_name. Without an
      // invoice is_invoice_paid is false, as a missing status doesn't equal PAID.
      return {
        ...rest,
        ...format,
        id: row['expenseid'],
        currency_data: { id: row['currency'], name: currency_name, ...format },
        name: categoryOf(row),
        category_name: categoryOf(row),
        company: companyOf(row) ?? '',
        payment_mode_name: modes.get(row['paymentmode'])?.['name'] ?? '',
        tax_name: tax?.['name'] ?? null,
        taxrate: tax?.['taxrate'] ?? null,
        tax_name2: tax2?.['name'] ?? null,
        taxrate2: tax2?.['taxrate'] ?? null,
        project_name: project?.['name'] ?? '',
        project_data: project ? { id: project['id'], name: project['name'] } : null,
        is_invoice_paid: invoices.get(row['invoiceid'])?.['status'] === PAID,
        attachment: file?.['file_name'] ?? '',
        filetype: file?.['filetype'] ?? '',
      };
    };
  },
};
