/*
 * Manages credit notes, whose total is used up in two ways: credit applied to invoices and refunds
 * paid out. Both are lists inside the note, and what remains is worked out from them instead of
 * being stored. Each operation makes its checks first, then replaces the list and calls close, so
 * that the status is settled on the new state. Applied credit also changes the invoice, so taking
 * it back has to undo both sides.
 */
import { log } from '../activity.ts';
import { credit, isAwaitingPayment } from '../billing.ts';
import { CLOSED, close, OPEN, remainingOf, usedOf, VOID } from '../credits.ts';
import { currencyOf } from '../currencies.ts';
import { day, readDate, showDate } from '../dates.ts';
import { isEmpty, lineBreaks } from '../fields.ts';
import { Refusal } from '../http.ts';
import type { Installation, Row } from '../installation.ts';
import { accepted, type Call, demand, type Kind, named, ok } from '../kind.ts';
import { Decimal, money } from '../money.ts';
import { pastCreditNotes } from '../past/credit-notes.ts';
import { listOf } from '../query.ts';
import { salesDocument } from '../sales.ts';

const KIND = 'credit_notes';

/**
 * Zero passes here. The callers decide about it: applying skips such amounts, a refund refuses
 * them.
 */
const amountOf = (sent: unknown): Decimal => {
  const amount = Decimal.of(sent);
  if (Number(amount.toString()) < 0) throw new Refusal('An amount can not be less than 0.');
  return amount;
};

/**
 * Both sides are compared as toCents gives them, which is also the form that amounts are stored
 * in.
 */
const isMore = (a: Decimal, b: Decimal): boolean => Number(a.toCents()) > Number(b.toCents());

/** Ids of what lies inside credit notes count on from one note to the next. */
function nextId({ crm }: Call, list: 'applied' | 'refunds'): number {
  // Looks through all notes, not just the one at hand, so an id is unique over the whole list.
  // With 3 and 7 in use the next is 8; with none it is 1, thanks to the 0 in Math.max.
  const known = crm.rows(KIND).flatMap((note) => note[list].map(({ id }: Row) => Number(id)));
  return Math.max(0, ...known) + 1;
}

/** The customer's invoices in the same currency of which something is still to be paid. */
const creditable = ({ clientid, currency }: Row, crm: Installation): Row[] =>
  crm
    .rows('invoices')
    .filter((row) => row['clientid'] === clientid && row['currency'] === currency)
    .filter((row) => isAwaitingPayment(row) && Number(row['total_left_to_pay']) > 0);

/**
 * Spreads the credit over several invoices, all or nothing: every refusal comes before the first
 * change, so a bad amount for the last invoice leaves the others untouched.
 */
function apply(note: Row, call: Call): string {
  // The amounts come as an object from invoice id to amount, so an invoice can't be named twice
  // and checking each amount by itself is enough. Invoices with 0 are dropped as not meant.
  const amounts = Object.entries((call.body.values['amount'] ?? {}) as Row)
    .map(([id, sent]): [string, Decimal] => [id, amountOf(sent)])
    .filter(([, amount]) => Number(amount.toCents()));
  if (note['status'] !== OPEN) throw new Refusal('This credit note is not open.');
  if (!amounts.length) throw new Refusal('Enter an amount for at least one invoice.');
  const invoices = new Map(creditable(note, call.crm).map((row) => [row['id'], row]));
  let sum = Decimal.of(0);
  for (const [id, amount] of amounts) {
    // Missing here means that the invoice belongs to another customer, has another currency,
    // awaits no payment or does not exist.
    const invoice = invoices.get(id);
    if (!invoice) throw new Refusal('This invoice can not take credit.');
    const { invoice_number, total_left_to_pay } = invoice;
    if (isMore(amount, Decimal.of(total_left_to_pay))) {
      throw new Refusal(`Only ${total_left_to_pay} is left to pay of ${invoice_number}.`);
    }
    sum = sum.plus(amount);
  }
  const left = remainingOf(note);
  // Each amount may fit its invoice and the sum still be too much: 60 and 50 are refused when 100
  // is left.
  if (isMore(sum, left)) throw new Refusal(`Only ${left.toCents()} of this credit is left.`);
  // Asked for once and counted on by hand. The new entries join the note after the loop, so asking
  // again for each would give the same id every time.
  let id = nextId(call, 'applied');
  const entries = amounts.map(([invoice_id, amount]) => {
    const invoice = invoices.get(invoice_id)!;
    credit(invoice, amount);
    log(call, 'invoices', invoice, `applied credit of <b>${amount.toCents()}</b>`);
    return { id: String(id++), invoice_id, date: day(0), amount: amount.toCents() };
  });
  note['applied'] = [...note['applied'], ...entries];
  close(note);
  return 'Credits applied successfully.';
}

/** Credit that an invoice gives back is to be paid again there. */
function takeBack(call: Call) {
  const { crm, staff, params } = call;
  demand(staff, KIND, 'edit');
  const note = named(KIND, call, params['note']);
  // Id and invoice must both match, so a path that mixes up two entries finds nothing.
  const isMeant = ({ id, invoice_id }: Row) =>
    id === params['id'] && invoice_id === params['invoice'];
  const entry = note['applied'].find(isMeant);
  if (!entry) throw new Refusal('This credit was not applied there.');
  // Credit of 40.00 is undone by crediting -40.00, which goes through the same function as
  // applying it.
  credit(crm.find('invoices', entry['invoice_id'])!, Decimal.of(`-${entry['amount']}`));
  note['applied'] = note['applied'].filter((other: Row) => other !== entry);
  close(note);
  return accepted('Applied credit deleted successfully.');
}

/** A refund as it was sent. It can't be more than what is left of the credit, and what it was before. */
function refundFrom(note: Row, { crm, body }: Call, before?: Row): Row {
  const { amount, refunded_on, payment_mode, note: text } = body.values;
  // Checks for missing fields before anything is looked up or counted, and names the first one:
  // refunded_on is told as "refunded on".
  for (const [name, value] of Object.entries({ amount, refunded_on, payment_mode })) {
    if (isEmpty(value)) throw new Refusal(`The ${name.replace('_', ' ')} field is required.`);
  }
  if (!crm.find('payment_modes', payment_mode)) throw new Refusal('Payment mode not found');
  const paid = amountOf(amount);
  if (!Number(paid.toCents())) throw new Refusal('The amount has to be more than 0.');
  // A refund being changed is still counted as used, so its old amount is added back. With a
  // credit of 100 and refunds of 30 and 20, 50 is left, and the 20 may grow to 70. A new refund
  // has no "before" and adds nothing.
  const left = remainingOf(note).plus(Decimal.of(before?.['amount']));
  if (isMore(paid, left)) throw new Refusal(`Only ${left.toCents()} of this credit is left.`);
  // Leaves out the id on purpose of its callers: a new refund gets the next one, a changed one
  // keeps its own.
  return {
    amount: paid.toCents(),
    refunded_on: readDate(crm, refunded_on, 'date'),
    payment_mode: String(payment_mode),
    note: String(text ?? ''),
  };
}

/**
 * The path for changing a refund names no note, so the search goes through all of them. This
 * relies on refund ids being unique across notes.
 */
function refundIn({ crm, params }: Call): [note: Row, refund: Row] {
  for (const note of crm.rows(KIND)) {
    const refund = note['refunds'].find(({ id }: Row) => id === params['id']);
    if (refund) return [note, refund];
  }
  throw new Refusal('Refund not found');
}

function changeRefund(call: Call) {
  demand(call.staff, KIND, 'edit');
  const [note, before] = refundIn(call);
  // The old refund comes first, so that the sent values win and the id survives.
  const refund = { ...before, ...refundFrom(note, call, before) };
  note['refunds'] = note['refunds'].map((other: Row) => (other === before ? refund : other));
  close(note);
  return accepted('Refund updated successfully.');
}

function deleteRefund(call: Call) {
  demand(call.staff, KIND, 'delete');
  const [note, refund] = refundIn(call);
  // Here the path does name the note, and a refund that lies in another one counts as not found.
  if (note['id'] !== call.params['note']) throw new Refusal('Refund not found');
  note['refunds'] = note['refunds'].filter((other: Row) => other !== refund);
  close(note);
  return accepted('Refund deleted successfully.');
}

/** Says "error" where others say "message". */
function mark(call: Call) {
  demand(call.staff, KIND, 'edit');
  const note = named(KIND, call);
  const { status } = call.params;
  const isUsed = note['applied'].length || note['refunds'].length;
  // The first text that applies wins, and false means that nothing stands against it. A note can
  // be voided while unused and not closed, and opened again from void. CLOSED can't be set by
  // hand.
  const fault =
    (status === VOID && (isUsed || note['status'] === CLOSED) && 'Its credit was used already.') ||
    (status === OPEN && note['status'] !== VOID && 'Only a void credit note can be opened.') ||
    (status !== VOID && status !== OPEN && 'There is no such status.');
  if (fault) return ok({ status: false, error: fault });
  note['status'] = status;
  return accepted('Status changed successfully.');
}

export const credit_notes: Kind = salesDocument(KIND, {
  label: 'Credit note',
  customFields: {
    43: ['input', 'Return number'],
    44: ['select', 'Reason', 'Return, Damage, Price'],
  },
  fields: { reference_no: 'text' },
  search: ['reference_no'],
  sorts: { remaining_amount: () => (row) => remainingOf(row).toCents() },
  // Whoever wrote it has sold what came back.
  filters: { sale_agent: (wanted) => (row) => listOf(wanted).includes(row['addedfrom']) },
  fresh: () => ({ status: OPEN, applied: [], refunds: [] }),
  take: (row, _, { crm }) => {
    // The row found here is the stored one, to compare the new values with. A new note has none
    // and so counts as moved, which does no harm because nothing of it has been applied.
    const before = crm.find(KIND, row['id']);
    // Guards against lowering the total below what is used: with 80 used of 100, a change to 60
    // would leave -20.
    if (Number(remainingOf(row).toCents()) < 0) {
      throw new Refusal('More than that of this credit note was used already.');
    }
    // Applied credit lies on invoices of this customer in this currency, so neither may change
    // while there is some.
    const isMoved = ['clientid', 'currency'].some((field) => row[field] !== before?.[field]);
    if (row['applied'].length && isMoved) {
      throw new Refusal('A credit note that invoices have used keeps its customer.');
    }
  },
  written: close,
  // Deleting the note would leave its credit on the invoices with nothing to take it back from.
  // Refunds do not stand in the way.
  beforeDelete: ({ applied }) => {
    if (applied.length) throw new Refusal('Take back what invoices have used of it first.');
  },
  seed: pastCreditNotes,
  show: (crm) => {
    const invoices = crm.byId('invoices');
    const modes = crm.byId('payment_modes');
    return ({ applied, refunds, taxes, currency, ...row }) => {
      // The lists were split off from the row above, and remainingOf needs them together with it.
      const remaining = remainingOf({ ...row, applied, refunds }).toCents();
      return {
        applied: undefined,
        // Of the project it tells id and name.
        project_data: undefined,
        taxes: taxes.map((tax: Row) => ({ ...tax, formatted_taxrate: tax['taxrate'] })),
        credits_used: usedOf({ applied }).toCents(),
        remaining_credits: remaining,
        formatted_remaining_credits: money(remaining, currencyOf(crm, currency)),
        applied_credits: applied.map((entry: Row) => ({
          ...entry,
          invoice_number: invoices.get(entry['invoice_id'])?.['invoice_number'],
        })),
        refunds: refunds.map(({ payment_mode, note, ...refund }: Row) => ({
          ...refund,
          note: lineBreaks(note),
          payment_mode_id: payment_mode,
          payment_mode_name: modes.get(payment_mode)?.['name'],
        })),
      };
    };
  },
  showOne: () => () => ({ company: undefined }),
  actions: {
    'POST apply_credits_to_invoices/:id': apply,
    'POST create_refund/:id': (note, call) => {
      // A void or closed note pays nothing out. Changing an existing refund does not ask for this,
      // so a note that its refund has used up can still be corrected.
      if (note['status'] !== OPEN) throw new Refusal('This credit note is not open.');
      const refund = { id: String(nextId(call, 'refunds')), ...refundFrom(note, call) };
      note['refunds'] = [...note['refunds'], refund];
      close(note);
      return 'Refund added successfully.';
    },
  },
  routes: {
    'GET v1/credit_notes/available_creditable_invoices/:id': (call) => {
      const { crm } = call;
      const found = creditable(named(KIND, call), crm);
      // Having nothing to credit is answered as a refusal and not as an empty list.
      if (!found.length) throw new Refusal('No data were found');
      return ok(
        found.map(({ id, invoice_number, date, total, total_left_to_pay, currency }) => ({
          id,
          invoice_number,
          date: showDate(crm, date, 'date'),
          invoice_amount: money(total, currencyOf(crm, currency)),
          invoice_balance_due: money(total_left_to_pay, currencyOf(crm, currency)),
        })),
      );
    },
    'GET v1/credit_notes/mark_credit_note_status/:status/:id': mark,
    'DELETE v1/credit_notes/delete_credit_note_applied_credit/:id/:note/:invoice': takeBack,
    'PUT v1/credit_notes/edit_refund/:id': changeRefund,
    'DELETE v1/credit_notes/delete_refund/:id/:note': deleteRefund,
  },
  talk: {
    reminders: ['Ask whether they want the money back', 'Set it off against the next invoice'],
    files: ['Return slip.pdf', 'Photo of the damage.pdf'],
  },
});
