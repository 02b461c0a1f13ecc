/*
 * Records payments and keeps the open amount of their invoices in step. Before a payment is kept,
 * take checks it against what is left; written then passes the difference to pay, and beforeDelete
 * passes the amount back with a minus. A payment holds only the id of its invoice, so the
 * customer, currency and invoice number are reached through that. The seed works the other way
 * round and derives payments from what the invoices say was paid.
 */
import { log } from '../activity.ts';
import { pay } from '../billing.ts';
import { currencyOf } from '../currencies.ts';
import { day, daysSince, now, showDate } from '../dates.ts';
import { escaped, lineBreaks } from '../fields.ts';
import { Refusal } from '../http.ts';
import type { Installation, Row } from '../installation.ts';
import type { Kind } from '../kind.ts';
import { Decimal, money } from '../money.ts';
import type { Column } from '../query.ts';
import { numbered } from '../past/seeds.ts';

/**
 * Reads a field of the invoice behind a payment; an unknown invoice gives undefined.
 */
const ofInvoice =
  (field: string): Column =>
  (crm) => {
    const invoices = crm.byId('invoices');
    return ({ invoiceid }) => invoices.get(invoiceid)?.[field];
  };

/**
 * Goes from the payment to its invoice and from there to the customer.
 */
const company: Column = (crm) => {
  const customers = crm.byId('customers');
  const clientid = ofInvoice('clientid')(crm);
  return (row) => customers.get(clientid(row) as string)?.['company'];
};

/** The customer of an invoice, as they stand on a receipt. */
function customerOn(invoice: Row, { company, vat }: Row): string {
  const { billing_street, billing_city, billing_state, billing_zip } = invoice;
  // Empty parts are dropped before joining, so a missing state or zip leaves no double space.
  const place = [billing_zip, billing_city, billing_state].filter(Boolean).join(' ');
  // Parts are escaped one by one, and line breaks are turned into markup last, so that markup
  // survives.
  const lines = [billing_street, place, vat].filter(Boolean).map(escaped).join('\n');
  return `<b>${escaped(company)}</b><br />${String(lineBreaks(lines))}`;
}

/** The receipt, line by line. */
function receipt(row: Row, crm: Installation): string[] {
  // Both the invoice and its customer have to exist. Only the payment mode may be missing.
  const invoice = crm.find('invoices', row['invoiceid'])!;
  const { company } = crm.find('customers', invoice['clientid'])!;
  const format = currencyOf(crm, invoice['currency']);
  return [
    'PAYMENT RECEIPT',
    '',
    company,
    '',
    `Invoice No: ${invoice['invoice_number']}`,
    `Payment Date: ${showDate(crm, row['daterecorded'], 'datetime')}`,
    `Payment Mode: ${crm.find('payment_modes', row['paymentmode'])?.['name']}`,
    ...(row['transactionid'] ? [`Transaction ID: ${row['transactionid']}`] : []),
    '',
    `Total Amount: ${money(row['amount'], format)}`,
  ];
}

export const payments: Kind = {
  feature: 'payments',
  label: 'Payment',
  // Whoever owns the invoice owns its payments. If invoices had no such rule, the answer would be
  // false.
  isOwn: ({ invoiceid }, staff, crm) =>
    !!crm.kinds['invoices']!.isOwn?.(crm.find('invoices', invoiceid)!, staff, crm),
  fields: {
    invoiceid: 'text',
    amount: 'decimal',
    date: 'date',
    paymentmode: 'text',
    paymentmethod: 'text',
    transactionid: 'text',
    note: 'lines',
  },
  required: ['invoiceid', 'amount', 'date', 'paymentmode'],
  search: ['transactionid', 'amount', ofInvoice('invoice_number'), company],
  filters: {
    // Ids are stored as texts, so the wanted value is made one before comparing.
    invoice_id: (wanted) => (row) => row['invoiceid'] === String(wanted),
    clientid: (wanted, crm) => {
      const clientid = ofInvoice('clientid')(crm);
      return (row) => clientid(row) === String(wanted);
    },
  },
  sorts: { company },
  printed: receipt,
  fresh: () => ({ daterecorded: now() }),
  // The invoice is looked up first, because the allowed modes and the open amount are both read
  // from it.
  take: ({ id, invoiceid, amount, paymentmode }, _, { crm }) => {
    const invoice = crm.find('invoices', invoiceid);
    if (!invoice) throw new Refusal('Invoice not found');
    if (!invoice['allowed_payment_modes'].includes(paymentmode)) {
      throw new Refusal('This invoice can not be paid that way.');
    }
    if (Number(amount) <= 0) throw new Refusal('The amount has to be more than 0.');
    // On a change, the old amount is already counted in the invoice and has to be added back. With
    // 40.00 left, a payment of 60.00 may grow to 100.00. This needs the stored payment to still
    // hold its old amount at this point.
    const before = Decimal.of(crm.find('payments', id)?.['amount']);
    const left = Decimal.of(invoice['total_left_to_pay']).plus(before).toCents();
    if (Number(amount) > Number(left)) throw new Refusal(`Only ${left} is left to pay.`);
  },
  written: ({ invoiceid, amount }, call, before) => {
    const invoice = call.crm.find('invoices', invoiceid)!;
    // Only the difference is booked: raising 60.00 to 100.00 pays 40.00 more, and lowering it
    // gives a negative sum. A new payment has nothing to subtract.
    pay(invoice, Decimal.of(amount).minus(Decimal.of(before?.['amount'])));
    const what = before ? 'changed' : 'recorded';
    // The entry goes to the history of the invoice, not of the payment.
    log(call, 'invoices', invoice, `${what} a payment of <b>${amount}</b>`);
  },
  // Deleting a payment of 60.00 books -60.00 on its invoice.
  beforeDelete: ({ invoiceid, amount }, { crm }) =>
    pay(crm.find('invoices', invoiceid)!, Decimal.of(`-${amount}`)),
  news: [['not_invoice_payment_recorded', 'payments/payment/', 'Payment * has arrived']],
  // What the invoices say that was paid, in one go or in two.
  seed: (crm, dice) => {
    // Converted to a number because a text such as '0.00' would count as true.
    const paid = crm.rows('invoices').filter(({ total_paid }) => Number(total_paid));
    const parts = paid.flatMap((invoice, index): Row[] => {
      const whole = Decimal.of(invoice['total_paid']);
      // Every ninth invoice, starting with the first, is paid in two parts: 200.00 becomes 60.00
      // and 140.00. For the others the second part is zero and is filtered out. Taking the rest by
      // subtraction makes the parts add up to the cent.
      const first = whole.percent(Decimal.of(index % 9 ? 100 : 30)).toCents();
      const amounts = [first, whole.minus(Decimal.of(first)).toCents()].filter(Number);
      const age = daysSince(invoice['date']);
      return amounts.map((amount) => {
        // Payments fall within 28 days of the invoice and not after today: for one that is 40 days
        // old, between 40 and 12 days ago.
        const date = day(-dice.between(Math.max(0, age - 28), age));
        const paymentmode = dice.pick(invoice['allowed_payment_modes']);
        // Hours 07 to 09 and minutes 10 to 59 have two digits, so these times can be compared as
        // text below.
        return {
          invoiceid: invoice['id'],
          amount,
          date,
          daterecorded: `${date} 0${dice.between(7, 9)}:${dice.between(10, 59)}:00`,
          paymentmode,
          paymentmethod: '',
          transactionid: paymentmode === '2' ? `card-${dice.between(100_000, 999_999)}` : '',
          note: dice.chance(0.1) ? 'Paid by their bookkeeper.\nNo receipt needed.' : '',
        };
      });
    });
    // Sorting comes before numbering, so the numbers follow the time of recording.
    return numbered(parts.sort((a, b) => a['daterecorded'].localeCompare(b['daterecorded'])));
  },
  show: (crm) => {
    const invoices = crm.byId('invoices');
    const modes = crm.byId('payment_modes');
    const customers = crm.byId('customers');
    return (row) => {
      // An invoice and a customer must exist for each payment shown. The amount due is what is
      // open on the invoice now, not what was open when the payment came in.
      const invoice = invoices.get(row['invoiceid'])!;
      const customer = customers.get(invoice['clientid'])!;
      const currency = currencyOf(crm, invoice['currency']);
      return {
        ...row,
        invoice_number: invoice['invoice_number'],
        invoice_date: invoice['date'],
        invoice_total: invoice['total'],
        invoice_status: invoice['status'],
        invoice_amount_due: money(invoice['total_left_to_pay'], currency),
        company: customer['company'],
        format_customer_info: customerOn(invoice, customer),
        currency,
        payment_mode_name: modes.get(row['paymentmode'])?.['name'],
      };
    };
  },
};
